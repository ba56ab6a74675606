#pragma once

#include <cstdint>
#include <memory>

class LoadSaveFeature;
struct FeatureFrame;

/// One thing of the vector layer. It carries the id of its row in the place database and fetches
/// its name from there when it needs it.
///
/// All features of a list are of one kind: beginDraw() and endDraw() of the first one set the
/// OpenGL state for all. Drawing is for the GUI thread.
class Feature
{
public:
    /// As the kinds stand in the tiles.
    enum Kind {
        Poi = 1,
        StreetName = 2,
        SimpleStreet = 3,
        Highway = 4,
        Line = 5,
        Plain = 6,
        City = 7
    };
    /// An empty feature of that kind; null for any other code.
    static std::unique_ptr<Feature> create(int kind);

    virtual ~Feature() = default;

    virtual int getType() const { return Plain; }
    /// Which of the layer's display flags shows the feature; -1: none, it is never drawn.
    virtual int getDisplayBit() const { return -1; }
    virtual bool load(LoadSaveFeature &file);
    virtual void save(LoadSaveFeature &file) const;

    virtual void beginDraw() {}
    /// False: not complete yet, the frame has to be drawn again.
    virtual bool draw(FeatureFrame &) { return true; }
    virtual void endDraw() {}
    /// Whether all data are there; asks for what is missing.
    virtual bool isReady() { return true; }

    int getId() const { return m_id; }
    void setId(int id) { m_id = id; }
    void setLevel(int level) { m_level = level; } ///< depth of the tile that is being drawn

protected:
    int m_id = 0;
    int m_level = -1;
};
