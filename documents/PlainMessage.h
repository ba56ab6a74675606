#pragma once

#include <QMessageBox>

/// A message box for a text that may hold a name from outside: markup in it is shown as it is
/// written, and not obeyed. The result is the button.
QMessageBox::StandardButton
showPlainMessage(QMessageBox::Icon icon, const QString &caption, const QString &text,
                 QWidget *parent = nullptr, QMessageBox::StandardButtons buttons = QMessageBox::Ok,
                 QMessageBox::StandardButton usual = QMessageBox::NoButton);
