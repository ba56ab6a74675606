/*
 * Shows the caption and value of one user status column and a line of device text, in letters that
 * shrink with the window. nextValue() moves m_valueId to the next column and refreshValue()
 * fetches its texts, leaving the old ones in place when there is no main window or status.
 * Whatever changes a text or the size ends in fitLetters(), which fits the labels to what they
 * hold at that moment.
 */
#include "training/views/WinVelmontTextMode.h"

#include "training/plugin/ApplicationProxy.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/common/Pictures.h"
#include "training/windows/main/WinVelmontMain.h"
#include "ui_GUI_VelmontTextMode.h"

namespace {

const WinVelmontUserStatus *userStatus()
{
    const WinVelmontMain *main = ApplicationProxy::instance()->getMainWindow();
    return main ? main->getUserStatus() : nullptr;
}

/// Gives the label letters of \a points, or as much less as its text needs to fit into \a width.
void fit(QLabel &label, double points, int width)
{
    QFont font = label.font();
    font.setPointSizeF(points);
    const int needed = QFontMetrics(font).horizontalAdvance(label.text());
    // A text of 800 pixels at 200 points gets 150 points for a width of 600. The cast rounds down,
    // and 6 points is the least, even where the text is still too wide.
    font.setPointSize(std::max(6, int(needed > width ? points * width / needed : points)));
    label.setFont(font);
}

} // namespace

WinVelmontTextMode::WinVelmontTextMode(QWidget *parent, Qt::WindowFlags flags)
    : TrainingWindow(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontTextMode>())
{
    m_ui->setupUi(this);
    setWindowIcon(trainingIcon("view-text"));
}

WinVelmontTextMode::~WinVelmontTextMode() = default;

void WinVelmontTextMode::showInArea()
{
    show();
    watchFrame();
    limitFrame();
    fitLetters();
}

void WinVelmontTextMode::nextValue()
{
    if (userStatus())
        m_valueId = userStatus()->nextColumnId(m_valueId);
    refreshValue();
}

void WinVelmontTextMode::refreshValue()
{
    QString caption, value;
    if (!userStatus() || !userStatus()->columnTexts(m_valueId, &caption, &value))
        return;
    m_ui->lbCaption->setText(caption);
    m_ui->lbValue->setText(value);
    fitLetters();
}

void WinVelmontTextMode::setDeviceText(const QString &text)
{
    m_ui->lbDevText->setText(text);
    fitLetters();
}

void WinVelmontTextMode::resizeEvent(QResizeEvent *e)
{
    fitLetters();
    TrainingWindow::resizeEvent(e);
}

void WinVelmontTextMode::fitLetters()
{
    // Nothing is sized while hidden, so showInArea() shows the window first and fits the letters
    // last.
    if (!isVisible())
        return;
    const double fullHeight = 6.2 * logicalDpiY(); // what the three lines need at their full size
    const double scale = std::min(1.0, height() / fullHeight);
    const int room = width() - 30;
    fit(*m_ui->lbCaption, 100 * scale, room);
    fit(*m_ui->lbDevText, 35 * scale, room);
    fit(*m_ui->lbValue, 200 * scale, room);
}
