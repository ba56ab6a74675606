/*
 * Shows one column of values: a header above one cell per rider, in a frame that can be dragged.
 * Setting a caption, value or text records the width needed in m_width and returns true when the
 * column has to grow; the labels get their new size only in fit(), which the caller runs
 * afterwards, also after setFont(). Colour and hiding are kept per cell and painted when they
 * change.
 */
#include "training/views/ValuePairs.h"

#include "training/plots/PlotPositionMarkerFilter.h"
#include "training/views/DragDropFrame.h"
#include "training/views/WinVelmontUserStatus.h"

#include <QGridLayout>
#include <QLabel>
#include <QLocale>
#include <QTime>
#include <algorithm>
#include <utility>

namespace {

constexpr int leastWidth = 62; ///< of the labels, which makes the frame 70 wide
constexpr int padding = 8;

QString toText(double value, int format)
{
    // Clamped first, because converting a double outside the range of int is undefined. The
    // fraction is cut off: 3725.9 seconds become 01:02:05.
    const int whole = int(std::clamp(value, -1e9, 1e9));
    switch (format) {
    case WinVelmontUserStatus::OneDecimal:
        return QLocale().toString(value, 'f', 1);
    case WinVelmontUserStatus::TwoDecimals:
        return QLocale().toString(value, 'f', 2);
    case WinVelmontUserStatus::Time:
        return QTime(0, 0).addSecs(whole).toString("hh:mm:ss");
    case WinVelmontUserStatus::Percent:
        return QString::number(whole) + " %";
    default:
        return QString::number(whole);
    }
}

QLabel *makeLabel(QWidget *frame)
{
    auto *label = new QLabel(frame);
    label->setTextFormat(Qt::PlainText);
    label->setAlignment(Qt::AlignCenter);
    label->setAutoFillBackground(true);
    return label;
}

void setColors(QLabel &label, const QColor &background, bool isHidden)
{
    // Starts from the frame's palette each time, so an invalid colour brings back the normal look.
    QPalette palette = label.parentWidget()->palette();
    if (background.isValid()) { // all of them are light
        palette.setColor(QPalette::Window, background);
        palette.setColor(QPalette::WindowText, Qt::black);
    }
    // Hidden text is drawn in the colour of its background; it stays in the label and keeps its
    // room.
    if (isHidden)
        palette.setBrush(QPalette::WindowText, palette.window());
    label.setPalette(palette);
}

} // namespace

ValuePairs::ValuePairs(QWidget *panel, int id, int format, int riderCount)
    : m_id(id), m_format(format), m_frame(std::make_unique<DragDropFrame>(panel, id)),
      m_header(makeLabel(m_frame.get())), m_cells(riderCount)
{
    auto *grid = new QGridLayout(m_frame.get());
    // With the frame's line of 2 this adds 4 on each side: 62 + 8 = 70.
    grid->setContentsMargins(2, 2, 2, 2);
    grid->setSpacing(0);
    // The frame follows the size of its labels, so fit() has to set only those.
    grid->setSizeConstraint(QLayout::SetFixedSize);
    grid->addWidget(m_header, 0, 1);
    for (int rider = 0; rider < riderCount; ++rider) {
        Cell &cell = m_cells[rider];
        cell.label = makeLabel(m_frame.get());
        // Row 0 is the header, so rider 0 stands in row 1. Column 0 is for the pictures and stays
        // empty in other columns.
        grid->addWidget(cell.label, rider + 1, 1);
        if (id == nameColumn) {
            cell.picture = makeLabel(m_frame.get());
            cell.picture->setScaledContents(true);
            cell.picture->setPixmap(riderPicture(rider));
            grid->addWidget(cell.picture, rider + 1, 0);
        }
    }
    m_frame->show();
}

ValuePairs::~ValuePairs() = default;

ValuePairs::Cell *ValuePairs::cell(int rider)
{
    // Null for a rider out of range; the setters then do nothing.
    return rider >= 0 && rider < int(m_cells.size()) ? &m_cells[rider] : nullptr;
}

// Texts

bool ValuePairs::setCaption(const QString &caption)
{
    if (caption == m_header->text())
        return false;
    m_header->setText(caption);
    return makeRoomFor(*m_header);
}

bool ValuePairs::setValue(double value, int rider)
{
    if (!cell(rider))
        return false;
    // A negative time would wrap to the evening before: -1 would read 23:59:59.
    cell(rider)->value = m_format == WinVelmontUserStatus::Time ? std::max(0.0, value) : value;
    // Without a format the number is only stored, and the text is left to setText().
    return m_format != WinVelmontUserStatus::NoValue
           && setText(toText(cell(rider)->value, m_format), rider);
}

bool ValuePairs::setText(const QString &text, int rider)
{
    if (!cell(rider) || text == cell(rider)->label->text())
        return false;
    cell(rider)->label->setText(text);
    return makeRoomFor(*cell(rider)->label);
}

QString ValuePairs::caption() const
{
    return m_header->text();
}

QString ValuePairs::firstText() const
{
    return m_cells.front().label->text();
}

// Colours

void ValuePairs::setHeaderColor(const QColor &color)
{
    setColors(*m_header, color, false);
}

void ValuePairs::setCellColor(const QColor &color, int rider)
{
    // The exchange stores the new colour and gives the old one, so an unchanged colour costs no
    // repaint.
    if (cell(rider) && std::exchange(cell(rider)->color, color) != color)
        paint(*cell(rider));
}

void ValuePairs::setCellHidden(bool hidden, int rider)
{
    if (cell(rider) && std::exchange(cell(rider)->isHidden, hidden) != hidden)
        paint(*cell(rider));
}

void ValuePairs::paint(const Cell &cell)
{
    setColors(*cell.label, cell.color, cell.isHidden);
}

// Sizes

bool ValuePairs::makeRoomFor(const QLabel &label)
{
    const int needed =
        std::max(leastWidth, label.fontMetrics().horizontalAdvance(label.text()) + padding);
    // Compares the old width: from 62, a need of 80 sets 80 and gives true; a later need of 70
    // keeps 80 and gives false. So the column never shrinks here.
    return std::exchange(m_width, std::max(m_width, needed)) < needed;
}

void ValuePairs::setFont(const QFont &font)
{
    // Starting from 0 lets a smaller font make the column narrower, though not below leastWidth.
    m_width = 0;
    makeRoomFor(*m_header);
    for (const Cell &cell : m_cells) {
        cell.label->setFont(font);
        makeRoomFor(*cell.label);
    }
}

void ValuePairs::fit()
{
    m_header->setFixedSize(m_width, m_header->fontMetrics().height() + 3);
    for (const Cell &cell : m_cells) {
        const int height = cell.label->fontMetrics().height();
        cell.label->setFixedSize(m_width, height);
        // Fits the picture into a square as high as the text: 60 x 40 at a height of 20 becomes 20
        // x 13.
        if (cell.picture)
            cell.picture->setFixedSize(cell.picture->pixmap(Qt::ReturnByValue)
                                           .size()
                                           .scaled(height, height, Qt::KeepAspectRatio));
    }
    // Lays out at once, so that the frame has its new size when this returns.
    m_frame->layout()->activate();
}
