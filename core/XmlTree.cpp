#include "core/XmlTree.h"

#include "core/XmlProlog.h"
#include "platform/TextDecoding.h"

#include <QRegularExpression>
#include <QXmlStreamReader>

class XmlTree::Builder
{
public:
    explicit Builder(XmlTree &tree) : m_tree(tree) {}

    bool isBeyondReason() const
    {
        constexpr size_t maxDepth = 1000, maxDefaultBytes = 32 << 20;
        return m_open.size() > maxDepth || m_defaultBytes > maxDefaultBytes;
    }

    void open(const QXmlStreamReader &reader)
    {
        endText();
        const int firstAttribute = int(m_tree.m_attributes.size());
        for (const QXmlStreamAttribute &attribute : reader.attributes()) {
            m_tree.m_attributes.push_back(
                {attribute.qualifiedName().toString(), QString("").append(attribute.value())});
            if (attribute.isDefault()) {
                constexpr size_t overhead = 64;
                m_defaultBytes +=
                    overhead + sizeof(QChar) * (attribute.name().size() + attribute.value().size());
            }
        }
        m_open.push_back(m_tree.m_elements.size());
        m_tree.m_elements.push_back({reader.qualifiedName().toString(), 0, m_tree.m_text.size(), 0,
                                     firstAttribute, int(m_tree.m_attributes.size())});
    }

    void close()
    {
        endText();
        Element &element = m_tree.m_elements[m_open.back()];
        element.end = int(m_tree.m_elements.size());
        element.textEnd = m_tree.m_text.size();
        m_open.pop_back();
    }

    void addText(const QXmlStreamReader &reader)
    {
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
        if (m_tree.m_text.midRef(m_textBegin).trimmed().isEmpty())
            m_tree.m_text.truncate(m_textBegin);
        m_textBegin = m_tree.m_text.size();
    }

    XmlTree &m_tree;
    std::vector<size_t> m_open;
    int m_textBegin = 0;
    size_t m_defaultBytes = 0; ///< of attributes that the document type repeats in each element
};

std::shared_ptr<const XmlTree> XmlTree::read(QXmlStreamReader &reader)
{
    auto tree = std::make_shared<XmlTree>();
    Builder builder(*tree);
    reader.setNamespaceProcessing(false);
    for (skipXmlProlog(reader); !reader.atEnd(); reader.readNext()) {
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

std::shared_ptr<const XmlTree> XmlTree::fromText(const QString &text)
{
    QXmlStreamReader reader(text);
    return read(reader);
}

std::shared_ptr<const XmlTree> XmlTree::fromBytes(const QByteArray &bytes)
{
    QXmlStreamReader reader(bytes);
    if (auto tree = read(reader))
        return tree;
    const QString text = decodeText(bytes);
    return text.contains(QRegularExpression("^<\\?xml[^>]*encoding")) ? nullptr : fromText(text);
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
        if (m_attributes[i].name == name)
            return m_attributes[i].value;
    }
    return {};
}

std::vector<int> XmlTree::children(int element) const
{
    std::vector<int> found;
    if (element == none)
        return found;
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
        i = isWanted ? m_elements[i].end : i + 1;
    }
    return found;
}
