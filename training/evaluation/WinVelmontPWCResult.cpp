/*
 * Shows test results one after another in a single window. Each result goes through a queue: a
 * hidden window takes the next one and opens, a visible one leaves it waiting. Closing the window
 * loads the next waiting result instead, until the queue is empty.
 */
#include "training/evaluation/WinVelmontPWCResult.h"

#include "training/windows/common/Pictures.h"
#include "ui_GUI_VelmontPWCResult.h"

WinVelmontPWCResult::WinVelmontPWCResult(QWidget *parent, Qt::WindowFlags flags)
    : VelmontDialog(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontPWCResult>())
{
    m_ui->setupUi(this);
    setWindowIcon(trainingIcon("pulse"));
    setKeyHints(KeyHint::None, KeyHint::Back, KeyHint::None, KeyHint::None);
}

WinVelmontPWCResult::~WinVelmontPWCResult() = default;

void WinVelmontPWCResult::showInTurn(const Result &result)
{
    m_waiting.push_back(result);
    if (isVisible())
        return;
    showNext();
    open();
}

// Qt's accept() and reject() both end here. With A shown and B waiting, the first closing brings
// up B and the second really closes.
void WinVelmontPWCResult::done(int code)
{
    if (m_waiting.empty())
        VelmontDialog::done(code);
    else
        showNext();
}

// Needs a waiting result. The reference points into the queue, so the entry is removed last.
void WinVelmontPWCResult::showNext()
{
    const Result &next = m_waiting.front();
    m_ui->lbRider->setText(next.rider);
    setResult(next.percent);
    setMode(next.kind);
    m_waiting.pop_front();
}

// Kinds 2 and 3 share their ranges, other kinds than 1 to 3 get the first list, and the two lowest
// ranges are common to all.
QStringList WinVelmontPWCResult::ratingBands(int kind)
{
    QStringList bands{tr("über 160%"), tr("134% - 160%"), tr("100% - 133%")};
    if (kind == 1)
        bands = QStringList{tr("über 150%"), tr("125% - 150%"), tr("100% - 125%")};
    else if (kind == 2 || kind == 3)
        bands = QStringList{tr("über 140%"), tr("121% - 140%"), tr("100% - 120%")};
    return bands << tr("99% - 80%") << tr("unter 80%");
}

void WinVelmontPWCResult::setResult(int percent)
{
    m_ui->leResult->setText(tr("Ergebnis:") + ' ' + QString::number(percent) + " %");
}

void WinVelmontPWCResult::setMode(int kind)
{
    const QStringList headings{tr("Bewertung PWC 130:"), tr("Bewertung PWC 150:"),
                               tr("Bewertung PWC 170:"), tr("Bewertung Ausbelastung:")};
    // An unknown kind leaves the caption and the ranges as they were.
    if (kind < 0 || kind >= headings.size())
        return;
    m_ui->leCaption->setText(headings[kind]);
    QStringList bands = ratingBands(kind);
    // Takes one range for each label, so ratingBands must deliver at least five.
    for (QLabel *label :
         {m_ui->lbPercent1, m_ui->lbPercent2, m_ui->lbPercent3, m_ui->lbPercent4, m_ui->lbPercent5})
        label->setText(bands.takeFirst());
}
