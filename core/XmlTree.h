#pragma once

#include <QString>
#include <memory>
#include <vector>

class QIODevice;
class XmlReader;

/// The elements of a document that was read, as one list in the order of the file. An element is
/// its index, the root is 0, and all that lie below an element follow it directly: looking one up
/// costs a fraction of what it does in a QDomDocument, which a project with long tracks feels.
///
/// Every function takes \c none for an element and then finds nothing.
class XmlTree
{
public:
    static constexpr int none = -1;

    /// Null for a document that XmlReader refuses, or that is nested or blown up beyond all reason.
    static std::shared_ptr<const XmlTree> fromText(const QString &text);
    /// A file that names no encoding and is no UTF-8 was written by an older program.
    static std::shared_ptr<const XmlTree> fromBytes(const QByteArray &bytes);
    static std::shared_ptr<const XmlTree> fromFile(const QString &path);

    const QString &name(int element) const { return m_elements[element].name; }
    /// Of the element and of all below it, without the white space between tags.
    QString text(int element) const;
    QString attribute(int element, QLatin1String name) const; ///< null without one

    std::vector<int> children(int element) const;
    int findChild(int element, const QString &name) const;
    int findBelow(int element, const QString &name) const; ///< the first at any depth
    /// All at any depth, but none that lies inside another of them.
    std::vector<int> findAllBelow(int element, const QString &name) const;

private:
    class Builder;

    static std::shared_ptr<const XmlTree> fromDevice(QIODevice &device,
                                                     const QByteArray &encoding = {});
    static std::shared_ptr<const XmlTree> read(XmlReader &reader);

    struct Element
    {
        QString name;
        int end; ///< the next element that is not below this one
        int textBegin, textEnd;
        int attributesBegin, attributesEnd;
    };
    struct Attribute
    {
        QString name;
        int valueBegin, valueEnd;
    };

    std::vector<Element> m_elements;
    std::vector<Attribute> m_attributes;
    QString m_text, m_values;
};
