/*
 * Writes and reads a tree of named values as XML, through light handles that each stand for one
 * element. The root handle opens and closes the document; the child handles copied from it share
 * its writer or its parsed tree and can do neither. When saving, elements go to the writer in the
 * order of the calls, and names can be checked for uniqueness within their parent. When loading,
 * the whole document is parsed first and values are then looked up by name, with a default for
 * what is missing or malformed. Refused calls record a message and return false, a default or an
 * invalid handle, so callers need not test every step.
 */
#include "core/XML_File.h"

#include "core/FillText.h"
#include "core/ProgramKind.h"
#include "core/XmlReader.h"
#include "core/XmlText.h"
#include "core/XmlTree.h"
#include "platform/LocalTime.h"
#include "platform/QtPaths.h"
#include "platform/ReplaceFile.h"

#include <QFileInfo>
#include <QUrl>
#include <cmath>
#include <cstdio>
#include <optional>

namespace {

// Accepts ASCII letters, digits and the underscore only, so "Größe" is refused. The empty name
// needs its own test, because std::all_of is true for an empty range.
bool isElementName(const QString &name)
{
    const auto isAllowed = [](QChar c) {
        return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9')
               || c == '_';
    };
    return !name.isEmpty() && std::all_of(name.begin(), name.end(), isAllowed);
}

/// One part of a compound value: written as an attribute, elsewhere also kept as a child element.
QString part(const XmlTree *tree, int element, const char *name)
{
    if (!tree)
        return {};
    // Only a null attribute leads on to the child element. One that is present but empty counts as
    // the value, and then fails the conversion to a number.
    const QString attribute = tree->attribute(element, QLatin1String(name));
    return attribute.isNull() ? tree->text(tree->findChild(element, name)) : attribute;
}

// All or nothing: one missing or malformed part gives nullopt, so a caller never mixes stored
// coordinates with default ones. The values keep the order of the names, which the callers rely on
// when they index them.
std::optional<std::vector<double>> doubleParts(const XmlTree *tree, int element,
                                               std::initializer_list<const char *> names)
{
    std::vector<double> values;
    for (const char *name : names) {
        bool isNumber = false;
        values.push_back(part(tree, element, name).toDouble(&isNumber));
        if (!isNumber)
            return std::nullopt;
    }
    return values;
}

// Works like doubleParts(), but takes whole numbers only: "12" passes, "12.0" does not.
// writeParts() therefore has to write dates and times with no decimals.
std::optional<std::vector<int>> intParts(const XmlTree *tree, int element,
                                         std::initializer_list<const char *> names)
{
    std::vector<int> values;
    for (const char *name : names) {
        bool isNumber = false;
        values.push_back(part(tree, element, name).toInt(&isNumber));
        if (!isNumber)
            return std::nullopt;
    }
    return values;
}

} // namespace

bool parseXmlDocument(const QByteArray &bytes, QDomDocument &document)
{
    // 64 << 20 is 67,108,864 bytes. The order of the conditions matters: the size is tested before
    // anything is parsed, and the document is filled only after XmlTree has accepted the same
    // bytes.
    constexpr int largest = 64 << 20; // a document takes thirty times as much
    // It frees its elements one inside the other: too deep a file would exhaust the stack.
    return bytes.size() <= largest && XmlTree::fromBytes(bytes)
           && document.setContent(XmlReader::toUtf8(bytes));
}

// Opening and closing

bool XML_File::openForSave(const QString &fileName, const QString &formatName)
{
    return startSaving(fileName, formatName, Mode::Saving);
}

bool XML_File::openStringForSave(const QString &formatName)
{
    return startSaving({}, formatName, Mode::SavingString);
}

// All refusals come before start(), so a failed call leaves a document that is already open as it
// was.
bool XML_File::startSaving(const QString &fileName, const QString &formatName, Mode mode)
{
    if (!m_isRoot)
        return fail(tr("Nur der Root der XML-Struktur kann gespeichert werden!"));
    if (m_mode == Mode::Loading)
        return fail(tr("Datei bereits zum Laden geöffnet!"));
    if (isSaving())
        return fail(tr("Datei bereits zum Speichern geöffnet!"));

    start(fileName, mode);
    m_writer = mode == Mode::Saving ? std::make_shared<XmlWriter>(fileName)
                                    : std::make_shared<XmlWriter>();
    m_element = m_writer->addRoot("Root");
    m_writer->writeAttribute("FileFormat", storableInXml(formatName));
    return true;
}

bool XML_File::openForLoad(const QString &fileName, const QString &)
{
    if (!m_isRoot)
        return fail(tr("Nur der Root der XML-Struktur kann Datei zum Laden öffnen!"));
    if (m_mode == Mode::Loading)
        return fail(tr("Datei bereits zum Laden geöffnet!"));
    if (isSaving())
        return fail(tr("Datei bereits zum Speichern geöffnet!"));

    // The tree has to be there before start(), which derives the current node from it. If parsing
    // fails the mode stays Closed, and another file can be opened with the same object.
    m_tree = XmlTree::fromFile(resolvePath(fileName));
    if (!m_tree)
        return fail(tr("Datei %s kann nicht gelesen werden!"), fileName);
    start(fileName, Mode::Loading);
    // Set after start(), which clears it. Links are followed first, so relative paths inside the
    // file start from the folder of the real file and not from that of the link.
    m_folder = QFileInfo(followLinks(resolvePath(fileName))).path();
    return true;
}

bool XML_File::openStringForLoad(const QString &text, const QString &)
{
    if (!m_isRoot)
        return fail(tr("Nur der Root der XML-Struktur kann String zum Laden öffnen!"));
    if (m_mode == Mode::Loading)
        return fail(tr("Bereits eine Datei zum Laden geöffnet!"));
    if (isSaving())
        return fail(tr("Bereits eine Datei zum Speichern geöffnet!"));

    m_tree = XmlTree::fromText(text);
    if (!m_tree)
        return fail(tr("String kann nicht gelesen werden!"));
    start({}, Mode::Loading);
    return true;
}

// Resets the state of the handle for a new document. Node 0 is the root of a loaded tree; when
// saving there is no tree, and m_node stays none. The former folder is cleared too, so it can only
// be set after opening.
void XML_File::start(const QString &fileName, Mode mode)
{
    m_mode = mode;
    m_isValid = true;
    m_node = m_tree ? 0 : XmlTree::none;
    m_fileName = fileName;
    m_path = "/Root";
    m_folder.clear();
    m_formerFolder.clear();
    m_usedNames.clear();
    m_lists.clear();
}

// Lets go of the writer and the tree, which live on while a child handle still shares them. The
// file name is kept, since close() needs it for its message afterwards.
void XML_File::release()
{
    m_mode = Mode::Closed;
    m_isValid = false;
    m_writer.reset();
    m_tree.reset();
    m_node = XmlTree::none;
    m_lists.clear();
}

bool XML_File::close()
{
    if (!m_isRoot)
        return fail(tr("Nur der Root der XML-Struktur kann Datei wieder schließen!"));
    if (m_mode == Mode::Closed)
        return fail(tr("Datei nicht geöffnet!"));
    if (m_mode == Mode::Loading) {
        release();
        return true;
    }

    // The result has to be fetched before release() drops the writer. A failed commit still closes
    // the object, so saving again means opening and writing everything anew.
    const bool isWritten = m_writer->commit();
    release();
    if (!isWritten)
        return fail(tr("Datei %s konnte nicht geschrieben werden."), m_fileName);
    return true;
}

QString XML_File::closeToString()
{
    if (!m_isRoot) {
        fail(tr("Nur der Root der XML-Struktur kann Datei wieder schließen!"));
        return {};
    }
    if (m_mode != Mode::SavingString) {
        fail(tr("Datei wurde nicht zum Speichern als String geöffnet!"));
        return {};
    }
    // The text must be taken before release(), which gives up this handle's writer.
    const QByteArray text = m_writer->takeText();
    release();
    return QString::fromLatin1(text);
}

// Returns false in every case, so that callers can refuse and record the reason in one statement.
// The map program also prints the message, flushed at once so that it is not held back in a
// buffer.
bool XML_File::fail(const QString &message, const QString &first, const QString &second)
{
    m_lastError = fillText(message, {first, second});
    if (isMapProgram()) {
        std::fprintf(stderr, "%s\n", qUtf8Printable(m_lastError));
        std::fflush(stderr);
    }
    return false;
}

XML_File XML_File::refuse(const QString &message, const QString &first, const QString &second)
{
    fail(message, first, second);
    return invalid();
}

// The result fails the validity tests of addElement() and mayRead() whatever its mode, so calls
// chained onto it are refused as well instead of reaching a wrong element.
XML_File XML_File::invalid()
{
    XML_File element;
    element.m_isValid = false;
    return element;
}

// Elements

XML_File XML_File::childFor(const QString &name) const
{
    // The copy takes over mode, writer, tree and folders. What belongs to one element alone is
    // reset: names used and lists found in the parent say nothing about the child. The path serves
    // the messages, for example "/Root/Date".
    XML_File child(*this);
    child.m_isRoot = false;
    child.m_path = m_path + '/' + name;
    child.m_usedNames.clear();
    child.m_lists.clear();
    return child;
}

XML_File XML_File::childAt(int node, const QString &name) const
{
    XML_File child = childFor(name);
    child.m_node = node;
    return child;
}

int XML_File::findBelow(const QString &name) const
{
    // Without a tree, as when saving, nothing is found. No error is recorded here, which lets
    // hasChild() and readString() treat a missing element as an ordinary case.
    return m_tree ? m_tree->findBelow(m_node, name) : XmlTree::none;
}

// Every write passes through here. It returns the writer's new element, or nullopt with the reason
// recorded.
std::optional<XmlWriter::Element> XML_File::addElement(const QString &name, bool checkName)
{
    if (m_mode == Mode::Loading) {
        fail(tr("In eine zum Lesen geöffnete Datei kann nicht geschrieben werden!"));
        return std::nullopt;
    }
    if (!isSaving()) {
        fail(tr("Datei wurde nicht zum Schreiben geöffnet!"));
        return std::nullopt;
    }
    // A parent that the writer no longer holds open takes no further children, so an element has
    // to be completed before its handle is left behind.
    if (!m_isValid || !m_writer->isOpen(m_element)) {
        fail(tr("Das Element %s ist fehlerhaft erzeugt worden!"), m_path);
        return std::nullopt;
    }
    if (m_isChecking) {
        if (checkName && (!isElementName(name) || m_usedNames.contains(name))) {
            fail(tr("In Element %s ist der Elementname %s nicht eindeutig!"), m_path, name);
            return std::nullopt;
        }
        // Unchecked names are noted too. Indexed list items may thus repeat "Point" among
        // themselves, but a later checked element "Point" in the same parent is refused.
        m_usedNames.insert(name);
    }
    return m_writer->add(m_element, name);
}

XML_File XML_File::createChild(const QString &name, bool checkName)
{
    const auto element = addElement(name, checkName);
    if (!element)
        return invalid();
    XML_File child = childFor(name);
    child.m_element = *element;
    return child;
}

// There are two layouts. Item 3 of "Point" becomes either an element "Point_3", or one of several
// elements "Point" with a child INDEX that holds 3. Reading needs the same setting of
// m_hasIndexedLists as writing.
XML_File XML_File::addListChild(const QString &listName, int index)
{
    if (!m_hasIndexedLists)
        return addChild(listName + '_' + QString::number(index));

    XML_File child = createChild(listName, false);
    if (child.isValid())
        child.writeInt("INDEX", index);
    return child;
}

// The guard of the reading methods; it records why reading is refused. Code that uses m_tree
// without a test of its own, such as findListElements(), depends on it having been called first.
bool XML_File::mayRead()
{
    if (isSaving())
        return fail(tr("Aus einer zum Speichern geöffneten Datei kann nicht gelesen werden!"));
    if (m_mode == Mode::Closed)
        return fail(tr("Datei wurde nicht zum Lesen geöffnet!"));
    if (!m_isValid)
        return fail(tr("Das Element %s ist fehlerhaft erzeugt worden!"), m_path);
    return true;
}

XML_File XML_File::getChild(const QString &name)
{
    if (!mayRead())
        return invalid();
    const int node = findBelow(name);
    if (node == XmlTree::none)
        return refuse(tr("Das Element %s/%s wurde nicht gefunden!"), m_path, name);
    return childAt(node, name);
}

bool XML_File::hasChild(const QString &name) const
{
    return findBelow(name) != XmlTree::none;
}

// Asks findChild() instead of findBelow(), and records no error when the element is missing.
XML_File XML_File::getDirectChild(const QString &name) const
{
    const int node = m_tree ? m_tree->findChild(m_node, name) : XmlTree::none;
    return node == XmlTree::none ? invalid() : childAt(node, name);
}

// Maps each index to its node, in ascending order and with gaps allowed. "Point_3" gives 3, while
// "Point_Old_2" is skipped because "Old_2" is no number. Negative indexes are skipped, and of two
// items with the same index the later one wins. Needs a loaded tree.
QMap<int, int> XML_File::findListElements(const QString &listName) const
{
    QMap<int, int> found;
    const QString prefix = listName + '_';
    for (const int child : m_tree->children(m_node)) {
        const QString &name = m_tree->name(child);
        QString number;
        if (m_hasIndexedLists && name == listName)
            number = m_tree->text(m_tree->findBelow(child, QStringLiteral("INDEX")));
        else if (!m_hasIndexedLists && name.startsWith(prefix))
            number = name.mid(prefix.size());

        bool isNumber = false;
        const int index = number.toInt(&isNumber);
        if (isNumber && index >= 0)
            found[index] = child;
    }
    return found;
}

XML_File XML_File::getListChild(const QString &listName, int index)
{
    if (!mayRead())
        return invalid();
    if (index < 0)
        return refuse(tr("Fehlerhafter Index bei Listenelement %s."), listName);

    // The children are scanned once per list name and handle; otherwise a loop over all items
    // would scan them again for each one. An empty result is not kept.
    if (!m_lists.contains(listName)) {
        const auto found = findListElements(listName);
        if (found.isEmpty())
            return refuse(tr("Das Element %s/%s wurde nicht gefunden!"), m_path, listName);
        m_lists[listName] = found;
    }
    const int node = m_lists[listName].value(index, XmlTree::none);
    if (node == XmlTree::none)
        return refuse(tr("Fehlerhafter Index bei Listenelement %s."), listName);
    return childAt(node, listName + '_' + QString::number(index));
}

// Lets a caller walk through a list whose indexes have gaps, where counting up from 0 would meet
// refusals.
QList<int> XML_File::getListIndexes(const QString &listName)
{
    return mayRead() ? findListElements(listName).keys() : QList<int>();
}

// Writing values

void XML_File::writeString(const QString &name, const QString &value)
{
    // An empty value still creates its element, so reading gives back an empty text and not the
    // default.
    if (addElement(name, true) && !value.isEmpty())
        m_writer->writeText(storableInXml(value));
}

void XML_File::writeCDATA(const QString &name, const QString &value)
{
    if (!addElement(name, true))
        return;
    // "]]>" ends a section: a text that holds it goes on in another one.
    const QString text = storableInXml(value);
    // Each cut falls between "]]" and ">". "a]]>b" has its match at 1, so the first section is
    // "a]]" and start becomes 3; the last section is ">b". Neither holds the end mark, and a
    // reader joins them to the old text. An empty text still gets one empty section.
    int start = 0;
    for (int end = text.indexOf("]]>"); end >= 0; end = text.indexOf("]]>", start)) {
        m_writer->writeSection(text.mid(start, end + 2 - start));
        start = end + 2;
    }
    m_writer->writeSection(text.mid(start));
}

void XML_File::writeInt(const QString &name, int value)
{
    writeString(name, QString::number(value));
}

void XML_File::writeUInt64(const QString &name, quint64 value)
{
    writeString(name, QString::number(value));
}

void XML_File::writeBool(const QString &name, bool value)
{
    writeString(name, value ? "True" : "False");
}

void XML_File::writeDouble(const QString &name, double value)
{
    // Fixed notation with ten decimals, never an exponent: 1.5 becomes "1.5000000000", and amounts
    // below 0.00000000005 become zero.
    writeString(name, QString::number(value, 'f', 10));
}

// Writes one element with an attribute per part, in the given order. Whole numbers come in as
// double too; with 0 decimals 2024 is written as "2024", which intParts() can read.
void XML_File::writeParts(const QString &name, int decimals,
                          std::initializer_list<std::pair<const char *, double>> parts)
{
    if (!addElement(name, true))
        return;
    for (const auto &[part, value] : parts)
        m_writer->writeAttribute(part, QString::number(value, 'f', decimals));
}

void XML_File::writeP2D(const QString &name, const P2D &value)
{
    writeParts(name, 10, {{"X", value.x}, {"Y", value.y}});
}

void XML_File::writeP3D(const QString &name, const P3D &value)
{
    writeParts(name, 10, {{"X", value.x}, {"Y", value.y}, {"Z", value.z}});
}

void XML_File::writeColor(const QString &name, const ColorRGBA &value)
{
    writeParts(name, 4, {{"Red", value.r}, {"Green", value.g}, {"Blue", value.b}});
}

void XML_File::writeDate(const QString &name, const QDate &value)
{
    writeParts(name, 0, {{"Year", value.year()}, {"Month", value.month()}, {"Day", value.day()}});
}

void XML_File::writeTime(const QString &name, const QTime &value)
{
    writeParts(name, 0,
               {{"Hour", value.hour()},
                {"Minute", value.minute()},
                {"Second", value.second()},
                {"Millisecond", value.msec()}});
}

// Stores the date and the clock time as they stand in value, without its time zone. readDateTime()
// takes them as local time.
void XML_File::writeDateTime(const QString &name, const QDateTime &value)
{
    XML_File child = addChild(name);
    if (!child.isValid())
        return;
    child.writeDate("Date", value.date());
    child.writeTime("Time", value.time());
}

// Reading values

QString XML_File::readString(const QString &name, const QString &defaultValue)
{
    if (!mayRead())
        return defaultValue;
    // A missing element gives the default without an error, whereas an element that is there but
    // empty gives its empty text.
    const int node = findBelow(name);
    return node == XmlTree::none ? defaultValue : m_tree->text(node);
}

QString XML_File::readCDATA(const QString &name, const QString &defaultValue)
{
    return readString(name, defaultValue);
}

QString XML_File::readPath(const QString &name, const QString &defaultValue)
{
    // A marker that tells a missing element from an empty path. It holds characters that Windows
    // does not allow in file names.
    const QString missing = "<|/*>";
    const QString text = readString(name, missing);
    if (text == missing)
        return defaultValue;

    const QString bare = text.trimmed();
    const QString asWritten = locate(text); // a name may begin or end with a blank
    // Surrounding blanks are dropped unless a file exists under the name exactly as written. The
    // default, by contrast, is returned above without passing through locate().
    return text == bare || QFileInfo::exists(asWritten) ? asWritten : locate(bare);
}

/// Where to look for the file that a path in this one means.
QString XML_File::locate(const QString &path) const
{
    const QString marker = "*RELATIVE*";
    // With the folder "D:/data", "*RELATIVE*maps/a.xml" becomes "D:/data/maps/a.xml". A document
    // loaded from a string has no folder, and the rest is returned as a relative path.
    if (path.startsWith(marker, Qt::CaseInsensitive)) {
        const QString rest = path.mid(marker.size());
        return m_folder.isEmpty() ? rest : m_folder + '/' + rest;
    }
    if (m_formerFolder.isEmpty() || m_formerFolder == m_folder)
        return path;
    const QUrl url(path);
    const QString file = url.isLocalFile() ? url.toLocalFile() : path;
    // The added slashes make whole folder names match: "C:/old" covers "C:/old/a.mpf" but not
    // "C:/older/a.mpf".
    if (!(file + '/').startsWith(m_formerFolder + '/'))
        return path;
    // With "C:/old" as the former folder and "D:/new" as the present one, "C:/old/a.mpf" becomes
    // "D:/new/a.mpf". The new path is used only if the file exists there; otherwise the stored
    // text is returned unchanged, even when it is a URL.
    const QString moved = m_folder + file.mid(m_formerFolder.size());
    return QFileInfo::exists(resolvePath(moved)) ? moved : path;
}

int XML_File::readInt(const QString &name, int defaultValue)
{
    bool isNumber = false;
    const int value = readString(name).toInt(&isNumber);
    return isNumber ? value : defaultValue;
}

quint64 XML_File::readUInt64(const QString &name, quint64 defaultValue)
{
    const QString text = readString(name);
    quint64 value = 0;
    // Digits only: a sign or a blank gives the default. "120" builds up as 1, 12, 120. An empty
    // text would pass the loop as 0 and is therefore tested afterwards.
    for (const QChar c : text) {
        if (c < '0' || c > '9')
            return defaultValue;
        value = value * 10 + (c.unicode() - '0');
    }
    return text.isEmpty() ? defaultValue : value;
}

bool XML_File::readBool(const QString &name, bool defaultValue)
{
    const QString text = readString(name);
    // Only the exact spellings of writeBool() count. Other text, such as "true" or "1", gives the
    // default, as does a missing element.
    return text == "True" || (text != "False" && defaultValue);
}

double XML_File::readDouble(const QString &name, double defaultValue)
{
    bool isNumber = false;
    const float value = readString(name).toFloat(&isNumber);
    // "inf" and "nan" convert without an error, so finiteness needs its own test.
    return isNumber && std::isfinite(value) ? value : defaultValue;
}

P2D XML_File::readP2D(const QString &name, const P2D &defaultValue)
{
    if (!mayRead())
        return defaultValue;
    // Looks the element up without getChild(), so a missing point gives the default and records no
    // error; readP3D() and the readers after it do record one.
    const auto values = doubleParts(m_tree.get(), findBelow(name), {"X", "Y"});
    return values ? P2D((*values)[0], (*values)[1]) : defaultValue;
}

P3D XML_File::readP3D(const QString &name, const P3D &defaultValue)
{
    const auto values = doubleParts(m_tree.get(), getChild(name).m_node, {"X", "Y", "Z"});
    return values ? P3D((*values)[0], (*values)[1], (*values)[2]) : defaultValue;
}

ColorRGBA XML_File::readColor(const QString &name, const ColorRGBA &defaultValue)
{
    const auto values = doubleParts(m_tree.get(), getChild(name).m_node, {"Red", "Green", "Blue"});
    return values ? ColorRGBA((*values)[0], (*values)[1], (*values)[2]) : defaultValue;
}

QDate XML_File::readDate(const QString &name, const QDate &defaultValue)
{
    const auto values = intParts(m_tree.get(), getChild(name).m_node, {"Year", "Month", "Day"});
    // The default stands in for missing or malformed parts only. Three numbers that form no real
    // date, such as 30 February, give an invalid QDate, which the caller has to test.
    return values ? QDate((*values)[0], (*values)[1], (*values)[2]) : defaultValue;
}

QTime XML_File::readTime(const QString &name, const QTime &defaultValue)
{
    const auto values =
        intParts(m_tree.get(), getChild(name).m_node, {"Hour", "Minute", "Second", "Millisecond"});
    return values ? QTime((*values)[0], (*values)[1], (*values)[2], (*values)[3]) : defaultValue;
}

QDateTime XML_File::readDateTime(const QString &name, const QDateTime &defaultValue)
{
    XML_File child = getChild(name);
    if (!child.isValid())
        return defaultValue;
    const QDate date = child.readDate("Date");
    if (!date.isValid())
        return defaultValue;
    // In the map program a missing time counts as midnight, so a date alone is enough. Elsewhere
    // it is invalid, and the whole value falls back to the default.
    const QTime time = child.readTime("Time", isMapProgram() ? QTime(0, 0) : QTime());
    return time.isValid() ? localDateTime(date, time) : defaultValue;
}
