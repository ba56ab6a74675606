#pragma once

#include "base/LittleEndian.h"

#include <QByteArray>
#include <algorithm>
#include <vector>

/// Writes trainings as a heart-rate monitor does, and dumps its memory. Dates and times are given
/// as they are stored, a decimal digit in four bits: 0x0615 is June 15, 0x0930 half past nine.
class HeartRateDump
{
public:
    enum Layout { Text, Binary };

    HeartRateDump(Layout layout, int year)
        : memory(layout == Text ? 16'384 : 32'840), m_layout(layout)
    {
        memory[128] = layout == Text ? 0xB734 : 0xC831;
        memory[layout == Text ? 142 : 130] = year;
    }

    /// What twenty seconds have brought; the change of the pulse is even.
    static int sample(int metres, int climb, int pulseChange)
    {
        return metres / 10 | (climb & 63) << 6 | (pulseChange / 2 & 15) << 12;
    }

    void start(int date, int time, int altitude, int pulse)
    {
        write({0x03AA, 0, time, date, 0, 0, altitude, pulse});
    }
    void addData(const std::vector<int> &sixSamples, int temperature = 20, int cadence = 0)
    {
        write({0xBB | (temperature & 255) << 8, cadence}, sixSamples);
    }
    void finish(const std::vector<int> &samples = {}, int seconds = 0, int temperature = 20)
    {
        write({0xCC | (temperature & 255) << 8, seconds << 8}, samples);
        write({0xDD});
    }

    QByteArray toFile() const
    {
        const auto hex = [](int word) {
            return QByteArray::number(word, 16).rightJustified(4, '0');
        };
        QByteArray file = m_layout == Text ? "AFRO\r" : "AFRO\2 ";
        std::uint16_t sum = 0;
        for (const std::uint16_t word : memory) {
            if (m_layout == Text)
                file += hex(word) + '\r';
            else
                appendLittleEndian(file, word);
            sum += word;
        }
        return file + hex(sum) + '\r';
    }

    std::vector<std::uint16_t> memory;
    int next = 160; ///< the word at which the next record begins

private:
    void write(std::vector<int> record, const std::vector<int> &samples = {})
    {
        record.insert(record.end(), samples.begin(), samples.end());
        record.resize(8);
        std::copy(record.begin(), record.end(), memory.begin() + next);
        next += 8;
        if (next == (m_layout == Text ? 16'384 : 32'768))
            next = m_layout == Text ? 152 : 160;
    }

    Layout m_layout;
};
