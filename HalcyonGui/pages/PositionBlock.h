#pragma once

#include "ui_PositionBlock.h"

#include <QWidget>

/// The rows in which the pages of point objects show the position. PointPage does the work.
class PositionBlock : public QWidget, public Ui::PositionBlock
{
    Q_OBJECT
    Q_PROPERTY(QString chooseToolTip READ chooseToolTip WRITE setChooseToolTip)

public:
    explicit PositionBlock(QWidget *parent = nullptr) : QWidget(parent)
    {
        setupUi(this);
        coordWidget->layout()->setContentsMargins({});
    }

    QString chooseToolTip() const { return choosePositionButton->toolTip(); }
    void setChooseToolTip(const QString &text) { choosePositionButton->setToolTip(text); }

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
