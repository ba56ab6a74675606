/*
 * Turns a window layout into one database row per window and back. Programs and map courses are
 * kept apart by the view mode, and storing and loading must use the same one.
 */
#include "training/windows/main/StoredLayouts.h"

#include "training/database/SLUserDB.h"
#include "training/database/SLUserView.h"

#include <set>

namespace {

int viewModeOf(bool isMapCourse)
{
    return isMapCourse ? 2 : 1;
}

// A multiset, so two windows of the same type count twice, while their places don't matter.
std::multiset<int> windowsOf(const SLWindowLayout &layout)
{
    std::multiset<int> types;
    for (int line = 0; line < SLWindowLayout::lineCount; ++line) {
        for (const SLWindowLayout::LineElement &element : layout.getLine(line))
            types.insert(element.type);
    }
    return types;
}

double asShare(double value)
{
    return qBound(0.0, value, 1.0);
}

} // namespace

bool storeLayout(const SLWindowLayout &layout, int owner, bool isMapCourse)
{
    std::vector<SLUserView> views;
    for (int line = 0; line < SLWindowLayout::lineCount; ++line) {
        int column = 0;
        for (const SLWindowLayout::LineElement &element : layout.getLine(line)) {
            SLUserView &view = views.emplace_back();
            view.setLineNum(line);
            view.setLineHeight(layout.getRowHeight(line));
            view.setColNum(column++);
            view.setColWidth(element.width);
            view.setElementType(element.type);
        }
    }
    return SLUserDB::instance()->saveUserViews(owner, viewModeOf(isMapCourse), views);
}

std::optional<SLWindowLayout> loadLayout(const SLWindowLayout &present, int owner, bool isMapCourse)
{
    SLWindowLayout layout;
    for (const auto &view : SLUserDB::instance()->getUserViews(owner, viewModeOf(isMapCourse))) {
        const int line = view.getLineNum();
        // Checked before the line is used as an index; a single bad row discards the whole layout.
        if (line < 0 || line >= SLWindowLayout::lineCount)
            return std::nullopt;
        // Shares are forced into 0 to 1: a stored 1.7 becomes 1. Columns come out in the order of
        // the rows returned.
        layout.setRowHeight(line, asShare(view.getLineHeight()));
        layout.append(line, {asShare(view.getColWidth()), view.getElementType()});
    }
    // Also catches an owner with nothing stored, whose first line is then empty.
    if (layout.getLine(0).empty() || windowsOf(layout) != windowsOf(present))
        return std::nullopt;
    return layout;
}
