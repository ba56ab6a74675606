/*
 * Builds the widgets of the height profile window once, in the constructor, and wires them to
 * slots and paint functions. Charts are bare surfaces whose paint signal runs a stored function;
 * these functions read m_profile and m_channels at paint time, so new data needs a repaint but no
 * new widgets. Value pages register their labels by name in m_valueLabels, where the window's
 * other methods can reach them. The order of building counts: m_foot has to exist before the pages
 * are made for it, and the window is sized after its content is in place.
 */
#include "HalcyonGui/profile/WinHeightProfile.h"

#include "HalcyonGui/profile/Event2SignalConverter.h"
#include "HalcyonGui/profile/ZoneCharts.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/ConfigManager.h"
#include "documents/Letters.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "views/DragWatch.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMenuBar>
#include <QPainter>
#include <QRubberBand>
#include <QScrollArea>
#include <QScrollBar>
#include <QShortcut>
#include <QTabWidget>

// A row of makeValuePage. The name becomes both the object name of the value's label and its key
// in m_valueLabels, so it must differ from the names on the other pages.
struct WinHeightProfile::ValueLabel
{
    QString caption;
    const char *name; ///< of the label that shows the value
};

namespace {

using Painting = std::function<void(QPainter &, QSize)>;

// The arguments go on to the constructor of Widget, so makeNamed<QListWidget>("pathChooser", this)
// passes a parent. Without a parent among them the widget stays unowned until a layout, tab widget
// or scroll area takes it.
template <class Widget, class... Arguments>
Widget *makeNamed(const char *name, Arguments... arguments)
{
    auto *widget = new Widget(arguments...);
    widget->setObjectName(name);
    return widget;
}

void setBackground(QWidget *widget, Qt::GlobalColor color)
{
    QPalette colors = widget->palette();
    colors.setColor(QPalette::Window, color);
    widget->setPalette(colors);
    // Qt paints the palette colour of a child widget only with this switch on. It then fills the
    // area before each paint event, so the paint functions need not clear it.
    widget->setAutoFillBackground(true);
}

QWidget *makeSurface(const char *name, const Painting &paint)
{
    auto *surface = new Event2SignalConverter(nullptr, name);
    // The lambda holds its own copy of paint, which lives as long as the connection. A widget can
    // be painted only during its paint event, so the slot has to run within the signal, as a
    // direct connection does.
    QObject::connect(surface, &Event2SignalConverter::signalPaintEvent, surface, [=] {
        QPainter painter(surface);
        paint(painter, surface->size());
    });
    return surface;
}

QWidget *makeChart(const char *name, const Painting &paint)
{
    QWidget *chart = makeSurface(name, paint);
    setBackground(chart, Qt::black);
    return chart;
}

// The zones come as a function because the legend asks for them anew at each painting: those of
// altitude and speed change with the recorded values. The legend has a fixed width and the plot
// takes the rest.
QWidget *makeChartPage(const QByteArray &name, const std::function<Zones()> &zones,
                       const Painting &plot)
{
    auto *page = makeNamed<QWidget>(name + "Page");
    QWidget *legend = makeChart(
        name + "Legend", [zones](QPainter &painter, QSize) { drawLegend(painter, zones()); });
    legend->setFixedWidth(forLetters(90));
    auto *layout = new QHBoxLayout(page);
    layout->setContentsMargins(5, 5, 5, 5);
    layout->addWidget(legend);
    layout->addWidget(makeChart(name + "Plot", plot), 1);
    return page;
}

/// What is typed at the end of the field goes again unless it is a digit or one of \a others.
void keepDigits(QLineEdit *field, const QString &others = {})
{
    // setText emits textChanged again, so the lambda runs until the end fits: "12ab" becomes "12a"
    // and then "12". An empty text ends the chain.
    QObject::connect(field, &QLineEdit::textChanged, field, [=](const QString &text) {
        if (!text.isEmpty() && !text.back().isDigit() && !others.contains(text.back()))
            field->setText(text.chopped(1));
    });
}

} // namespace

WinHeightProfile::WinHeightProfile(QWidget *parent)
    : QMainWindow(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint
                              | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint)
{
    setObjectName("Hoehenprofil");
    setWindowTitle(tr("Höhenprofil der Strecke "));
    setFocusPolicy(Qt::StrongFocus);

    m_header = makeNamed<QLabel>("header", tr("Höhen- und Streckenprofil"));
    m_header->setTextFormat(Qt::PlainText);
    m_header->setFont(QFont("arial black", 14));
    m_header->setAlignment(Qt::AlignHCenter | Qt::AlignBottom);
    m_header->setMinimumWidth(550);
    m_header->setFixedHeight(50);
    auto *midMark = makeNamed<QLabel>("midMark", tr("Strecke in Kilometer"));
    midMark->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    midMark->setFixedHeight(30);
    m_foot = makeNamed<QTabWidget>("foot");
    m_foot->setFixedHeight(forLetters(150));

    setCentralWidget(new QWidget);
    // Most of the widgets made above have no parent yet; adding them to this layout hands them to
    // the central widget, which the main window owns.
    auto *layout = new QVBoxLayout(centralWidget());
    layout->setContentsMargins(4, 4, 4, 4);
    layout->setSpacing(0);
    layout->addWidget(m_header);
    layout->addWidget(makeDisplay(), 1);
    layout->addWidget(midMark);
    layout->addWidget(m_foot);
    addPages();
    makeTrainingPages();
    makeMenus();
    makePathChooser();
    // The height of 0 is a placeholder that expandedTo replaces with the minimum height. The hint
    // depends on the finished content, so this has to follow the making of pages and menus.
    resize(QSize(forLetters(760), 0).expandedTo(minimumSizeHint()));
    // The window itself takes the focus, so that typing does not land in one of the limit fields
    // at first.
    setFocus();

    // The view is looked up once, here: without one the signal stays unconnected. As the context
    // object it also ends the connection when it is destroyed.
    if (g_view2D)
        connect(this, &WinHeightProfile::setCameraPosition, g_view2D,
                [](int x, int y) { center2DOnPoint(P2D(x, y)); });
    // When the object about to go has the ID in m_pathId, the profile is calculated anew with
    // nullptr in its place. With this window as the context, the manager no longer calls the
    // lambda once the window is gone.
    connect(GeoObjectManager::instance(), &GeoObjectManager::sigAboutToRemoveObject, this,
            [this](const GvGeoObject *object) {
                if (object->getId() == m_pathId)
                    calcProfile(sampleStep, nullptr);
            });
}

// The profile

QLineEdit *WinHeightProfile::makeLimitField(const char *name)
{
    auto *field = makeNamed<QLineEdit>(name);
    // With digits alone this allows limits up to 9999.
    field->setMaxLength(4);
    field->setFrame(false);
    field->setAlignment(Qt::AlignRight);
    field->setFixedHeight(forLetters(20));
    keepDigits(field);
    // Return fires both signals, while leaving the field can fire only editingFinished. So
    // takeLimits also gets a limit that was typed without Return.
    connect(field, &QLineEdit::returnPressed, this, &WinHeightProfile::slotSetBorders);
    connect(field, &QLineEdit::editingFinished, this, &WinHeightProfile::takeLimits);
    return field;
}

QWidget *WinHeightProfile::makeDisplay()
{
    auto *dInterval = makeNamed<QWidget>("dInterval");
    dInterval->setFixedWidth(forLetters(45));
    auto *limits = new QVBoxLayout(dInterval);
    limits->setContentsMargins(2, 2, 2, 26);
    limits->addWidget(m_edUBorder = makeLimitField("edUBorder"));
    limits->addStretch();
    limits->addWidget(m_edLBorder = makeLimitField("edLBorder"));

    // m_wid is made further down. That works because the lambda reads the member when it paints,
    // not when it is created. The title is laid out along the height of the profile and not of
    // this strip, which can be taller.
    QWidget *dLeft = makeSurface("dLeft", [this](QPainter &painter, QSize size) {
        ProfileDrawing::drawAxisTitle(painter, QRect(0, 0, size.width(), m_wid->height()));
    });
    dLeft->setFixedWidth(15);
    // drawing() is called at each painting, so the labels follow the current state of the profile.
    // The 2 pixels keep them off the right edge.
    QWidget *dCenter = makeSurface("dCenter", [this](QPainter &painter, QSize size) {
        drawing().drawHeightLabels(painter, size.width() - 2);
    });
    dCenter->setFixedWidth(35);

    m_wid = new Event2SignalConverter(nullptr, "wid");
    setBackground(m_wid, Qt::white);
    m_wid->setFixedSize(497, 278);
    m_wid->setCursor(Qt::PointingHandCursor);
    // As a child of m_wid the rubber band is placed in the same coordinates as the mouse events of
    // the profile, and it moves along when the profile is scrolled.
    m_zoomBand = new QRubberBand(QRubberBand::Rectangle, m_wid);
    new DragWatch(m_wid, [this] { endDrag(); });
    using Surface = Event2SignalConverter;
    connect(m_wid, &Surface::signalMousePressed, this, &WinHeightProfile::slotMousePressed);
    connect(m_wid, &Surface::signalMouseMoved, this, &WinHeightProfile::slotMouseMoved);
    connect(m_wid, &Surface::signalMouseReleased, this, &WinHeightProfile::slotMouseReleased);
    connect(m_wid, &Surface::signalPaintEvent, this, &WinHeightProfile::slotWidPaintEvent);

    m_dRight = makeNamed<QScrollArea>("dRight");
    m_dRight->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // The horizontal bar is shown even when there is nothing to scroll, so the height of the
    // viewport does not jump when the profile gets wider.
    m_dRight->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    m_dRight->setMinimumWidth(505);
    // The scroll area takes ownership of m_wid. As it is not told to resize its widget, m_wid
    // keeps its fixed size, and a profile wider than the viewport can be scrolled.
    m_dRight->setWidget(m_wid);
    // Events of the viewport pass through the eventFilter of this window before the viewport
    // handles them.
    m_dRight->viewport()->installEventFilter(this);
    connect(m_dRight->horizontalScrollBar(), &QScrollBar::valueChanged, this,
            &WinHeightProfile::renewPrintPreview);

    auto *displayW = makeNamed<QWidget>("displayW");
    displayW->setMinimumHeight(300);
    auto *layout = new QHBoxLayout(displayW);
    layout->setContentsMargins(1, 1, 1, 1);
    layout->setSpacing(0);
    // The cast is needed because the elements of a braced list must share one type for the loop to
    // deduce it.
    for (QWidget *widget : {dInterval, dLeft, dCenter, static_cast<QWidget *>(m_dRight)})
        layout->addWidget(widget);
    return displayW;
}

// The pages

QWidget *WinHeightProfile::makeValuePage(const std::vector<ValueLabel> &left,
                                         const std::vector<ValueLabel> &right)
{
    // The caller has to hand this page to an owner.
    auto *page = new QWidget;
    auto *grid = new QGridLayout(page);
    grid->setContentsMargins(5, 5, 5, 5);
    grid->setVerticalSpacing(0);
    for (const auto &[labels, column] : {std::pair(&left, 0), {&right, 3}}) {
        int row = 0;
        for (const auto &[caption, name] : *labels) {
            m_valueLabels[name] = makeNamed<QLabel>(name);
            grid->addWidget(new QLabel(caption), row, column);
            // The row is raised here, after the caption was placed, so both labels land in the
            // same row.
            grid->addWidget(m_valueLabels[name], row++, column + 1);
        }
        grid->setColumnMinimumWidth(column + 1, 110); // changing values must not move the columns
        // The spare width goes to the empty columns, which keeps each value next to its caption.
        // This also happens for an empty list, as on the page of the training evaluation.
        grid->setColumnStretch(column + 2, 1);
    }
    return page;
}

QWidget *WinHeightProfile::makeTravelSpeedPage()
{
    auto *page = new QWidget;
    auto *grid = new QGridLayout(page);
    grid->setContentsMargins(5, 5, 5, 5);
    grid->setColumnStretch(3, 2);
    // speed points to a member of the settings, so one lambda serves the three fields: each reads
    // its start value through the pointer and writes changes back through it.
    const auto addField = [&](int row, const QString &caption, const char *name,
                              float Settings::*speed) {
        auto *field =
            makeNamed<QLineEdit>(name, QString::number(ConfigManager::instance()->*speed));
        field->setFixedWidth(forLetters(50));
        keepDigits(field, ",.");
        // The text is read from the field and not taken from the signal. When "12x" is typed,
        // keepDigits, connected first, sets "12" before this lambda sees the outer signal, so "12"
        // is stored both times. The lambda copies field and speed, since it outlives the call of
        // addField.
        connect(field, &QLineEdit::textChanged, this,
                [=] { ConfigManager::instance()->*speed = float(parseDecimal(field->text())); });
        // The setting changes with each keystroke, but the duration is calculated again only when
        // the entry is finished.
        connect(field, &QLineEdit::editingFinished, this, &WinHeightProfile::slotCalcDuration);
        grid->addWidget(new QLabel(caption), row, 0);
        grid->addWidget(field, row, 1);
        grid->addWidget(new QLabel(tr("km/h")), row, 2);
        return field;
    };
    m_ascentField =
        addField(0, tr("Geschwindigkeit bei Steigung: "), "tS01", &Settings::gradientSpeed);
    m_plainField = addField(1, tr("Geschwindigkeit in der Ebene: "), "tS21", &Settings::plainSpeed);
    m_descentField =
        addField(2, tr("Geschwindigkeit bei Gefälle: "), "tS11", &Settings::descentSpeed);
    return page;
}

// The order of the calls is the order of the tabs. The training pages are kept apart, because
// showTrainingTabs switches them on and off.
void WinHeightProfile::addPages()
{
    m_foot->addTab(makeValuePage({{tr("Gesamtlänge: "), "ri02"},
                                  {tr("Tiefster Punkt: "), "ri12"},
                                  {tr("Höchster Punkt: "), "ri22"},
                                  {tr("Maximale Steigung: "), "ri32"},
                                  {tr("Maximales Gefälle: "), "ri42"}},
                                 {{tr("Tourdauer: "), "r03"},
                                  {tr("Durchschnittsgeschwindigkeit: "), "r13"},
                                  {tr("Summe Steigungen: "), "r23"},
                                  {tr("Summe Gefälle: "), "r33"}}),
                   tr("Übersicht"));
    m_foot->addTab(makeValuePage({{tr("Aktuelle Geschwindigkeit: "), "tPMr01"},
                                  {tr("Aktuelle Höhe: "), "tPMr11"},
                                  {tr("Aktuelle Steigung: "), "tPMr41"},
                                  {tr("Position x: "), "tPMr20"},
                                  {tr("Position y: "), "tPMr31"}},
                                 {{tr("Bisherige Distanz: "), "tPMr04"},
                                  {tr("Verbleibende Distanz: "), "tPMr14"},
                                  {tr("Bisherige Tourdauer: "), "tPMr24"},
                                  {tr("Verbleibende Tourdauer: "), "tPMr34"}}),
                   tr("Positionsmarke"));

    // The series is passed at paint time through this, so a newly calculated profile shows up with
    // the next repaint.
    const auto gradientPlot = [this](QPainter &painter, QSize size) {
        drawGradientPlot(painter, size, m_profile.series);
    };
    const auto timePlot = [this](QPainter &painter, QSize size) {
        drawTimePlot(painter, size, m_profile.series);
    };
    m_foot->addTab(makeChartPage("gradient", Zones::ofGradient, gradientPlot),
                   tr("Steigungsprofil"));
    m_foot->addTab(makeTravelSpeedPage(), tr("Geschwindigkeit"));
    m_foot->addTab(makeChart("timePage", timePlot), tr("Zeitprofil"));
}

void WinHeightProfile::makeTrainingPages()
{
    // Legend and plot each call zones() when they paint. Both read the same m_channels entry, so
    // the colours of the bars match the legend even after another import. The inner lambdas copy
    // the channel, as they outlive chartOf.
    const auto chartOf = [this](CicloChannel channel, const char *name) {
        const auto zones = [=] { return Zones::ofChannel(channel, m_channels[channel]); };
        return makeChartPage(name, zones, [=](QPainter &painter, QSize size) {
            drawChannelPlot(painter, size, m_channels[channel], zones());
        });
    };
    QWidget *evaluationPage = makeValuePage({{tr("Pulsfrequenz: "), "tTraining01"},
                                             {tr("Temperatur: "), "tTraining11"},
                                             {tr("Trittfrequenz: "), "tTraining21"},
                                             {tr("Barometrische Höhe: "), "tTraining31"},
                                             {tr("Gemessene Geschwindigkeit: "), "tTraining41"}},
                                            {});
    m_trainingPages = {{chartOf(CicloChannel::Pulse, "pulse"), tr("Puls")},
                       {chartOf(CicloChannel::Altitude, "altitude"), tr("Barometrische Höhe")},
                       {chartOf(CicloChannel::Temperature, "temperature"), tr("Temperatur")},
                       {chartOf(CicloChannel::Cadence, "cadence"), tr("Trittfrequenz")},
                       {chartOf(CicloChannel::Speed, "speed"), tr("Gemessene Geschwindigkeit")},
                       {evaluationPage, tr("Trainingsauswertung")}};
    // The pages are made without a parent, and a page that was never added would have no owner.
    // Taking a tab away does not delete its page or change its parent, so the pages survive being
    // hidden and go with the tab widget.
    showTrainingTabs(true); // from now on they are the tab widget's
    showTrainingTabs(false);
}

// The commands

void WinHeightProfile::makeMenus()
{
    using Window = WinHeightProfile;
    QMenu *file = menuBar()->addMenu(tr("&Datei"));
    // The shortcut texts pass through tr as well, so a translation can choose other keys.
    file->addAction(tr("Fensterinhalt in Zwischenablage &Kopieren"), this, &Window::slotCopyWindow,
                    tr("Ctrl+C"));
    file->addAction(tr("Fensterinhalt als Bild &Speichern..."), this, &Window::slotSaveWindow,
                    tr("Ctrl+S"));
    file->addSeparator();
    file->addAction(tr("Höhenwerte als Textdatei (*.txt) exportieren"), this,
                    &Window::slotExportValues, tr("Ctrl+T"));
    file->addAction(tr("Höhenwerte als Microsoft-Excel-Datei (*.XLS) exportieren"), this,
                    &Window::slotExport2Excel, tr("Ctrl+E"));
    file->addSeparator();
    file->addAction(tr("Fensterinhalt &Drucken..."), this, &Window::slotPrintRoute);
    file->addAction(tr("Drucker&einstellungen..."), this, &Window::slotPrinterSetup);
    file->addSeparator();
    file->addAction(tr("&Fenster schließen"), this, &Window::slotClose);

    QMenu *settings = menuBar()->addMenu(tr("&Einstellungen"));
    m_coupleAction = settings->addAction(tr("&Höhenprofil mit Übersichtskarte koppeln"), this,
                                         &Window::slotConnectTo2D);
    m_coupleAction->setCheckable(true);
    // The slots of these actions are connected to triggered, which setChecked does not emit. So
    // slotConnectTo2D is not called while the menu is built.
    m_coupleAction->setChecked(true);
    m_markPointsAction =
        settings->addAction(tr("Linien&Punkte markieren"), this, &Window::slotToggleMarkPoints);
    m_markPointsAction->setCheckable(true);

    QMenu *training = menuBar()->addMenu(tr("&Training"));
    training->addAction(tr("&Ciclo-Rohdaten importieren"), this, &Window::slotImportCiclo);
}

void WinHeightProfile::makePathChooser()
{
    m_pathChooser = makeNamed<QListWidget>("pathChooser", this);
    // The list has this window as its parent and is deleted with it, but the dialog flag makes it
    // a window of its own instead of an area inside this one.
    m_pathChooser->setWindowFlags(Qt::Dialog);
    m_pathChooser->setWindowModality(Qt::ApplicationModal);
    m_pathChooser->setWindowTitle(tr("Pfad wählen"));
    connect(m_pathChooser, &QListWidget::itemActivated, this,
            &WinHeightProfile::slotCicloPathSelected);
    // A list widget, unlike a QDialog, does not close on Escape by itself. Closing only hides it,
    // so the same list can be shown again.
    new QShortcut(QKeySequence::Cancel, m_pathChooser, m_pathChooser, &QWidget::close);
}
