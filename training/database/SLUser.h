/*
 * Describes a rider as an object in memory that can write itself to the database and read itself
 * back. The setters change only the object; create() or save() has to follow before anything is
 * stored. Layouts, trainings and the group aren't kept here but fetched at each call, using the
 * rider's ID or his group's. The conversions leave the stored values in km, km/h and kJ, so
 * changing a unit touches no recorded data.
 */
#pragma once

#include "training/database/SLUserView.h"

#include <QDate>
#include <QFont>
#include <QString>
#include <vector>

// Declarations suffice here although both are returned by value; callers of getTrainings() and
// getGroup() need the full types.
class SLTraining;
class SLUserGroup;

/// A rider: one row of the table User. An ID of -1 means "not stored".
class SLUser
{
public:
    /// What a new user starts with. Nobody can log in as him before setPassword().
    void setDefaults();

    /// Stores the user, with a course folder of his own. The new ID; -1 when that failed.
    int create(const QString &name, const SLUserGroup *group);
    void load(int id); ///< without such a row only the ID changes, to -1
    // Finds its row by the ID, so the user must have been created or loaded before.
    bool save() const;
    bool remove(); ///< with his trainings
    // AUTOINCREMENT hands out IDs from 1 upwards, so 0 counts as not stored, just like -1.
    bool isValid() const { return m_id > 0; }
    int getID() const { return m_id; }

    // Loads a new object at each call; getGroupID() is enough where only the ID matters.
    SLUserGroup getGroup() const;
    int getGroupID() const { return m_groupId; }
    // Keeps the ID and not the pointer, so the group may be destroyed afterwards. Null gives -1.
    void setGroup(const SLUserGroup *group);
    std::vector<SLTraining> getTrainings() const;

    // Changes the digest in memory only; without save() the old password is back after the next
    // load().
    void setPassword(const QString &password);
    /// Never true for the empty text: ask hasEmptyPassword().
    bool checkPassword(const QString &password) const;
    // True after setPassword() was given an empty text, which is stored as the digest of a fixed
    // mark.
    bool hasEmptyPassword() const;

    int getAge() const;      ///< 0 without a birthday
    int getMaxPulse() const; ///< -1 for an age below 5 or above 100

    /// From km, km/h and kJ into the user's units.
    double convertDistance(double value) const;
    double convertSpeed(double value) const;
    // Like the other conversions, gives 0 for a unit other than 0 and 1. 100 kJ become 23.88 kcal
    // with unit 1.
    double convertEnergy(double value) const;

    std::vector<SLUserView> getViews(int viewMode) const;
    // Writes at once, without waiting for save(), and replaces only the layout of this view mode.
    // The rows belong to the current ID, so a new user has to be created first.
    bool saveViews(int viewMode, const std::vector<SLUserView> &views) const;
    std::vector<SLUserStatusView> getStatusViews() const;
    // Also writes at once; the given list replaces the whole former one.
    bool saveStatusViews(const std::vector<SLUserStatusView> &views) const;

    const QString &getName() const { return m_name; } ///< the surname
    void setName(const QString &value) { m_name = value; }
    const QString &getFirstName() const { return m_firstName; }
    void setFirstName(const QString &value) { m_firstName = value; }
    const QDate &getBirthday() const { return m_birthday; }
    void setBirthday(const QDate &value) { m_birthday = value; }
    int getGender() const { return m_gender; } ///< 0 female
    void setGender(int value) { m_gender = value; }
    double getHeight() const { return m_height; }
    void setHeight(double value) { m_height = value; }
    double getWeight() const { return m_weight; } ///< kg
    void setWeight(double value) { m_weight = value; }
    const QString &getStreet() const { return m_street; }
    void setStreet(const QString &value) { m_street = value; }
    const QString &getCity() const { return m_city; }
    void setCity(const QString &value) { m_city = value; }
    const QString &getCustomName1() const { return m_customName1; }
    void setCustomName1(const QString &value) { m_customName1 = value; }
    const QString &getCustomValue1() const { return m_customValue1; }
    void setCustomValue1(const QString &value) { m_customValue1 = value; }
    const QString &getCustomName2() const { return m_customName2; }
    void setCustomName2(const QString &value) { m_customName2 = value; }
    const QString &getCustomValue2() const { return m_customValue2; }
    void setCustomValue2(const QString &value) { m_customValue2 = value; }
    const QString &getCustomName3() const { return m_customName3; }
    void setCustomName3(const QString &value) { m_customName3 = value; }
    const QString &getCustomValue3() const { return m_customValue3; }
    void setCustomValue3(const QString &value) { m_customValue3 = value; }
    const QString &getCustomName4() const { return m_customName4; }
    void setCustomName4(const QString &value) { m_customName4 = value; }
    const QString &getCustomValue4() const { return m_customValue4; }
    void setCustomValue4(const QString &value) { m_customValue4 = value; }
    int getRouteUnit() const { return m_routeUnit; } ///< 0 km, 1 miles
    void setRouteUnit(int value) { m_routeUnit = value; }
    int getEnergyUnit() const { return m_energyUnit; } ///< 0 kJ, 1 kcal
    void setEnergyUnit(int value) { m_energyUnit = value; }
    const QFont &getFont() const { return m_font; }
    void setFont(const QFont &value) { m_font = value; }
    const QString &getExportDir() const { return m_exportDir; }
    void setExportDir(const QString &value) { m_exportDir = value; }
    const QString &getFolderName() const { return m_folderName; } ///< of his own courses
    // A value set before create() is lost, because the insertion picks a free name itself.
    void setFolderName(const QString &value) { m_folderName = value; }
    int getMemorySlot() const { return m_memorySlot; }
    void setMemorySlot(int value) { m_memorySlot = value; }
    int getLimitPower() const { return m_limitPower; } ///< limits below 1 are none
    void setLimitPower(int value) { m_limitPower = value; }
    int getLimitPulse() const { return m_limitPulse; }
    void setLimitPulse(int value) { m_limitPulse = value; }
    int getLimitSpeed() const { return m_limitSpeed; }
    void setLimitSpeed(int value) { m_limitSpeed = value; }
    int getMinLimitPower() const { return m_minLimitPower; }
    void setMinLimitPower(int value) { m_minLimitPower = value; }
    bool isRealisticCalculation() const { return m_realisticCalculation; }
    void setRealisticCalculation(bool value) { m_realisticCalculation = value; }
    int getPowerFactor() const { return m_powerFactor; }
    void setPowerFactor(int value) { m_powerFactor = value; }
    bool isEnableGradeFromPitchCross() const { return m_enableGradeFromPitchCross; }
    void setEnableGradeFromPitchCross(bool value) { m_enableGradeFromPitchCross = value; }

private:
    // Has access to the private fields, among them the ID and the digest, which have no setter for
    // the plain value.
    friend struct RecordColumns;

    // Positive once the user is stored or loaded; remove() sets it back to -1.
    int m_id = -1;
    // Also becomes -1 in the table when the group is deleted. An object loaded earlier still has
    // the old ID and would write it back with save().
    int m_groupId = -1;
    QString m_password; ///< its digest
    QString m_name;
    QString m_firstName;
    QDate m_birthday;
    int m_gender = 1;
    double m_height = 0;
    double m_weight = 0;
    QString m_street;
    QString m_city;
    QString m_customName1;
    QString m_customValue1;
    QString m_customName2;
    QString m_customValue2;
    QString m_customName3;
    QString m_customValue3;
    QString m_customName4;
    QString m_customValue4;
    // Has to be 0 or 1, as the setter checks nothing and the conversions give 0 for other values.
    int m_routeUnit = 0;
    int m_energyUnit = 0;
    // The table User has separate columns for its name, size and style.
    QFont m_font;
    QString m_exportDir;
    QString m_folderName;
    int m_memorySlot = 0;
    // All limits start at 0 and thus switched off.
    int m_limitPower = 0;
    int m_limitPulse = 0;
    int m_limitSpeed = 0;
    int m_minLimitPower = 0;
    bool m_realisticCalculation = false;
    int m_powerFactor = 20;
    bool m_enableGradeFromPitchCross = true;
};
