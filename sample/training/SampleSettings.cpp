/*
 * Synthesises the pulse warning sound on each call, but writes the settings that refer to it only
 * where none exist.
 */
#include "sample/training/SampleSettings.h"

#include "platform/WriteFile.h"
#include "training/courses/SLConfig.h"
#include "training/plugin/ModuleFiles.h"

#include <QDataStream>
#include <QFileInfo>
#include <QtMath>

namespace {

/// Three beeps as a WAV file: one channel of 16 bits.
QByteArray warningSound()
{
    // A beep has 22050 / 4 = 5512 samples, so count is 16536, or 33072 bytes at two bytes each.
    const quint32 rate = 22050, beep = rate / 4, count = 3 * beep;
    QByteArray bytes;
    QDataStream out(&bytes, QIODevice::WriteOnly);
    out.setByteOrder(QDataStream::LittleEndian);
    out.writeRawData("RIFF", 4);
    out << 36 + 2 * count;
    out.writeRawData("WAVEfmt ", 8);
    // The type of each operand fixes its width in the file, so these casts are part of the format.
    out << quint32(16) << quint16(1) << quint16(1) << rate << 2 * rate << quint16(2) << quint16(16);
    out.writeRawData("data", 4);
    out << 2 * count;
    for (quint32 i = 0; i < count; ++i) {
        // The squared sine is 0 at both ends of a beep, so each swells and fades without a click.
        const double loudness = std::pow(std::sin(M_PI * i / beep), 2);
        out << qint16(16000 * loudness * std::sin(2 * M_PI * 880 * i / rate));
    }
    return bytes;
}

} // namespace

bool writeSampleSettings(const QString &installDir, const QString &dataDir)
{
    const QString sound = installDir + "Media/Pulswarnung.wav";
    const QString file = dataDir + ModuleFiles::settings;
    if (!writeFile(sound, warningSound()))
        return false;
    if (QFile::exists(file))
        return true;

    SLConfig &config = *SLConfig::instance();
    config.mainXPos = config.mainYPos = 40;
    config.mainWidth = 1200;
    config.mainHeight = 720;
    config.studioModusFont.setPointSize(16); // ten riders fit on a small screen
    // Made absolute so that the stored path doesn't depend on the working directory.
    config.maxPulseSoundFile = QFileInfo(sound).absoluteFilePath();
    const bool isWritten = config.write(file);
    SLConfig::destroyInstance();
    return isWritten;
}
