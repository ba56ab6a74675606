#pragma once

#include <QCoreApplication>
#include <QImage>

class Camera;
class Path;
class QWidget;

/// Writes a line into the tour folder of the training software: two height profiles, a picture of
/// the 3D view and the line's way through that picture. It asks for the name and tells of failures.
class TourExport
{
    Q_DECLARE_TR_FUNCTIONS(WinObject)

public:
    /// The install value without a name under this key is the folder of the training software.
    static constexpr char installKey[] = "SOFTWARE\\VELMONT\\STRIDELINE2_INSTALL";

    explicit TourExport(QWidget *window) : m_window(window) {}
    void run(const Path &line) const;

private:
    QString findTourFolder() const; ///< empty, after a message, when there is none
    void writeFiles(const Path &line, const QString &stem) const;
    QImage renderViewImage(const Camera &camera) const; ///< null after a message

    QWidget *m_window;
};
