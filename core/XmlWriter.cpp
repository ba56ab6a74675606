#include "core/XmlWriter.h"

#include "core/XmlReader.h"

namespace {

constexpr int bufferSize = 1 << 18;

void appendEscaped(QByteArray &out, const QString &text)
{
    for (const char c : text.toUtf8()) {
        switch (c) {
        case '<':
            out += "&lt;";
            break;
        case '>':
            out += "&gt;";
            break;
        case '&':
            out += "&amp;";
            break;
        case '"':
            out += "&quot;";
            break;
        case '\r': // a reader would make it a line feed
            out += "&#xd;";
            break;
        default:
            out += c;
        }
    }
}

} // namespace

XmlWriter::XmlWriter(const QString &fileName)
    : m_file(fileName), m_text("<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n")
{
    m_text.reserve(2 * bufferSize);
    (void)m_file->open();
}

bool XmlWriter::isOpen(const Element &element) const
{
    return element.depth >= 0 && element.depth < int(m_open.size())
           && m_open[size_t(element.depth)].number == element.number;
}

XmlWriter::Element XmlWriter::add(const Element &parent, const QString &name)
{
    endElementsBelow(parent.depth);
    if (!m_open.empty() && m_content == Content::None)
        m_text += ">\n";
    const int depth = int(m_open.size());
    m_open.push_back({name.toUtf8(), ++m_lastNumber});
    m_text.append(depth, ' ').append('<').append(m_open.back().name);
    m_content = Content::None;
    return {depth, m_lastNumber};
}

void XmlWriter::endElementsBelow(int depth)
{
    for (; int(m_open.size()) > depth + 1; m_open.pop_back()) {
        if (m_content == Content::None) {
            m_text += "/>\n";
        } else {
            if (m_content == Content::Elements)
                m_text.append(int(m_open.size()) - 1, ' ');
            m_text.append("</").append(m_open.back().name).append(">\n");
        }
        m_content = Content::Elements;
    }
    if (m_file && m_text.size() > bufferSize) {
        m_file->write(m_text);
        m_text.resize(0);
    }
}

void XmlWriter::writeAttribute(const char *name, const QString &value)
{
    m_text.append(' ').append(name).append("=\"");
    appendEscaped(m_text, value);
    m_text += '"';
}

void XmlWriter::beginText()
{
    if (m_content == Content::None)
        m_text += '>';
    m_content = Content::Text;
}

void XmlWriter::writeText(const QString &text)
{
    beginText();
    appendEscaped(m_text, text);
}

void XmlWriter::writeSection(const QString &text)
{
    beginText();
    m_text.append("<![CDATA[").append(text.toUtf8()).append("]]>");
}

bool XmlWriter::commit()
{
    endElementsBelow(-1);
    const bool isReadable = m_file->pos() + m_text.size() <= XmlReader::largestFile;
    m_file->write(m_text);
    return isReadable && m_file->commit();
}

QByteArray XmlWriter::takeText()
{
    endElementsBelow(-1);
    return std::move(m_text);
}
