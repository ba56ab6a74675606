#pragma once

#include <QString>

class QObject;

/// What both map windows say. Each has its own translation of it.
enum class MapText {
    Error,
    NoGraphicsMemory,
    NotSaved,
    ChooseFileName,
    BitmapFilter,
    JpegFilter,
    CopyingDisabled,
    SavingDisabled,
    PrintingDisabled,
    Loading,
    DataMissing,
};

/// In the context "Win3D" for that window, else in "Win2D".
QString mapText(const QObject *window, MapText text);
