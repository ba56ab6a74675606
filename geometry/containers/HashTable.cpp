/*
 * Derives the bucket count of a hash table from the number of items, in steps that depend on its
 * size.
 */
#include "geometry/containers/HashTable.h"

namespace {

constexpr int largestPrime = 151813;

bool isPrime(int n)
{
    for (int divisor = 2; divisor * divisor <= n; ++divisor) {
        if (n % divisor == 0)
            return false;
    }
    return n > 1;
}

int primeFrom(int n)
{
    while (!isPrime(n))
        ++n;
    return n;
}

} // namespace

int hashBucketCount(int n)
{
    if (n <= 3)
        return 3;
    if (n <= 400)
        return primeFrom(n + 1);
    // 1234 items: the search starts at 1300 and finds 1301.
    if (n < 39900)
        return primeFrom((n / 100 + 1) * 100);
    return n < 150000 ? largestPrime : n;
}
