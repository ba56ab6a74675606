// The part of the proxy that knows the module's windows: start, end and what lies between.
#include "training/plugin/ApplicationProxy.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/CourseHeader.h"
#include "training/courses/SLPath.h"
#include "training/plugin/ApplicationKeyFilter.h"
#include "training/plugin/KeyMapper.h"
#include "training/plugin/SLAutomaticLogout.h"
#include "training/plugin/SLWindowManager.h"
#include "training/plugin/WidgetMoveFilter.h"
#include "training/windows/main/WinVelmontMain.h"

#include <QApplication>
#include <QMoveEvent>
#include <QResizeEvent>

namespace {

/// Null for no window and for one without a frame.
WidgetMoveFilter *watchFrame(const QWidget *window, SLWindowManager *manager,
                             void (SLWindowManager::*moved)(QMoveEvent *),
                             void (SLWindowManager::*resized)(QResizeEvent *))
{
    if (!window || window->isWindow())
        return nullptr;
    auto *filter = new WidgetMoveFilter(window->parentWidget());
    QObject::connect(filter, qOverload<QMoveEvent *>(&WidgetMoveFilter::moved), manager, moved);
    QObject::connect(filter, qOverload<QResizeEvent *>(&WidgetMoveFilter::resized), manager,
                     resized);
    return filter;
}

} // namespace

void ApplicationProxy::execute()
{
    if (m_isRunning)
        return;
    m_isRunning = true;

    if (!m_mainWindow)
        m_mainWindow = new WinVelmontMain;
    m_keyFilter = new ApplicationKeyFilter(m_application);
    m_automaticLogout = std::make_unique<SLAutomaticLogout>();
    connectKeys();
    m_mainWindow->showModule();
}

void ApplicationProxy::connectKeys()
{
    using Filter = ApplicationKeyFilter;
    const KeyMapper *mapper = KeyMapper::instance();
    QObject::connect(m_keyFilter, &Filter::leftPressed, mapper, &KeyMapper::button1Pressed);
    QObject::connect(m_keyFilter, &Filter::upPressed, mapper, &KeyMapper::button2Pressed);
    QObject::connect(m_keyFilter, &Filter::rightPressed, mapper, &KeyMapper::button3Pressed);
    QObject::connect(m_keyFilter, &Filter::downPressed, mapper, &KeyMapper::button4Pressed);

    using Control = SLTrainingControl;
    const std::pair<void (Filter::*)(bool), void (Control::*)(bool)> keys[] = {
        {&Filter::spacePressed, &Control::keySpace},
        {&Filter::plusPressed, &Control::keyPlus},
        {&Filter::minusPressed, &Control::keyMinus},
        {&Filter::pageUpPressed, &Control::keyPageUp},
        {&Filter::pageDownPressed, &Control::keyPageDown},
        {&Filter::escPressed, &Control::keyEsc},
        {&Filter::cPressed, &Control::keyC},
    };
    for (const auto &[signal, slot] : keys)
        QObject::connect(m_keyFilter, signal, Control::instance(), slot);
}

void ApplicationProxy::shutdown()
{
    if (!m_isRunning)
        return;
    m_isRunning = false;

    if (m_callbacks.close)
        m_callbacks.close();
    m_mainWindow->close();
    delete m_keyFilter;
    m_automaticLogout.reset();
    m_replacedHeaders.clear();
}

ApplicationKeyFilter *ApplicationProxy::getKeyFilter() const
{
    return m_keyFilter;
}

void ApplicationProxy::setAutoLogoutActive(bool on)
{
    if (m_automaticLogout)
        m_automaticLogout->setActive(on);
}

void ApplicationProxy::installWin2DMoveFilter()
{
    removeWin2DMoveFilter();
    m_moveFilter2D = watchFrame(m_window2D, m_mainWindow->getWindowManager(),
                                &SLWindowManager::win2DMoved, &SLWindowManager::win2DResized);
}

void ApplicationProxy::installWin3DMoveFilter()
{
    removeWin3DMoveFilter();
    m_moveFilter3D = watchFrame(m_window3D, m_mainWindow->getWindowManager(),
                                &SLWindowManager::win3DMoved, &SLWindowManager::win3DResized);
}

void ApplicationProxy::removeWin2DMoveFilter()
{
    delete m_moveFilter2D;
}

void ApplicationProxy::removeWin3DMoveFilter()
{
    delete m_moveFilter3D;
}

void ApplicationProxy::openProfile(const std::vector<SLPath *> &paths)
{
    // A view that is still open shows the former paths until it has been given the new ones.
    const auto former = std::exchange(m_profilePaths, {});
    for (SLPath *path : paths)
        m_profilePaths.emplace_back(path);

    if (m_callbacks.openProfile)
        m_callbacks.openProfile(paths, m_mainWindow);
    else
        profileClosed();
}

void ApplicationProxy::profileClosed()
{
    m_profilePaths.clear();
    if (m_mainWindow)
        m_mainWindow->slotProfileClosed();
}
