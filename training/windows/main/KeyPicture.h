#pragma once

#include "training/plugin/KeyMapperExecuter.h"

#include <QWidget>

/// The four panel buttons as a cross, each with the sign of what it does. One that is held down on
/// a device is drawn sunken. Positions: 0 left, 1 right, 2 up, 3 down.
class KeyPicture : public QWidget
{
public:
    explicit KeyPicture(QWidget *parent);

    void setHint(int position, int code);
    int hint(int position) const { return m_hints.at(position); }
    void setRed(bool on);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    KeyMapperExecuter m_monitor;
    std::array<int, 4> m_hints{};
    std::array<bool, 4> m_isPressed{};
    bool m_isRed = false;
};
