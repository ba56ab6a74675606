/*
 * Keeps an immutable text behind a shared pointer; a change builds a new string, so copies never
 * see each other's edits. New contents go through set(), which turns the empty text into a null
 * pointer, and str() hides that null from the readers. The tokenizer finds the ends of a run of
 * bytes with seek() and skip(), copies the run and deletes it from the front with del(). Numbers
 * are first cut out as text, by takeNumber() when they leave the front and by peekNumber() when
 * they stay, and then go through checked() to the parser.
 */
#include "base/C_Str.h"

#include "base/LumError.h"
#include "base/NumberText.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <istream>
#include <ostream>
#include <string_view>

namespace {

constexpr int maxReplacements = 1024;
constexpr int maxLine = 499;

// The closing zero of a literal is not part of the set, so '\0' matches none of the sets used
// here.
bool isOneOf(char c, std::string_view set)
{
    return set.find(c) != std::string_view::npos;
}

// Compared by hand because the functions of <cctype> depend on the locale and are undefined for
// negative char values, which bytes above 127 have where char is signed.
bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

bool isUpper(char c)
{
    return c >= 'A' && c <= 'Z';
}

bool isLower(char c)
{
    return c >= 'a' && c <= 'z';
}

bool isAlnum(char c)
{
    return isDigit(c) || isUpper(c) || isLower(c);
}

bool isBlank(char c)
{
    return isOneOf(c, " \t\n");
}

bool isBlankOrReturn(char c)
{
    return isOneOf(c, " \t\n\r");
}

bool isWordChar(char c)
{
    return isAlnum(c) || c == '_';
}

// Fits Latin-1 text only: in UTF-8 an umlaut consists of two other bytes, which end the word.
bool isCsvWordChar(char c)
{
    return isWordChar(c) || isOneOf(c, "\xE4\xF6\xFC\xC4\xD6\xDC\xDF");
}

bool isPathStart(char c)
{
    return isWordChar(c) || c == '/';
}

bool isFilenameChar(char c)
{
    return isAlnum(c) || isOneOf(c, "_./\\+-:");
}

bool isDecimalChar(char c)
{
    return isDigit(c) || isOneOf(c, ".,");
}

using Test = bool (*)(char);

/// The first position from \a from on whose byte passes the test; the length when there is none.
std::size_t seek(const std::string &text, Test test, std::size_t from = 0)
{
    // The start must not lie beyond the length, since nothing checks the iterator.
    return std::find_if(text.begin() + from, text.end(), test) - text.begin();
}

/// The end of the run of bytes that pass the test.
std::size_t skip(const std::string &text, Test test, std::size_t from = 0)
{
    return std::find_if_not(text.begin() + from, text.end(), test) - text.begin();
}

template <class Condition>
std::string without(std::string text, Condition condition)
{
    text.erase(std::remove_if(text.begin(), text.end(), condition), text.end());
    return text;
}

/// The number whose digits stand from \a from on, as a text for the number parser; empty when
/// there are none. \a end receives where they end.
std::string readNumber(const std::string &text, std::size_t from, bool negative, Test isDigitChar,
                       std::size_t *end = nullptr)
{
    const std::size_t last = skip(text, isDigitChar, from);
    if (end)
        *end = last;
    if (last == from)
        return {};
    std::string number = (negative ? "-" : "") + text.substr(from, last - from);
    std::replace(number.begin(), number.end(), ',', '.');
    return number;
}

/// The number at the front, after blanks, one "+" and one "-".
std::string peekNumber(const std::string &text, Test isDigitChar, bool isSigned = true)
{
    std::size_t from = skip(text, isBlank);
    // The comparisons add 0 or 1 to the position. "  +-12 m" gives "-12", while "-+12" gives
    // nothing, because the plus must come first.
    from += from < text.size() && text[from] == '+';
    const bool negative = from < text.size() && text[from] == '-';
    return readNumber(text, from + negative, negative && isSigned, isDigitChar);
}

/// Sets \a no_error for the result of the two above and passes it on.
const std::string &checked(const std::string &number, Lumbool &no_error)
{
    // Tells only whether there were digits, not whether the value fits the type. The reference may
    // point to a temporary: that lives until the caller's whole expression, parser included, is
    // done.
    no_error = !number.empty();
    return number;
}

} // namespace

C_Str::C_Str(std::size_t length)
{
    set(std::string(length, ' '));
}

C_Str::C_Str(const char *text)
{
    set(text ? text : "");
}

C_Str::C_Str(const std::string &text)
{
    set(text);
}

// Reads up to the first zero byte or maxLength bytes, so a full buffer needs no closing zero.
// Unlike in the constructor above, the pointer must not be null.
C_Str::C_Str(const char *text, std::size_t maxLength)
{
    set(std::string(text, strnlen(text, maxLength)));
}

void C_Str::set(std::string text)
{
    m_text = text.empty() ? nullptr : std::make_shared<const std::string>(std::move(text));
}

// The reference is good until this text changes or dies, unless another copy still shares the
// string.
const std::string &C_Str::str() const
{
    static const std::string empty;
    return m_text ? *m_text : empty;
}

char C_Str::operator[](std::size_t i) const
{
    if (i < length())
        return str()[i];
    LumError(7, "C_Str::operator[](size_t i)", "expr");
    return '\0';
}

C_Str C_Str::substring(std::size_t pos, std::size_t count) const
{
    // The test keeps substr() from throwing for a position beyond the end; a count that is too
    // large is clipped.
    return pos < length() ? C_Str(str().substr(pos, count)) : C_Str();
}

std::size_t C_Str::pos(const C_Str &text) const
{
    // An empty text is found at 0.
    return str().find(text.str());
}

int C_Str::countWords() const
{
    // Each step jumps from the start of one word to the next. In "ab, c_d 9" the starts are 0, 4
    // and 8, then the end at 9 stops the loop with a count of 3.
    int count = 0;
    for (std::size_t i = seek(str(), isWordChar); i < length(); ++count)
        i = seek(str(), isWordChar, skip(str(), isWordChar, i));
    return count;
}

C_Str C_Str::operator+(const C_Str &other) const
{
    return str() + other.str();
}

C_Str &C_Str::operator+=(const C_Str &other)
{
    return *this = *this + other;
}

C_Str C_Str::operator-(const C_Str &other) const
{
    C_Str result = *this;
    // When the other text is not there, the position is npos and del() leaves the copy as it is.
    result.del(pos(other), other.length());
    return result;
}

C_Str &C_Str::operator-=(const C_Str &other)
{
    return *this = *this - other;
}

void C_Str::del(std::size_t pos, std::size_t count)
{
    // A position at or beyond the end does nothing and too large a count is clipped. The CSV
    // methods rely on this when they delete one byte more than the field has.
    if (pos < length() && count > 0)
        set(std::string(str()).erase(pos, count));
}

void C_Str::ins(const C_Str &text, std::size_t pos)
{
    // A position equal to the length appends.
    if (pos <= length() && !text.isEmpty())
        set(std::string(str()).insert(pos, text.str()));
}

int C_Str::replace(const C_Str &find, const C_Str &replacement)
{
    const char *where = "C_Str::replace(const C_Str& find, const C_Str& repl)";
    if (find.isEmpty() || find.length() > length())
        return 0;
    // The search below starts at the front each time, so it would find such a replacement again
    // and again.
    if (replacement.pos(find) != npos) {
        LumError(2, where, "expr");
        return 0;
    }

    std::string text = str();
    int count = 0;
    // Text that a replacement has just formed is replaced as well: "aa" by "a" turns "aaaa" into
    // "a" with a count of 3, not 2.
    for (std::size_t p; count < maxReplacements && (p = text.find(find.str())) != npos; ++count)
        text.replace(p, find.length(), replacement.str());
    if (count > 0)
        set(std::move(text));
    // Reaching the limit is reported even if nothing is left to replace, as the loop does not
    // search again.
    if (count == maxReplacements)
        LumError(7, where, "expr");
    return count;
}

void C_Str::toUpper()
{
    std::string text = str();
    for (char &c : text)
        c = isLower(c) ? char(c - 'a' + 'A') : c;
    set(std::move(text));
}

void C_Str::toLower()
{
    std::string text = str();
    for (char &c : text)
        c = isUpper(c) ? char(c - 'A' + 'a') : c;
    set(std::move(text));
}

void C_Str::rmAll(char c)
{
    set(without(str(), [c](char other) { return other == c; }));
}

void C_Str::rmBlank()
{
    set(without(str(), isBlank));
}

void C_Str::rmSeparator()
{
    set(without(str(), [](char c) { return !isPathStart(c); }));
}

void C_Str::rmLeadingBlank()
{
    del(0, skip(str(), isBlankOrReturn));
}

void C_Str::rmLeadingSeparator()
{
    del(0, seek(str(), isPathStart));
}

void C_Str::rmLeadingNoneBlank()
{
    // The blank itself stays in front. A text without one becomes empty.
    del(0, seek(str(), isBlank));
}

C_Str C_Str::getWord() const
{
    // Works on a copy, so this text keeps its word.
    C_Str copy = *this;
    return copy.extractWord();
}

C_Str C_Str::extractWord()
{
    const std::size_t begin = seek(str(), isWordChar);
    const std::size_t end = skip(str(), isWordChar, begin);
    const C_Str word = substring(begin, end - begin);
    // Takes the word and what stood before it, but leaves the separator behind it. Without a word
    // both ends are the length, so the whole text goes and the result is empty.
    del(0, end);
    return word;
}

C_Str C_Str::extractWordCSV()
{
    const std::size_t begin = seek(str(), isCsvWordChar);
    const std::size_t end = skip(str(), isCsvWordChar, begin);
    const C_Str word = substring(begin, end - begin);
    // Leading separators are skipped, so empty fields are passed over: ";;x" gives "x" at once.
    // extractStringCSV() returns them one by one.
    del(0, end + 1);
    return word;
}

C_Str C_Str::extractStringCSV()
{
    // Without a semicolon the field reaches to the end. "a;;b" gives "a", an empty field and "b".
    const std::size_t end = std::min(str().find(';'), length());
    const C_Str field = substring(0, end);
    del(0, end + 1);
    return field;
}

C_Str C_Str::extractFilename()
{
    // "  maps/a-1.txt next" gives "maps/a-1.txt" and leaves " next".
    rmLeadingSeparator();
    const std::size_t end = skip(str(), isFilenameChar);
    const C_Str name = substring(0, end);
    del(0, end);
    return name;
}

std::string C_Str::takeNumber(bool withSign, bool decimal)
{
    rmLeadingBlank();
    // Takes one sign at most. Where none is allowed, a sign stops the number, so "-5" yields
    // nothing.
    const bool hasSign = withSign && !isEmpty() && isOneOf(str()[0], "+-");
    const bool negative = hasSign && str()[0] == '-';
    std::size_t end = 0;
    const std::string number =
        readNumber(str(), hasSign, negative, decimal ? isDecimalChar : isDigit, &end);
    // Without digits only the leading blanks are gone and the sign stays: "-x" remains "-x". From
    // " -12;7" the number is "-12" and ";7" is left.
    if (!number.empty())
        del(0, end);
    return number;
}

int C_Str::extractInt(Lumbool &no_error)
{
    return parseInt(checked(takeNumber(true, false), no_error));
}

long C_Str::extractLong(Lumbool &no_error)
{
    return parseInt64(checked(takeNumber(true, false), no_error));
}

unsigned long C_Str::extractUnsigned(Lumbool &no_error)
{
    return parseUInt64(checked(takeNumber(false, false), no_error));
}

double C_Str::extractDouble(Lumbool &no_error)
{
    return parseDouble(checked(takeNumber(true, true), no_error));
}

int C_Str::extractIntCSV(Lumbool &no_error)
{
    const int number = extractInt(no_error);
    // Takes the next byte whatever it is, also when there was no number. So an empty field in ";5"
    // gives 0 with no_error 0 and leaves "5" for the next call.
    del(0, 1);
    return number;
}

long C_Str::extractLongCSV(Lumbool &no_error)
{
    const long number = extractLong(no_error);
    del(0, 1);
    return number;
}

unsigned long C_Str::extractUnsignedCSV(Lumbool &no_error)
{
    const unsigned long number = extractUnsigned(no_error);
    del(0, 1);
    return number;
}

double C_Str::extractDoubleCSV(Lumbool &no_error)
{
    // A comma counts as part of the number, so the separator has to be another character: "1,5;2"
    // gives 1.5 and leaves "2".
    const double number = extractDouble(no_error);
    del(0, 1);
    return number;
}

int C_Str::getInt(Lumbool &no_error) const
{
    return parseInt(checked(peekNumber(str(), isDigit), no_error));
}

long C_Str::getLong(Lumbool &no_error) const
{
    return parseInt64(checked(peekNumber(str(), isDigit), no_error));
}

unsigned long C_Str::getUnsigned(Lumbool &no_error) const
{
    // Skips a minus instead of failing: "-5" gives 5 here, while extractUnsigned() reports an
    // error.
    return parseUInt64(checked(peekNumber(str(), isDigit, false), no_error));
}

double C_Str::getDouble(Lumbool &no_error) const
{
    return parseDouble(checked(peekNumber(str(), isDecimalChar), no_error));
}

std::istream &operator>>(std::istream &in, C_Str &text)
{
    char line[maxLine + 1];
    in.getline(line, sizeof line);
    // A line of exactly 499 bytes passes without a report: its line end is then taken and counted
    // too, or the stream's end sets no failbit. With nothing left to read the count is 0, so
    // failbit stays and a reading loop ends.
    if (in.gcount() == maxLine && in.fail()) { // full before the line ended
        // Clears only failbit, so that the next call can read the rest of the line.
        in.clear(in.rdstate() & ~std::ios::failbit);
        LumError(7, "operator>>(istream& is, C_Str& s)", "expr");
    }
    const std::size_t length = std::strlen(line);
    // Drops the carriage return of files with DOS line ends.
    text = C_Str(line, length > 0 && line[length - 1] == '\r' ? length - 1 : length);
    return in;
}

std::ostream &operator<<(std::ostream &out, const C_Str &text)
{
    return out << text.str();
}

C_Str doubleToCStr(double x)
{
    return formatFixed(x);
}

char *C_Str::getValue() const
{
    // One byte more for the closing zero, which c_str() supplies for the empty text too.
    char *value = new char[length() + 1];
    std::copy_n(c_str(), length() + 1, value);
    return value;
}

void C_Str::dumpDescriptor() const
{
    // The empty text shows 0 for both values, as it holds no shared string.
    std::printf(" Descriptor: %d  References : %d \n",
                int(reinterpret_cast<std::intptr_t>(m_text.get())), int(m_text.use_count()));
}
