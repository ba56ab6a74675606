#include "documents/PlainMessage.h"

QMessageBox::StandardButton showPlainMessage(QMessageBox::Icon icon, const QString &caption,
                                             const QString &text, QWidget *parent,
                                             QMessageBox::StandardButtons buttons,
                                             QMessageBox::StandardButton usual)
{
    QMessageBox box(icon, caption, text, buttons, parent);
    box.setTextFormat(Qt::PlainText);
    box.setDefaultButton(usual);
    return QMessageBox::StandardButton(box.exec());
}
