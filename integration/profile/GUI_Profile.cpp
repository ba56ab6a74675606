/*
 * Completes the form of the profile window in code: icons for the width and marker boxes, and for
 * each curve colour a legend entry and a column of values. setupUi() has to run first, as it
 * creates the widgets and grids that the rest fills. The colours are added in ascending order, so
 * an index into m_colorLabels is also the colour's index.
 */
#include "integration/profile/GUI_Profile.h"

#include "integration/profile/CurveStyles.h"
#include "training/plots/PlotSupport.h"

namespace {

constexpr int legendRows = 6;

} // namespace

GUI_Profile::GUI_Profile(QWidget *parent, Qt::WindowFlags flags) : QMainWindow(parent, flags)
{
    setupUi(this);
    CurveStyles::setWidthIcons(*comboWidth);
    CurveStyles::setMarkerIcons(*comboMarker);
    for (int color = 0; color < CurveStyles::colorCount; ++color)
        addColorLabels(color);
    // The row below the six takes the spare height and keeps the legend together at the top.
    legendGrid->setRowStretch(legendRows, 1);
    resize(size().expandedTo(minimumSizeHint()));
}

GUI_Profile::~GUI_Profile()
{
    // A field that loses the focus while the window goes would call a slot that is gone.
    for (QLineEdit *field : findChildren<QLineEdit *>())
        field->disconnect(this);
    // The pages are deleted only by the base class, when this part of the object is gone.
    tabWidget->disconnect(this);
}

std::array<QCheckBox *, ProfileCurve::count> GUI_Profile::diagramChecks() const
{
    return {checkHoehen, checkSteigung, checkSpeed, checkPuls, checkWatt, checkRPM};
}

void GUI_Profile::addColorLabels(int color)
{
    constexpr int black = 7;
    const auto addLabel = [color](QGridLayout *grid, int row, int column, const QString &name) {
        auto *label = new QLabel;
        label->setObjectName(name.arg(color + 1));
        label->setTextFormat(Qt::PlainText);
        grid->addWidget(label, row, column);
        return label;
    };

    // Six colours go down before the next block of three columns begins: colour 7 stands in row 1,
    // columns 3 and 4.
    const int row = color % legendRows, column = color / legendRows * 3;
    ColorLabels labels{addLabel(legendGrid, row, column, "textPic%1"),
                       addLabel(legendGrid, row, column + 1, "textPfadName%1"),
                       {}};
    labels.swatch->setPixmap(CurveStyles::swatch(color));
    labels.name->setText(tr("Pfad-Name für Kurve %1").arg(color + 1));

    // Black leaves the palette unset, so its values keep the inherited text colour.
    QPalette colored;
    if (color != black)
        colored.setColor(QPalette::WindowText, textColorFor(CurveStyles::color(color)));
    for (int i = 0; i < int(labels.values.size()); ++i) {
        QLabel *value = addLabel(valueGrid, i, color + 2, "textV%1_" + QString::number(i + 1));
        value->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
        value->setPalette(colored);
        value->setText(i + 1 < int(labels.values.size()) ? "000.0" : "00:00");
        labels.values[i] = value;
    }
    valueGrid->setColumnStretch(color + 2, 1);
    m_colorLabels.push_back(labels);
}
