/*
 * Carries the program's settings between the fields of Settings and an XML file. One table pairs
 * each key with a pointer to its field, and std::visit picks the Reader or Writer overload for the
 * field's type, so loading and saving cannot drift apart in their keys. load() and save() wrap
 * this with opening, the optional window section, closing and the reset of isModified. The choice
 * of language is passed on to VersionControl, with the language id as the stored value.
 */
#include "core/ConfigManager.h"

#include "core/Messages.h"
#include "core/VersionControl.h"
#include "core/WindowSettings.h"
#include "core/XML_File.h"
#include "platform/QtPaths.h"

#include <variant>

namespace {

const char *const formatName = "Aerolux-Config-File";

using Field =
    std::variant<double Settings::*, float Settings::*, int Settings::*, bool Settings::*,
                 QString Settings::*, P3D Settings::*, V3D Settings::*, ColorRGBA Settings::*>;

/// In the order of the file.
const struct
{
    // The name in the file, which need not resemble the field's: START_POI fills startCenter. A
    // renamed key no longer finds the value in files already saved.
    const char *key;
    // A member pointer, bound to an object only when readSettings() or writeSettings() applies it
    // to this.
    Field field;
} fields[] = {
    {"START_ACTX", &Settings::startActX},
    {"START_ACTY", &Settings::startActY},
    {"START_DATA", &Settings::startDataSet},
    {"START_EYE", &Settings::startEye},
    {"START_POI", &Settings::startCenter},
    {"START_UP", &Settings::startUp},
    {"QMFILE", &Settings::qmFile},
    {"MIPMAPPING", &Settings::mipmapping},
    {"TRILINEAR", &Settings::trilinear},
    {"USE_LOWRES", &Settings::useLowRes},
    {"SHOW_TOOLBAR", &Settings::showToolbar},
    {"USE_BIG_ICONS", &Settings::useBigIcons},
    {"SHOW_COORDS", &Settings::showCoords},
    {"SHOW_LEVEL", &Settings::showLevel},
    {"SHOW_HEIGHT", &Settings::showHeight},
    {"MAP2D_BILINEAR", &Settings::map2DBilinear},
    {"MAP2D_MIPMAPPING", &Settings::map2DMipmapping},
    {"MAP2D_TRILINEAR", &Settings::map2DTrilinear},
    {"MAP2D_MASSSTAB", &Settings::map2DScaleBar},
    {"MAP2D_LINK2D3D", &Settings::map2DLink3D},
    {"MAP2D_GRID", &Settings::map2DGrid},
    {"FIELD_OF_VIEW", &Settings::fieldOfView},
    {"PATHWIDTH", &Settings::pathWidth},
    {"VECTORSETTINGS", &Settings::vectorSettings},
    {"PATHCOLOR1", &Settings::pathColor1},
    {"PATHCOLOR2", &Settings::pathColor2},
    {"PATHCOLOR3", &Settings::pathColor3},
    {"GRIDCOLOR", &Settings::gridColor},
    {"HEIGHTFIELD_QUALITY", &Settings::heightfieldQuality},
    {"COORD_SYSTEM", &Settings::coordSystem},
    {"COORD_SUBSYSTEM", &Settings::coordSubsystem},
    {"SCALEZ", &Settings::scaleZ},
    {"SMOOTHING", &Settings::smoothing},
    {"COMPORT", &Settings::comPort},
    {"BAUDRATE", &Settings::baudRate},
    {"GPSUPDATEINTERVALL", &Settings::gpsUpdateInterval},
    {"GPSMAXWAYPOINTS", &Settings::gpsMaxWaypoints},
    {"GPSMAXTRACKPOINTS", &Settings::gpsMaxTrackPoints},
    {"SURVEYMAP", &Settings::surveyMap},
    {"SHOW_HEIGHT2D", &Settings::showHeight2D},
    {"PROJECTDIR", &Settings::projectDir},
    {"TOURDIR", &Settings::tourDir},
    {"IMPORTDIR", &Settings::importDir},
    {"EXPORTDIR", &Settings::exportDir},
    {"PICVIEWER", &Settings::picViewer},
    {"LANGUAGE", &Settings::language},
    {"HP_GRADIENT_SPEED", &Settings::gradientSpeed},
    {"HP_DESCENT_SPEED", &Settings::descentSpeed},
    {"HP_PLAIN_SPEED", &Settings::plainSpeed},
    {"TEXTURECACHE", &Settings::textureCache},
};

/// Reads a key of the section into a field. A missing one gives the value that older programs left
/// out: mostly nothing, not the initial value.
struct Reader
{
    XML_File &section;
    QString key;

    void operator()(double &value) { value = section.readDouble(key); }
    // The present value serves as the fallback, so a missing key leaves a float as it was, unlike
    // the other types.
    void operator()(float &value) { value = float(section.readDouble(key, value)); }
    // The -1 keeps a missing TEXTURECACHE apart from a stored 0.
    void operator()(int &value) { value = section.readInt(key, key == "TEXTURECACHE" ? -1 : 0); }
    void operator()(bool &value) { value = section.readInt(key) != 0; }
    void operator()(QString &value) { value = section.readString(key, ""); }
    // Takes P3D and V3D. The plain overloads win over the template for their own types; without
    // the one for ColorRGBA, colours would land here and be read as X, Y and Z.
    template <typename Vector>
    void operator()(Vector &value)
    {
        XML_File child = section.getChild(key);
        value = Vector(child.readDouble("X"), child.readDouble("Y"), child.readDouble("Z"));
    }
    void operator()(ColorRGBA &value)
    {
        XML_File child = section.getChild(key);
        value = ColorRGBA(child.readInt("R"), child.readInt("G"), child.readInt("B"));
    }
};

struct Writer
{
    XML_File &section;
    QString key;

    void operator()(double value) { section.writeDouble(key, value); }
    // Widened to double for the file and narrowed again by Reader.
    void operator()(float value) { section.writeDouble(key, value); }
    void operator()(int value) { section.writeInt(key, value); }
    // Stored as 1 or 0; Reader takes any number but 0 as true.
    void operator()(bool value) { section.writeInt(key, value); }
    void operator()(const QString &value) { section.writeString(key, value); }
    template <typename Vector>
    void operator()(const Vector &value)
    {
        XML_File child = section.addChild(key);
        child.writeDouble("X", value.x);
        child.writeDouble("Y", value.y);
        child.writeDouble("Z", value.z);
    }
    void operator()(const ColorRGBA &value)
    {
        XML_File child = section.addChild(key);
        // Three whole numbers are all that is stored of a colour, and Reader builds it again from
        // just these.
        child.writeInt("R", int(value.r));
        child.writeInt("G", int(value.g));
        child.writeInt("B", int(value.b));
    }
};

} // namespace

ConfigManager *ConfigManager::instance()
{
    // Built on the first call and kept until the program ends; the private constructor prevents a
    // second one from outside.
    static ConfigManager settings;
    return &settings;
}

void ConfigManager::readSettings(XML_File &section)
{
    // A C++17 lambda cannot capture a structured binding, hence the copy of key into name. Reader
    // writes straight into the fields, past the setters, so the table raises neither isModified
    // nor textureFilterChanged.
    for (const auto &[key, field] : fields)
        std::visit([&, name = key](auto member) { Reader{section, name}(this->*member); }, field);
}

void ConfigManager::writeSettings(XML_File &section) const
{
    // The order of the table becomes the order of the elements in the file.
    for (const auto &[key, field] : fields)
        std::visit([&, name = key](auto member) { Writer{section, name}(this->*member); }, field);
}

bool ConfigManager::load(const QString &fileName, bool withWindowSettings)
{
    XML_File root;
    // Leaving before the first field is read is what keeps the settings intact when the file
    // cannot be opened.
    if (!root.openForLoad(fileName, formatName)) {
        tellUser(tr("Fehler"), tr("Aerolux.xml konnte nicht geöffnet werden."));
        return false;
    }
    XML_File section = root.getChild("GLOBAL_SETTINGS");
    readSettings(section);
    // There is no window section to fill before the main window has registered it or after it has
    // gone.
    if (withWindowSettings && m_windows) {
        XML_File windows = root.getChild("WINDOW_SETTINGS");
        m_windows->readWindowSettings(windows);
    }
    root.close();
    isModified = false;
    return true;
}

bool ConfigManager::save(const QString &fileName, bool withWindowSettings)
{
    XML_File root;
    root.openForSave(resolvePath(fileName), formatName);
    XML_File section = root.addChild("GLOBAL_SETTINGS");
    writeSettings(section);
    if (withWindowSettings && m_windows) {
        XML_File windows = root.addChild("WINDOW_SETTINGS");
        m_windows->writeWindowSettings(windows);
    }
    // The result of opening is not looked at; a failure is noticed here, when the file is closed.
    // isModified then keeps its value, so the changes still count as unsaved.
    if (!root.close()) {
        tellUser(QObject::tr("Fehler"), fileName + QObject::tr(" konnte nicht geöffnet werden."));
        return false;
    }
    isModified = false;
    return true;
}

bool ConfigManager::loadUserSettings(bool withWindowSettings)
{
    return load(VersionControl::instance()->getUserSettingsBase() + ".xml", withWindowSettings);
}

bool ConfigManager::saveUserSettings(bool withWindowSettings)
{
    return save(VersionControl::instance()->getUserSettingsBase() + ".xml", withWindowSettings);
}

bool ConfigManager::loadDefaultSettings(bool withWindowSettings)
{
    return load(VersionControl::instance()->getSettingsBase() + ".xml", withWindowSettings);
}

void ConfigManager::setFilter(bool &filter, bool on)
{
    // The comparison has to come before the assignment. The flag is only ever added to, so
    // switching a filter off and on again still leaves it raised.
    textureFilterChanged |= filter != on;
    filter = on;
}

int ConfigManager::getTranslationCount() const
{
    return VersionControl::instance()->getLanguageCount();
}

const LanguageEntry *ConfigManager::getLanguage(int index) const
{
    return VersionControl::instance()->getLanguage(index);
}

void ConfigManager::setLanguage(int index)
{
    // An index outside the list yields null and the present language stays.
    if (const LanguageEntry *entry = getLanguage(index))
        language = entry->langId;
}

int ConfigManager::getLanguageIndex() const
{
    // The setting holds an id, not a position in the list, so the position has to be looked up.
    return VersionControl::instance()->findLanguage(language);
}

QString ConfigManager::getLanguageCode() const
{
    return VersionControl::instance()->getLanguageCode(language);
}
