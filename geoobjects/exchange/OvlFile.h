#pragma once

#include "base/ColorRGBA.h"

#include <QStringList>
#include <vector>

class GvGeoObject;

/// Overlays of topographic map programs in their text form (".ovl"): signs, texts, lines and areas
/// in geographic coordinates. GUI thread only.
class OvlFile
{
public:
    enum ReadResult { Unreadable = -1, Done = 0, Binary = 1 };

    /// \a objects are the ones to write.
    explicit OvlFile(std::vector<GvGeoObject *> objects = {}) : m_objects(std::move(objects)) {}

    /// Pictures are stored beside the file as bitmaps, never over a file that holds something else.
    /// False, also when a bitmap can't be written, leaves the old overlay.
    bool write(const QString &fileName);
    /// The pictures that write() could not load: their symbols have no bitmap.
    const QStringList &picturesLeftOut() const { return m_leftOut; }
    /// Adds the objects to the registry and announces the changed list; a failure adds none.
    int read(const QString &fileName) const;

    /// The palette has nine numbers; red stands for all that it lacks.
    static int colorToCode(const ColorRGBA &color);
    static ColorRGBA codeToColor(int code);

private:
    std::vector<GvGeoObject *> m_objects;
    QStringList m_leftOut;
};
