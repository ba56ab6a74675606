#pragma once

#include <QByteArray>

/// A "voice.xml" with all announcements in German and English.
QByteArray samplePhrases();
