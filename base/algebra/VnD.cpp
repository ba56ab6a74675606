#include "base/algebra/VnD.h"

#include "base/LumError.h"
#include "base/NumberText.h"
#include "base/algebra/Mat.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <functional>
#include <numeric>
#include <string>

namespace {

constexpr double minSquaredLength = 1e-6;

/// The text up to the next blank; empty at the end of the file.
std::string nextWord(FILE *file)
{
    std::string word;
    int c;
    while ((c = std::fgetc(file)) != EOF && std::isspace(c)) {
    }
    for (; c != EOF && !std::isspace(c); c = std::fgetc(file))
        word += char(c);
    return word;
}

template <class Operation>
VnD combine(const VnD &v, const VnD &w, const char *where, Operation operation)
{
    VnD result(v.dimension());
    if (v.dimension() != w.dimension()) {
        LumError(4, where, "Vectors have different dimensions");
        return result;
    }
    std::transform(v.data(), v.data() + v.dimension(), w.data(), result.data(), operation);
    return result;
}

} // namespace

VnD::VnD(int dimension, double value) : m_values(std::max(dimension, 0), value) {}

VnD::VnD(int dimension, const double *values, int count) : VnD(dimension)
{
    const int used = count < 1 || count > dimension ? dimension : count;
    std::copy_n(values, std::max(used, 0), m_values.begin());
}

double &VnD::operator[](int i)
{
    if (i >= 0 && i < dimension())
        return m_values[i];
    thread_local double spare;
    return spare = 0;
}

double VnD::operator[](int i) const
{
    return i >= 0 && i < dimension() ? m_values[i] : 0;
}

void VnD::fill(double value)
{
    std::fill(m_values.begin(), m_values.end(), value);
}

void VnD::resize(int dimension)
{
    m_values.assign(std::max(dimension, 0), 0);
}

double VnD::length() const
{
    return std::sqrt(*this | *this);
}

VnD VnD::normalize() const
{
    if ((*this | *this) > minSquaredLength)
        return *this / length();
    LumError(4, "VnD::normalize()", "Can't normalize a null vector.");
    return VnD(dimension());
}

void VnD::print() const
{
    std::string text = "\n(";
    for (double value : m_values)
        text += formatFixed(value) + ", ";
    std::fputs((text + ")\n").c_str(), stderr);
}

void VnD::write(FILE *file) const
{
    for (double value : m_values)
        std::fprintf(file, "%s ", formatFixed(value).c_str());
    std::fputc('\n', file);
}

void VnD::writeInts(FILE *file) const
{
    for (double value : m_values)
        std::fprintf(file, "%d ", int(value));
    std::fputc('\n', file);
}

void VnD::read(FILE *file)
{
    setZero();
    for (double &value : m_values) {
        const std::string word = nextWord(file);
        std::size_t length = 0;
        value = float(parseDouble(word, &length));
        if (length == 0 || length < word.size())
            return;
    }
}

bool operator==(const VnD &v, const VnD &w)
{
    return v.dimension() == w.dimension()
           && std::equal(v.data(), v.data() + v.dimension(), w.data());
}

VnD operator+(const VnD &v, const VnD &w)
{
    return combine(v, w, "VnD::op+", std::plus<>());
}

VnD operator-(const VnD &v, const VnD &w)
{
    return combine(v, w, "VnD::op-", std::minus<>());
}

VnD operator-(const VnD &v)
{
    return v * -1;
}

VnD operator*(const VnD &v, double s)
{
    VnD result = v;
    for (int i = 0; i < v.dimension(); ++i)
        result[i] *= s;
    return result;
}

VnD operator*(double s, const VnD &v)
{
    return v * s;
}

VnD operator/(const VnD &v, double s)
{
    VnD result = v;
    for (int i = 0; i < v.dimension(); ++i)
        result[i] /= s;
    return result;
}

VnD operator*(const VnD &v, const Mat &m)
{
    VnD result(m.cols());
    if (v.dimension() != m.rows()) {
        LumError(4, "VnD::op*(Mat&)", "Wrong dimension");
        return result;
    }
    for (int i = 0; i < m.cols(); ++i) {
        for (int j = 0; j < m.rows(); ++j)
            result[i] += v[j] * m(j, i);
    }
    return result;
}

double operator|(const VnD &v, const VnD &w)
{
    if (v.dimension() != w.dimension()) {
        LumError(4, "VnD::op|", "Vectors have different dimensions");
        return 0;
    }
    return std::inner_product(v.data(), v.data() + v.dimension(), w.data(), 0.0);
}
