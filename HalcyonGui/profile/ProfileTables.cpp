/*
 * Turns the samples of a profile into a text table or a sheet, both built from the same rounded
 * rows so that they agree.
 */
#include "HalcyonGui/profile/ProfileTables.h"

namespace {

struct Row
{
    int distance, height;
    int linePoint = -1;
};

std::vector<Row> rowsOf(const HeightProfile &profile)
{
    std::vector<Row> rows;
    // Adding 0.5 before the cut rounds values from zero up to the nearest metre: 12.6 becomes 13.
    for (int i = 0; i < profile.sampleCount(); ++i)
        rows.push_back({int(profile.distances[i] + 0.5), int(profile.heights[i] + 0.5)});
    // Each entry is the sample index of one line point. If two points share a sample, the later
    // number stays.
    for (size_t point = 0; point < profile.markIndices.size(); ++point)
        rows[profile.markIndices[point]].linePoint = int(point);
    return rows;
}

} // namespace

QString ProfileTables::toText(const HeightProfile &profile)
{
    QString text =
        tr("Streckenlänge (m)") + '\t' + tr("Höhewerte (m)") + '\t' + tr("Markierung") + '\n';
    for (const Row &row : rowsOf(profile)) {
        text += QString::asprintf("%d\t\t%d\t\t", row.distance, row.height);
        if (row.linePoint >= 0)
            text += "* " + QString::number(row.linePoint);
        text += '\n';
    }
    return text;
}

Sheet ProfileTables::toSheet(const HeightProfile &profile)
{
    Sheet sheet{
        tr("Hoehenprofil"), {tr("Streckenlaenge"), tr("Hoehenwerte"), tr("Markierung")}, {}};
    for (const Row &row : rowsOf(profile)) {
        // Points count from 0, so only a negative number means no line point.
        const QString mark = row.linePoint < 0 ? " " : QString::number(row.linePoint) + ':';
        sheet.rows.push_back({double(row.distance), double(row.height), mark});
    }
    return sheet;
}
