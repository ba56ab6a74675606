/*
 * Puts the generated form into an abstract widget: a derived class supplies the reactions to
 * Return and to changed text in both lines, while languageChange() sets the captions anew.
 */
#pragma once

#include "ui_GUI_CoordWidget.h"

#include <QWidget>

/// The form of the coordinate widget: two captioned lines.
class GUI_CoordWidget : public QWidget, protected Ui::GUI_CoordWidget
{
    Q_OBJECT

public:
    explicit GUI_CoordWidget(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void slotXReturnPressed() = 0;
    virtual void slotYReturnPressed() = 0;
    virtual void slotXTextChanged() = 0;
    virtual void slotYTextChanged() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
