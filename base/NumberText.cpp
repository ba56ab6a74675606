#include "base/NumberText.h"

#include <array>
#include <charconv>
#include <cstdlib>
#include <limits>
#include <locale.h>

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

/// from_chars does not say whether a number is too large or too small for a double.
double outOfRange(const char *begin, const char *end)
{
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    return strtod_l(std::string(begin, end).c_str(), nullptr, plain);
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
