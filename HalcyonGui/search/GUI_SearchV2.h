/*
 * Sets up the generated form and leaves the reactions to a derived class, which has to override
 * the pure virtual slots before it can be instantiated.
 */
#pragma once

#include "ui_GUI_SearchV2.h"

#include <QWidget>

/// The form of the newer place search. Each category button has its POI type as the property
/// "poiType".
class GUI_SearchV2 : public QWidget, protected Ui::GUI_SearchV2
{
    Q_OBJECT

public:
    explicit GUI_SearchV2(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QWidget(parent, flags)
    {
        // Connections made here reach the overrides of the derived class later. While this
        // constructor runs, that part does not exist yet, so no slot may be triggered.
        setupUi(this);
    }

public slots:
    virtual void slotLastResultsActivated(int index) = 0;
    // Two overloads share this name, so a connection by member pointer has to select one, for
    // example with qOverload.
    virtual void slotRadiusChanged(int kilometres) = 0;
    virtual void slotRadiusChanged(const QString &kilometres) = 0;
    virtual void slotSelectAllPOI() = 0;
    virtual void slotSelectNoPOI() = 0;
    virtual void slotSearchCity() = 0;
    virtual void slotShowResult() = 0;
    virtual void slotResultDoubleClicked(QTreeWidgetItem *row) = 0;
    virtual void slotSearchHouse() = 0;
    virtual void slotShowCoord() = 0;
    virtual void slotPageChanged(int page) = 0;
    virtual void slotShowMarker(bool on) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }
};
