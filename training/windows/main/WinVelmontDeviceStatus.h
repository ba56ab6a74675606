#pragma once

#include <QWidget>

class KeyPicture;
class QLabel;

/// The strip below the training windows: who is logged in on which device, and a picture of the
/// four panel buttons with what each of them does now.
class WinVelmontDeviceStatus : public QWidget
{
    Q_OBJECT

public:
    explicit WinVelmontDeviceStatus(QWidget *parent = nullptr);

    void setStatusText(const QString &text);
    /// Shows the seconds in place of the status text, or that again.
    void setAutoLogoutCountdown(bool show, int seconds);

    /// \a position: 0 left, 1 right, 2 up, 3 down (buttons 1, 3, 2, 4). \a code: see KeyHint.
    void setKeyHint(int position, int code);
    int getKeyHint(int position) const;
    /// The buttons are red while they steer a training.
    void setTrainingMode(bool on);

private:
    QLabel *m_label;
    KeyPicture *m_keys;
    QString m_statusText;
};
