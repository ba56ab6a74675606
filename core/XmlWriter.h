#pragma once

#include "platform/SafeFile.h"

#include <optional>
#include <vector>

/// Writes an XML document while it is being made, so that it is never in memory as a whole. An
/// element ends as soon as one above it gets another child: nothing can be added to it from then
/// on.
class XmlWriter
{
public:
    struct Element
    {
        int depth = -1;
        unsigned number = 0;
    };

    /// Failures to write show in commit().
    explicit XmlWriter(const QString &fileName);
    XmlWriter() = default; ///< into a text

    bool isOpen(const Element &element) const;
    Element addRoot(const QString &name) { return add({}, name); }
    Element add(const Element &parent, const QString &name); ///< the parent must be open

    // These three are for the element that was added last.
    void writeAttribute(const char *name, const QString &value);
    void writeText(const QString &text);
    void writeSection(const QString &text); ///< of CDATA; it must not hold "]]>"

    [[nodiscard]] bool commit(); ///< false leaves the old file as it was
    QByteArray takeText();

private:
    struct OpenElement
    {
        QByteArray name;
        unsigned number;
    };
    enum class Content { None, Text, Elements }; ///< so far, of the innermost open element

    void endElementsBelow(int depth);
    void beginText();

    std::optional<SafeFile> m_file;
    QByteArray m_text; ///< what is not in the file yet
    std::vector<OpenElement> m_open;
    Content m_content = Content::None;
    unsigned m_lastNumber = 0;
};
