#pragma once

#include "ui_GUIObject.h"

#include <QMainWindow>

/// The form of the object manager: the list with its priority buttons, the stack of edit pages, and
/// the menus and tool bars. Others reach its actions and pages, too.
class GUIObject : public QMainWindow, public Ui::GUIObject
{
    Q_OBJECT

public:
    explicit GUIObject(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QMainWindow(parent, flags)
    {
        setupUi(this);
    }

public slots:
    virtual void actionAddPicPOI() = 0;
    virtual void actionAddTextPOI() = 0;
    virtual void actionAddMarker() = 0;
    virtual void actionAddAnnotation() = 0;
    virtual void slotAddPath() = 0;
    virtual void slotAddPoly() = 0;

    virtual void slotUndoAction() = 0;
    virtual void slotCopyObject() = 0;
    virtual void slotDeleteObjects() = 0;
    virtual void slotConvertPOI() = 0;
    virtual void slotLockAll() = 0;
    virtual void slotUnlockAll() = 0;
    virtual void slotHideAll() = 0;
    virtual void slotShowAll() = 0;

    virtual void slotPrioTopButtonClicked() = 0;
    virtual void slotPrioFastUpButtonClicked() = 0;
    virtual void slotPrioUpButtonClicked() = 0;
    virtual void slotPrioDownButtonClicked() = 0;
    virtual void slotPrioFastDownButtonClicked() = 0;
    virtual void slotPrioBottomButtonClicked() = 0;
    virtual void slotFocusObject2D() = 0;
    virtual void slotFocusObject3D() = 0;

    virtual void slotLoadProject() = 0;
    virtual void slotAddProject() = 0;
    virtual void slotSaveProject() = 0;
    virtual void slotSaveProjectAs() = 0;
    virtual void slotCloseWindow() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
