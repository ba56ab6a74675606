/*
 * Shows a line of text and the picture of the panel buttons. The status text and the logout
 * countdown share one label, so m_statusText keeps the former until the countdown is over. Hints
 * and colour are passed straight to the picture, which also holds them for getKeyHint().
 */
#include "training/windows/main/WinVelmontDeviceStatus.h"

#include "core/FillText.h"
#include "training/windows/main/KeyPicture.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPainter>

namespace {

/// Ends in dots where it has too little room.
class StatusLabel : public QLabel
{
    using QLabel::QLabel;

    // Shortens the text at each painting to the width of that moment; text() stays whole, so a
    // wider window shows more again.
    void paintEvent(QPaintEvent *) override
    {
        QPainter(this).drawText(rect(), Qt::AlignVCenter,
                                fontMetrics().elidedText(text(), Qt::ElideRight, width()));
    }
};

} // namespace

WinVelmontDeviceStatus::WinVelmontDeviceStatus(QWidget *parent)
    : QWidget(parent), m_label(new StatusLabel(this)), m_keys(new KeyPicture(this))
{
    QFont large = font();
    large.setPointSize(12);
    m_label->setFont(large);
    m_label->setTextFormat(Qt::PlainText);
    // With its width ignored, a long text cannot force the window to grow; the stretch in the
    // layout gives the label whatever the picture leaves.
    m_label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    m_keys->setToolTip(tr("Was die vier Tasten am Gerät jetzt tun"));

    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(8, 3, 8, 3);
    layout->addWidget(m_label, 1);
    layout->addWidget(m_keys);
}

void WinVelmontDeviceStatus::setStatusText(const QString &text)
{
    m_statusText = text;
    m_label->setText(text);
}

void WinVelmontDeviceStatus::setAutoLogoutCountdown(bool show, int seconds)
{
    // m_statusText is not touched here, which is what lets a call with false restore it.
    m_label->setText(
        show ? fillText(tr("Automatische Benutzerabmeldung in %is"), {QString::number(seconds)})
             : m_statusText);
}

void WinVelmontDeviceStatus::setKeyHint(int position, int code)
{
    m_keys->setHint(position, code);
}

int WinVelmontDeviceStatus::getKeyHint(int position) const
{
    return m_keys->hint(position);
}

void WinVelmontDeviceStatus::setTrainingMode(bool on)
{
    m_keys->setRed(on);
}
