#pragma once

#include <QCoreApplication>
#include <QStringList>
#include <optional>

class GvGeoObject;
class QWidget;

/// What all imports and exports of the object manager share: the file dialogs with the folders and
/// names that they remember until the program ends, the questions and the warnings.
class ExchangeFrame
{
    Q_DECLARE_TR_FUNCTIONS(WinObject)

public:
    /// Without its folder. Import and export of a format share it.
    struct RememberedName
    {
        QString name;
        bool isSet = false; ///< false: it is still the default

        QString ifSet() const { return isSet ? name : QString(); }
    };
    RememberedName lastSgnFile{"Schilder.sgn"}, lastPthFile{"Pfad.pth"}, lastTxtFile{"Linie.txt"},
        lastAscFile{"POI.asc"}, lastCsvFile{"POI.csv"}, lastOvlFile{"Overlay.ovl"},
        lastGpxFile{"Datei.gpx"}, lastXolFile{"Datei.xol"}, lastKmlFile{"Datei.kml"},
        lastContainerFile{"Datei.lfz"}, lastCrsFile{"Datei.crs"};

    /// One command's file dialog.
    struct Format
    {
        RememberedName &last;
        QString extension; ///< without its dot
        QString filter, caption;
        QWidget *parent = nullptr;
    };

    /// Proposes the name of \a first, which may be null. With a \a fileCount above 1 it is the
    /// files of perObjectFileNames() that the user is asked to replace. Empty when he has
    /// cancelled.
    QString askForExportFile(const Format &format, const GvGeoObject *first, int fileCount = 1);
    void rememberExport(const Format &format, const QString &file);
    /// Both in one.
    QString chooseExportFile(const Format &format, const GvGeoObject *first, int fileCount = 1);
    /// The file itself for one object, else "tour_0.txt", "tour_1.txt", ... for "tour.old.txt".
    static QStringList perObjectFileNames(const QString &file, int count, const QString &extension);

    /// Empty when the user has cancelled.
    QStringList askForImportFiles(const Format &format, const QString &proposal,
                                  bool allowsSeveral = true);
    void rememberImport(const Format &format, const QString &file);
    static bool hasExtension(const QString &file, const QString &extension);
    /// False, after a message, for a text file that is too large to be read.
    static bool checkSize(const QString &file);

    // Each of them ends the wait cursor first.
    static void warn(const QString &caption, const QString &text, QWidget *parent = nullptr);
    static void showError(const QString &text, QWidget *parent = nullptr);
    static QString listOf(const QStringList &files); ///< short enough for a message box
    static bool ask(const QString &question);        ///< true for Yes
    static bool mayReplaceFiles();

private:
    /// Taken from the settings when they are first needed.
    std::optional<QString> m_importDir, m_exportDir;
};
