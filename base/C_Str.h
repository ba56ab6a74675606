#pragma once

#include <cstddef>
#include <iosfwd>
#include <memory>
#include <string>

/// The truth value of the base library, 0 or 1.
using Lumbool = int;

/// An 8-bit text with a small tokenizer for configuration and data files. Copies share their text
/// until one of them changes; they may do so in several threads.
///
/// Letters and digits are those of ASCII: other bytes are neither and keep their case. Failures
/// are reported through LumError.
class C_Str
{
public:
    static constexpr std::size_t npos = std::string::npos;

    C_Str() = default;
    explicit C_Str(std::size_t length); ///< so many blanks
    C_Str(const char *text);
    C_Str(const char *text, std::size_t maxLength);
    C_Str(const std::string &text);

    std::size_t length() const { return str().size(); }
    bool isEmpty() const { return str().empty(); }
    const char *c_str() const { return str().c_str(); }
    const std::string &str() const;
    char *getValue() const; ///< a copy that the caller gives to freeValue()
    static void freeValue(char *value) { delete[] value; }
    void dumpDescriptor() const; ///< prints where the text lies and how many share it
    /// '\0' at or beyond the end, which is reported.
    char operator[](std::size_t i) const;

    C_Str substring(std::size_t pos, std::size_t count) const;
    std::size_t pos(const C_Str &text) const; ///< npos when it is not there
    int countWords() const;                   ///< words of letters, digits and "_"

    C_Str operator+(const C_Str &other) const;
    C_Str &operator+=(const C_Str &other);
    /// Without the first occurrence of \a other.
    C_Str operator-(const C_Str &other) const;
    C_Str &operator-=(const C_Str &other);
    void del(std::size_t pos, std::size_t count);
    void ins(const C_Str &text, std::size_t pos); ///< nothing happens beyond the end
    /// Replaces every occurrence, 1024 at most, and returns their number. A \a replacement that
    /// contains \a find is refused.
    int replace(const C_Str &find, const C_Str &replacement);
    void toUpper();
    void toLower();

    void rmAll(char c);
    void rmBlank();            ///< blanks, tabs and line feeds
    void rmSeparator();        ///< all but letters, digits, "_" and "/"
    void rmLeadingBlank();     ///< blanks, tabs, line feeds and carriage returns
    void rmLeadingSeparator(); ///< up to the first letter, digit, "_" or "/"
    void rmLeadingNoneBlank(); ///< up to the first blank, tab or line feed

    /// Tokens taken from the front. The CSV forms also take the separator behind them.
    C_Str getWord() const;
    C_Str extractWord();
    C_Str extractWordCSV(); ///< Latin-1 umlauts count as letters
    C_Str extractStringCSV();
    C_Str extractFilename();

    /// Numbers taken from the front. \a no_error is 1 on success; else it is 0 and so is the
    /// result. Decimal numbers have a point or a comma and no exponent.
    int extractInt(Lumbool &no_error);
    long extractLong(Lumbool &no_error);
    unsigned long extractUnsigned(Lumbool &no_error); ///< no sign allowed
    double extractDouble(Lumbool &no_error);
    int extractIntCSV(Lumbool &no_error);
    long extractLongCSV(Lumbool &no_error);
    unsigned long extractUnsignedCSV(Lumbool &no_error);
    double extractDoubleCSV(Lumbool &no_error);

    /// The number at the front, which stays there.
    int getInt(Lumbool &no_error) const;
    long getLong(Lumbool &no_error) const;
    unsigned long getUnsigned(Lumbool &no_error) const; ///< without its sign
    double getDouble(Lumbool &no_error) const;

private:
    void set(std::string text);
    std::string takeNumber(bool withSign, bool decimal);

    std::shared_ptr<const std::string> m_text; ///< null for the empty text
};

/// By bytes, unsigned.
inline bool operator==(const C_Str &a, const C_Str &b)
{
    return a.str() == b.str();
}
inline bool operator!=(const C_Str &a, const C_Str &b)
{
    return a.str() != b.str();
}
inline bool operator<(const C_Str &a, const C_Str &b)
{
    return a.str() < b.str();
}
inline bool operator<=(const C_Str &a, const C_Str &b)
{
    return a.str() <= b.str();
}
inline bool operator>(const C_Str &a, const C_Str &b)
{
    return a.str() > b.str();
}
inline bool operator>=(const C_Str &a, const C_Str &b)
{
    return a.str() >= b.str();
}

/// Reads one line without its line end, 499 bytes at most; a longer one is reported and its rest
/// stays in the stream.
std::istream &operator>>(std::istream &in, C_Str &text);
std::ostream &operator<<(std::ostream &out, const C_Str &text);

C_Str doubleToCStr(double x); ///< with six decimals
