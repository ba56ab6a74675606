#pragma once

#include <QByteArray>
#include <vector>

/// What a small file can do to a reader of XML.
struct XmlAttack
{
    const char *what;
    QByteArray declarations, content;

    /// \a xml with this document type, and the content first in its root element.
    QByteArray appliedTo(const QByteArray &xml) const
    {
        int root = xml.indexOf('<');
        while (xml[root + 1] == '?' || xml[root + 1] == '!')
            root = xml.indexOf('<', root + 1);
        const int oldType = xml.left(root).indexOf("<!DOCTYPE"),
                  inside = xml.indexOf('>', root) + 1;
        return xml.left(oldType < 0 ? root : oldType) + "<!DOCTYPE a [" + declarations + "]>"
               + xml.mid(root, inside - root) + content + xml.mid(inside);
    }
};

inline std::vector<XmlAttack> xmlAttacks()
{
    const auto nested = [](const QByteArray &declaration, const QByteArray &use) {
        QByteArray all = declaration + "0 ''>";
        for (int i = 1; i <= 11; ++i) {
            all += declaration + QByteArray::number(i) + " '"
                   + (use + QByteArray::number(i - 1) + ';').repeated(10) + "'>";
        }
        return all;
    };
    const QByteArray general = nested("<!ENTITY a", "&a");
    QByteArray attributes, declared;
    for (int i = 0; i < 100'000; ++i) {
        attributes += " a" + QByteArray::number(i) + "=''";
        declared += " a" + QByteArray::number(i) + " CDATA ''";
    }
    return {
        {"entities in entities", general, "&a11;"},
        {"a long entity, often", "<!ENTITY a '" + QByteArray(4000, 'x') + "'>",
         QByteArray("&a;").repeated(300'000)},
        {"entities in a default value", general + "<!ATTLIST b c CDATA '&a11;'>", ""},
        {"parameter entities", nested("<!ENTITY % a", "&#37;a") + "%a11;", ""},
        {"countless attributes", "", "<b" + attributes + "/>"},
        {"countless attributes for every element", "<!ATTLIST b" + declared + ">", "<b/>"},
    };
}
