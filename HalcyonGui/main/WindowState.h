#pragma once

#include <QRect>

class QWidget;
class XML_File;

/// Place and show state of a window, as layout files hold them.
struct WindowState
{
    /// Client area in the parent's coordinates, when neither maximised nor minimised. Empty: none
    /// is stored. The toolkit knows it of top-level windows only.
    QRect place;
    bool isVisible = true;
    bool isMaximized = false;
    bool isMinimized = false;

    static bool isNormal(Qt::WindowStates state); ///< neither minimised nor maximised
    static WindowState of(const QWidget *window);
    static WindowState read(XML_File &element);
    void write(XML_File &element) const;

    void applyPlace(QWidget *window) const;
    void applyShowState(QWidget *window) const;
};
