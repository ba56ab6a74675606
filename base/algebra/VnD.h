#pragma once

#include <cstdio>
#include <vector>

class Mat;

/// A vector of any dimension. Operands of different dimensions are reported through LumError at
/// level 4 and give a vector of zeros.
class VnD
{
public:
    explicit VnD(int dimension = 0, double value = 0);
    VnD(int dimension, const double *values, int count); ///< further elements are 0
    virtual ~VnD() = default;
    VnD(const VnD &) = default;
    VnD &operator=(const VnD &) = default;

    int dimension() const { return int(m_values.size()); }
    double *data() { return m_values.data(); }
    const double *data() const { return m_values.data(); }
    /// An index out of range meets a spare element that always reads 0.
    double &operator[](int i);
    double operator[](int i) const;

    void setZero() { fill(0); }
    void fill(double value);
    void resize(int dimension); ///< all elements become 0

    double length() const;
    /// A new vector of length 1; one up to a length of 0.001 is reported and gives zeros.
    VnD normalize() const;

    void print() const; ///< to standard error
    void write(FILE *file) const;
    void writeInts(FILE *file) const;
    /// Reads up to dimension() numbers in single precision; elements without one become 0.
    void read(FILE *file);

private:
    std::vector<double> m_values;
};

bool operator==(const VnD &v, const VnD &w); ///< exactly
inline bool operator!=(const VnD &v, const VnD &w)
{
    return !(v == w);
}
VnD operator+(const VnD &v, const VnD &w);
VnD operator-(const VnD &v, const VnD &w);
VnD operator-(const VnD &v);
VnD operator*(const VnD &v, double s);
VnD operator*(double s, const VnD &v);
VnD operator/(const VnD &v, double s);
VnD operator*(const VnD &v, const Mat &m);    ///< the vector as a row
double operator|(const VnD &v, const VnD &w); ///< dot product
