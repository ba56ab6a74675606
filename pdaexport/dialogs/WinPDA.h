#pragma once

#include "core/WindowSettings.h"
#include "pdaexport/browser/FileCopy.h"
#include "pdaexport/dialogs/GUI_PDA.h"
#include "pdaexport/export/Corridor.h"
#include "pdaexport/export/MapContainer.h"

#include <array>

class QProgressDialog;
class QtDirectoryBrowser;
class WFramePic;
class WinGamma;
struct MapExport;
struct RawPicture;

/// Exports a part of the map, or a corridor along a line, for the mobile app or the navigator: into
/// a folder of the PC or onto the device.
class WinPDA : public GUI_PDA, public WindowSettings
{
    Q_OBJECT

public:
    enum Mode { Pda, Pnd, Pc };
    static constexpr int formatCount = 3; ///< indexes are those of MapFormat

    explicit WinPDA(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinPDA() override;

    void setExportMode(int mode);
    void setFormatEnabled(int index, bool offered);
    void setDefaultFormat(int index) { m_defaultFormat = index; }

    /// The program goes on while an export runs, but there is only one at a time.
    bool isExporting() const { return bool(m_container); }
    void discardExport(); ///< before the process ends in the middle of one

    void saveSettings(XML_File &section);
    bool loadSettings(XML_File &section); ///< true when it names a folder
    void writeWindowSettings(XML_File &section) override { saveSettings(section); }
    bool readWindowSettings(XML_File &section) override { return loadSettings(section); }

    // WinPDAExport.cpp. Source folders end with their separator.
    /// Asks the user when one of the files is there already. A device has to be connected.
    bool mayReplace(const FilePlace &folder, const QStringList &fileNames);
    /// The files belong together: all arrive or none.
    bool copyToSelectedFolder(const QString &sourceFolder, const QStringList &fileNames,
                              QProgressDialog *progress, bool askOverwrite);
    bool copyToDeviceFolder(const QString &sourceFolder, const QString &deviceFolder,
                            const QString &fileName, QProgressDialog *progress, bool toDevice,
                            bool askOverwrite);
    bool copyFromDeviceFolder(const QString &deviceFolder, const QString &targetFolder,
                              const QString &fileName, QProgressDialog *progress);

public slots:
    /// Shows the dialog for \a area and exports; 1 when the user has asked for that. \a gamma shows
    /// its effect on \a overview.
    int run(const BBox2D &area, double metresPerPixel, const RawPicture *overview, WinGamma *gamma);

    void slotExport() override;
    void slotCancel() override { reject(); }
    void slotResChanged(int) override { updateCapacity(false); }
    void slotGamma() override;

    // WinPDAPreview.cpp
    void slotPathSelect(const QString &name) override;
    void slotTileSizeMoved(int halfWidth) override;

    // WinPDAExport.cpp
    /// Without \a deviceFolder the map goes to the folder that the user has chosen. \a factor
    /// divides the resolution.
    void Map2PDA(const QString &name, const QString &deviceFolder, int factor);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    bool connectDevice();
    void fillLineList();
    void fillFormatList();
    void openLastFolder();
    FilePlace selectedFolder() const; ///< the path may be empty
    void refuse(QWidget *field, const QString &reason);
    MapFormat chosenFormat() const;

    // WinPDAPreview.cpp
    void renderPreview();
    void buildCorridor(std::vector<P2D> points, int halfWidth);
    void updatePreview();
    void updateCapacity(bool estimateOnly);
    void updateEstimate();
    void updateFreeMemory();

    // WinPDAExport.cpp
    bool prepareTarget(const FilePlace &folder, const QString &name);
    bool writeMap(const MapExport &job, const QString &folder, QProgressDialog &progress);
    bool transferMap(const FilePlace &folder, const QString &name, QProgressDialog &progress);
    bool failToWrite(const QString &folder);
    bool failToTransfer();
    bool fail(const QString &reason);

    int m_mode = Pda;
    QStringList m_formatNames;
    std::array<bool, formatCount> m_isOffered = {true, true, true};
    int m_defaultFormat = 1;
    QtDirectoryBrowser *m_browser;
    FilePlace m_folder; ///< chosen last; the path may be empty

    BBox2D m_initialArea, m_area;
    double m_metresPerPixel = 0;
    const RawPicture *m_overview = nullptr; ///< during run()
    WinGamma *m_gamma = nullptr;

    std::optional<Corridor> m_corridor; ///< has its own copy of the line
    WFramePic *m_previewFrame;
    QImage m_preview, m_mask; ///< of the area
    double m_estimate = 0;    ///< MB

    std::unique_ptr<MapContainer> m_container; ///< while an export runs
};
