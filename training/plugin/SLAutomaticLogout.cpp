/*
 * Counts idle seconds down and logs the user out when none are left. Input events from the key
 * filter and the panel lead to restart(), which refills m_remaining, while a timer lowers it once
 * a second as long as the logout is active, enabled in the settings and the application is
 * running.
 */
#include "training/plugin/SLAutomaticLogout.h"

#include "training/courses/SLConfig.h"
#include "training/plugin/ApplicationKeyFilter.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/KeyMapper.h"
#include "training/windows/main/WinVelmontDeviceStatus.h"
#include "training/windows/main/WinVelmontMain.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QWheelEvent>

namespace {

constexpr int warningSeconds = 30;

void showCountdown(bool show, int seconds)
{
    if (const WinVelmontMain *mainWindow = ApplicationProxy::instance()->getMainWindow())
        mainWindow->getDeviceStatus()->setAutoLogoutCountdown(show, seconds);
}

} // namespace

SLAutomaticLogout::SLAutomaticLogout()
{
    using Self = SLAutomaticLogout;
    connect(&m_timer, &QTimer::timeout, this, qOverload<>(&Self::timerEvent));
    if (const ApplicationKeyFilter *filter = ApplicationProxy::instance()->getKeyFilter()) {
        connect(filter, &ApplicationKeyFilter::keyEvent, this, &Self::keyEvent);
        connect(filter, &ApplicationKeyFilter::mouseEvent, this, &Self::mouseEvent);
        connect(filter, &ApplicationKeyFilter::wheelEvent, this, &Self::wheelEvent);
    }
    connect(KeyMapper::instance(), &KeyMapper::panelEvent, this, &Self::panelEvent);
    m_timer.start(1000);
}

void SLAutomaticLogout::setActive(bool on)
{
    // A training that stands says "on" twenty times a second.
    if (on == m_isActive)
        return;
    m_isActive = on;
    restart();
}

void SLAutomaticLogout::restart()
{
    // The setting is in minutes: 5 gives 300 seconds. The product is formed in 64 bits and capped,
    // so that a huge setting cannot overflow the int.
    m_remaining = int(std::min<qint64>(SLConfig::instance()->autoLogoutTime * 60LL, INT_MAX));
    showCountdown(false, 0);
}

void SLAutomaticLogout::timerEvent()
{
    const ApplicationProxy *proxy = ApplicationProxy::instance();
    // The count only pauses here and goes on from the same value.
    if (!m_isActive || !SLConfig::instance()->autoLogout || !proxy->isRunning())
        return;

    // At 30 nothing shows yet; 29 hides the countdown, 28 shows it, and so on, which makes it
    // blink.
    if (--m_remaining <= 0)
        proxy->getMainWindow()->slotLogout(); // which saves his training
    else if (m_remaining < warningSeconds)
        showCountdown(m_remaining % 2 == 0, m_remaining);
}
