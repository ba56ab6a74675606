#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"

#include <QFile>
#include <QString>
#include <QStringList>
#include <vector>

/// Reads the keyword files of a data set: each line is a keyword and its values, "#" begins a
/// comment line, keywords match in any letter case.
///
///     ReadConfig file("scene.cfg");
///     while (file.nextLine())
///         if (file.isKeyword("MINHEIGHT"))
///             minHeight = file.getFloat();
///
/// The reader is strict: whatever is wrong with the file ends the program with a message.
class ReadConfig
{
public:
    explicit ReadConfig(const QString &fileName);

    /// Goes on to the next keyword line; 0 at the end of the file and ever after.
    int nextLine();
    bool isKeyword(const QString &upperCase) const { return m_keyword == upperCase; }

    /// The values of the current line, as often as one likes.
    QString getString() const;
    bool getBool() const; ///< an integer, 0 for false
    int getInt() const;
    float getFloat() const;
    P3D getP3D() const;
    ColorRGBA getColor() const;
    ColorRGBA getColorVar() const; ///< as getColor(); further values are ignored
    ColorRGBA getRGBAColor() const;

private:
    enum class State { NotOpened, Reading, Finished };

    QStringList values(const char *getter) const;
    void requireSingle(const QStringList &values, bool isNumber, const char *type) const;
    std::vector<float> numbers(const char *getter, int count, const char *requirement,
                               bool ignoresMore = false) const;
    [[noreturn]] void failInLine(const QString &reason) const;

    QString m_fileName;
    QFile m_file;
    State m_state = State::NotOpened;
    int m_lineNumber = 0;
    QString m_keyword;
    QString m_values;
};
