#include "base/FileReading.h"

#include "base/C_Str.h"

#include <algorithm>

namespace {

constexpr int lineBufferSize = 500;

} // namespace

int readNextLine(FILE *file, C_Str &line)
{
    char buffer[lineBufferSize];
    while (std::fgets(buffer, sizeof buffer, file)) {
        C_Str text(buffer);
        text.rmLeadingBlank();
        if (text.isEmpty() || text[0] == '#')
            continue;
        line = text;
        return 1;
    }
    return 0;
}

void reverseBytes(char *data, int length)
{
    if (length > 1)
        std::reverse(data, data + length);
}

void reverseElementBytes(char *data, int size, int count)
{
    for (int i = 0; i < count; ++i)
        reverseBytes(data + std::ptrdiff_t(i) * size, size);
}
