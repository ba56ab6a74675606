/*
 * Checks the undo stack against edits of lines and signs, and against points that arrive on their
 * own through LiveRecording. An edit whose name begins with "change" puts a step on the stack or
 * extends the last one. CmdGomChanged::record has to be called before the object list is altered,
 * since undo returns to the list as it was at that call. Plain setters and LiveRecording::append
 * add no step. The last part plays 300 random steps back and forth and compares the saved project
 * at each of them.
 */
#include "tests/geoobjects/Objects.h"

#include "engine/Camera.h"
#include "engine/DrawableObject.h"
#include "engine/RenderQueue.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "geoobjects/undo/LiveRecording.h"

#include <random>

struct UndoTest : ObjectsFixture
{
    std::string history() const
    {
        QStringList texts;
        for (int i = 0; i < stack.count(); ++i)
            texts << stack.text(i);
        return texts.join(", ").toStdString();
    }

    void deleteWithUndo(const std::vector<GvGeoObject *> &objects)
    {
        CmdGomChanged::record("gelöscht");
        registry.removeObjects(objects);
    }
};

TEST_F(UndoTest, aDragIsOneStepForEachPoint)
{
    Path &line = add(makePath({{0, 0}, {10, 0}}));
    int x = 100;
    // The runs 0 0 0, 1 1 and 0 make three steps. The last is not merged with the first, as point
    // 1 was moved in between. The x values run from 101 to 106, so the first step ends at 103.
    for (const int index : {0, 0, 0, 1, 1, 0})
        line.changePointPosition(index, corner + V2D(++x, 0));
    EXPECT_EQ(stack.count(), 3);
    stack.setIndex(0);
    EXPECT_EQ(line.getLength(), 10);
    stack.redo();
    EXPECT_EQ(line.getPoint(0)->getPosition(), corner + V2D(103, 0)) << "where that drag ended";
}

TEST_F(UndoTest, whateverElseHappensEndsARunOfEdits)
{
    Path &line = add(makePath({{0, 0}, {10, 0}})), &other = add(makePath({{0, 0}}));
    // Each case starts with two moves that merge into one step. What happens next ends that run,
    // so the third move makes a second step; an edit elsewhere or a new object adds its own and
    // makes three. Clearing takes the first run away, which leaves only the third move.
    const struct
    {
        const char *meanwhile;
        std::function<void()> happens;
        int steps; ///< then, with the run before and the edit after
    } cases[] = {
        {"nothing", [] {}, 1},
        {"another object is edited", [&] { other.changePointPosition(0, corner); }, 3},
        {"an object is made", [] { CmdGomChanged::record("erstellt"); }, 3},
        {"a step is undone and redone", [&] { stack.undo(), stack.redo(); }, 2},
        {"another object is selected", [&] { line.setSelected(false); }, 2},
        {"the steps are cleared", [] { UndoStack::clear(); }, 1},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.meanwhile);
        UndoStack::clear();
        line.changePointPosition(0, corner + V2D(1, 0));
        line.changePointPosition(0, corner + V2D(2, 0));
        c.happens();
        line.changePointPosition(0, corner + V2D(3, 0));
        EXPECT_EQ(stack.count(), c.steps);
    }
}

TEST_F(UndoTest, noUndoOrRedoTakesAwayWhatAReceiverHasRecordedMeanwhile)
{
    Path &track = add(makePath({{0, 0}}));
    CmdGomChanged::record("erstellt");
    add(new POI(POI::Marker2D, POI::None3D));
    LiveRecording::append(track, pointAt({10, 0}));
    track.changeWidth(2);
    LiveRecording::append(track, pointAt({20, 0}));
    // This takes out the received point at 10 and leaves 0 and 20. The stack now holds three
    // steps: the sign, the width and this removal.
    track.changeRemovePoint(1);

    stack.setIndex(0);
    EXPECT_EQ(names(), "Linie");
    // The point at 10 is back, and the one at 20 is kept although no step contains it.
    EXPECT_EQ(track.getNumPoints(), 3);
    LiveRecording::append(track, pointAt({30, 0}));
    stack.setIndex(3);
    // Redone, the removal takes the point at 10 out of 0, 10, 20, 30, so the line still ends at
    // 30.
    EXPECT_EQ(track.getNumPoints(), 3);
    EXPECT_EQ(track.getLength(), 30);
}

TEST_F(UndoTest, aLineStaysWhenAReceiverHasExtendedItSinceTheListWithoutIt)
{
    CmdGomChanged::record("erstellt");
    Path *track = &add(new Path);
    const GvGUID id = track->getId();
    stack.undo();
    EXPECT_EQ(names(), "") << "it is still as the user made it";
    stack.redo();

    // The undo took the object away, so the old pointer is no longer used; the id finds the line
    // that the redo put back.
    track = static_cast<Path *>(registry.findObjectById(id));
    LiveRecording::append(*track, pointAt({10, 0}));
    stack.undo();
    // Undoing the creation would lose the received point, so the line is kept. It is still the
    // same object, which is why track can be used after the redo.
    ASSERT_EQ(names(), "Linie");
    stack.redo();
    EXPECT_EQ(track->getNumPoints(), 1);

    deleteWithUndo({track});
    stack.undo();
    stack.redo();
    EXPECT_EQ(names(), "") << "a deletion is redone while nothing has come";
    stack.undo();
    track = static_cast<Path *>(registry.findObjectById(id));
    LiveRecording::append(*track, pointAt({20, 0}));
    // The point at 20 came after the undo, so the redone deletion must not take the line with it.
    // Both received points are then there.
    stack.redo();
    ASSERT_EQ(names(), "Linie");
    EXPECT_EQ(track->getNumPoints(), 2);
}

TEST_F(UndoTest, aNameThatALineHasTakenMeanwhileReturnsWithANumber)
{
    Path &renamed = add(new Path);
    Path *deleted = new Path;
    registry.addObject(deleted, "Bach");
    renamed.changeName("Weg");
    deleteWithUndo({deleted});
    CmdGomChanged::record("erstellt");
    for (const char *name : {"Linie", "Bach"}) {
        auto *track = new Path;
        registry.addObject(track, name);
        LiveRecording::append(*track, pointAt({0, 0}));
    }
    // Back at the start, the renamed and the deleted line want their old names, but the new tracks
    // hold them. The second round shows that the number does not grow to (2) and that Weg returns.
    for (int i = 0; i < 2; ++i) {
        stack.setIndex(0);
        EXPECT_EQ(names(), "Linie (1), Bach (1), Linie, Bach");
        stack.setIndex(3);
        EXPECT_EQ(names(), "Weg, Linie, Bach");
    }
}

TEST_F(UndoTest, runsMergeButColoursNever)
{
    POI &sign = add(new POI(POI::Marker2D, POI::None3D));
    // The text of a merged step keeps the name that the sign had before the run, here Markierung.
    sign.changeName("A");
    sign.changeName("Al");
    sign.changeSize(Which::Only2D, 2);
    sign.setSelected(false);
    sign.changeSize(Which::Only2D, 3);
    sign.changeFrameColor(Which::Both, {1, 0, 0});
    sign.changeFrameColor(Which::Both, {0, 1, 0});
    EXPECT_FALSE(sign.changeArrowColor({0, 0, 1}));
    EXPECT_EQ(history(),
              "Markierung: Name geändert, Al: 2D-Größe verändert, Al: 2D-Größe verändert, "
              "Al: Hintergrundfarbe verändert, Al: Hintergrundfarbe verändert");
}

TEST_F(UndoTest, whatIsNotRecordedStaysButComesBackWithADeletedObject)
{
    POI *sign = &add(new POI(POI::Marker2D, POI::Text3D));
    sign->changeText(Which::Both, "Quelle");
    sign->setMarkerType(2);
    sign->set3DArrowType(1);
    sign->setLocked(true);
    sign->setRemark("kalt");
    sign->setVisible(false);
    deleteWithUndo({sign});

    // Two steps are undone, the deletion and the text. The setters in between made none, so their
    // values come back with the sign, which is looked up anew.
    stack.setIndex(0);
    sign = static_cast<POI *>(registry.getObject(0));
    EXPECT_EQ(sign->getText(Which::Only3D), "Textpunkt");
    EXPECT_EQ(sign->getMarkerType(), 2);
    EXPECT_EQ(sign->get3DArrowType(), 1);
    EXPECT_EQ(sign->getRemark(), "kalt");
    EXPECT_TRUE(sign->isLocked() && !sign->isVisible());
}

TEST_F(UndoTest, keepsAnOrderThatTheUserChangedMeanwhile)
{
    Path &line = add(new Path);
    add(new PolyPath);
    line.changeWidth(2);
    CmdGomChanged::record("erstellt");
    add(new POI(POI::Text2D, POI::Text3D));
    // The move is not a step. Undoing takes the sign out and leaves the line behind the area.
    registry.moveObjectTo(&line, registry.getObject(2));
    stack.setIndex(0);
    EXPECT_EQ(names(), "Fläche, Linie");
}

TEST_F(UndoTest, anObjectIsAnnouncedBeforeItGoesAndLivesUntilTheLastSignal)
{
    CmdGomChanged::record("erstellt");
    const Path &line = add(new Path);
    QStringList heard;
    const auto note = [&](const char *signal) { heard << signal + line.getName(); };
    // Declared after what the lambdas refer to, so it is destroyed first and ends the connections.
    const QObject listener;
    QObject::connect(&registry, &GeoObjectManager::sigAboutToRemoveObject, &listener,
                     [&] { note("goes "); });
    QObject::connect(&registry, &GeoObjectManager::sigUpdateItems, &listener,
                     [&] { note("items "); });
    QObject::connect(&registry, &GeoObjectManager::sigObjectListChanged, &listener,
                     [&] { note("list "); });
    stack.undo();
    EXPECT_EQ(heard.join(", "), "goes Linie, items Linie, list Linie");
}

/// Edits of every recorded kind, each a step of its own.
struct RandomEditsTest : UndoTest
{
    // The seed is fixed, and below takes a remainder instead of using a library distribution, so a
    // failing run can be repeated.
    std::mt19937 random{7};
    RenderQueue queue2D{nullptr}, queue3D{nullptr};

    int below(int count) { return int(random() % count); }
    ColorRGBA color() { return {below(5) / 4., below(5) / 4., below(5) / 4.}; }
    QString word() { return QString("Wort %1").arg(below(1000)); }
    V2D place() { return V2D(below(8000), below(8000)); }

    PathPoint recordedPoint()
    {
        PathPoint point = pointAt(place());
        point.setHeight(below(900));
        point.setWatt(below(300));
        point.setDateTime(QDateTime({2024, 6, 15}, {below(24), 0}));
        return point;
    }

    void create()
    {
        CmdGomChanged::record("erstellt");
        if (below(2)) {
            add(new POI(below(4), below(3))).setGridPosition(corner + place());
            return;
        }
        Path &path = add(below(2) ? new Path : new PolyPath);
        // One line in eight gets 600 points. They are appended without steps of their own and
        // belong to the creation recorded above.
        for (int count = below(8) == 0 ? 600 : 3; count > 0; --count)
            path.appendPoint(recordedPoint());
    }

    /// Two on average, here and there in the list, in any order.
    void deleteSome()
    {
        // Collected first, so that one record covers the whole removal. With n objects, each is
        // taken with a chance of 2 in n.
        std::vector<GvGeoObject *> leaving;
        for (GvGeoObject *object : registry.getObjects()) {
            if (below(registry.getObjectCount()) < 2)
                leaving.insert(leaving.begin() + below(int(leaving.size()) + 1), object);
        }
        deleteWithUndo(leaving);
    }

    void join(Path &path)
    {
        // Null if a sign is drawn, and possibly path itself; both go on to changeJoin. The factor
        // below is 0 or 1, which selects the first or the last point.
        auto *other = dynamic_cast<Path *>(registry.getObject(below(registry.getObjectCount())));
        path.setSelectedPoint(below(2) * (path.getNumPoints() - 1));
        if (other)
            other->setSelectedPoint(below(2) * (other->getNumPoints() - 1));
        path.changeJoin(other);
    }

    void edit(Path &path)
    {
        // Needs at least one point, since below(0) would divide by zero. That is why a lone point
        // is not removed further down but the line reversed.
        const int index = below(path.getNumPoints());
        const std::function<void()> edits[] = {
            [&] { path.changePointPosition(index, corner + place()); },
            [&] { path.changeInsertPointBefore(index, recordedPoint()); },
            [&] { path.changeInsertPointAfter(index, recordedPoint()); },
            [&] { path.changeAppendPoint(recordedPoint()); },
            [&] { path.getNumPoints() > 1 ? path.changeRemovePoint(index) : path.changeReverse(); },
            [&] { path.changeReverse(); },
            [&] { path.changeWidth(below(20) / 10.); },
            [&] { path.changeTransparency(below(3), below(5) / 4.f); },
            [&] { path.changePathColor(below(3), color()); },
            [&] { path.changePointColor(below(3), color()); },
            [&] { path.changeMarkingColor(below(3), color()); },
            [&] { join(path); },
            [&] {
                CmdGomChanged::record("konvertiert");
                path.changeKind(Path::Line + below(2));
            },
        };
        edits[below(std::size(edits))]();
    }

    void edit(POI &sign)
    {
        const std::function<void()> edits[] = {
            [&] { sign.changeGridPosition(corner + place()); },
            [&] {
                sign.changeWgs84Position({8 + below(1000) / 1000., 51});
            },
            [&] { sign.changeSize(below(2), below(20) / 10.); },
            [&] { sign.changeDistance(below(3), below(500)); },
            [&] { sign.changeBackAlpha(below(3), below(5) / 4.f); },
            [&] { sign.changePictureFile(below(3), QCoreApplication::applicationFilePath()); },
            [&] { sign.changeText(below(3), word()); },
            [&] { sign.changeTextColor(below(3), color()); },
            [&] { sign.changeBorderColor(below(3), color()); },
            [&] { sign.changeFrameColor(below(3), color()); },
            [&] { sign.changeArrowColor(color()); },
            [&] {
                CmdGomChanged::record("konvertiert");
                sign.setDrawTypes(below(5), below(3));
            },
        };
        edits[below(std::size(edits))]();
    }

    void editAnything()
    {
        const int choice = below(16);
        if (registry.getObjectCount() < 4 || choice == 0)
            return create();
        GvGeoObject *object = registry.getObject(below(registry.getObjectCount()));
        // Without this, a second edit of the same kind on this object could merge into the last
        // step, and the test would miss a state.
        UndoStack::endRunOf(object->getId());
        if (choice == 1) {
            deleteSome();
        } else if (choice == 2) {
            CmdGomChanged::record("dupliziert");
            registry.insertObject(object->clone(), object->getPriority());
        } else if (choice == 3) {
            below(2) ? object->changeLink(word())
                     : object->changeName(registry.makeUniqueName(word()));
        } else if (auto *path = dynamic_cast<Path *>(object)) {
            edit(*path);
        } else {
            edit(static_cast<POI &>(*object));
        }
    }

    /// The saved project; also checks that the views draw the objects' drawables and no others.
    uint fingerprint()
    {
        size_t count = 0;
        for (const GvGeoObject *object : registry.getObjects()) {
            for (const DrawableObject *drawable :
                 {object->getDrawable2D(), object->getDrawable3D()})
                count += drawable != nullptr;
        }
        // A drawable left behind by a removed object, or missing for a restored one, makes the
        // sizes differ from the count.
        EXPECT_EQ(queue2D.getDrawOrder({}).size() + queue3D.getDrawOrder({}).size(), count);
        return qHash(project.toXmlString());
    }
};

TEST_F(RandomEditsTest, areAllUndoneAndRedoneToTheLastDigitOfTheSavedProject)
{
    registry.setRenderQueue2D(&queue2D);
    registry.setRenderQueue3D(&queue3D);
    // The entry at i is the project after i steps, with the untouched start at 0.
    std::vector<uint> saved = {fingerprint()};
    while (stack.count() < 300) {
        editAnything();
        // An edit can be refused and add no step; then there is no new state to keep.
        if (stack.count() == int(saved.size()))
            saved.push_back(fingerprint());
    }
    // First back from the last step to 0, then forward again. The index is the number of steps
    // done, so it picks the matching fingerprint. The first mismatch ends the test, as the later
    // ones would mostly follow from it.
    for (const int direction : {-1, 1}) {
        for (int step = 0; step < stack.count(); ++step) {
            stack.setIndex(stack.index() + direction);
            ASSERT_EQ(fingerprint(), saved[stack.index()]) << "at step " << stack.index();
        }
    }
}
