#include "training/plugin/FrameRows.h"

#include <QWidget>
#include <algorithm>

namespace {

constexpr int reach = 50;    ///< pixels within which a dragged frame counts as being there
constexpr int tolerance = 5; ///< pixels within which a width counts as being at its limit

struct RowMeasure
{
    int height = 0, minimum = 0, maximum = 0;
    bool hasStatus = false, hasAnchor = false;

    void keepMinimum() { height = std::max(height, minimum); }
    void keepMaximum() { height = std::min(height, maximum); }
    void keepLimits() { height = std::max(std::min(height, maximum), minimum); }
};
using Measures = std::array<RowMeasure, 3>;

RowMeasure measure(const FrameRows::Row &row, const QWidget *status, const QWidget *anchor)
{
    RowMeasure m;
    for (const QWidget *frame : row) {
        if (frame == status)
            m.minimum = frame->height(), m.hasStatus = true;
        else if (!m.hasStatus)
            m.minimum = std::max(m.minimum, frame->minimumHeight());

        if (frame == anchor)
            m.height = frame->height(), m.hasAnchor = true;
        else if (!m.hasAnchor)
            m.height = std::max(m.height, frame->height());
    }
    return m;
}

/// Gives \a row what the two others leave.
void takeRest(RowMeasure &row, const Measures &all, int total)
{
    row.height += total - all[0].height - all[1].height - all[2].height;
}

void makeRoomForAnchor(Measures &all, int total)
{
    auto &[top, middle, bottom] = all;
    if (top.hasAnchor) {
        middle.keepMinimum();
        if (top.hasStatus)
            middle.keepMaximum();
        else
            top.keepLimits();
        takeRest(top.hasStatus || middle.hasStatus ? bottom : middle, all, total);
    } else if (middle.hasAnchor) {
        top.keepMinimum();
        if (middle.hasStatus)
            top.keepMaximum();
        else
            middle.keepLimits();
        takeRest(top.hasStatus || middle.hasStatus ? bottom : top, all, total);
    } else {
        top.keepMinimum();
        if (!bottom.hasStatus)
            bottom.keepLimits();
        takeRest(top.hasStatus || bottom.hasStatus ? middle : top, all, total);
    }
}

/// The two rows beside the status row keep their proportion.
void shareInProportion(Measures &all, int total)
{
    const auto status = std::find_if(all.begin(), all.end(), [](auto &m) { return m.hasStatus; });
    if (status == all.end())
        return takeRest(all[0], all, total);

    RowMeasure &upper = all[status == all.begin() ? 1 : 0];
    RowMeasure &lower = all[status == all.begin() + 2 ? 1 : 2];
    if (upper.height + lower.height <= 0)
        return;
    upper.height = upper.height * (total - status->height) / (upper.height + lower.height);
    upper.keepLimits();
    takeRest(lower, all, total);
}

bool hasFixedWidth(const QWidget *frame)
{
    return frame->width() <= frame->minimumWidth() + tolerance
           && frame->width() >= frame->maximumWidth() - tolerance;
}

bool isWithinLimits(const QWidget *frame)
{
    return frame->width() >= frame->minimumWidth() + tolerance
           && frame->width() <= frame->maximumWidth() - tolerance;
}

bool isBetween(int low, int value, int high)
{
    return low < value && value < high;
}

bool isLevelWith(const QWidget *frame, int y)
{
    return isBetween(frame->y(), y, frame->y() + frame->height());
}

} // namespace

int FrameRows::minimumHeight(const QWidget *status) const
{
    int sum = 0;
    for (const Row &row : rows)
        sum += measure(row, status, nullptr).minimum;
    return sum;
}

void FrameRows::arrange(const QWidget *status, const QWidget *anchor) const
{
    if (rows[0].isEmpty())
        return;

    const int total = m_area->height();
    Measures all;
    for (size_t i = 0; i < all.size(); ++i)
        all[i] = measure(rows[i], status, anchor);
    for (RowMeasure &m : all)
        m.maximum = total - (minimumHeight(status) - m.minimum);

    if (std::any_of(all.begin(), all.end(), [](auto &m) { return m.hasAnchor; }))
        makeRoomForAnchor(all, total);
    else
        shareInProportion(all, total);

    int top = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        // Where the rows don't all fit, as with ten riders on a small screen, the values come
        // first.
        if (all[i].hasStatus && top + all[i].height > total) {
            top = std::max(0, total - all[i].height);
            rows[i].first()->raise();
        }
        arrangeRow(rows[i], top, all[i].height, anchor);
        top += all[i].height;
    }
}

void FrameRows::arrangeRow(const Row &row, int top, int height, const QWidget *anchor) const
{
    int room = m_area->width(), flexible = 0;
    for (const QWidget *frame : row) {
        if (hasFixedWidth(frame))
            room -= frame->width();
        else
            flexible += frame->width();
    }
    // A frame at its limit stays there, unless no other could fill the row.
    const bool mustAllStretch = std::none_of(row.begin(), row.end(), isWithinLimits);

    int x = 0;
    for (QWidget *frame : row) {
        if (frame != anchor) {
            const bool stretches =
                isWithinLimits(frame) || (mustAllStretch && flexible > 0 && !hasFixedWidth(frame));
            const int width = stretches ? frame->width() * room / flexible : frame->width();
            frame->setGeometry(x, top, width, height); // which keeps the frame's limits
        }
        x += frame->width();
    }
}

void FrameRows::dropStatus(QWidget *status, int y)
{
    const auto own = std::find_if(rows.begin(), rows.end(),
                                  [&](const Row &row) { return row.startsWith(status); });
    if (own == rows.end())
        return;

    auto &[top, middle, bottom] = rows;
    const auto touchesTopOf = [&](const Row &row) {
        return !row.isEmpty()
               && isBetween(row[0]->y() - reach - status->height(), y, row[0]->y() + reach);
    };
    if (y < reach)
        own->swap(top);
    else if (y > m_area->height() - status->height() - reach)
        own->swap(bottom.isEmpty() ? middle : bottom);
    else if ((&*own == &top && touchesTopOf(bottom)) || (&*own == &bottom && touchesTopOf(middle)))
        own->swap(middle);
}

bool FrameRows::dropWithinRow(Row &row, QWidget *frame, const QPoint &position) const
{
    const bool isAtRightEnd = position.x() > m_area->width() - frame->width() - reach;
    for (int i = 0; i < row.size(); ++i) {
        if (row[i] == frame || !isLevelWith(row[i], position.y()))
            continue;
        const bool takesItsPlace = std::abs(position.x() - row[i]->x()) < reach;
        if (takesItsPlace || isAtRightEnd) {
            row.move(row.indexOf(frame), takesItsPlace ? i : row.size() - 1);
            return true;
        }
    }
    return false;
}

void FrameRows::drop(QWidget *frame, const QPoint &position, int pointerX, const QWidget *status,
                     const QWidget *bars)
{
    const auto holds = [](const Row &row, const QWidget *wanted) {
        return std::find(row.begin(), row.end(), wanted) != row.end();
    };
    const auto own =
        std::find_if(rows.begin(), rows.end(), [&](const Row &row) { return holds(row, frame); });
    if (own == rows.end() || dropWithinRow(*own, frame, position))
        return;

    const auto target = std::find_if(rows.begin(), rows.end(), [&](const Row &row) {
        if (row.isEmpty() || holds(row, frame) || holds(row, status))
            return false;
        return &row == &rows[0] ? position.y() < row[0]->height()
                                : isLevelWith(row[0], position.y());
    });
    if (target == rows.end())
        return;
    const auto hit = std::find_if(target->begin(), target->end(), [&](const QWidget *other) {
        return isBetween(other->x(), pointerX, other->x() + other->width());
    });
    if (hit == target->end())
        return;

    own->removeOne(frame);
    if (own->isEmpty() || (own->size() == 1 && own->first() == bars))
        own->append(std::exchange(*hit, frame));
    else
        target->insert(hit, frame);
}
