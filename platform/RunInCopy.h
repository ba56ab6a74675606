#pragma once

#include <functional>

class QIODevice;

/// Does work that may never end, crash or take all memory in a copy of this process, which has
/// \a milliseconds of processor time, and as much memory again as this process uses and 500 MB.
/// \a read gets what \a work writes, as it comes; where that ends, the copy has ended.
///
/// Only the calling thread is copied. So \a work touches no window and no thread pool, and a lock
/// that another thread held stays locked: a copy that uses no processor time is given up after some
/// seconds, and made anew once.
void runInCopy(int milliseconds, const std::function<void(QIODevice &)> &work,
               const std::function<void(QIODevice &)> &read);
