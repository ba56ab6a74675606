#pragma once

#include "geometry/mesh/Mesh2D.h"

#include "base/Random.h"

#include <deque>

/// A corner of the front, the rings between what is triangulated and what is not. The region still
/// to do lies on the right of the way from a node to the next.
struct FrontNode
{
    int vertex = -1;
    P2D point;
    int column = 0, row = 0; ///< in the structure's index
    FrontNode *next = nullptr, *prev = nullptr;
    double angle = 0;        ///< of that region here, in degrees
    NeighbourInfo neighbour; ///< on the left of the edge to the next node
    bool chosen = false;     ///< has been the third node in the running search
    int ringStamp = 0;       ///< the last search that found it on its ring
};

using FrontNodes = std::vector<FrontNode *>;

struct ConstrainedEdge
{
    int from, to; ///< vertex numbers
};

/// Columns and rows of a structure's index, the last ones included, and the rectangle that they
/// cover.
struct SearchWindow
{
    int colMin = 0, colMax = 0, rowMin = 0, rowMax = 0;
    double xMin = 0, xMax = 0, yMin = 0, yMax = 0;
};

/// The nodes of a front, and the search for the node that makes a Delaunay triangle with an edge of
/// it. A derived class indexes the nodes in columns and rows.
class TriangulateStructure2D
{
public:
    enum Kind { PointSet = 0, PointsWithEdges = 1, Rings = 2 };
    enum RingMode { NoRings = 0, OneRing = 1, SeveralRings = 2 };
    /// By what chooseBaseNode() picks an edge. The sharpness of a node is what its angle lacks to
    /// 180 degrees; the variants with neighbours also count the nodes before and behind the edge.
    enum BaseChoice {
        WidestAngles = 1,
        LeastSharpness = 2,
        LeastSharpnessWithNeighbours = 3,
        BluntestSharperEnd = 4,
        BluntestSharperEndWithNeighbours = 5,
        AtRandom = 6,
    };
    /// A vertical wall parts the columns, a horizontal one the rows.
    enum Direction { Vertical = 0, Horizontal = 1, Whole = 2 };
    /// The sides on which a window is to grow.
    struct Growth
    {
        bool left = false, right = false, down = false, up = false;

        bool any() const { return left || right || down || up; }
    };
    using Half = std::unique_ptr<TriangulateStructure2D>;

    /// With OneRing a search looks at its own ring alone.
    RingMode ringMode = NoRings;
    BaseChoice baseChoice = LeastSharpness;

    virtual ~TriangulateStructure2D() = default;

    FrontNode *getFrontNode(int vertex) const { return m_nodes.at(vertex); }
    /// For each loop of the domain that has any, the node of its first vertex.
    const FrontNodes &getLoopStarts() const { return m_loopStarts; }

    static void updateAngle(FrontNode &node);
    static void reverseRingAngles(FrontNode &node);
    static int ringOrientation(const FrontNode &node); ///< 1 counter-clockwise, else 2
    static bool isOnRing(const FrontNode &node, const FrontNode &ring);
    /// The start of the edge of this ring that is to get its triangle next.
    FrontNode *chooseBaseNode(FrontNode &ring);

    /// The node on the right of the edge that sees it and has no other such node in the circle
    /// through the three; null when none sees it.
    FrontNode *getThird(FrontNode &a, FrontNode &b);
    /// Whether the segment stays clear of front and boundary.
    virtual bool isEdgeFree(const FrontNode &p, const FrontNode &q) const;
    /// Whether the segment crosses a constrained edge, and whether it runs along one.
    bool checkConstrained(const FrontNode &a, const FrontNode &p, bool &isAlongEdge) const;

    virtual void
    removeNode(FrontNode &node) = 0; ///< from the index; it lives as long as all others
    FrontNode *duplicateNode(const FrontNode &node); ///< for a second place on the rings

    /// The index: its columns and rows, without the ends.
    virtual int columnStart() const { return 0; }
    virtual int rowStart() const { return 0; }
    virtual int columnEnd() const = 0;
    virtual int rowEnd() const = 0;
    virtual SearchWindow windowOfRange(int colMin, int colMax, int rowMin, int rowMax) const = 0;
    SearchWindow windowOfNodes(const FrontNode &a, const FrontNode &b) const;
    /// The nodes of a window but \a a, or those on the right of an edge. In a point set, other
    /// nodes at the place of \a a are removed.
    FrontNodes collectAllInWindow(const SearchWindow &window, const FrontNode &a);
    FrontNodes collectInWindow(const SearchWindow &window, const FrontNode &a,
                               const FrontNode &b) const;
    /// The same for the strips by which the window grows.
    virtual FrontNodes growAndCollectAll(SearchWindow &window, const Growth &growth) const = 0;
    FrontNodes growAndCollect(SearchWindow &window, const Growth &growth, const FrontNode &a,
                              const FrontNode &b) const;

    /// For dividing the work along a wall through the middle of the index. \a direction is a wish,
    /// and becomes what is possible; false when the index is too small.
    bool chooseWall(Direction &direction, Direction &nextDirection, double &coordinate) const;
    bool wallStartWindows(SearchWindow &first, SearchWindow &second, Direction direction) const;
    /// The halves share the nodes. Afterwards only they can be searched.
    void split(Half &first, Half &second, Direction direction) const;
    virtual int sizeHint(Direction direction) const = 0; ///< about how many edges a wall will have
    virtual int minSplitSize() const { return 10; }

protected:
    /// The domain's elements are its loops: the outer one counter-clockwise, the holes clockwise.
    TriangulateStructure2D(const Mesh2D &domain, Kind kind);
    TriangulateStructure2D(const TriangulateStructure2D &) = default;

    virtual void addToIndex(FrontNode &node) = 0;
    virtual FrontNodes nodesIn(const SearchWindow &window) const = 0;
    virtual Half makeHalf(int columnStart, int columnEnd, int rowStart, int rowEnd) const = 0;
    /// False only when the segments a-b and c-d can't meet.
    virtual bool mayMeet(const FrontNode &a, const FrontNode &b, const FrontNode &c,
                         const FrontNode &d) const;
    /// Whether a front edge that does not end at \a p or \a q crosses their segment or, if that is
    /// to count, touches it.
    bool isBlockedByFront(const FrontNode &p, const FrontNode &q, bool touchingBlocks) const;

    PtrArray<FrontNode> m_nodes; ///< by vertex number, then the duplicates
    std::vector<ConstrainedEdge> m_edges;
    BBox2D m_bounds;

private:
    class ThirdSearch;

    FrontNode *addNode(int vertex, const P2D &point);
    void addRing(const Mesh2D &domain, const MeshEl &loop);
    SearchWindow middleCell(int columnOffset, int rowOffset) const;

    std::shared_ptr<std::deque<FrontNode>> m_storage = std::make_shared<std::deque<FrontNode>>();
    FrontNodes m_loopStarts;
    Random m_random;
    int m_searchCount = 0;
};
