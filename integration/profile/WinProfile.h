#pragma once

#include "base/algebra/Vector.h"
#include "integration/profile/GUI_Profile.h"
#include "integration/profile/SpeedProfile.h"

#include <functional>
#include <memory>
#include <vector>

class DrawableObject;
class Path;
class ProfileDiagrams;
class Printer;
class WinProfileSelektor;
struct FileToWrite;
struct FileType;

/// The profile diagram: height, gradient, speed, pulse, power and cadence of several paths over
/// distance or time, with their statistics, exports and prints. What is set on the first two pages
/// takes effect when the diagram page is entered or an output is made.
class WinProfile : public GUI_Profile
{
    Q_OBJECT

public:
    /// The program's one window; it is made hidden by the first call.
    static WinProfile *getInstance();
    WinProfile();
    ~WinProfile() override;

    /// Shows the window with these paths. They have to live until the call that gives the next
    /// list has returned, also while the window is hidden.
    void showPaths(const std::vector<Path *> &paths);
    /// Replaces the list and shows nothing. An empty list lets go of all paths.
    void fillPaths(const std::vector<Path *> &paths);

    std::vector<WinProfileSelektor *> activePaths() const; ///< those that have a colour
    int checkedDiagramMask() const;
    int shownCurveMask() const;
    /// Both ask the user when there are several; 0 and null for none.
    int chooseDiagram();
    WinProfileSelektor *choosePath();

    /// \a x is in the unit of the x axis, minutes or kilometres. It also moves the mark on the map.
    void showValuesAtPosition(double x);
    void drawDataOverview(QPainter &painter, int width, int height) const;
    Printer &printer();

public slots:
    void slotAllOff() override;
    void slot12On() override;
    void slotColorDistr() override;
    void slotColorChanged(WinProfileSelektor *selector, int color);
    void slotWidthAll() override;
    void slotMarkerAll() override;

    void slotRadioWeg(bool on) override { slotRadioZeit(!on); }
    void slotRadioZeit(bool on) override;
    void slotRadioKMH(bool on) override { slotRadioPace(!on); }
    void slotRadioPace(bool on) override;
    void slotFilter(int value) override;

    void slotSpeedEbeneIn() override;
    void slotSpeedSteig5In() override;
    void slotSpeedSteig10In() override;
    void slotSpeedFall5In() override;
    void slotSpeedFall10In() override;
    void slotSelectProfil() override;
    void slotNewProfile() override;
    void slotChangeProfile() override;
    void slotDelProfile() override;

    void slotTabChanged(int page) override;
    void slotZoomOn() override;
    void slotMarkerOn() override;
    void slot2DViewOn() override;
    void slotPathSelected(int item) override; ///< of the box with the shown paths
    void slotAddMarker(P2D position);
    void slotRemoveMarker();

    void slotCopy() override;
    void slotCopyASCII() override;
    void slotCopyData() override;
    void slotSave() override;
    void slotSaveASCII() override;
    void slotSaveExcel() override;
    void slotExportData() override;
    void slotPrint() override;
    void slotPrintData() override;
    void slotPrinterSettings() override;
    void slotLegendeCommon() override;
    void slotLegendeNo() override;
    void slotClose() override { hide(); }

signals:
    void setMarkPoint2D(P2D position);
    void removeMarkPoint();
    void setCameraPosition(int x, int y);
    /// The window was hidden, by minimising too.
    void closed();

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    enum Page { SelectionPage, SettingsPage, DiagramPage };

    /// Where the user saved the last output of a kind.
    struct RememberedFile
    {
        QString name;
        QString folder = {};
    };

    void addPath(Path *path);
    void widenForPaths();
    WinProfileSelektor *pathWithColor(int color) const; ///< the first one, or null
    void recomputeProfiles();
    void rebuildDiagrams();
    void updateLegend();
    void layoutDiagrams();
    void updateDiagramChecks();
    void setMarkerMode(bool on);
    void pickerPosition(double x);

    void loadSpeedProfiles();
    void saveSpeedProfiles();
    void showSpeeds();
    void takeSpeed(const QLineEdit &field, double &speed);
    int selectedSpeedProfile() const; ///< -1: none

    void refreshBeforeOutput();
    QString chooseCurveText(const QString &failure);
    QImage chooseDiagramPicture();
    QImage dataOverviewPicture();
    FileToWrite askForFile(RememberedFile &last, const std::vector<FileType> &types);
    void savePicture(const QImage &picture, const QString &failure);
    void print(const std::function<void(QPainter &)> &paint);
    void warn(const QString &text);

    std::vector<WinProfileSelektor *> m_selectors;
    WinProfileSelektor *m_currentPath = nullptr; ///< whose position is marked on the map
    DrawableObject *m_lineOnMap = nullptr;       ///< put there for its mark
    QVBoxLayout *m_selectorBox;
    ProfileDiagrams *m_diagrams;

    ProfileAxes m_axes;
    double m_filterWidth = -1; ///< metres
    SpeedSettings m_speeds, m_savedSpeeds;
    bool m_pathsSwitched = true; ///< since the diagrams were built
    bool m_legendInOutput = true;

    std::unique_ptr<Printer> m_printer;
    RememberedFile m_pictureFile{"Bild.png"};
    RememberedFile m_textFile{"Werte.txt"};
    RememberedFile m_sheetFile{"Diagramm.xlsx"};
};
