#pragma once

#include <QColor>
#include <QFont>
#include <memory>
#include <vector>

class DragDropFrame;
class QLabel;
class QWidget;

/// One column of the user status: a header, and a cell for each rider. Riders that it does not
/// have are ignored. Its labels have fixed sizes, so that a new value costs no new layout.
class ValuePairs
{
public:
    static constexpr int nameColumn = 1; ///< has the riders' pictures as well

    /// \a format is a WinVelmontUserStatus::Format.
    ValuePairs(QWidget *panel, int id, int format, int riderCount);
    ~ValuePairs();

    int id() const { return m_id; }
    DragDropFrame &frame() const { return *m_frame; }

    /// These three give true when the column needs a new fit().
    bool setCaption(const QString &caption);
    bool setValue(double value, int rider);
    bool setText(const QString &text, int rider);
    QString caption() const;
    double firstValue() const { return m_cells.front().value; }
    QString firstText() const;

    /// An invalid colour is the window's.
    void setHeaderColor(const QColor &color);
    void setCellColor(const QColor &color, int rider);
    void setCellHidden(bool hidden, int rider);

    void setFont(const QFont &font);
    /// Sizes the frame for the widest text so far.
    void fit();

private:
    struct Cell
    {
        QLabel *label = nullptr;
        QLabel *picture = nullptr;
        double value = 0;
        QColor color;
        bool isHidden = false;
    };

    Cell *cell(int rider);
    bool makeRoomFor(const QLabel &label);
    void paint(const Cell &cell);

    int m_id;
    int m_format;
    std::unique_ptr<DragDropFrame> m_frame;
    QLabel *m_header;
    std::vector<Cell> m_cells;
    int m_width = 0; ///< of the labels
};
