#include "integration/profile/WinProfile.h"

#include "platform/QtPaths.h"

#include <QInputDialog>

namespace {

QString speedFile()
{
    return resolvePath(QStringLiteral("SpeedProfiles.xml"));
}

} // namespace

void WinProfile::loadSpeedProfiles()
{
    m_speeds.load(speedFile());
    m_savedSpeeds = m_speeds;
    combo_Profile->clear();
    combo_Profile->addItem("-");
    for (const SpeedProfile &profile : m_speeds.speedProfiles)
        combo_Profile->addItem(profile.name);
    slotSelectProfil();
}

void WinProfile::saveSpeedProfiles()
{
    if (m_speeds.save(speedFile()))
        m_savedSpeeds = m_speeds;
    else if (!(m_speeds == m_savedSpeeds))
        warn(tr("Die Geschwindigkeitsprofile konnten nicht gespeichert werden!"));
}

void WinProfile::showSpeeds()
{
    const AssumedSpeeds &speeds = m_speeds.assumedSpeeds;
    edit_ebene->setText(speedText(speeds.speed0, m_axes.paceMode));
    edit_5steig->setText(speedText(speeds.speed5, m_axes.paceMode));
    edit_10steig->setText(speedText(speeds.speed10, m_axes.paceMode));
    edit_5fall->setText(speedText(speeds.speedM5, m_axes.paceMode));
    edit_10fall->setText(speedText(speeds.speedM10, m_axes.paceMode));
    for (QLabel *unit :
         {textSpeedScale1, textSpeedScale2, textSpeedScale3, textSpeedScale4, textSpeedScale5})
        unit->setText(m_axes.paceMode ? tr("Min/Km") : tr("Km/h"));
}

void WinProfile::takeSpeed(const QLineEdit &field, double &speed)
{
    speed = parseSpeed(field.text(), m_axes.paceMode).value_or(speed);
    showSpeeds();
}

void WinProfile::slotSpeedEbeneIn()
{
    takeSpeed(*edit_ebene, m_speeds.assumedSpeeds.speed0);
}

void WinProfile::slotSpeedSteig5In()
{
    takeSpeed(*edit_5steig, m_speeds.assumedSpeeds.speed5);
}

void WinProfile::slotSpeedSteig10In()
{
    takeSpeed(*edit_10steig, m_speeds.assumedSpeeds.speed10);
}

void WinProfile::slotSpeedFall5In()
{
    takeSpeed(*edit_5fall, m_speeds.assumedSpeeds.speedM5);
}

void WinProfile::slotSpeedFall10In()
{
    takeSpeed(*edit_10fall, m_speeds.assumedSpeeds.speedM10);
}

int WinProfile::selectedSpeedProfile() const
{
    return combo_Profile->currentIndex() - 1;
}

void WinProfile::slotSelectProfil()
{
    const int index = selectedSpeedProfile();
    buttonChangeProfile->setEnabled(index >= 0);
    buttonDelProfile->setEnabled(index >= 0);
    if (index >= 0)
        m_speeds.assumedSpeeds = m_speeds.speedProfiles[index];
    showSpeeds();
}

void WinProfile::slotNewProfile()
{
    const QString name = QInputDialog::getText(
        this, tr("Ein neues Geschwindigkeitsprofil anlegen"),
        tr("Bitte geben Sie einen Namen für das Geschwindigkeitsprofil ein:"));
    if (!m_speeds.add({name, m_speeds.assumedSpeeds}))
        return;
    combo_Profile->addItem(name);
    combo_Profile->setCurrentIndex(combo_Profile->count() - 1);
}

void WinProfile::slotChangeProfile()
{
    const int index = selectedSpeedProfile();
    if (index < 0)
        return;
    SpeedProfile &profile = m_speeds.speedProfiles[index];
    profile = {profile.name, m_speeds.assumedSpeeds};
}

void WinProfile::slotDelProfile()
{
    const int index = selectedSpeedProfile();
    if (index < 0)
        return;
    m_speeds.speedProfiles.erase(m_speeds.speedProfiles.begin() + index);
    combo_Profile->removeItem(index + 1);
}
