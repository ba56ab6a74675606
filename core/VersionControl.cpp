/*
 * Finds out which edition is installed, which map products and data media belong to it and which
 * data sets can be shown. load() goes through these in order: data directory, edition, data set
 * file, installed products, media, and last the merged volume lists, which it writes into the
 * program's folder. The getters answer from the members filled on the way. m_map and m_scene are
 * copies of the chosen data sets, or the edition's own values until one is chosen.
 */
#include "core/VersionControl.h"

#include "core/XML_File.h"
#include "platform/DataMedia.h"
#include "platform/InstallValues.h"
#include "platform/QtPaths.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"
#include "platform/WriteFile.h"

#include <QDir>
#include <QFile>

#include <algorithm>

namespace {

const QString ownProduct = "Aerolux";
const QString folderValue = "INSTDIR";             ///< of each product among the install values
const QString dataSetConfig = "SD/Dataconfig.xml"; ///< below the data directory
const QString fontTag = "<font face=arial size=3>";
// 2500 metres on 1024 pixels, about 2.44 for each; ownScene() uses twice that, about 4.88.
constexpr double metresPerPixel = 2500.0 / 1024;

QString translated(const QString &text)
{
    // The German text itself is the key of the translation, and comes back unchanged when there is
    // none.
    return QCoreApplication::translate("VersionControl", text.toUtf8().constData());
}

/// The element of that index, null outside the list.
template <typename List>
auto at(List &list, int index) -> decltype(list.data())
{
    // The pointer leads into the list itself, so it is valid only until that list is cleared or
    // refilled.
    return index >= 0 && index < int(list.size()) ? &list[index] : nullptr;
}

QString valueKey(const Edition &edition, const QString &product)
{
    // For the product "Aerolux" the key ends in "\Aerolux\2.0".
    return edition.registryKey + '\\' + product + "\\2.0";
}

/// The map that an edition shows as long as no data set is chosen.
DataSet2D ownMap(const Edition &edition)
{
    // The corners are 90000 apart in x and 60000 in y; at 2500 for 1024 pixels that makes a map of
    // 36864 by 24576 pixels.
    DataSet2D map;
    map.coordLuX = 3408000;
    map.coordLuY = 5650000;
    map.coordRoX = 3498000;
    map.coordRoY = 5710000;
    map.mapFile = "TD/BA2D.tif.mpf";
    map.mpfBase = "TD/FreizeitRadwege_2D.";
    map.metresPerPixel = map.exportMetresPerPixel = metresPerPixel;
    map.minDistance = 300;
    map.maxDistance = 80000;
    map.external = edition.external2D;
    return map;
}

DataSet3D ownScene()
{
    DataSet3D scene;
    scene.metresPerPixel = 2 * metresPerPixel;
    scene.minHeight = 150;
    return scene;
}

DataSet2D readDataSet2D(XML_File &record)
{
    DataSet2D map;
    map.name = record.readString("NAME");
    map.coordLuX = record.readDouble("COORD_LU_X");
    map.coordLuY = record.readDouble("COORD_LU_Y");
    map.coordRoX = record.readDouble("COORD_RO_X");
    map.coordRoY = record.readDouble("COORD_RO_Y");
    map.mapFile = record.readString("MAP_FILE");
    map.mpfBase = record.readString("MPF_BASE");
    map.metresPerPixel = record.readDouble("MPP");
    map.minDistance = record.readInt("MIN_DIST");
    map.maxDistance = record.readInt("MAX_DIST");
    map.exportLevel = record.readInt("EXPORTLEVEL", -1);
    // The default is the value of "MPP", which therefore has to be read before.
    map.exportMetresPerPixel = record.readDouble("EMPP", map.metresPerPixel);
    return map;
}

DataSet3D readDataSet3D(XML_File &record)
{
    DataSet3D scene;
    scene.name = record.readString("NAME");
    scene.configFileName = record.readString("CONFIGFILENAME");
    scene.metresPerPixel = record.readDouble("MPP");
    scene.minEpsMeshQuality = record.readDouble("MINEPSMESHQUALITY");
    scene.maxEpsMeshQuality = record.readDouble("MAXEPSMESHQUALITY");
    scene.minHeight = record.readDouble("MINHEIGHT");
    return scene;
}

/// The records NAME_0, NAME_1, ... of a list. The count comes from the file as well: a record that
/// is not there is passed over.
std::vector<XML_File> readRecords(XML_File &file, const QString &countName, const QString &name)
{
    std::vector<XML_File> records;
    const int count = file.readInt(countName);
    for (const int index : file.getListIndexes(name)) {
        // With a count of 3 and the records 0, 2 and 5, the records 0 and 2 are returned.
        if (index < count)
            records.push_back(file.getListChild(name, index));
    }
    return records;
}

/// The product on a data medium, told by a marker file: the product's folder is the first word of
/// the first line, its key name the second line. False when there is none.
bool readMarker(const QString &medium, InstalledProduct &product)
{
    const auto marker = readFile(resolvePath(medium + "/RNAV.GV"));
    if (!marker)
        return false;
    const QStringList lines = decodeLines(marker->left(2048));
    // Only the first 2048 bytes of the marker are looked at. A first line "Maps\West extra" gives
    // "Maps/West".
    const QString folder = lines.value(0).simplified().section(' ', 0, 0).replace('\\', '/');
    // cleanPath() resolves any ".." in the folder, without which the comparison at the end would
    // say nothing about where it lies.
    product.folder = QDir::cleanPath(medium + '/' + folder);
    product.keyName = product.displayName = lines.value(1);
    product.onDataMedium = true;
    // The folder has to be the medium or lie below it. The slash keeps "/media/ab" from passing as
    // a part of "/media/a". On false the product is already partly filled, so the caller must drop
    // it.
    return product.folder == medium || product.folder.startsWith(medium + '/');
}

/// Adds the volumes of a product's list to the program's own, each once and with its whole path.
/// False when the product has no such list.
///
/// The list of a product in the program's folder is the program's own: its names stay as they are,
/// and lead to their files after the folder was moved, too. Earlier versions put the folder before
/// them at each start.
bool addVolumes(const QString &folder, const QString &listName, bool isOwn, QStringList &ownList)
{
    constexpr int mostVolumes = 1000; // each is tried for every part of the map
    const auto list = readFile(resolvePath(folder + listName));
    if (!list)
        return false;
    QStringList volumes = decodeLines(*list).mid(0, mostVolumes);
    volumes << QString(); // an empty line ends each product's
    for (QString &volume : volumes) {
        // The folder ends in a slash, so a second slash means that another whole path follows.
        // With "/p/TD/", the entry "/p/TD//p/TD/x" becomes "/p/TD/x": repeated prefixes go, the
        // last one stays.
        while (volume.startsWith(folder + '/'))
            volume.remove(0, folder.size());
        // The merged list lies in another folder than this product, where a relative name would
        // lead nowhere.
        if (!isOwn && !volume.isEmpty() && !volume.startsWith('/'))
            volume.prepend(folder);
        // An empty line is added only after a line with text, so the merged list neither begins
        // with one nor has two in a row. A product whose volumes are all listed already adds
        // nothing.
        const bool isNew = volume.isEmpty() ? !ownList.value(ownList.size() - 1).isEmpty()
                                            : !ownList.contains(volume);
        if (isNew)
            ownList << volume;
    }
    return true;
}

} // namespace

VersionControl *VersionControl::instance()
{
    static VersionControl installation;
    return &installation;
}

// Loading

bool VersionControl::load(bool keepSameEdition)
{
    // Done before the edition is compared, so the data directory is read again even when the rest
    // is kept. A failure leaves the directory as it was.
    readLanguageFile("language.xml");

    const QString fileName = QDir().absoluteFilePath(resolvePath(QString("Version.txt")));
    const auto versionFile = readFile(fileName);
    const Edition edition = findEdition(decodeLines(versionFile.value_or("")).value(0).trimmed());
    // Everything stays here: products, data sets, selection and texts already translated.
    if (keepSameEdition && edition.number != 0 && edition.number == m_edition.number)
        return true;
    // Has to come before the steps below: it clears the lists they append to and sets the registry
    // key that findProducts() searches. It also runs before the faults are reported, so that
    // nothing of a former edition remains after them.
    selectEdition(edition);
    const QString valueFiles = InstallValues::files().join(", ");
    if (!versionFile) {
        return fail(tr("Die Datei %1 fehlt oder kann nicht gelesen werden.\nIn welchem Ordner das "
                       "Programm installiert ist, sagen die Installationswerte in %2.")
                        .arg(fileName, valueFiles));
    }
    if (edition.number == 0)
        return fail(tr("Die Datei %1 nennt keine bekannte Ausgabe des Programms.").arg(fileName));

    readDataSetConfig(m_dataDirectory + dataSetConfig);
    findProducts();
    if (m_installFolder.isEmpty()) {
        return fail(tr("Der Installationswert %1 fehlt in %2.")
                        .arg(valueKey(edition, ownProduct) + '\\' + folderValue, valueFiles));
    }
    // Must run before the products are checked, because dataFound is set while the volume lists
    // are rebuilt.
    const bool areListsWritten = rescanDataMedia();
    const bool hasData = std::any_of(m_products.begin(), m_products.end(),
                                     [](const auto &product) { return product.dataFound; });
    // When no product has its data, that fault replaces one about writing the lists. Otherwise a
    // false result comes with the fault that rebuildVolumeLists() has set.
    return hasData ? areListsWritten : fail(findProductFault());
}

bool VersionControl::fail(const QString &fault)
{
    // The false result lets callers record the fault and return in one statement.
    m_fault = fault;
    return false;
}

QString VersionControl::findProductFault() const
{
    // Names the first obstacle only: for each product the folder is tried before the lists in it.
    for (const InstalledProduct &product : m_products) {
        if (product.keyName == ownProduct)
            continue;
        if (!QFileInfo(resolvePath(product.folder)).isDir()) {
            return tr("Den Ordner %1 des Kartenprodukts %2 gibt es nicht.")
                .arg(product.folder, product.displayName);
        }
        for (const VolumeList &list : m_edition.volumeLists) {
            const QString file = product.folder + '/' + list.folder + '/' + list.fileName;
            if (!QFileInfo(resolvePath(file)).isReadable()) {
                return tr("Die Datei %1 des Kartenprodukts %2 fehlt oder kann nicht gelesen "
                          "werden.")
                    .arg(file, product.displayName);
            }
        }
    }
    // Reached when the loop had nothing to name, as when the program's own entry is the only one.
    return tr("Unter dem Schlüssel %1 in %2 steht kein Kartenprodukt.")
        .arg(m_edition.registryKey, InstallValues::files().join(", "));
}

void VersionControl::selectEdition(const Edition &edition)
{
    m_edition = edition;
    m_map = ownMap(edition);
    m_scene = ownScene();
    // The data set lists are emptied next, and while they are, index 0 finds nothing and the names
    // come from the edition's caption.
    m_selected2D = m_selected3D = 0;
    m_dataSets2D.clear();
    m_dataSets3D.clear();
    m_products.clear();
    m_installFolder.clear();
}

void VersionControl::findProducts()
{
    const InstallValues values = InstallValues::installed();
    for (const QString &name : values.subkeys(m_edition.registryKey)) {
        const QString folder = values.text(valueKey(m_edition, name), folderValue);
        // Only a null text passes over the subkey; an empty one still makes a product.
        if (folder.isNull())
            continue;

        InstalledProduct product;
        product.keyName = product.displayName = name;
        product.folder = folder;
        // The program's own entry gives the folder that the merged lists are written to. It stays
        // among the products too, so the loops over them have to skip it by name.
        if (name == ownProduct)
            m_installFolder = folder;
        m_products.push_back(product);
    }
}

void VersionControl::findDataMedia()
{
    for (const QString &medium : mountedDataMedia()) {
        // A new object for each medium, since readMarker() may leave a rejected one half filled.
        InstalledProduct product;
        if (readMarker(medium, product))
            m_products.push_back(product);
    }
}

bool VersionControl::readDataMedium()
{
    // readDataSetConfig() appends, so without this each data set would be there twice. Pointers
    // from get2DDataSet() and get3DDataSet() end here; the selected indexes and the copies in
    // m_map and m_scene stay.
    m_dataSets2D.clear();
    m_dataSets3D.clear();
    readDataSetConfig(m_dataDirectory + dataSetConfig);
    return rescanDataMedia();
}

bool VersionControl::rescanDataMedia()
{
    const auto onDataMedium = [](const InstalledProduct &product) { return product.onDataMedium; };
    // Media that are gone disappear this way, and those still there are not entered twice. The
    // installed products keep their order and stay in front, which also decides the order of the
    // volumes.
    m_products.erase(std::remove_if(m_products.begin(), m_products.end(), onDataMedium),
                     m_products.end());
    findDataMedia();
    return rebuildVolumeLists();
}

bool VersionControl::rebuildVolumeLists()
{
    const QFileInfo installFolder(resolvePath(m_installFolder));
    // One merged list for each of the edition's volume lists, under the same index.
    std::vector<QStringList> ownLists(m_edition.volumeLists.size());
    for (InstalledProduct &product : m_products) {
        if (product.keyName == ownProduct)
            continue;
        readProductFile(product);
        // Taken for granted until a list is missing. One missing list is enough to clear it, but
        // the volumes of the product's other lists are still merged.
        product.dataFound = true;
        // A product in the program's own folder has its lists in the very files that are written
        // below. All products must therefore be read before the first file is written.
        const bool isOwn = QFileInfo(resolvePath(product.folder)) == installFolder;
        for (std::size_t i = 0; i < ownLists.size(); ++i) {
            const VolumeList &list = m_edition.volumeLists[i];
            const QString folder = product.folder + '/' + list.folder + '/';
            if (!addVolumes(folder, list.fileName, isOwn, ownLists[i]))
                product.dataFound = false;
        }
    }

    // A list that is right already is left alone: the program starts on a full disk too.
    for (std::size_t i = 0; i < ownLists.size(); ++i) {
        const VolumeList &list = m_edition.volumeLists[i];
        const QString path = resolvePath(m_installFolder + '/' + list.folder + '/' + list.fileName);
        // The entries "a" and "" become "a", a line end and an empty line. An empty list becomes
        // an empty file, not a single line end.
        const QByteArray text = ownLists[i].isEmpty() ? "" : ownLists[i].join('\n').toUtf8() + '\n';
        // A file that can't be read differs from every text, even the empty one, so a missing list
        // is created.
        if (readFile(path) != text && !writeFile(path, text))
            return fail(tr("Die Datei %1 kann nicht geschrieben werden.").arg(path));
    }
    return true;
}

void VersionControl::translateTexts()
{
    // The translation replaces the German text that is its own key. Another language therefore
    // needs the edition to be selected anew first; a further call alone would look up the
    // translated text.
    for (QString *text :
         {&m_edition.helpFile, &m_edition.dataCopyrightText, &m_edition.dataMediumName,
          &m_edition.caption, &m_edition.dataCopyrightLine})
        *text = translated(*text);
    for (LanguageEntry &language : m_edition.languages)
        language.name = translated(language.name);
}

// Files

bool VersionControl::readLanguageFile(const QString &fileName)
{
    XML_File file;
    if (!file.openForLoad(fileName, "Language-Config-File"))
        return false;
    m_dataDirectory = file.readString("BASEDIR");
    return true;
}

void VersionControl::readProductFile(InstalledProduct &product)
{
    // Set back first, so that a repeated scan does not add the translations again and a product
    // without the file goes by its key name.
    product.displayName = product.keyName;
    product.translations.clear();

    XML_File file;
    if (!file.openForLoad(product.folder + "/product.cfg", "Product-Config-File"))
        return;
    product.displayName = file.readString("NAME", product.keyName);
    for (XML_File &record : readRecords(file, "TRANSLATIONS", "TRANSLATION"))
        product.translations.emplace_back(record.readInt("LANGID"), record.readString("NAME"));
}

void VersionControl::readDataSetConfig(const QString &path)
{
    XML_File file;
    if (!file.openForLoad(path, "Databasis-Config-File"))
        return;
    for (XML_File &record : readRecords(file, "NUMBEROFELEMENTS2D", "DATA2D"))
        m_dataSets2D.push_back(readDataSet2D(record));
    for (XML_File &record : readRecords(file, "NUMBEROFELEMENTS3D", "DATA3D"))
        m_dataSets3D.push_back(readDataSet3D(record));
}

bool VersionControl::readRoutePlannerFolder(QString &folder)
{
    const QString key = "SOFTWARE\\Kestrel Data Service GmbH\\R-Nav\\R-Nav 7\\Aerolux\\2.0";
    const InstallValues values = InstallValues::installed();
    // The result tells whether the key exists. The folder changes only if the key also holds a
    // value, so the caller's text serves as the default.
    if (!values.hasKey(key))
        return false;
    const QString installed = values.text(key, "INSTDIR");
    if (!installed.isNull())
        folder = installed;
    return true;
}

// Languages

const LanguageEntry *VersionControl::getLanguage(int index) const
{
    return at(m_edition.languages, index);
}

int VersionControl::findLanguage(int langId) const
{
    const auto &languages = m_edition.languages;
    const auto found = std::find_if(languages.begin(), languages.end(), [&](const auto &language) {
        // Only the lower 16 bits of the identifier count: 66567 is 65536 + 1031 and finds the
        // entry for 1031.
        return language.langId == quint16(langId);
    });
    return found == languages.end() ? -1 : int(found - languages.begin());
}

QString VersionControl::getLanguageCode(int langId) const
{
    // An unknown language gives the index -1, for which getLanguage() returns null, and so a null
    // code.
    const LanguageEntry *language = getLanguage(findLanguage(langId));
    return language ? language->code : QString();
}

// Installed products and the about box

const InstalledProduct *VersionControl::getProduct(int index) const
{
    return at(m_products, index);
}

QString VersionControl::getVersionText() const
{
    return m_edition.number == 0 ? "(Version: X.X.X)" : "(Version: 2.1.8)";
}

QString VersionControl::getAboutText() const
{
    return fontTag + tr("<b>Software: </b><br/>") + getVersionText()
           + tr("<br/>Das Urheberrecht an \"") + m_edition.dataMediumName
           + tr("\" liegt bei der Orbiscape GmbH, Lindental, Deutschland.<br/>");
}

QString VersionControl::getDataCopyrightText() const
{
    return tr("<b>Datenbestand: </b><br/>") + m_edition.dataCopyrightText + "<br/>";
}

QString VersionControl::getInstalledProductsText(int langId) const
{
    QString text = fontTag + tr("<b>Installierte Produkte: </b>");
    for (const InstalledProduct &product : m_products) {
        // The program itself is not one of its products, and a product that lacks one of its lists
        // is left out.
        if (product.keyName == ownProduct || !product.dataFound)
            continue;
        // Names come from files and keys, so characters such as "&" and "<" are escaped before
        // they join the markup.
        if (product.translations.empty())
            text += "<br/> " + product.displayName.toHtmlEscaped();
        for (const auto &[language, name] : product.translations) {
            // A product with translations is shown under the names for this language alone; its
            // display name is used only when it has none.
            if (language == quint16(langId))
                text += "<br/> " + name.toHtmlEscaped();
        }
    }
    return text;
}

// Data sets

DataSet2D *VersionControl::get2DDataSet(int index)
{
    return at(m_dataSets2D, index);
}

DataSet3D *VersionControl::get3DDataSet(int index)
{
    return at(m_dataSets3D, index);
}

void VersionControl::setSelected2DDataSet(int index)
{
    m_selected2D = index;
    if (const DataSet2D *map = get2DDataSet(index))
        m_map = *map;
}

void VersionControl::setSelected3DDataSet(int index)
{
    m_selected3D = index;
    if (const DataSet3D *scene = get3DDataSet(index))
        m_scene = *scene;
}

QString VersionControl::get2DDataSetName() const
{
    const DataSet2D *map = at(m_dataSets2D, m_selected2D);
    return map ? map->name : m_edition.caption;
}

QString VersionControl::get3DDataSetName() const
{
    const DataSet3D *scene = at(m_dataSets3D, m_selected3D);
    return scene ? scene->name : m_edition.caption;
}

QString VersionControl::getDataCopyright2D() const
{
    const DataSet2D *map = at(m_dataSets2D, m_selected2D);
    return map && !map->copyright.isEmpty() ? map->copyright : m_edition.dataCopyrightLine;
}

QString VersionControl::getDataCopyright3D() const
{
    const DataSet3D *scene = at(m_dataSets3D, m_selected3D);
    return scene && !scene->copyright.isEmpty() ? scene->copyright : m_edition.dataCopyrightLine;
}

const QString &VersionControl::getBaseFolder2D() const
{
    // Both choices are members, so the reference outlives the call, but its text may change with
    // the next selection or load. A caller that needs it longer has to copy it.
    return m_map.baseFolder.isEmpty() ? m_dataDirectory : m_map.baseFolder;
}

const QString &VersionControl::getBaseFolder3D() const
{
    return m_scene.baseFolder.isEmpty() ? m_dataDirectory : m_scene.baseFolder;
}
