#pragma once

#include <QIcon>
#include <QWidget>

class JpegHeightMap;

/// The values with which a line is printed in strips.
class Path2D : public QObject
{
public:
    /// A page shows \a pageWidth x \a pageHeight metres; its caption has \a textSize points.
    Path2D(QWidget *parent, const char *name, double pageWidth, double pageHeight, int textSize)
        : QObject(parent), m_pageWidth(pageWidth), m_pageHeight(pageHeight), m_textSize(textSize)
    {
        setObjectName(name);
    }

    double getPageWidth() const { return m_pageWidth; }
    double getPageHeight() const { return m_pageHeight; }
    int getTextSize() const { return m_textSize; }

    void setIcon(const QIcon &icon) { m_icon = icon; }
    const QIcon &getIcon() const { return m_icon; }
    void setHeightMap(JpegHeightMap *heightMap) { m_heightMap = heightMap; }
    JpegHeightMap *getHeightMap() const { return m_heightMap; }
    void setPathFolder(const QString &folder) { m_pathFolder = folder; }
    const QString &getPathFolder() const { return m_pathFolder; }
    void setRefresh(bool on) { m_refresh = on; }
    bool getRefresh() const { return m_refresh; }

private:
    double m_pageWidth, m_pageHeight;
    int m_textSize;
    QIcon m_icon;
    JpegHeightMap *m_heightMap = nullptr;
    QString m_pathFolder;
    bool m_refresh = false;
};
