#include "base/FileReading.h"

#include "base/C_Str.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int lineBufferSize = 500;

/// \a buffer holds its beginning, or all of it.
void skipRestOfLine(FILE *file, char (&buffer)[lineBufferSize])
{
    while (!std::strchr(buffer, '\n') && std::fgets(buffer, sizeof buffer, file)) {
    }
}

} // namespace

int readNextLine(FILE *file, C_Str &line)
{
    char buffer[lineBufferSize];
    while (std::fgets(buffer, sizeof buffer, file)) {
        C_Str text(buffer);
        text.rmLeadingBlank();
        if (text.isEmpty())
            continue;
        if (text[0] == '#') {
            skipRestOfLine(file, buffer);
            continue;
        }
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
