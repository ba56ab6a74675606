/*
 * Draws the four panel buttons, with signs looked up by hint code. Hints, pressed states and
 * rectangles are all indexed by the same position, so their orders must agree. Signals from
 * m_monitor set the pressed states, setHint() and setRed() the rest, and each asks for a repaint.
 */
#include "training/windows/main/KeyPicture.h"

#include "training/plugin/KeyMapper.h"

#include <QPainter>
#include <map>

namespace {

// In the order left, right, up, down. With the half pixel added in paintEvent(), the right field
// ends at 129.5 and the lower one at 36.5, just inside the fixed size of 130 by 37.
const QRect fields[] = {{0, 8, 40, 20}, {89, 8, 40, 20}, {43, 0, 43, 17}, {43, 19, 43, 17}};

/// Lines around the middle of a field.
using Sign = std::vector<QVector<QPoint>>;

// Built once, at the first call. Y grows downwards, so the tip of Up is at -3. A closed outline
// repeats its first point, since polylines don't close themselves.
const std::map<int, Sign> &signs()
{
    static const QVector<QPoint> camera{{3, -2}, {3, -4}, {-6, -4}, {-6, 4}, {3, 4},
                                        {3, 2},  {7, 4},  {7, -4},  {3, -2}};
    static const QVector<QPoint> slope{{-11, 4}, {2, -4}, {2, 4}, {-11, 4}};
    static const std::map<int, Sign> table{
        {KeyHint::Back,
         {{{-2, -5}, {-6, -2}, {-2, 1}}, {{-6, -2}, {4, -2}, {6, 1}, {4, 4}, {0, 4}}}},
        {KeyHint::Menu, {{{-6, -4}, {6, -4}}, {{-6, 0}, {6, 0}}, {{-6, 4}, {6, 4}}}},
        {KeyHint::Plus, {{{-5, 0}, {5, 0}}, {{0, -5}, {0, 5}}}},
        {KeyHint::Minus, {{{-5, 0}, {5, 0}}}},
        {KeyHint::Apply, {{{-6, 0}, {-2, 4}, {6, -4}}}},
        {KeyHint::Up, {{{-6, 3}, {0, -3}, {6, 3}}}},
        {KeyHint::Down, {{{-6, -3}, {0, 3}, {6, -3}}}},
        {KeyHint::NarrowerWindow, {{{-8, -4}, {-3, 0}, {-8, 4}}, {{8, -4}, {3, 0}, {8, 4}}}},
        {KeyHint::WiderWindow, {{{-4, -4}, {-9, 0}, {-4, 4}}, {{4, -4}, {9, 0}, {4, 4}}}},
        {KeyHint::InclineUp, {slope, {{6, 0}, {12, 0}}, {{9, -3}, {9, 3}}}},
        {KeyHint::InclineDown, {slope, {{6, 0}, {12, 0}}}},
        {KeyHint::PreviousCamera, {camera, {{-11, -4}, {-15, 0}, {-11, 4}}}},
        {KeyHint::NextCamera, {camera, {{11, -4}, {15, 0}, {11, 4}}}},
    };
    return table;
}

} // namespace

KeyPicture::KeyPicture(QWidget *parent) : QWidget(parent)
{
    setFixedSize(130, 37);
    using Keys = KeyMapperExecuter;
    // Captured by value, so each handler keeps its own number. The list runs 1, 3, 2, 4 because
    // button 3 is on the right (position 1) and button 2 on top (position 2).
    int position = 0;
    for (auto button : {&Keys::onButton1, &Keys::onButton3, &Keys::onButton2, &Keys::onButton4}) {
        connect(&m_monitor, button, this, [this, position](bool press) {
            m_isPressed[position] = press;
            update();
        });
        ++position;
    }
    KeyMapper::instance()->setMonitor(&m_monitor);
}

void KeyPicture::setHint(int position, int code)
{
    // The cast turns a negative position into a huge one, so one comparison covers both ends.
    if (size_t(position) < m_hints.size() && std::exchange(m_hints[position], code) != code)
        update();
}

void KeyPicture::setRed(bool on)
{
    if (std::exchange(m_isRed, on) == on)
        return;
    m_isPressed = {}; // the release of an arrow key may not come any more
    update();
}

void KeyPicture::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QColor face = m_isRed ? QColor(0xdc, 0x4a, 0x26) : palette().window().color();
    const QColor ink = m_isRed ? QColor(Qt::white) : palette().windowText().color();

    for (size_t i = 0; i < m_hints.size(); ++i) {
        // The half pixel puts the thin outline on pixel centres, which keeps it sharp despite
        // antialiasing.
        const QRectF field = QRectF(fields[i]).translated(0.5, 0.5);
        // Undoes the translation that the previous button's sign has left.
        painter.resetTransform();
        painter.setPen(Qt::black);
        painter.setBrush(m_isPressed[i] ? face.darker(130) : face);
        painter.drawRoundedRect(field, 3, 3);

        // A code without a sign leaves the button blank.
        const auto sign = signs().find(m_hints[i]);
        if (sign == signs().end())
            continue;
        // The bool counts as 0 or 1: a pressed button's sign moves one pixel right and down.
        painter.translate(field.center() + QPointF(1, 1) * m_isPressed[i]);
        painter.setPen(QPen(ink, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        for (const QVector<QPoint> &line : sign->second)
            painter.drawPolyline(line);
    }
}
