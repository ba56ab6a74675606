#include "base/NumberText.h"

#include <array>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

/// std::to_chars never looks at the locale.
template <class... Format>
std::string format(double value, Format... how)
{
    std::array<char, 400> buffer; // a double has up to 309 digits before the point
    auto result = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, how...);
    if (result.ec == std::errc())
        return {buffer.data(), result.ptr};

    std::string text(2000, '\0');
    result = std::to_chars(text.data(), text.data() + text.size(), value, how...);
    text.resize(result.ec == std::errc() ? result.ptr - text.data() : 0);
    return text;
}

bool isBlank(char c)
{
    return c == ' ' || (c >= '\t' && c <= '\r');
}

struct Number
{
    const char *begin; ///< behind blanks and a plus sign
    const char *end;
    bool signedTwice;
};

Number findNumber(std::string_view text)
{
    const char *p = text.data(), *end = text.data() + text.size();
    while (p != end && isBlank(*p))
        ++p;
    const bool plus = p != end && *p == '+';
    p += plus;
    return {p, end, plus && p != end && *p == '-'};
}

/// What from_chars leaves untouched: a number too large or too small for a double. The digits tell
/// which by the power of ten of the first that counts.
double outOfRange(const char *begin, const char *end)
{
    const bool negative = *begin == '-';
    long power = 0;
    bool afterPoint = false, significant = false;
    const char *p = begin + negative;
    for (; p != end && *p != 'e' && *p != 'E'; ++p) {
        if (*p == '.') {
            afterPoint = true;
            continue;
        }
        significant = significant || *p != '0';
        if (!afterPoint && significant)
            ++power;
        if (afterPoint && !significant)
            --power;
    }
    if (p != end) {
        p += p + 1 != end && p[1] == '+' ? 2 : 1;
        long exponent = 0;
        const bool huge = std::from_chars(p, end, exponent).ec != std::errc();
        power = huge ? (*p == '-' ? -1 : 1) : power + exponent;
    }
    const double size = power > 0 ? HUGE_VAL : 0.0;
    return negative ? -size : size;
}

template <class Integer>
Integer parseInteger(std::string_view text, std::size_t *length)
{
    const Number number = findNumber(text);
    Integer value = 0;
    const auto [end, error] = std::from_chars(number.begin, number.end, value);
    const bool found = error != std::errc::invalid_argument && !number.signedTwice;
    if (length)
        *length = found ? end - text.data() : 0;
    if (!found)
        return 0;
    if (error == std::errc::result_out_of_range) {
        using Limits = std::numeric_limits<Integer>;
        return *number.begin == '-' ? Limits::min() : Limits::max();
    }
    return value;
}

} // namespace

std::string formatFixed(double value, int decimals)
{
    return format(value, std::chars_format::fixed, decimals);
}

std::string formatGeneral(double value, int digits)
{
    return format(value, std::chars_format::general, digits);
}

std::string formatShortest(double value)
{
    return format(value);
}

double parseDouble(std::string_view text, std::size_t *length)
{
    const Number number = findNumber(text);
    double value = 0;
    const auto [end, error] = std::from_chars(number.begin, number.end, value);
    const bool found = error != std::errc::invalid_argument && !number.signedTwice;
    if (length)
        *length = found ? end - text.data() : 0;
    if (!found)
        return 0;
    return error == std::errc::result_out_of_range ? outOfRange(number.begin, end) : value;
}

int parseInt(std::string_view text, std::size_t *length)
{
    return parseInteger<int>(text, length);
}

std::int64_t parseInt64(std::string_view text, std::size_t *length)
{
    return parseInteger<std::int64_t>(text, length);
}

std::uint64_t parseUInt64(std::string_view text, std::size_t *length)
{
    return parseInteger<std::uint64_t>(text, length);
}
