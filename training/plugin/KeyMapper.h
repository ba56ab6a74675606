#pragma once

#include "training/plugin/KeyMapperExecuter.h"

#include <QObject>
#include <QPointer>

/// Routes the four buttons of the devices' panels (1 left, 2 up, 3 right, 4 down) to the executer
/// that is current. The arrow keys come with the handle 0. GUI thread only.
class KeyMapper : public QObject
{
    Q_OBJECT

public:
    static KeyMapper *instance();

    /// Whether the arrow keys count as buttons; at first they do not.
    void setKeyboardActive(bool on) { m_isKeyboardActive = on; }

    KeyMapperExecuter *getCurrent() const { return m_current; }
    /// Also shows its hints, or none, on the device status panel.
    void setCurrent(KeyMapperExecuter *executer);
    /// Gets every button before the current executer does.
    void setMonitor(KeyMapperExecuter *executer) { m_monitor = executer; }

signals:
    void panelEvent(KeyMapperExecuter *keyExec);

public slots:
    void button1Pressed(bool press, int handle) { route(1, press, handle); }
    void button2Pressed(bool press, int handle) { route(2, press, handle); }
    void button3Pressed(bool press, int handle) { route(3, press, handle); }
    void button4Pressed(bool press, int handle) { route(4, press, handle); }

private:
    KeyMapper() = default;
    void route(int button, bool press, int handle);

    bool m_isKeyboardActive = false;
    QPointer<KeyMapperExecuter> m_current, m_monitor;
};
