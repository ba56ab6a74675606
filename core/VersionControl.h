#pragma once

#include "base/CipherKeys.h"
#include "core/EditionCatalogue.h"

#include <QCoreApplication>
#include <QString>
#include <utility>
#include <vector>

/// A 2D map that the user can choose. Metres in the map grid; "lu" is the lower left corner,
/// "ro" the upper right one.
struct DataSet2D
{
    QString name;
    double coordLuX = 0, coordLuY = 0, coordRoX = 0, coordRoY = 0;
    QString mapFile; ///< MPF description, relative to the base folder
    QString mpfBase; ///< name prefix of the overlay pyramid's files
    double metresPerPixel = 0;
    int minDistance = 0, maxDistance = 0; ///< viewing distance, metres
    int exportLevel = -1;                 ///< pyramid level of rendered pictures; -1 none
    double exportMetresPerPixel = 0;      ///< finest resolution of rendered pictures
    QString baseFolder;                   ///< empty: the data directory
    QString copyright;                    ///< empty: the line of the edition
    bool external = false;                ///< lies outside the data directory
};

/// A 3D scene that the user can choose.
struct DataSet3D
{
    QString name;
    QString configFileName; ///< relative to the base folder
    double metresPerPixel = 0;
    double minEpsMeshQuality = 0, maxEpsMeshQuality = 0;
    double minHeight = 0; ///< of the camera above the terrain, metres
    QString baseFolder;   ///< empty: the data directory
    QString copyright;    ///< empty: the line of the edition
};

/// A product on the hard disk or on a data medium.
struct InstalledProduct
{
    QString keyName; ///< "Aerolux" is the program itself
    QString displayName;
    QString folder;
    std::vector<std::pair<quint16, QString>> translations; ///< language identifier, name
    bool dataFound = false;    ///< all volume lists of the edition exist
    bool onDataMedium = false; ///< else on the hard disk
};

/// The installation: which edition this is, what map data it offers and which products hold them,
/// and which 2D and 3D data set is in use. Lives as long as the process; GUI thread only.
class VersionControl
{
    Q_DECLARE_TR_FUNCTIONS(VersionControl)

public:
    static VersionControl *instance();

    /// Reads "Version.txt" and "language.xml" in the working folder, the data sets and the
    /// installed products, and rebuilds the program's volume lists. False when the installation
    /// can't be used. With \a keepSameEdition nothing is read again while the edition stays the
    /// same.
    bool load(bool keepSameEdition);
    /// Once, when the translator is installed.
    void translateTexts();
    /// Reads again what load() has read of the data directory, whose medium has come only now.
    /// False when a volume list can't be written.
    bool readDataMedium();
    /// Looks for data media again and rebuilds the volume lists; false when one can't be written.
    bool rescanDataMedia();
    /// For the user: the file, value or folder for which one of these was last false.
    const QString &getFault() const { return m_fault; }

    /// The install folder of the partner route planner; false when it is not installed.
    static bool readRoutePlannerFolder(QString &folder);
    /// Adds the data sets of a file behind those there are.
    void readDataSetConfig(const QString &path);
    /// Takes the data directory from the language file; false when it can't be opened.
    bool readLanguageFile(const QString &fileName);
    /// Display name and translations from the product's own file.
    static void readProductFile(InstalledProduct &product);

    // The edition
    int getEdition() const { return m_edition.number; }
    const QString &getEditionText() const { return m_edition.word; } ///< its line in "Version.txt"
    const QString &getProductCaption() const { return m_edition.caption; }
    const QString &getDataMediumName() const { return m_edition.dataMediumName; }
    const QString &getDataCopyrightLine() const { return m_edition.dataCopyrightLine; }
    const QString &getOvlMapName() const { return m_edition.ovlMapName; }
    const QString &getHelpFile() const { return m_edition.helpFile; }
    const QString &getProductHelpFile() const { return m_edition.productHelpFile; }
    const QString &getLegendFile() const { return m_edition.legendFile; }
    const QString &getDeviceExportName() const { return m_edition.deviceExportName; }
    int getCoordinateSystem() const { return m_edition.coordinateSystem; }
    int getZone() const { return m_edition.zone; }
    int getSearchLimit() const { return m_edition.searchLimit; }
    int getTileLevelFirst() const { return m_edition.tileLevelFirst; } ///< of the 2D tile tree
    int getTileLevelEnd() const { return m_edition.tileLevelEnd; }     ///< not included
    double getNavigationOffset() const { return m_edition.navigationOffset; }
    bool isCityEdition() const { return m_edition.city; }
    bool isLegendHelpFile() const { return m_edition.legendHelpFile; }
    bool isLegendLanguageNeutral() const { return true; }
    bool hasLoadingLabels() const { return m_edition.loadingLabels; }
    bool hasSelectionMarker() const { return m_edition.selectionMarker; }
    bool hasVectorLayer() const { return m_edition.vectorLayer; }

    // The same in every edition
    QString getScenePrefix() const { return "lux3d_"; }
    QString getTranslationBase() const { return "Aerolux"; }
    QString getSettingsBase() const { return "Aerolux"; }
    QString getUserSettingsBase() const { return "Aerolux_User"; }
    QString getHeightPicture() const { return "profil.tif.mpf"; }
    QString getHeightFolder() const { return "PD/"; }
    QString getOverviewFolder() const { return "OD"; }
    QString getSceneConfigName() const { return "SD/tk25_3D.cfg"; }
    int getMarkerIconSize() const { return 128; }
    int getRowShuffleSeed() const { return int(CipherKeys::get().rowSeed); }
    int getTileColumns() const { return 36; } ///< tiles of 1024 x 1024 pixels
    int getTileRows() const { return 24; }
    int getBackgroundRed() const { return 254; }
    int getBackgroundGreen() const { return 254; }
    int getBackgroundBlue() const { return 254; }

    // Updates
    const QString &getUpdateHost() const { return m_edition.updateHost; }
    const QString &getUpdateListPath() const { return m_edition.updateListPath; } ///< empty: none
    const QString &getUpdateProductName() const { return m_edition.updateProductName; }
    QString getUpdateFile() const { return "localUpdates.xml"; }
    QString getUpdateFolderName() const { return "Heruntergeladene Updates"; }

    // Languages
    int getLanguageCount() const { return int(m_edition.languages.size()); }
    const LanguageEntry *getLanguage(int index) const; ///< null outside the list
    int findLanguage(int langId) const;                ///< index, or -1
    QString getLanguageCode(int langId) const;         ///< null when not offered

    // Installed products and the about box
    int getProductCount() const { return int(m_products.size()); }
    const InstalledProduct *getProduct(int index) const; ///< null outside the list
    QString getVersionText() const;
    QString getAboutText() const;
    QString getDataCopyrightText() const;
    /// \a langId is the language of the settings.
    QString getInstalledProductsText(int langId) const;

    // Data sets
    const QString &getDataDirectory() const { return m_dataDirectory; } ///< ends with its separator
    int get2DDataSetCount() const { return int(m_dataSets2D.size()); }
    int get3DDataSetCount() const { return int(m_dataSets3D.size()); }
    DataSet2D *get2DDataSet(int index); ///< null outside the list
    DataSet3D *get3DDataSet(int index);

    /// Chooses a data set: the getters below answer with its values from then on. An index without
    /// a data set is kept, the values then stay as they were.
    void setSelected2DDataSet(int index);
    void setSelected3DDataSet(int index);
    int getSelected2DDataSet() const { return m_selected2D; }
    int getSelected3DDataSet() const { return m_selected3D; }
    QString get2DDataSetName() const; ///< the caption when none is selected
    QString get3DDataSetName() const;
    QString getDataCopyright2D() const;
    QString getDataCopyright3D() const;

    double getCoordLuX() const { return m_map.coordLuX; }
    double getCoordLuY() const { return m_map.coordLuY; }
    double getCoordRoX() const { return m_map.coordRoX; }
    double getCoordRoY() const { return m_map.coordRoY; }
    const QString &getMapFile() const { return m_map.mapFile; }
    const QString &getMpfBase() const { return m_map.mpfBase; }
    double getMetresPerPixel() const { return m_map.metresPerPixel; }
    double getExportMetresPerPixel() const { return m_map.exportMetresPerPixel; }
    int getMinDistance() const { return m_map.minDistance; }
    int getMaxDistance() const { return m_map.maxDistance; }
    int getExportLevel() const { return m_map.exportLevel; }
    bool isExternal2D() const { return m_map.external; }
    double get3DMetresPerPixel() const { return m_scene.metresPerPixel; }
    double getMinHeight() const { return m_scene.minHeight; }
    /// What the relative file names of the chosen data set start from; the data directory unless
    /// the data set has a folder of its own.
    const QString &getBaseFolder2D() const;
    const QString &getBaseFolder3D() const;

private:
    bool fail(const QString &fault); ///< always false
    void selectEdition(const Edition &edition);
    void findProducts();
    void findDataMedia();
    bool rebuildVolumeLists();
    QString findProductFault() const; ///< when no map product has its data

    QString m_fault;
    Edition m_edition;
    QString m_dataDirectory;
    QString m_installFolder;
    std::vector<InstalledProduct> m_products;

    std::vector<DataSet2D> m_dataSets2D;
    std::vector<DataSet3D> m_dataSets3D;
    int m_selected2D = 0, m_selected3D = 0;
    DataSet2D m_map; ///< in use: a copy of the selected one, or the edition's own
    DataSet3D m_scene;
};
