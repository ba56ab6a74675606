#pragma once

#include "base/shapes/BBox2D.h"

#include <QString>
#include <QTemporaryDir>

/// The working folder of a small installation: two 2D and two 3D data sets, "West" and "Ost", side
/// by side with an overlap. The ground rises by 5 cm a metre to the east. While it exists the
/// installation object answers from it and the working folder is this one.
class TestInstallation
{
public:
    explicit TestInstallation(int edition = 8);
    ~TestInstallation();

    static constexpr double size = 8192; ///< metres, of each data set
    /// 0 is "West", 1 is "Ost".
    BBox2D box(int dataSet) const;
    double heightAt(double x) const { return 200 + 0.05 * (x - m_west); }
    QString filePath(const QString &name) const { return m_dir.filePath(name); }

private:
    void writeMap(int dataSet) const;
    void writeTerrain(int dataSet) const;
    void writeDataSets() const;

    QTemporaryDir m_dir;
    QString m_folderBefore;
    double m_west;
};
