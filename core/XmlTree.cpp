/*
 * Turns the tokens of an XmlReader into flat lists and answers lookups by walking their indexes.
 * Text, bytes and files all go through fromDevice(), where read() passes the tokens to a Builder.
 * An element joins the list at its start tag and gets its ends at its end tag, so a tree is handed
 * out only once the reader has finished without an error. Texts and attribute values lie in two
 * long strings, in which elements and attributes keep positions.
 */
#include "core/XmlTree.h"

#include "core/XmlReader.h"

#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <array>

class XmlTree::Builder
{
public:
    explicit Builder(XmlTree &tree) : m_tree(tree) {}

    /// The program's own files have 22 bytes for each element or attribute.
    bool isBeyondReason() const
    {
        // With largestFile at 1 << 30 this allows 67108864 parts, so the list sizes cast to int
        // below stay in range.
        constexpr size_t maxDepth = 1000, maxParts = XmlReader::largestFile / 16;
        return m_open.size() > maxDepth
               || m_tree.m_elements.size() + m_tree.m_attributes.size() > maxParts;
    }

    void open(const QXmlStreamReader &reader)
    {
        endText();
        const int firstAttribute = int(m_tree.m_attributes.size());
        for (const QXmlStreamAttribute &attribute : reader.attributes()) {
            const int begin = m_tree.m_values.size();
            m_tree.m_values += attribute.value();
            m_tree.m_attributes.push_back(
                {shared(attribute.qualifiedName()), begin, m_tree.m_values.size()});
        }
        // Taken before the element is appended, this is its own index. It stays good when the
        // vector grows, as a pointer would not.
        m_open.push_back(m_tree.m_elements.size());
        m_tree.m_elements.push_back({shared(reader.qualifiedName()), 0, m_tree.m_text.size(), 0,
                                     firstAttribute, int(m_tree.m_attributes.size())});
    }

    void close()
    {
        endText();
        Element &element = m_tree.m_elements[m_open.back()];
        // Whatever was appended since the start tag lies below this element. If a holds b and d,
        // and b holds c, the ends are 4 for a, 3 for b and c, 4 for d.
        element.end = int(m_tree.m_elements.size());
        element.textEnd = m_tree.m_text.size();
        m_open.pop_back();
    }

    void addText(const QXmlStreamReader &reader)
    {
        // Settles the plain text before the section. Moving m_textBegin behind the section
        // afterwards keeps even a blank one from being dropped.
        if (reader.isCDATA())
            endText();
        m_tree.m_text += reader.text();
        if (reader.isCDATA())
            m_textBegin = m_tree.m_text.size();
    }

private:
    /// The reader hands a text over in pieces; only the whole of it tells whether it is blank.
    void endText()
    {
        // A text that is not blank keeps its outer spaces, too: " x " stays three characters.
        if (m_tree.m_text.midRef(m_textBegin).trimmed().isEmpty())
            m_tree.m_text.truncate(m_textBegin);
        m_textBegin = m_tree.m_text.size();
    }

    /// Most names come again soon, and then take no memory of their own.
    const QString &shared(const QStringRef &name)
    {
        QString &latest = m_names[qHash(name) % m_names.size()];
        // Names that meet in one slot displace each other, but elements made earlier keep their
        // string.
        if (latest != name)
            latest = name.toString();
        return latest;
    }

    XmlTree &m_tree;
    std::vector<size_t> m_open;
    int m_textBegin = 0;
    std::array<QString, 256> m_names;
};

std::shared_ptr<const XmlTree> XmlTree::read(XmlReader &reader)
{
    auto tree = std::make_shared<XmlTree>();
    Builder builder(*tree);
    // The reader already stands at the root, so its token is handled before the next is read.
    // After an error in the prolog nothing runs, and the empty list gives null.
    for (; !reader.atEnd(); reader.readNext()) {
        const QXmlStreamReader::TokenType token = reader.tokenType();
        if (token == QXmlStreamReader::StartElement)
            builder.open(reader);
        else if (token == QXmlStreamReader::EndElement)
            builder.close();
        else if (token == QXmlStreamReader::Characters)
            builder.addText(reader);
        if (builder.isBeyondReason())
            return nullptr;
    }
    return reader.hasError() || tree->m_elements.empty() ? nullptr : tree;
}

std::shared_ptr<const XmlTree> XmlTree::fromDevice(QIODevice &device, const QByteArray &encoding)
try {
    XmlReader reader(device, encoding);
    auto tree = read(reader);
    // The first attempt has used up the device, hence the seek. A reader that was given an
    // encoding reports no unknown one, so there is one retry at most.
    const bool isOlder = !tree && reader.hasUnknownEncoding() && device.seek(0);
    return isOlder ? fromDevice(device, "windows-1252") : tree;
} catch (const std::bad_alloc &) { // no reason to lose the project that is open
    return nullptr;
}

std::shared_ptr<const XmlTree> XmlTree::fromText(const QString &text)
{
    QBuffer device;
    device.setData(text.toUtf8());
    device.open(QIODevice::ReadOnly);
    // The bytes are UTF-8 here, even if the text declares another encoding.
    return fromDevice(device, "UTF-8");
}

std::shared_ptr<const XmlTree> XmlTree::fromBytes(const QByteArray &bytes)
{
    QBuffer device;
    device.setData(bytes);
    device.open(QIODevice::ReadOnly);
    return fromDevice(device);
}

std::shared_ptr<const XmlTree> XmlTree::fromFile(const QString &path)
{
    QFile file(path);
    return QFileInfo(path).isFile() && file.open(QIODevice::ReadOnly) ? fromDevice(file) : nullptr;
}

QString XmlTree::text(int element) const
{
    if (element == none)
        return {};
    const Element &e = m_elements[element];
    return QString(m_text.constData() + e.textBegin, e.textEnd - e.textBegin);
}

QString XmlTree::attribute(int element, QLatin1String name) const
{
    if (element == none)
        return {};
    const Element &e = m_elements[element];
    for (int i = e.attributesBegin; i < e.attributesEnd; ++i) {
        const Attribute &attribute = m_attributes[i];
        if (attribute.name == name) {
            // An empty value gives an empty string that is not null, unlike a missing attribute.
            return QString(m_values.constData() + attribute.valueBegin,
                           attribute.valueEnd - attribute.valueBegin);
        }
    }
    return {};
}

std::vector<int> XmlTree::children(int element) const
{
    std::vector<int> found;
    if (element == none)
        return found;
    // Going on at a child's end skips all below it: with the ends 4, 3, 3, 4 the root's children
    // are 1 and 3.
    for (int i = element + 1; i < m_elements[element].end; i = m_elements[i].end)
        found.push_back(i);
    return found;
}

int XmlTree::findChild(int element, const QString &name) const
{
    for (const int child : children(element)) {
        if (m_elements[child].name == name)
            return child;
    }
    return none;
}

int XmlTree::findBelow(int element, const QString &name) const
{
    if (element == none)
        return none;
    for (int i = element + 1; i < m_elements[element].end; ++i) {
        if (m_elements[i].name == name)
            return i;
    }
    return none;
}

std::vector<int> XmlTree::findAllBelow(int element, const QString &name) const
{
    std::vector<int> found;
    if (element == none)
        return found;
    for (int i = element + 1; i < m_elements[element].end;) {
        const bool isWanted = m_elements[i].name == name;
        if (isWanted)
            found.push_back(i);
        // A match is left at its end, so one of the same name inside it is passed over; otherwise
        // the search goes deeper.
        i = isWanted ? m_elements[i].end : i + 1;
    }
    return found;
}
