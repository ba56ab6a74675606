#pragma once

#include <QRect>

class QWidget;
class XML_File;

/// Place and show state of a window, as layout files hold them.
struct WindowState
{
    QRect place; ///< client area in the parent's coordinates; empty: none is stored
    bool isVisible = true;
    bool isMaximized = false;
    bool isMinimized = false;

    static WindowState of(const QWidget *window);
    static WindowState read(XML_File &element);
    void write(XML_File &element) const;

    void applyPlace(QWidget *window) const;
    void applyShowState(QWidget *window) const;
};
