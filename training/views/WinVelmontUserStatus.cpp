/*
 * Builds the table of live values from the device kind and course type, fills it from the training
 * control and spaces it across the window. setupColumns() comes first and discards all columns;
 * samples then run through slotUserStatus() and setValue(), which converts units and finds the
 * column by id. m_columns holds what is shown, while m_order ranks ids whether shown or not, so an
 * arrangement outlasts a change of device. Changes that can affect a column's size end in
 * arrangeFrames(), which measures the columns and sets the window's limits.
 */
#include "training/views/WinVelmontUserStatus.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/SLPath.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceIds.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLWindowManager.h"
#include "training/views/DragDropFrame.h"
#include "training/views/ValuePairs.h"
#include "training/windows/main/WinVelmontMain.h"
#include "ui_GUI_VelmontUserStatus.h"

#include <QEvent>
#include <algorithm>

namespace {

using Id = DisplayData;

constexpr int maxRiders = 10;
// Also the measure of a complete order: setColumnOrder() refuses a list with fewer entries than
// this one.
const std::vector<int> defaultOrder{1, 2, 3, 4, 12, 13, 11, 5, 6, 7, 9, 10, 8, 14, 15};

/// The columns that follow time and distance.
std::vector<int> columnsFor(int deviceKind, int courseType)
{
    if (deviceKind == DeviceKind::Treadmill)
        return {Id::Speed, Id::Energy, Id::Gradient, Id::Pulse};
    if (deviceKind == DeviceKind::Rower)
        return {Id::Power,          Id::AverageStrokePower,
                Id::MaxStrokePower, Id::Strokes,
                Id::Rate,           Id::Energy,
                Id::Pulse};

    const bool isCrossTrainer = deviceKind == DeviceKind::CrossTrainer;
    const bool isOnMap = courseType == CourseType::Animation;
    // Other kinds get nothing from here, which leaves their table with time and distance, and
    // names if there are several riders.
    if (!isCrossTrainer && deviceKind != DeviceKind::Ergometer)
        return {};
    std::vector<int> ids{Id::Power, Id::Speed, Id::Energy, Id::Rate};
    // An ergometer on a map course thus ends in gradient, gear and pulse, a cross-trainer on
    // another course in gradient and pulse, and an ergometer there in pulse alone.
    if (isOnMap || isCrossTrainer)
        ids.push_back(Id::Gradient);
    if (isOnMap)
        ids.push_back(Id::Gear);
    ids.push_back(Id::Pulse);
    return ids;
}

int formatOf(int id, int deviceKind)
{
    using Status = WinVelmontUserStatus;
    switch (id) {
    case ValuePairs::nameColumn:
        // Names arrive as text through setUserText(), not as numbers.
        return Status::NoValue;
    case Id::Time:
        return Status::Time;
    case Id::Distance:
        return deviceKind == DeviceKind::Treadmill ? Status::TwoDecimals : Status::OneDecimal;
    case Id::Speed:
        return Status::OneDecimal;
    case Id::Gradient:
        return Status::Percent;
    default:
        return Status::Integer;
    }
}

/// Those that show their averages while the rider stands.
constexpr int averagedColumns[] = {Id::Speed, Id::Rate,     Id::Power,
                                   Id::Pulse, Id::Gradient, Id::PulsePercent};

} // namespace

WinVelmontUserStatus::WinVelmontUserStatus(QWidget *parent, Qt::WindowFlags flags)
    : TrainingWindow(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontUserStatus>()),
      m_order(defaultOrder)
{
    m_ui->setupUi(this);
    // Lets eventFilter() space the columns anew whenever the panel changes its size.
    valuePanel()->installEventFilter(this);
    connect(SLTrainingControl::instance(), &SLTrainingControl::onUserStatus, this,
            &WinVelmontUserStatus::slotUserStatus);
}

WinVelmontUserStatus::~WinVelmontUserStatus() = default;

QWidget *WinVelmontUserStatus::valuePanel() const
{
    return m_ui->frame18;
}

// The columns

ValuePairs *WinVelmontUserStatus::findColumn(int id) const
{
    // Null is an ordinary result: a sample may carry ids that the present device has no column
    // for, and callers skip those.
    for (const auto &column : m_columns) {
        if (column->id() == id)
            return column.get();
    }
    return nullptr;
}

// The members are set before any column is made, because captionOf() reads the device kind and the
// unit rider, and appendColumn() the number of riders.
void WinVelmontUserStatus::setupColumns(int deviceKind, int deviceMode, int riderCount)
{
    m_deviceKind = deviceKind;
    m_deviceMode = deviceMode;
    // A count of 0 gives one row, a count of 12 gives ten.
    m_riderCount = std::clamp(riderCount, 1, maxRiders);
    // Captions and values both follow this rider, so they cannot disagree about the unit. In a
    // group without the names flag it is null and everyone is shown in km, km/h and kJ.
    m_unitRider = m_riderCount == 1 || m_showsNames ? copyOfCurrentUser() : nullptr;
    m_columns.clear();

    std::vector<int> ids = columnsFor(deviceKind, deviceMode);
    ids.insert(ids.begin(), {Id::Time, Id::Distance});
    // Inserted in front of time and distance, so the names come first unless the user has another
    // order.
    if (m_riderCount > 1)
        ids.insert(ids.begin(), ValuePairs::nameColumn);
    for (const int id : ids)
        appendColumn(id, formatOf(id, deviceKind), captionOf(id), id == Id::Gear ? 1 : 0);
    // With the default order the sequence of columnsFor() stands; only an order of the user's own
    // overrides it.
    if (m_order != defaultOrder)
        sortColumns();
    arrangeFrames();
}

void WinVelmontUserStatus::setShowNames(bool on)
{
    // Set before setupColumns(), which needs the flag to keep the rider's own units although there
    // are two rows.
    m_showsNames = on;
    setupColumns(m_deviceKind, m_deviceMode, on ? 2 : 1);
}

// Neither sorts nor arranges; the caller does both once after its last column. The initial value
// goes straight to the column, without the conversion of setValue().
void WinVelmontUserStatus::appendColumn(int id, int format, const QString &caption,
                                        double initialValue)
{
    auto column = std::make_unique<ValuePairs>(valuePanel(), id, format, m_riderCount);
    column->setFont(m_valueFont);
    column->setCaption(caption);
    for (int rider = 0; rider < m_riderCount; ++rider)
        column->setValue(initialValue, rider);
    // swapColumns() only reorders the owning pointers, so the frame that sends the signal outlives
    // the call.
    connect(&column->frame(), &DragDropFrame::dropped, this, &WinVelmontUserStatus::swapColumns);
    m_columns.push_back(std::move(column));
}

void WinVelmontUserStatus::addColumn(int id, int format, const QString &caption,
                                     double initialValue)
{
    // A column that is already there keeps its caption and values.
    if (findColumn(id))
        return;
    appendColumn(id, format, caption, initialValue);
    if (m_order != defaultOrder)
        sortColumns();
    arrangeFrames();
}

void WinVelmontUserStatus::addRankingColumn()
{
    addColumn(Id::Place, Integer, tr("Platz"), 0);
}

// The id stays in m_order, so a user's own order still has a place for the column when it is added
// again.
void WinVelmontUserStatus::removeColumn(int id)
{
    const auto hasId = [id](const auto &column) { return column->id() == id; };
    m_columns.erase(std::remove_if(m_columns.begin(), m_columns.end(), hasId), m_columns.end());
    arrangeFrames();
}

// Captions

QString WinVelmontUserStatus::captionOf(int id) const
{
    const bool isRower = m_deviceKind == DeviceKind::Rower;
    const bool inMiles = m_unitRider && m_unitRider->getRouteUnit() == 1;
    const bool inCalories = m_unitRider && m_unitRider->getEnergyUnit() == 1;
    // clang-format off
    switch (id) {
    case ValuePairs::nameColumn: return tr("Name");
    case Id::Time:               return tr("Zeit");
    case Id::Distance:           return inMiles ? tr("Meilen") : tr("km");
    case Id::Power:              return isRower ? tr("Brake") : tr("Watt");
    case Id::Speed:              return inMiles ? tr("Meilen/h") : tr("km/h");
    case Id::Energy:             return inCalories ? tr("kCal") : tr("kJ");
    case Id::Rate:               return isRower ? tr("Strokes/min") : tr("RPM");
    case Id::Pulse:              return tr("Puls");
    case Id::Gradient:           return tr("Steigung");
    case Id::Gear:               return tr("Gang");
    case Id::Strokes:            return tr("Strokes");
    case Id::AverageStrokePower: return tr("Ø Watt");
    case Id::MaxStrokePower:     return tr("Max. Watt");
    case Id::PulsePercent:       return tr("Puls-%");
    default:                     return {};
    }
    // clang-format on
}

QString WinVelmontUserStatus::averageCaptionOf(int id) const
{
    const bool isRower = m_deviceKind == DeviceKind::Rower;
    // clang-format off
    switch (id) {
    case Id::Power:        return isRower ? tr("Ø Brake") : tr("Ø Watt");
    case Id::Rate:         return isRower ? tr("Ø Strokes/min") : tr("Ø RPM");
    case Id::Pulse:        return tr("Ø Puls");
    case Id::Gradient:     return tr("Ø Steigung");
    case Id::PulsePercent: return tr("Ø Puls-%");
    // Serves speed, whose caption depends on the unit: "Ø km/h" or "Ø Meilen/h".
    default:               return "Ø " + captionOf(id);
    }
    // clang-format on
}

void WinVelmontUserStatus::setColumnCaption(int id, const QString &text)
{
    if (ValuePairs *column = findColumn(id); column && column->setCaption(text))
        arrangeFrames();
}

// Changes the captions only; the averages themselves have to come in through setValue().
void WinVelmontUserStatus::showAverageCaptions()
{
    for (const int id : averagedColumns)
        setColumnCaption(id, averageCaptionOf(id));
}

void WinVelmontUserStatus::showNormalCaptions()
{
    for (const int id : averagedColumns)
        setColumnCaption(id, captionOf(id));
}

// Values

void WinVelmontUserStatus::setValue(int id, double value, int rider)
{
    // The column stores the converted number, and columnValue() returns it in that unit. Passing
    // such a result back in here would convert it twice. Rows count from 0.
    if (m_unitRider && id == Id::Distance)
        value = m_unitRider->convertDistance(value);
    else if (m_unitRider && id == Id::Speed)
        value = m_unitRider->convertSpeed(value);
    else if (m_unitRider && id == Id::Energy)
        value = m_unitRider->convertEnergy(value);
    if (ValuePairs *column = findColumn(id); column && column->setValue(value, rider))
        arrangeFrames();
}

void WinVelmontUserStatus::slotUserStatus(const DisplayDataList &data, int user)
{
    for (const DisplayData &entry : data)
        setValue(entry.type, entry.value, user);
}

void WinVelmontUserStatus::setUserText(int id, const QString &text, int rider)
{
    if (ValuePairs *column = findColumn(id); column && column->setText(text, rider))
        arrangeFrames();
}

int WinVelmontUserStatus::nextColumnId(int id) const
{
    // Written as i + 1 < size() because size() - 1 would wrap round for an empty table. With
    // columns 2, 3 and 5, 2 leads to 3, while 5 and an absent 7 both lead to 2. An empty table
    // returns the id it was given.
    for (size_t i = 0; i + 1 < m_columns.size(); ++i) {
        if (m_columns[i]->id() == id)
            return m_columns[i + 1]->id();
    }
    return m_columns.empty() ? id : m_columns.front()->id();
}

// On false both strings are left as they were.
bool WinVelmontUserStatus::columnTexts(int id, QString *caption, QString *firstValue) const
{
    const ValuePairs *column = findColumn(id);
    if (!column)
        return false;
    *caption = column->caption();
    *firstValue = column->firstText();
    return true;
}

double WinVelmontUserStatus::columnValue(int id) const
{
    const ValuePairs *column = findColumn(id);
    // A missing column gives 0 too; columnTexts() is the one that tells the two apart.
    return column ? column->firstValue() : 0;
}

// Colours

void WinVelmontUserStatus::highlightCell(int id, bool on, int rider, bool alternative)
{
    // The flag for the alternative colour has no effect on pulse percent and rate, which have
    // colours of their own.
    const QColor color = id == Id::PulsePercent ? Qt::red
                         : id == Id::Rate       ? QColor(117, 117, 255)
                         : alternative          ? Qt::yellow
                                                : QColor(242, 133, 133);
    if (ValuePairs *column = findColumn(id))
        column->setCellColor(on ? color : QColor(), rider);
}

void WinVelmontUserStatus::blinkCell(int id, bool hidden, int rider)
{
    if (ValuePairs *column = findColumn(id))
        column->setCellHidden(hidden, rider);
}

// Sets all three headers on each call, so a goal passed as false loses its mark.
void WinVelmontUserStatus::markTargetColumns(bool distance, bool time, bool energy)
{
    const std::pair<int, bool> goals[] = {
        {Id::Distance, distance}, {Id::Time, time}, {Id::Energy, energy}};
    for (const auto &[id, isOn] : goals) {
        if (ValuePairs *column = findColumn(id))
            column->setHeaderColor(isOn ? Qt::white : QColor());
    }
}

// The order

void WinVelmontUserStatus::sortColumns()
{
    // An id that m_order lacks is placed at its end. With the order 3, 1, 2 the columns 1, 9, 3
    // become 3, 1, 9. The stable sort keeps several such columns in their present sequence.
    const auto place = [this](const auto &column) {
        return std::find(m_order.begin(), m_order.end(), column->id());
    };
    std::stable_sort(m_columns.begin(), m_columns.end(),
                     [&](const auto &a, const auto &b) { return place(a) < place(b); });
}

void WinVelmontUserStatus::resetColumnOrder()
{
    // An empty list is shorter than the default order and therefore brings it back.
    setColumnOrder({});
}

void WinVelmontUserStatus::setColumnOrder(const std::vector<SLUserStatusView> &views)
{
    m_order.clear();
    for (const SLUserStatusView &view : views)
        m_order.push_back(view.getElementType());
    if (m_order.size() < defaultOrder.size())
        m_order = defaultOrder;
    sortColumns();
    arrangeFrames();
}

std::vector<SLUserStatusView> WinVelmontUserStatus::renumberViews() const
{
    std::vector<SLUserStatusView> views;
    // The size before each append is the number, so the views count from 0.
    for (const int id : m_order)
        views.emplace_back(int(views.size()), id);
    return views;
}

// Takes the arrangement on screen, exchanges the two ids in it and writes it into the places that
// shown ids hold in m_order; hidden ids stay put. With the order 1, 2, 3, 4, 5 and the columns 5,
// 2, 3, swapping 5 and 3 gives 3, 2, 5 on screen. These fill the places of 2, 3 and 5, and the
// order becomes 1, 3, 2, 4, 5.
void WinVelmontUserStatus::swapColumns(int firstId, int secondId)
{
    // The places of the columns shown are filled anew: a rower's do not start in the usual order.
    std::vector<int> shown;
    for (const auto &column : m_columns) {
        const int id = column->id();
        shown.push_back(id == firstId ? secondId : id == secondId ? firstId : id);
    }
    auto next = shown.begin();
    for (int &id : m_order) {
        if (findColumn(id) && next != shown.end())
            id = *next++;
    }
    sortColumns();
    arrangeFrames();
}

// The layout

void WinVelmontUserStatus::showWindow()
{
    // Shown first, because arrangeFrames() measures the panel and Qt may not have laid out the
    // children of a window before it is shown.
    show();
    arrangeFrames();
    watchFrame();
}

void WinVelmontUserStatus::slotFontChanged(const QFont &font)
{
    // Kept for the columns that appendColumn() makes later.
    m_valueFont = font;
    for (const auto &column : m_columns)
        column->setFont(font);
    arrangeFrames();
    // A new font can change this window's fixed height, so the other windows are arranged again.
    // Neither the main window nor its manager need exist yet.
    const WinVelmontMain *main = ApplicationProxy::instance()->getMainWindow();
    if (main && main->getWindowManager())
        main->getWindowManager()->arrangeWindows();
}

void WinVelmontUserStatus::arrangeFrames()
{
    if (m_columns.empty())
        return;
    QSize needed(0, 0);
    for (const auto &column : m_columns) {
        // Has to come before the size is read, as the sums below use the fitted frames.
        column->fit();
        const QSize size = column->frame().size();
        needed = {needed.width() + size.width(), std::max(needed.height(), size.height())};
    }

    const QSize room = valuePanel()->size();
    // One gap more than there are columns, for both edges. Widths of 100, 150 and 200 in a panel
    // of 700 leave 250, so each gap is 62 and the columns start at 62, 224 and 436. In a panel
    // that is too narrow the gap is 0 and the columns touch.
    const int gap = std::max(0, (room.width() - needed.width()) / int(m_columns.size() + 1));
    int x = gap;
    for (const auto &column : m_columns) {
        QWidget &frame = column->frame();
        frame.move(x, (room.height() - frame.height()) / 2);
        x += frame.width() + gap;
    }

    // Only the height is fixed; extra width goes into the gaps. If this resizes the panel,
    // eventFilter() calls in here again, which settles because the same sizes cause no further
    // resize event.
    setMinimumWidth(needed.width() + 20);
    setFixedHeight(needed.height() + 20);
    limitFrame();
}

bool WinVelmontUserStatus::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        arrangeFrames();
    // The panel still has to handle the event itself, so it is never swallowed.
    return false;
}
