#pragma once

#include "ui_ObjectHeader.h"

#include <QWidget>

/// The rows with which every edit page begins: kind, lock, name and link of the object. The
/// properties are for the pages' forms; ObjectPage does the work.
class ObjectHeader : public QWidget, public Ui::ObjectHeader
{
    Q_OBJECT
    Q_PROPERTY(QString kind READ kind WRITE setKind)
    Q_PROPERTY(QString lockToolTip READ lockToolTip WRITE setLockToolTip)
    Q_PROPERTY(QString openLinkToolTip READ openLinkToolTip WRITE setOpenLinkToolTip)

public:
    explicit ObjectHeader(QWidget *parent = nullptr) : QWidget(parent) { setupUi(this); }

    QString kind() const { return typeValueLabel->text(); }
    void setKind(const QString &text) { typeValueLabel->setText(text); }
    QString lockToolTip() const { return lockButton->toolTip(); }
    void setLockToolTip(const QString &text) { lockButton->setToolTip(text); }
    QString openLinkToolTip() const { return openLinkButton->toolTip(); }
    void setOpenLinkToolTip(const QString &text) { openLinkButton->setToolTip(text); }

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
