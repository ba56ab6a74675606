#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"
#include "core/XmlWriter.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDomDocument>
#include <QHash>
#include <QMap>
#include <QSet>
#include <QString>
#include <memory>

class XmlTree;

/// One element of an XML file. The root object opens a file (or a text) either for saving or for
/// loading; further elements are made by name while saving and found by name while loading:
///
///     XML_File root;
///     root.openForSave(fileName, "Aerolux-Config-File");
///     XML_File settings = root.addChild("GLOBAL_SETTINGS");
///     settings.writeInt("SCALEZ", 100);
///     bool isWritten = root.close();
///
/// The file is written on the way, so an element is whole before the next one beside it is made:
/// what comes later for the earlier one is refused.
///
/// Nothing throws: a misuse or a missing element is reported, and the caller gets false, an object
/// whose isValid() is false, or its default. The objects of one root share its document and are of
/// no use once the root is closed. Use them on one thread.
class XML_File
{
    Q_DECLARE_TR_FUNCTIONS(XML_File)

public:
    XML_File() = default; ///< a root that is not open yet

    /// The format name is written as the root's "FileFormat"; loading does not compare it. A name
    /// to save under is taken letter for letter; the program's own files go through resolvePath().
    bool openForSave(const QString &fileName, const QString &formatName);
    bool openForLoad(const QString &fileName, const QString &formatName);
    bool openStringForSave(const QString &formatName);
    bool openStringForLoad(const QString &text, const QString &formatName);

    /// Puts the file in its place when it was open for saving. False leaves the old one as it was.
    bool close();
    /// The document as one character for each byte of its UTF-8 form: toLatin1() gives the bytes.
    QString closeToString();

    bool isValid() const { return m_isValid; }
    const QString &lastError() const { return m_lastError; }

    /// Off: children are made without any check, which long lists need. Children take it over.
    void setChecking(bool on) { m_isChecking = on; }
    /// How lists are laid out: off, the element of index 3 is called NAME_3; on, every one is
    /// called NAME and holds its "INDEX". Children take it over.
    void setIndexedLists(bool on) { m_hasIndexedLists = on; }
    /// The folder that the file lay in when the paths in it were written, for readPath(). Children
    /// take it over.
    void setFormerFolder(const QString &folder) { m_formerFolder = folder; }

    /// Appends an element. With \a checkName its name must be new among this element's children
    /// and made of letters, digits and "_".
    XML_File createChild(const QString &name, bool checkName);
    XML_File addChild(const QString &name) { return createChild(name, true); }
    XML_File addListChild(const QString &listName, int index);

    /// The first element of that name anywhere below this one, in the order of the file.
    XML_File getChild(const QString &name);
    bool hasChild(const QString &name) const; ///< reports nothing when there is none
    /// For what may be missing behind a long list: it looks at no deeper element and reports
    /// nothing.
    XML_File getDirectChild(const QString &name) const;
    /// The element of that index among the direct children.
    XML_File getListChild(const QString &listName, int index);
    QList<int> getListIndexes(const QString &listName); ///< those that are there, rising

    void writeString(const QString &name, const QString &value);
    void writeCDATA(const QString &name, const QString &value);
    void writeInt(const QString &name, int value);
    void writeUInt64(const QString &name, quint64 value);
    void writeBool(const QString &name, bool value);
    void writeDouble(const QString &name, double value); ///< ten decimals
    void writeP2D(const QString &name, const P2D &value);
    void writeP3D(const QString &name, const P3D &value);
    void writeColor(const QString &name, const ColorRGBA &value); ///< without alpha
    void writeDate(const QString &name, const QDate &value);
    void writeTime(const QString &name, const QTime &value);
    void writeDateTime(const QString &name, const QDateTime &value);

    /// A value that is missing or can't be read is the default. Only getChild() and the readers
    /// from readP3D() on report a missing element.
    QString readString(const QString &name, const QString &defaultValue = {});
    QString readCDATA(const QString &name, const QString &defaultValue = {});
    /// A text that begins with "*RELATIVE*" goes on from the folder of this file. What lay in or
    /// below the former folder is looked for at the same place beside this file first.
    QString readPath(const QString &name, const QString &defaultValue = {});
    int readInt(const QString &name, int defaultValue = 0);
    quint64 readUInt64(const QString &name, quint64 defaultValue = 0);
    bool readBool(const QString &name, bool defaultValue = false);
    double readDouble(const QString &name, double defaultValue = 0); ///< in single precision
    P2D readP2D(const QString &name, const P2D &defaultValue = {});
    P3D readP3D(const QString &name, const P3D &defaultValue = {});
    ColorRGBA readColor(const QString &name, const ColorRGBA &defaultValue = {}); ///< alpha 1
    QDate readDate(const QString &name, const QDate &defaultValue = {});
    QTime readTime(const QString &name, const QTime &defaultValue = {});
    QDateTime readDateTime(const QString &name, const QDateTime &defaultValue = {});

private:
    enum class Mode { Closed, Saving, SavingString, Loading };

    bool isSaving() const { return m_mode == Mode::Saving || m_mode == Mode::SavingString; }
    bool startSaving(const QString &fileName, const QString &formatName, Mode mode);
    void start(const QString &fileName, Mode mode);
    void release();

    bool mayRead();
    QString locate(const QString &path) const;
    /// Nothing, and a message, when there can't be such an element here.
    std::optional<XmlWriter::Element> addElement(const QString &name, bool checkName);
    /// A value of several numbers, each in an attribute.
    void writeParts(const QString &name, int decimals,
                    std::initializer_list<std::pair<const char *, double>> parts);
    XML_File childFor(const QString &name) const;
    XML_File childAt(int node, const QString &name) const;
    int findBelow(const QString &name) const;
    QMap<int, int> findListElements(const QString &listName) const;

    /// Reports the message, "%s" standing for the further texts.
    bool fail(const QString &message, const QString &first = {}, const QString &second = {});
    XML_File refuse(const QString &message, const QString &first = {}, const QString &second = {});
    static XML_File invalid();

    Mode m_mode = Mode::Closed;
    bool m_isRoot = true;
    bool m_isValid = true;
    bool m_isChecking = true;
    bool m_hasIndexedLists = false;
    QString m_lastError;
    QString m_fileName;
    QString m_path; ///< for messages

    // While saving
    QSet<QString> m_usedNames;
    std::shared_ptr<XmlWriter> m_writer;
    XmlWriter::Element m_element;

    // While loading
    std::shared_ptr<const XmlTree> m_tree;
    int m_node = -1;
    QString m_folder; ///< of the file itself, wherever links lead to it; empty for a text
    QString m_formerFolder;
    QHash<QString, QMap<int, int>> m_lists; ///< the list elements found so far
};

/// For files of other layouts: QDomDocument::setContent(), for what XmlTree accepts.
bool parseXmlDocument(const QByteArray &bytes, QDomDocument &document);
