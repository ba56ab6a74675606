#pragma once

#include <QEvent>

/// A key of a device's panel went down, is still held or came up.
class CustomEventKeyPanel : public QEvent
{
public:
    static constexpr Type eventType = Type(1100);

    CustomEventKeyPanel(int handle, int key, bool pressed, bool firstPress)
        : QEvent(eventType), handle(handle), key(key), pressed(pressed), firstPress(firstPress)
    {
    }

    int handle;
    int key; ///< 1 to 4, as the panel counts them
    bool pressed;
    bool firstPress;
};
