/*
 * Implements the rider's record: the values live in the object, while storing, loading and
 * deleting go through the one SLUserDB. Passwords are kept and compared only as digests. Age and
 * maximum pulse are worked out from the birthday at each call, and distances and energy are
 * converted only on their way out.
 */
#include "training/database/SLUser.h"

#include "training/database/Md5Hex.h"
#include "training/database/SLUserDB.h"

namespace {

constexpr double milesPerKilometre = 0.621;
constexpr double kilocaloriesPerKilojoule = 0.2388;
constexpr char emptyPasswordMark[] = "voidLoginMark";

// Unit 0 keeps the value, 1 applies the factor, anything else gives 0. With unit 1, 10 km become
// 6.21 miles.
double convert(double value, int unit, double factor)
{
    return unit == 0 ? value : unit == 1 ? value * factor : 0;
}

} // namespace

void SLUser::setDefaults()
{
    *this = SLUser();
    m_birthday = QDate::currentDate();
    m_font = QFont("Arial", 20, QFont::Bold);
}

// Relies on the insertion to put the new ID into m_id. Name and group stay changed when it fails.
int SLUser::create(const QString &name, const SLUserGroup *group)
{
    m_name = name;
    setGroup(group);
    return SLUserDB::instance()->insertUser(this) ? m_id : -1;
}

void SLUser::load(int id)
{
    SLUserDB::instance()->loadUser(id, this);
}

bool SLUser::save() const
{
    return SLUserDB::instance()->updateUser(this);
}

bool SLUser::remove()
{
    if (!isValid() || !SLUserDB::instance()->deleteUser(m_id))
        return false;
    // The ID is given up only after the row is gone, so a failed deletion can be tried again.
    m_id = -1;
    return true;
}

SLUserGroup SLUser::getGroup() const
{
    SLUserGroup group;
    group.load(m_groupId);
    return group;
}

void SLUser::setGroup(const SLUserGroup *group)
{
    m_groupId = group ? group->getID() : -1;
}

std::vector<SLTraining> SLUser::getTrainings() const
{
    return SLUserDB::instance()->getTrainingsOfUser(m_id);
}

void SLUser::setPassword(const QString &password)
{
    // "ab" is hashed as "ababab". checkPassword() has to build its text the same way, or stored
    // digests stop matching.
    m_password = md5Hex(password.isEmpty() ? emptyPasswordMark : password.repeated(3));
}

bool SLUser::checkPassword(const QString &password) const
{
    return m_password == md5Hex(password.repeated(3));
}

bool SLUser::hasEmptyPassword() const
{
    return m_password == md5Hex(emptyPasswordMark);
}

int SLUser::getAge() const
{
    if (!m_birthday.isValid())
        return 0;
    const QDate today = QDate::currentDate();
    const QDate thisYear(today.year(), m_birthday.month(), m_birthday.day());
    // One year less while this year's birthday is still ahead: born on 10 June 2000, the rider is
    // 23 on 9 June 2024.
    return today.year() - m_birthday.year() - (thisYear.isValid() && thisYear > today ? 1 : 0);
}

int SLUser::getMaxPulse() const
{
    // Has to come first: getAge() gives 0 without a birthday, which would end as -1 below.
    if (!m_birthday.isValid())
        return 220;
    const int age = getAge();
    return age < 5 || age > 100 ? -1 : 220 - age;
}

double SLUser::convertDistance(double value) const
{
    return convert(value, m_routeUnit, milesPerKilometre);
}

double SLUser::convertSpeed(double value) const
{
    // The hour is the same in both units, so the factor for distances fits.
    return convertDistance(value);
}

double SLUser::convertEnergy(double value) const
{
    return convert(value, m_energyUnit, kilocaloriesPerKilojoule);
}

std::vector<SLUserView> SLUser::getViews(int viewMode) const
{
    return SLUserDB::instance()->getUserViews(m_id, viewMode);
}

bool SLUser::saveViews(int viewMode, const std::vector<SLUserView> &views) const
{
    return SLUserDB::instance()->saveUserViews(m_id, viewMode, views);
}

std::vector<SLUserStatusView> SLUser::getStatusViews() const
{
    return SLUserDB::instance()->getUserStatusViews(m_id);
}

bool SLUser::saveStatusViews(const std::vector<SLUserStatusView> &views) const
{
    return SLUserDB::instance()->saveUserStatusViews(m_id, views);
}
