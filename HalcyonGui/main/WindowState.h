#pragma once

#include <QRect>

class QWidget;
class XML_File;

/// Place and show state of a window, as layout files hold them.
struct WindowState
{
    /// Client area in the parent's coordinates, when neither maximised nor minimised. Empty: none
    /// is stored.
    QRect place;
    bool isVisible = true;
    bool isMaximized = false;
    bool isMinimized = false;

    /// A frame in a workspace has to be watched from the start, or of() does not know its place.
    static void watchFrame(QWidget *frame);
    static WindowState of(const QWidget *window);
    static WindowState read(XML_File &element);
    void write(XML_File &element) const;

    void applyPlace(QWidget *window) const;
    void applyShowState(QWidget *window) const;
};
