#pragma once

#include "HalcyonGui/exchange/ExchangeFrame.h"
#include "HalcyonGui/objects/GUIObject.h"
#include "base/algebra/Vector.h"

#include <array>
#include <functional>

/// The object manager: the list of the project's map objects, the edit page of the current one,
/// and the commands that create, delete, convert and order them. It keeps rows, page and the
/// objects' selected flags in step with the registry, which owns the objects. It needs the main
/// window with both map windows.
class WinObject : public GUIObject
{
    Q_OBJECT

public:
    explicit WinObject(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    QSize sizeHint() const override { return {280, 600}; }
    QSize minimumSizeHint() const override;
    using GUIObject::setMinimumSize;
    void setMinimumSize(int width, int height); ///< the bars come on top of \a height

    // WinObjectSelection.cpp
    GvGeoObject *getCurrentObject() const { return m_currentObject; } ///< may be null
    void stopPagePicking();
    void resetEditPages(); ///< before the project goes: no picking, no current object, no page

    // WinObjectCreation.cpp
    /// Takes \a object into the registry as one undo step; it becomes the current one.
    void addCreatedObject(GvGeoObject *object);
    /// Switches the actions that create points off, all but \a kept, and ends picking.
    void setCreateAction(QAction *kept);

signals:
    void sigPathActive(bool active); ///< whether a line of more than one point is shown
    void sigUpdate2D();
    void sigUpdate3D();

public slots:
    // WinObject.cpp
    void slotLoadProject() override;
    void slotAddProject() override;
    void slotSaveProject() override;
    void slotSaveProjectAs() override;
    void slotCloseWindow() override;
    void slotFlight(bool on);
    void slotShowHeightprofile();

    // WinObjectSelection.cpp: what has changed elsewhere
    /// Settles what is selected, and which page shows, after objects have come or gone: whoever
    /// changes the list only announces it. After a deletion the user goes on with the first row.
    void slotObjectTableChanged();
    void slotUpdateListView();
    void slotSelectionChangedExternal();
    void slotUndoOccured(GvGUID id);
    void slotFocusOnObject(GvGeoObject *object);
    void slotPoiPositionChanged();
    void slotPathPointMoved();
    void slotNumWaypointsChanged();
    void slotResetSubWindowPicking();
    void slotSelectAll();

    // WinObjectCreation.cpp. The first four start or end creating points, as their action stands.
    void actionAddPicPOI() override { switchCreation(createImagePointAction); }
    void actionAddTextPOI() override { switchCreation(createTextPointAction); }
    void actionAddMarker() override { switchCreation(createMarkerPointAction); }
    void actionAddAnnotation() override { switchCreation(createAnnotationAction); }
    void slotAddPath() override;
    void slotAddPoly() override;
    void slotDisableButtons() { setCreateAction(nullptr); }

    // WinObjectEditing.cpp
    void slotUndoAction() override;
    void slotCopyObject() override;
    void slotDeleteObjects() override;
    void slotConvertPOI() override;
    void slotLockAll() override;
    void slotUnlockAll() override;
    void slotHideAll() override;
    void slotShowAll() override;
    void slotElevationChanged();

    // WinObjectImport.cpp
    void slotImportSGN();
    void slotImportPTH();
    void slotImportGPX();
    void slotImportASCII();
    void slotImportPOI();
    void slotImportCSV();
    void slotImportOVL();
    void slotImportXOL();
    void slotImportCRS();
    void actionImportMagellanWegpunkt();
    void actionImportMagellanRoute();
    void actionImportMagellanTrack();
    void actionImportMagellanGeoCache();

    // WinObjectExport.cpp
    void slotExportSGN();
    void slotExportPTH();
    void slotExportGPX();
    void slotExportASCII();
    void slotExportASCIILUREF();
    void slotExportOVL();
    void slotExportKML();
    void slotExportCRS();
    void slotExportVelmontPath();
    void actionExportMagellanWegpunkt();
    void actionExportMagellanRoute();
    void actionExportMagellanTrack();
    void actionExportMagellanGeoCache();

    // WinObjectContainer.cpp
    void slotPackContainer();
    void slotUnPackContainer();

    // WinObjectViews.cpp: the order of drawing, and showing an object in a view
    void slotPrioTopButtonClicked() override { moveCurrentRow(-objectListView->countItems()); }
    void slotPrioFastUpButtonClicked() override { moveCurrentRow(-fastStep); }
    void slotPrioUpButtonClicked() override { swapCurrentRow(-1); }
    void slotPrioDownButtonClicked() override { swapCurrentRow(1); }
    void slotPrioFastDownButtonClicked() override { moveCurrentRow(fastStep); }
    void slotPrioBottomButtonClicked() override { moveCurrentRow(objectListView->countItems()); }
    void slotFocusObject2D() override;
    void slotFocusObject3D() override;

    // WinObjectDevices.cpp: PDAs and navigation devices
    void slot2DMapToPDA();
    void slotPathToPDA();
    void slotInstallPDA();
    void slotOpenPDAHelp();
    void slotTarnKartenexport();
    void slotTarnKartenexportPC();
    void slotTarnLinienexport();
    void slotTarnLinienimport();
    void slotPDAGPXSelected(QString *path);

protected slots:
    void slotSelectionChanged();
    void slotEnablePrioSorting(bool on);
    void slotProcess2DPickPoint(P2D grid);
    void slotProcess3DPickPoint(P3D scene);

protected:
    bool eventFilter(QObject *button, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    static constexpr int fastStep = 5; ///< rows

    // WinObject.cpp
    void setupToolBars();
    void connectPages();
    void connectList();
    void connectRegistry();
    std::array<PointPage *, 4> pointPages() const; ///< in the order of the kinds of sign
    void deleteSelectedPoint();
    void updateViews();

    // WinObjectCommands.cpp
    void connectFileCommands();
    void offerCommands();
    void updateActionStates();
    void updateEditActions(bool hasSelection);

    // WinObjectSelection.cpp
    void forgetObject(GvGeoObject *object);
    void showCurrentObject();
    void exchangePage(ObjectPage *page);
    void raisePage(QWidget *page);
    ObjectPage *pageFor(const GvGeoObject *object) const;
    ObjectPage *shownPage() const;

    // WinObjectCreation.cpp
    void switchCreation(QAction *action);
    void setPickMode(bool on);
    void createPathObject(Path *path);
    void createPointObject(const std::function<void(POI &)> &place);

    // WinObjectImport.cpp
    void importFiles(const ExchangeFrame::Format &format, const QString &proposal,
                     const std::function<bool(const QString &)> &read);
    QStringList importOverlays(const ExchangeFrame::Format &format,
                               const std::function<bool(const QString &)> &read);
    void importPointLists(const ExchangeFrame::Format &format, const QString &error,
                          int (*progressStep)(int count));

    // WinObjectExport.cpp
    void exportLines(const ExchangeFrame::Format &format, const QString &error,
                     const std::function<bool(const Path &, const QString &)> &write);
    void exportLinesAsText(int system);

    // WinObjectContainer.cpp
    bool unpackContainer(const QString &file);

    // WinObjectDevices.cpp
    void connectDeviceCommands();

    // WinObjectViews.cpp
    void swapCurrentRow(int rows);
    void moveCurrentRow(int rows);

    ExchangeFrame m_exchange;
    GvGeoObject *m_currentObject = nullptr; ///< the only one that a page shows
    bool m_firstPdaSync = true;
    bool m_pickMode = false;         ///< the next pick in a view creates a point
    bool m_newObjectPending = false; ///< the next object shown is new: its page starts editing
    bool m_isImporting = false;      ///< the list waits for the end
};
