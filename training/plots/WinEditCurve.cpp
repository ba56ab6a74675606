/*
 * Keeps a table, an edit plot and an overview plot showing the same minutes. m_minutes holds the
 * values: typing, keys and the step buttons change it, and publish() then sends it to all three
 * views. A drag in the edit plot goes the other way, from the filter's data through dataUpdated()
 * into m_minutes, the overview and the table. m_isUpdating keeps the editor's own writes to the
 * cells from being taken for input. The course itself changes only when course() writes the
 * minutes back.
 */
#include "training/plots/WinEditCurve.h"

#include "core/FillText.h"
#include "training/plots/BarCurve.h"
#include "training/plots/CourseMinutes.h"
#include "training/plots/EditPlotEventFilter.h"
#include "training/plots/OverviewPlotEventFilter.h"
#include "training/plots/PlotSupport.h"
#include "training/plots/SLTableKeyFilter.h"
#include "training/windows/common/Pictures.h"

#include <QGridLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLabel>
#include <QMessageBox>
#include <QScopedValueRollback>
#include <QTableWidget>
#include <QToolButton>
#include <qwt_plot.h>

namespace {

/// Tab in a cell that is being typed into takes the editor's way, not the one along the row.
class MinutesTable : public QTableWidget
{
public:
    // The table starts with one cell, so that buildWidgets() has a row whose height it can
    // measure.
    MinutesTable(QWidget *parent, std::function<void(int step)> move)
        : QTableWidget(1, 1, parent), m_move(std::move(move))
    {
    }

protected:
    // The base gets NoHint, so it closes the editor but doesn't choose the next cell. The original
    // hint then becomes a step of 1 or -1 for m_move, which goes down a column before it enters
    // the next.
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) override
    {
        QTableWidget::closeEditor(editor, QAbstractItemDelegate::NoHint);
        if (hint == QAbstractItemDelegate::EditNextItem)
            m_move(1);
        else if (hint == QAbstractItemDelegate::EditPreviousItem)
            m_move(-1);
    }

private:
    std::function<void(int step)> m_move;
};

QwtPlot *makePlot(const QString &title, QWidget *parent)
{
    auto *plot = new QwtPlot(title, parent);
    setUpCanvas(*plot, {128, 255, 255});
    setTimeLabels(*plot);
    plot->setMinimumHeight(150);
    return plot;
}

QToolButton *makeStepButton(const char *picture, const QString &help, QWidget *parent)
{
    auto *button = new QToolButton(parent);
    button->setIcon(trainingIcon(picture));
    button->setFixedWidth(30);
    button->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    // A held button sends clicked() again and again, and each one shifts the course by a further
    // step.
    button->setAutoRepeat(true);
    button->setWhatsThis(help);
    return button;
}

} // namespace

WinEditCurve::WinEditCurve(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : QWidget(parent, flags)
{
    setObjectName(name);
    buildWidgets();
    m_table->setWhatsThis(
        tr("Sie können mit der <b>Einfügen</b> Taste innerhalb der Tabelle Spalten hinzufügen.\r\n"
           "Mit der <b>Entfernen</b> Taste können Sie Spalten löschen und mit <b>Shift + "
           "Entfernen</b> löschen Sie alle Spalten ab der aktuellen."));
    m_editPlot->setWhatsThis(
        tr("In diesem Graphen können Sie den Kurs bearbeiten. Sie können mit der Maus die "
           "einzelnen Balken verändern. Dazu bewegen Sie die Maus über die Balken bis der "
           "gewünschte Rot markiert ist und ziehen diesen mit gedrückter Maustaste nach oben oder "
           "nach unten. Um neue Balken hinzuzufügen können Sie einfach am Ende den Leerbalken "
           "vergrößern. Damit wird automatisch ein neuer Balken erzeugt."));
    m_overviewPlot->setWhatsThis(
        tr("Über den Übersichtsgraphen sehen Sie den gesamten Kurs. Die Rote Markierung zeigt "
           "welcher Bereich momentan im anderen Graphen dargestellt wird. Diesen können Sie mit "
           "gedrückter Maustaste nach links oder rechts verschieben."));

    connect(m_table, &QTableWidget::currentCellChanged, this, &WinEditCurve::tableCurrentChanged);
    connect(m_table, &QTableWidget::itemChanged, this, &WinEditCurve::tableValueChanged);
    connect(new SLTableKeyFilter(m_table), &SLTableKeyFilter::keyEvent, this,
            &WinEditCurve::slotTableKeyEvent);
}

WinEditCurve::~WinEditCurve()
{
    // The base destructor deletes the table when m_minutes and the other members are already gone.
    // A signal sent by the table at that time would still reach the slots here, which read them.
    m_table->disconnect(this);
}

void WinEditCurve::buildWidgets()
{
    m_lengthLabel = new QLabel(tr("Kurslänge:"), this);
    m_overviewPlot = makePlot(tr("Übersicht"), this);
    m_editPlot = makePlot(tr("Leistungsprofil"), this);
    m_editPlot->setMinimumWidth(500);
    m_table = new MinutesTable(this, [this](int step) { moveInTable(step); });
    m_table->setSelectionMode(QAbstractItemView::NoSelection);
    m_table->setFixedHeight(3 * m_table->rowHeight(0));

    QToolButton *up = makeStepButton(
        "arrow-up", tr("Mit diesem Button \"^\" können Sie den gesamten Kurs vergößern."), this);
    QToolButton *down = makeStepButton(
        "arrow-down", tr("Mit diesem Butten \"v\" können Sie den gesamten Kurs verkleinern."),
        this);
    connect(up, &QToolButton::clicked, this, &WinEditCurve::slotIncCurve);
    connect(down, &QToolButton::clicked, this, &WinEditCurve::slotDecCurve);

    auto *labels = new QHBoxLayout;
    labels->addWidget(new QLabel(tr("Übersicht"), this));
    labels->addWidget(m_lengthLabel, 0, Qt::AlignRight);
    auto *buttons = new QVBoxLayout;
    buttons->addWidget(up);
    buttons->addWidget(down);
    auto *overview = new QHBoxLayout;
    overview->addWidget(m_overviewPlot);
    overview->addLayout(buttons);

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->addLayout(labels, 0, 0);
    grid->addLayout(overview, 1, 0);
    grid->addWidget(m_editPlot, 2, 0);
    grid->addWidget(m_table, 3, 0);
    grid->setRowStretch(1, 2);
    grid->setRowStretch(2, 3);
}

void WinEditCurve::resizeEvent(QResizeEvent *)
{
    // About 16 minutes fit side by side: a table 800 pixels wide gets columns of 50.
    m_table->horizontalHeader()->setDefaultSectionSize(m_table->width() / 16);
}

// Loading and writing back

void WinEditCurve::initPlots()
{
    // The minutes go first, so that a signal sent during the clean-up finds m_minutes null and the
    // slots return at once. The filters go before the curves they were given, and the curve
    // pointers are cleared so that none is used afterwards.
    m_minutes.reset();
    delete m_editFilter;
    delete m_overviewFilter;
    clearCurves(*m_editPlot);
    clearCurves(*m_overviewPlot);
    m_editCurves = m_overviewCurves = {};

    m_editFilter = new EditPlotEventFilter(m_editPlot);
    m_overviewFilter = new OverviewPlotEventFilter(m_overviewPlot);
    // A selection made in the overview goes to the edit plot, and a change of data in the edit
    // plot goes back to the overview. The overload with three arguments brings the change to this
    // class as well. The filters are new for each course, so these connections have to be made
    // each time.
    connect(m_overviewFilter, &OverviewPlotEventFilter::selectionChanged, m_editFilter,
            &EditPlotEventFilter::selectionChanged);
    connect(m_editFilter, qOverload<>(&EditPlotEventFilter::dataUpdated), m_overviewFilter,
            &OverviewPlotEventFilter::dataUpdated);
    connect(m_editFilter, &EditPlotEventFilter::selectedBarChanged, this,
            &WinEditCurve::selectedBarChanged);
    connect(m_editFilter, qOverload<int, int, bool>(&EditPlotEventFilter::dataUpdated), this,
            &WinEditCurve::dataUpdated);
}

void WinEditCurve::setCourse(SLPath *course, int deviceType, int maxLength, int minLength,
                             int growBlock, int maximum1, int minimum1, int maximum2, int minimum2)
{
    initPlots();
    m_table->setColumnCount(0);
    m_lengthLabel->setText(tr("Kurslänge:"));
    // Kept even if nothing can be edited, because course() returns this pointer in either case.
    // The course stays the caller's and must live as long as the editor may write to it.
    m_course = course;
    m_minutes = CourseMinutes::read(
        *course, deviceType,
        {maxLength, minLength, growBlock, {maximum1, maximum2}, {minimum1, minimum2}});
    // Without minutes both plots are redrawn empty and the table keeps no columns. The slots for
    // editing test m_minutes, so they do nothing until another course is set.
    if (!m_minutes) {
        m_editPlot->replot();
        m_overviewPlot->replot();
        return;
    }

    const int rows = m_minutes->rowCount();
    // quantity() is the index here, so the order must match its values. With a single row mid()
    // drops the caption of the incline.
    const QString captions[] = {tr("Leistung"), tr("Puls"), tr("Geschwindigkeit")};
    m_table->setRowCount(rows);
    m_table->setVerticalHeaderLabels(
        QStringList{captions[m_minutes->quantity()], tr("Steigung")}.mid(0, rows));
    // With rows of 30 pixels, one row gives a height of 95 and two give 125.
    m_table->setFixedHeight(m_table->rowHeight(0) * (rows + 2) + 5);

    for (int row = 0; row < rows; ++row)
        makeCurves(row);
    // The filters need their curves and limits before publish() hands them the data. For a course
    // without an incline the second curves are null.
    m_editFilter->setCurve1(m_editCurves[0]);
    m_editFilter->setCurve2(m_editCurves[1]);
    m_overviewFilter->setCurve1(m_overviewCurves[0]);
    m_overviewFilter->setCurve2(m_overviewCurves[1]);
    m_editFilter->setMaximumLength(maxLength);
    m_editFilter->setMinimumLength(minLength);
    m_editFilter->setGrowBlock(m_minutes->growBlock());
    m_editFilter->setGroupSize(m_minutes->groupSize());
    publish();
}

// Row 0 must be made before row 1, since the incline curve is placed beside the first curve and
// reads its maximum.
void WinEditCurve::makeCurves(int row)
{
    m_editCurves[row] = new BarCurve("Leistungsdiagramm");
    m_editCurves[row]->attach(m_editPlot);
    m_overviewCurves[row] = new BarCurve("Übersicht");
    m_overviewCurves[row]->setGradient(true);
    m_overviewCurves[row]->attach(m_overviewPlot);

    const ValueRange &range = m_minutes->range(row);
    for (const auto &curves : {m_editCurves, m_overviewCurves}) {
        curves[row]->setValueRange(range.minimum, range.maximum);
        curves[row]->setValueStep(range.step);
        if (row == 0)
            continue;
        // For a power maximum of 400 the transform below gets 200 and 20: 200 - 10 * 20 is 0 and
        // 200 + 10 * 20 is 400. The factor is held at 1 or more, as a maximum below 20 would
        // otherwise make it 0.
        curves[1]->showAsInclineBeside(*curves[0]);
        // Inclines from -10 to 10 span the power axis.
        if (const int top = int(curves[0]->maximum());
            m_minutes->quantity() == CourseMinutes::Power)
            curves[1]->setValueTransform(top / 2, std::max(1, top / 20));
    }
}

// Only the incline curves are told of their neighbour. Before setCourse() or without an incline
// the second curves are null, and nothing happens.
void WinEditCurve::linkCurves()
{
    for (const auto &curves : {m_editCurves, m_overviewCurves}) {
        if (curves[1])
            curves[1]->setNeighbourCurve(curves[0]);
    }
}

// Edits live only in m_minutes until this is called, and initPlots() discards them, so call it
// before loading the next course. Before the first setCourse() the result is null.
SLPath *WinEditCurve::course()
{
    if (m_minutes)
        m_minutes->writeTo(*m_course);
    return m_course;
}

// Keeping table and plots in step

void WinEditCurve::showInTable()
{
    // Setting a cell's text emits itemChanged. Without the flag tableValueChanged() would enter
    // each value again and call publish(), which leads back here.
    const QScopedValueRollback updating(m_isUpdating, true);
    m_table->setColumnCount(m_minutes->count());
    for (int row = 0; row < m_minutes->rowCount(); ++row) {
        // A speed of 12 is shown with one decimal, but 0 stays a bare 0. The text follows the
        // default locale, the same one tableValueChanged() reads it with.
        const bool hasTenths = row == 0 && m_minutes->quantity() == CourseMinutes::Speed;
        for (int minute = 0; minute < m_minutes->count(); ++minute) {
            const double value = m_minutes->value(row, minute);
            // New columns come without items. Existing ones are reused, and the table owns them
            // all.
            if (!m_table->item(row, minute))
                m_table->setItem(row, minute, new QTableWidgetItem);
            m_table->item(row, minute)
                ->setText(hasTenths && value != 0 ? QLocale().toString(value, 'f', 1)
                                                  : QLocale().toString(value));
        }
    }
    m_lengthLabel->setText(tr("Kurslänge:") + QString(" %1 min").arg(m_minutes->count()));
}

void WinEditCurve::showInOverview()
{
    m_overviewFilter->setData1(m_minutes->series(0));
    m_overviewFilter->setData2(m_minutes->series(1));
    m_overviewFilter->dataUpdated();
}

// Call this after a change to m_minutes that didn't come from the edit plot. It doesn't test
// m_minutes, so the caller must have done so.
void WinEditCurve::publish()
{
    m_editFilter->setData1(m_minutes->series(0));
    m_editFilter->setData2(m_minutes->series(1));
    m_editFilter->rescale();
    m_editPlot->replot();
    showInOverview();
    showInTable();
}

void WinEditCurve::dataUpdated(int, int, bool local)
{
    if (!m_minutes)
        return;
    // When local is false, the filter holds values that m_minutes lacks, so both series are
    // fetched and passed on to the overview. The edit plot is left alone, being the source. When
    // local is true, only the table is written again, from m_minutes as it stands.
    if (!local) {
        m_minutes->setSeries(0, m_editFilter->data1());
        m_minutes->setSeries(1, m_editFilter->data2());
        showInOverview();
    }
    showInTable();
}

void WinEditCurve::tableCurrentChanged(int row, int col, int, int)
{
    // The column is -1 when the table has no current cell, for instance after its columns were
    // removed.
    if (!m_minutes || col < 0)
        return;
    // Cells beyond the last open minute can't be current. If that is 5 and column 8 is chosen, the
    // current cell goes back to 5, which calls this slot again and then gets past the test.
    if (const int last = CourseMinutes::lastOpenMinute(m_minutes->series(0)); col > last)
        return m_table->setCurrentCell(row, last);
    // The filter counts curves from 1 and the table rows from 0, hence row + 1 here and curve - 1
    // in selectedBarChanged().
    m_editFilter->selectBar(col, row + 1);
    m_overviewFilter->showPoint(col);
}

void WinEditCurve::selectedBarChanged(int selBar, int curve)
{
    if (!m_minutes)
        return;
    // This may run tableCurrentChanged(), which selects the bar in turn. The circle ends there,
    // because setting a cell that is already current sends no signal.
    m_table->setCurrentCell(curve - 1, selBar);
    // Brings the end of the group into view: bar 10 in groups of 5 shows point 14. It comes after
    // the cell is set, as tableCurrentChanged() asks for the group's first point only.
    m_overviewFilter->showPoint(selBar + m_minutes->groupSize() - 1);
}

// Editing

void WinEditCurve::tableValueChanged(QTableWidgetItem *item)
{
    if (m_isUpdating || !item || !m_minutes)
        return;
    // Text that isn't a number in the default locale counts as 0. publish() then writes the cell
    // again, so it shows the value that m_minutes kept.
    m_minutes->enter(item->row(), item->column(), QLocale().toDouble(item->text()));
    publish();
}

// The step buttons stay enabled without a course, so both slots must test m_minutes themselves.
void WinEditCurve::slotIncCurve()
{
    if (!m_minutes)
        return;
    m_minutes->shift(1);
    publish();
}

void WinEditCurve::slotDecCurve()
{
    if (!m_minutes)
        return;
    m_minutes->shift(-1);
    publish();
}

void WinEditCurve::slotTableKeyEvent(QKeyEvent *e)
{
    // While a cell is being typed into, the keys are its own.
    QTableWidgetItem *cell = m_table->currentItem();
    if (!m_minutes || !cell || m_table->isPersistentEditorOpen(cell))
        return;
    const int key = e->key(), row = cell->row(), column = cell->column();
    const bool hasShift = e->modifiers().testFlag(Qt::ShiftModifier);

    // Shift+Tab arrives as Backtab with Shift still set, so the modifier alone gives the
    // direction, for Return and Enter too. No value changes, so there is nothing to publish.
    if (key == Qt::Key_Tab || key == Qt::Key_Backtab || key == Qt::Key_Return
        || key == Qt::Key_Enter)
        return moveInTable(hasShift ? -1 : 1);
    // Delete with Shift has to be tested before plain Delete, whose branch doesn't look at the
    // modifier. Insert and the arrows count only without Shift.
    if (key == Qt::Key_Delete && hasShift)
        clearFromColumn(column);
    else if (key == Qt::Key_Delete)
        m_minutes->remove(column);
    else if (key == Qt::Key_Insert && !hasShift)
        m_minutes->insert(column);
    else if ((key == Qt::Key_Up || key == Qt::Key_Down) && !hasShift)
        m_minutes->nudge(row, column, key == Qt::Key_Up ? 1 : -1);
    else
        return;
    // Also reached when the question in clearFromColumn() is answered with No. The views then just
    // get the same values again.
    publish();
}

void WinEditCurve::moveInTable(int step)
{
    const int rows = m_table->rowCount();
    // Cells are numbered down each column in turn. With two rows, row 1 of column 3 is cell 7, and
    // a step of 1 leads to cell 8, row 0 of column 4. Steps past either end are ignored, and so is
    // a move without a current cell, whose number is negative.
    const int cell = m_table->currentColumn() * rows + m_table->currentRow() + step;
    if (cell >= 0 && cell < rows * m_table->columnCount())
        m_table->setCurrentCell(cell % rows, cell / rows);
}

void WinEditCurve::clearFromColumn(int column)
{
    const QString question =
        fillText(tr("Wollen Sie alle Werte ab Spalte %i löschen?"), {QString::number(column + 1)});
    // The permission is checked first, so no question appears when nothing may be cleared. Columns
    // count from 0, but the question names them from 1.
    if (m_minutes->mayClearFrom(column)
        && QMessageBox::question(this, tr("Bestätigung"), question) == QMessageBox::Yes)
        m_minutes->clearFrom(column);
}
