// SLConfig as a file.

#include "training/courses/SLConfig.h"

#include "base/NumberText.h"
#include "core/XML_File.h"
#include "platform/QtPaths.h"
#include "platform/ReadFile.h"
#include "platform/WriteFile.h"
#include "training/database/FontStyle.h"

#include <QRegularExpression>
#include <QTextStream>
#include <QtEndian>
#include <cmath>

namespace {

// write() saves the same text under this suffix before the file itself, and read() falls back on
// it.
constexpr char goodCopy[] = ".bak";
constexpr char damagedCopy[] = ".damaged";
// Stands in the place of a digest. It holds letters that no hexadecimal digest has, so
// checkAdminPassword() fails for every password.
constexpr char illegiblePassword[] = "illegible";

QByteArray contentsOf(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// What is legible of the administrator's password and what it guards, in a file that is not.
/// Damage must not open what was closed: a password that is not legible is one that nobody knows,
/// and a guard that is not legible is on.
QByteArray salvageGuards(const QByteArray &damaged)
{
    // Matches only an element whose closing tag repeats the opening one and whose value is plain
    // word characters, so a half-lost element is skipped.
    static const QRegularExpression guard(
        "<(AdminPassword|\\w+NeedsAdmin|PasswordRequired|MinimumPassword)>\\w*</\\1>");
    // The strict values go in first and legible elements after them, because take() reads the last
    // child of a name. A legible ExitNeedsAdmin of "no" thus overrides the "yes", while one cut
    // off after the "n" does not match and leaves it. PasswordRequired and MinimumPassword have no
    // strict value here and fall back on the current settings.
    QString elements = QString("<AdminPassword>%1</AdminPassword>").arg(illegiblePassword);
    for (const char *command : {"Exit", "ManageUser", "StudioMode"})
        elements += QString("<%1NeedsAdmin>yes</%1NeedsAdmin>").arg(command);
    const QString text = QString::fromLatin1(damaged.data(), damaged.size());
    for (auto matches = guard.globalMatch(text); matches.hasNext();)
        elements += matches.next().captured(); // a later one counts
    return "<VelmontConfig>" + elements.toLatin1() + "</VelmontConfig>";
}

// Reading

std::vector<QDomElement> childrenOf(const QDomElement &parent, const QString &name = {})
{
    // Collected beforehand, so that a caller may replace elements while it goes through them, as
    // keepOthersChanges() does.
    std::vector<QDomElement> children;
    for (auto e = parent.firstChildElement(name); !e.isNull(); e = e.nextSiblingElement(name))
        children.push_back(e);
    return children;
}

/// These take the last child of that name, and leave \a value as it is without one.
void take(const QDomElement &parent, const char *name, QString &value)
{
    if (const QDomElement e = parent.lastChildElement(name); !e.isNull())
        value = e.text();
}

void take(const QDomElement &parent, const char *name, bool &value)
{
    if (const QDomElement e = parent.lastChildElement(name); !e.isNull())
        value = e.text() == "yes";
}

void take(const QDomElement &parent, const char *name, int &value)
{
    if (const QDomElement e = parent.lastChildElement(name); !e.isNull())
        value = parseInt(e.text().toStdString());
}

void take(const QDomElement &parent, const char *name, double &value)
{
    if (const QDomElement e = parent.lastChildElement(name); !e.isNull())
        value = parseDouble(e.text().toStdString());
    // A number that is not finite becomes 0; as a camera's height or distance, that makes
    // SLCameraPositions::add() drop the position.
    if (!std::isfinite(value))
        value = 0;
}

// Writing

QDomElement addElement(QDomElement &parent, const char *name)
{
    return parent.appendChild(parent.ownerDocument().createElement(name)).toElement();
}

void put(QDomElement &parent, const char *name, QString value)
{
    // No XML file can hold these: one of them would make the settings unreadable.
    value.remove(QRegularExpression("[\\x00-\\x08\\x0B\\x0C\\x0E-\\x1F\\x{FFFE}\\x{FFFF}]"));
    addElement(parent, name).appendChild(parent.ownerDocument().createTextNode(value));
}

void put(QDomElement &parent, const char *name, bool value)
{
    // The explicit QString is needed: a bare const char * converts to bool sooner than to QString,
    // and this overload would call itself without end.
    put(parent, name, QString(value ? "yes" : "no"));
}

void put(QDomElement &parent, const char *name, int value)
{
    put(parent, name, QString::number(value));
}

void put(QDomElement &parent, const char *name, double value)
{
    put(parent, name, QString::number(value, 'f', 6));
}

// The parts of the file

using Voice = std::array<quint32, 4>;

QString toText(const Voice &voice)
{
    QByteArray bytes(sizeof voice, 0);
    qToLittleEndian<quint32>(voice.data(), qsizetype(voice.size()), bytes.data());
    // Inserting from the back keeps the earlier positions valid. The 32 digits end up in groups of
    // 8, 4, 4 and 16: {1, 2, 3, 4} becomes "{01000000-0200-0000-0300000004000000}".
    return '{' + bytes.toHex().toUpper().insert(16, '-').insert(12, '-').insert(8, '-') + '}';
}

Voice toVoice(const QString &text)
{
    Voice voice;
    // fromHex() skips the braces and dashes. Text that is too short is filled up with zero bytes,
    // since the next line reads 16 bytes in any case.
    const QByteArray bytes = QByteArray::fromHex(text.toLatin1()).leftJustified(sizeof voice, 0);
    qFromLittleEndian<quint32>(bytes.data(), qsizetype(voice.size()), voice.data());
    return voice;
}

/// Each of these names the plain values of one element in the order of the file, for \a visit to
/// read or to write them.
template <class Studio, class Visit>
void visitStudio(Studio &studio, Visit visit)
{
    visit("DeviceType", studio.deviceType);
    visit("CourseType", studio.courseType);
    visit("RealisticCalculation", studio.realisticCalculation);
    visit("PowerFactor", studio.powerFactor);
    visit("MinPower", studio.minPower);
}

template <class Camera, class Visit>
void visitCamera(Camera &camera, Visit visit)
{
    visit("Name", camera.name);
    visit("Height", camera.height);
    visit("Distance", camera.distance);
    visit("Angle", camera.angle);
}

/// The values that the file holds in another form than the settings do.
struct StoredForms
{
    QString adminPassword;
    QString fontName;
    int fontSize;
    int fontStyle;
    QString voice;
};

// Starts from the current settings, so that an element missing from the file leaves its value as
// it was. The digest is a parameter because it is private in SLConfig.
StoredForms storedForms(const SLConfig &config, const QString &adminPassword)
{
    const QFont &font = config.studioModusFont;
    return {adminPassword, font.family(), font.pointSize(), fontStyleFlags(font),
            toText(config.voice)};
}

// One list serves both directions: Config is const when writing and not when reading. The names
// are also keys of m_unchanged, so each must be unique, and those that readGuardsAgain() and
// salvageGuards() use must match.
template <class Config, class Visit>
void visitRoot(Config &config, StoredForms &forms, Visit visit)
{
    visit("AutoLogout", config.autoLogout);
    visit("AutoLogoutTime", config.autoLogoutTime);
    visit("ExitNeedsAdmin", config.exitNeedsAdmin);
    visit("GlobalDataFolder", config.globalDataFolder);
    visit("ManageUserNeedsAdmin", config.manageUserNeedsAdmin);
    visit("StudioModeNeedsAdmin", config.studioModeNeedsAdmin);
    visit("MinimumPassword", config.minimumPassword);
    visit("PasswordRequired", config.passwordRequired);
    visit("AdminPassword", forms.adminPassword);
    visit("StudioModusFontName", forms.fontName);
    visit("StudioModusFontSize", forms.fontSize);
    visit("StudioModusFontStyle", forms.fontStyle);
    visit("MainXPos", config.mainXPos);
    visit("MainYPos", config.mainYPos);
    visit("MainWidth", config.mainWidth);
    visit("MainHeight", config.mainHeight);
    visit("MainState", config.mainState);
    visit("LastDevice", config.lastDevice);
    visit("LastUser", config.lastUser);
    visit("MaxPulseSoundFile", config.maxPulseSoundFile);
    visit("Voice", forms.voice);
}

auto readingFrom(const QDomElement &element)
{
    return [element](const char *name, auto &value) { take(element, name, value); };
}

auto writingTo(QDomElement element)
{
    // Mutable because put() takes a non-const element; the captured copy still refers to the same
    // node, so the values land in the document.
    return [element](const char *name, const auto &value) mutable { put(element, name, value); };
}

void readStudio(const QDomElement &element, SLStudioModusConfig &studio)
{
    // The studio settings outlive setDefaults(), so they are reset here, when the file has such an
    // element; only minPower keeps its old value if the file gives none.
    const int minPower = studio.minPower;
    studio = {};
    studio.minPower = minPower;
    visitStudio(studio, readingFrom(element));
    for (const QDomElement &pair : childrenOf(element, "DeviceToUser")) {
        int deviceHandle = -1, userId = -1;
        take(pair, "DeviceHandle", deviceHandle);
        take(pair, "UserID", userId);
        if (deviceHandle >= 0 && userId >= 0)
            studio.addDeviceUser(deviceHandle, userId);
    }
}

void writeStudio(QDomElement element, const SLStudioModusConfig &studio)
{
    visitStudio(studio, writingTo(element));
    int deviceHandle = 0, userId = 0;
    for (int i = 0; studio.getDeviceUser(i, deviceHandle, userId); ++i) {
        QDomElement pair = addElement(element, "DeviceToUser");
        put(pair, "DeviceHandle", deviceHandle);
        put(pair, "UserID", userId);
    }
}

void readCameras(const QDomElement &element, SLCameraPositions &cameras)
{
    double signFactor = cameras.getSignFactor();
    take(element, "SignFactor", signFactor);
    cameras.setSignFactor(signFactor);
    // The stored list replaces the defaults, even when it is empty. Without a CameraPositions
    // element this function is not called, and the defaults stay.
    cameras.clear();
    for (const QDomElement &stored : childrenOf(element, "CameraPosition")) {
        CameraPosition camera;
        visitCamera(camera, readingFrom(stored));
        cameras.add(camera.name, camera.height, camera.distance, camera.angle);
    }
}

void writeCameras(QDomElement element, const SLCameraPositions &cameras)
{
    put(element, "SignFactor", cameras.getSignFactor());
    for (const CameraPosition &camera : cameras.positions())
        visitCamera(camera, writingTo(addElement(element, "CameraPosition")));
}

// Two copies of the program on one file

QMap<QString, QString> elementsOf(const QDomDocument &document)
{
    // Maps each top-level tag to its serialised text, so a whole list such as DeviceList is
    // compared as one entry.
    QMap<QString, QString> elements;
    for (const QDomElement &element : childrenOf(document.documentElement())) {
        QTextStream text(&elements[element.tagName()]);
        text << element;
    }
    return elements;
}

/// The elements of \a own that are still as in \a unchanged give way to those of \a stored.
void keepOthersChanges(QDomDocument &own, const QMap<QString, QString> &unchanged,
                       const QDomDocument &stored)
{
    const QMap<QString, QString> present = elementsOf(own);
    QDomElement root = own.documentElement();
    for (const QDomElement &element : childrenOf(root)) {
        const QString name = element.tagName();
        const QDomElement other = stored.documentElement().firstChildElement(name);
        if (present[name] == unchanged[name])
            root.replaceChild(own.importNode(other, true), element);
    }
}

} // namespace

SLConfig::ReadResult SLConfig::read(const QString &path)
{
    setDefaults();
    const QString file = resolvePath(path);
    ReadResult result = ReadResult::Read;
    QDomDocument document;
    // A missing file is no error: the document stays empty, and readElement() then finds nothing
    // to change.
    if (QFile::exists(file) && !parseXmlDocument(contentsOf(file), document)) {
        const bool hasCopy = parseXmlDocument(contentsOf(file + goodCopy), document);
        if (!hasCopy)
            parseXmlDocument(salvageGuards(contentsOf(file)), document);
        result = hasCopy ? ReadResult::Restored : ReadResult::Damaged;
    }
    readElement(document.documentElement());
    // Taken from the settings and not from the file's text, so that later comparisons see only
    // changed values and not another spelling, such as "1.5" for "1.500000".
    m_unchanged = elementsOf(toDocument());
    return result;
}

void SLConfig::readGuardsAgain(const QString &path)
{
    // To remove the file is the way out when the password is lost, and only then.
    if (!QFile::exists(resolvePath(path)) && m_adminPassword != illegiblePassword)
        return;
    SLConfig stored;
    if (stored.read(path) == ReadResult::Damaged)
        return;
    const auto adopt = [&](const char *name, auto SLConfig::*value) {
        // Compares the file's present state with the last known one, and makes the new state the
        // known one. A value changed only here is thus kept, while one changed in the file wins.
        if (std::exchange(m_unchanged[name], stored.m_unchanged[name]) != stored.m_unchanged[name])
            this->*value = stored.*value;
    };
    adopt("AdminPassword", &SLConfig::m_adminPassword);
    adopt("ExitNeedsAdmin", &SLConfig::exitNeedsAdmin);
    adopt("ManageUserNeedsAdmin", &SLConfig::manageUserNeedsAdmin);
    adopt("StudioModeNeedsAdmin", &SLConfig::studioModeNeedsAdmin);
}

void SLConfig::readElement(const QDomElement &root)
{
    StoredForms forms = storedForms(*this, m_adminPassword);
    visitRoot(*this, forms, readingFrom(root));
    m_adminPassword = forms.adminPassword;
    studioModusFont.setFamily(forms.fontName);
    if (forms.fontSize > 0)
        studioModusFont.setPointSize(forms.fontSize);
    applyFontStyleFlags(&studioModusFont, forms.fontStyle);
    if (!forms.voice.isEmpty())
        voice = toVoice(forms.voice);

    // Devices are appended without clearing, so this function needs a fresh list: read() resets it
    // first, and write() uses a new SLConfig.
    for (const QDomElement &list : childrenOf(root, "DeviceList")) {
        for (const QDomElement &stored : childrenOf(list, "Device")) {
            SLDevice &device = m_devices.emplace_back();
            take(stored, "Handle", device.handle);
            take(stored, "KeyPosition", device.keyPosition);
        }
    }
    for (const QDomElement &studio : childrenOf(root, "StudioModus"))
        readStudio(studio, m_studio);
    for (const QDomElement &cameras : childrenOf(root, "CameraPositions"))
        readCameras(cameras, m_cameras);
}

bool SLConfig::write(const QString &path)
{
    const QString file = resolvePath(path);
    QDomDocument document = toDocument();
    // Reading the file into a second SLConfig and writing that out brings both sides into the same
    // form, with an element for each setting.
    if (QDomDocument old; parseXmlDocument(contentsOf(file), old)) {
        SLConfig stored;
        stored.readElement(old.documentElement());
        keepOthersChanges(document, m_unchanged, stored.toDocument());
    } else if (QFile::exists(file)) {
        // The damaged file is about to be overwritten; if it cannot be copied first, it stays as
        // it is.
        const auto damaged = readFile(file);
        if (!damaged || !writeFile(file + damagedCopy, *damaged))
            return false;
    }
    const QByteArray text =
        "<?xml version=\"1.0\" encoding=\"utf-8\" ?>" + document.toString(1).toUtf8();
    // The copy goes first: if it fails, the file is not touched, and if the file fails, the copy
    // already holds the new text.
    if (!writeFile(file + goodCopy, text) || !writeFile(file, text))
        return false;
    // Uses this object's settings, not the merged document. A LastUser of 5 taken over from the
    // other copy is not loaded here; were 5 recorded, the 3 still held would look like a change
    // and overwrite it next time.
    m_unchanged = elementsOf(toDocument());
    return true;
}

QDomDocument SLConfig::toDocument() const
{
    QDomDocument document("VelmontConfig");
    QDomElement root = document.appendChild(document.createElement("VelmontConfig")).toElement();
    StoredForms forms = storedForms(*this, m_adminPassword);
    visitRoot(*this, forms, writingTo(root));

    // Written even without devices, so that keepOthersChanges() finds an element to replace.
    QDomElement list = addElement(root, "DeviceList");
    for (const SLDevice &device : m_devices) {
        QDomElement stored = addElement(list, "Device");
        put(stored, "KeyPosition", device.keyPosition);
        put(stored, "Handle", device.handle);
    }
    writeStudio(addElement(root, "StudioModus"), m_studio);
    writeCameras(addElement(root, "CameraPositions"), m_cameras);
    return document;
}
