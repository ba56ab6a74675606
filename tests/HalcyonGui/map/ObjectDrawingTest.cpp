/*
 * Puts lines, areas, signs and pictures on a test terrain and reads the result back from rendered
 * pixels, hit tests and picks in the 2D and 3D map windows. Objects are painted in colours that
 * the map lacks, so the bounding box of one colour tells where an object shows. The tests work
 * through global views, settings and an event loop flag, which the fixture prepares. Finished 3D
 * pictures come from picture3D, which drapes the paths and repeats frames until the view settles;
 * one test grabs a frame directly to see the state before draping.
 */
#include "tests/geoobjects/Objects.h"
#include "tests/support/map/TestInstallation.h"

#include "HalcyonGui/map/PictureExport.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "core/ConfigManager.h"
#include "engine/DispOpenGL.h"
#include "engine/Gl.h"
#include "engine/GlScope.h"
#include "engine/OffscreenAction2D.h"
#include "engine/OffscreenAction3D.h"
#include "engine/QuadTreeMediator.h"
#include "engine/TileKey.h"
#include "geoobjects/draping/PathQuadtree.h"
#include "geoobjects/drawing/DisplayList.h"
#include "geoobjects/drawing/POIDrawable2D.h"
#include "geoobjects/drawing/POIDrawable3D.h"
#include "geoobjects/undo/CmdGomChanged.h"
#include "platform/Clock.h"
#include "platform/WriteFile.h"
#include "views/FlightManager.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

#include <QBuffer>
#include <QPainter>
#include <QTest>
#include <sys/stat.h>

namespace {

// Colours that the test installation's map does not have.
const ColorRGBA magenta(1, 0, 1), cyan(0, 1, 1);

// Gives the smallest rectangle around the pixels of exactly this colour, or an empty one if there
// are none. Blended edge pixels do not match, so a smoothed shape measures slightly too small.
QRect areaOf(const QImage &picture, const ColorRGBA &color)
{
    const QRgb wanted = qRgb(color.getRed255(), color.getGreen255(), color.getBlue255());
    QRect area;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            // qRgb sets full alpha, so a translucent pixel of the same colour does not match.
            if (picture.pixel(x, y) == wanted)
                area |= QRect(x, y, 1, 1);
        }
    }
    return area;
}

// Asks for the names 1 to 4999, so a list with a higher name would be missed. glIsList needs a
// current context and answers 1 for a name that holds a list, which makes the sum the number of
// lists.
int countDisplayLists()
{
    DisplayList::freeCleared();
    const GlScope scope;
    int count = 0;
    for (unsigned name = 1; name < 5000; ++name)
        count += glIsList(name);
    return count;
}

} // namespace

/// Both map windows on the terrain "West"; places count from its middle.
struct ObjectDrawingTest : ObjectsFixture
{
    // Members are initialised in order, so this copy is taken before the installation and the
    // windows can change the settings.
    Settings settingsBefore = *ConfigManager::instance();
    TestInstallation installation;
    // Has to stay above window3D, which one test makes its child: members are destroyed in reverse
    // order, so the child is gone before its parent would delete it.
    QWidget otherWindow;
    // Needs the installation for its path, so it must be declared after it; it is also destroyed
    // before it.
    Win3D window3D{"West.cfg", installation.filePath("")};
    Win2D window2D;
    P2D middle = installation.box(0).min + V2D(4096, 4096);

    void SetUp() override
    {
        eventLoopRunning = true;
        CoordManager::instance()->setMapBox(installation.box(0));
        for (QWidget *window : std::initializer_list<QWidget *>{&window3D, &window2D}) {
            window->resize(700, 600);
            window->show();
        }
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&window2D));
        g_view2D->zoomToArea(V2D(middle) - V2D(900, 900), V2D(middle) + V2D(900, 900));
        lookFrom(1500);
    }
    void TearDown() override
    {
        eventLoopRunning = false;
        // The cast selects the assignment of Settings, so just that part of the ConfigManager is
        // overwritten.
        static_cast<Settings &>(*ConfigManager::instance()) = settingsBefore;
    }

    // Places the eye south of the middle and half as high as it is far away: 1500 puts it 1500 m
    // south of the ground point and 750 m above it, looking at that point.
    void lookFrom(double distance)
    {
        const P3D ground = g_view3D->getTerrainPoint(middle);
        Camera camera = *g_display3D->getCamera();
        camera.setLookAt(ground + V3D(0, -distance, distance / 2), ground, {0, 0, 1});
        g_view3D->applyCamera(camera);
    }

    // Returns the last frame grabbed once the view asks for no further redraw. If that takes
    // longer than the default limit of qWaitFor, the test is marked as failed but still gets a
    // picture.
    QImage picture3D()
    {
        registry.drapePaths(std::chrono::hours(1));
        QImage picture;
        EXPECT_TRUE(QTest::qWaitFor([&] {
            picture = g_view3D->grabFramebuffer();
            return !g_view3D->needsRedraw();
        }));
        return picture;
    }

    // Takes the route of the export instead of grabbing the widget, so that a test can compare the
    // two.
    QImage savedPicture2D()
    {
        OffscreenAction2D action;
        return PictureExport::renderOffscreen(&window2D, g_view2D->getDisplay(), action);
    }

    // Takes places as offsets from the middle in metres; pointAt counts from the corner, hence the
    // subtraction.
    Path &addPath(const std::vector<V2D> &places, int kind = Path::Line)
    {
        Path &path = add(new Path(kind));
        for (const V2D &place : places)
            path.appendPoint(pointAt(middle + place - corner));
        path.setPathColor(Which::Both, magenta);
        return path;
    }

    POI &addSign(int kind2D, int kind3D)
    {
        POI &sign = add(new POI(kind2D, kind3D));
        sign.setGridPosition(middle);
        sign.setFrameColor(Which::Both, magenta);
        sign.setTextColor(Which::Both, cyan);
        // The dots of the first letter and the tails of the others use the full height of a line,
        // so text that leaves its plate above or below would be noticed.
        sign.setText(Which::Both, "Ägjp");
        return sign;
    }

    bool hits(const GvGeoObject &object, const V2D &place) const
    {
        return object.getDrawable2D()->isHit({middle.x + place.x, middle.y + place.y, 0});
    }
};

TEST_F(ObjectDrawingTest, aLineLiesOnTheTerrainFromFarAndNearWhateverHappensToTheView)
{
    const Path &line = addPath({{-4000, -300}, {4000, 300}});
    const auto expectSeen = [&](const char *when) {
        const QImage picture = picture3D();
        EXPECT_GT(areaOf(picture, magenta).width(), picture.width() / 3) << when;
    };
    lookFrom(14000);
    expectSeen("from afar");
    lookFrom(300);
    expectSeen("from near");

    int vertices = 0;
    // A std::function because the lambda calls itself for the four children of a tile. The
    // recursion ends where the tree has no tile for a key.
    const std::function<void(unsigned)> checkFrom = [&](unsigned key) {
        PathQuadTile *tile = line.getQuadtree().findTile(key);
        if (!tile)
            return;
        for (const PathSegment &piece : tile->getSegments()) {
            for (const P3D &vertex : piece.getVertices()) {
                // The metre by which a piece overhangs its tile is level.
                const double x = vertex.x + installation.box(0).min.x;
                const bool isInTile = tile->getBox().containsInAxes({x, 0}, 2);
                // The ground climbs 300 m in 6000 m, or 5 cm a metre. A level overhang of one
                // metre can therefore be 0.05 m off, which 0.06 allows; inside the tile one
                // centimetre is the limit.
                EXPECT_NEAR(vertex.z, installation.heightAt(x), isInTile ? 0.01 : 0.06);
                ++vertices;
            }
        }
        for (int index = 0; index < 4; ++index)
            checkFrom(TileKey::child(key, index));
    };
    checkFrom(TileKey::root);
    // Keeps the loops above from passing on a tree without pieces.
    EXPECT_GT(vertices, 10);

    registry.setPickable3D(true);
    // The eye looks at the middle, which the line crosses, so a pick near the centre of the view
    // has to find the line and not the terrain under it.
    EXPECT_EQ(g_display3D->pick(P2D(g_view3D->width() / 2, g_view3D->height() / 2 - 25)),
              line.getDrawable3D());

    OffscreenAction3D action;
    // With the camera of the view, the exported picture must show the line in the very same
    // rectangle of pixels.
    action.setCamera(*g_display3D->getCamera());
    EXPECT_EQ(areaOf(PictureExport::renderOffscreen(&window3D, g_display3D, action), magenta),
              areaOf(picture3D(), magenta));

    window3D.reloadScene();
    lookFrom(300);
    expectSeen("after a reload");
    // A QOpenGLWidget gets a new context when it moves to another top-level window, so whatever
    // was stored in the old context has to be built again.
    window3D.setParent(&otherWindow);
    otherWindow.resize(700, 600);
    otherWindow.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&otherWindow));
    expectSeen("in another window");
}

TEST_F(ObjectDrawingTest, editsAndUndoLeaveNoListAndNoErrorBehind)
{
    // Lets the view create its own lists first, so that the count below is a fair baseline.
    picture3D();
    const int listsBefore = countDisplayLists();
    // Recorded before the objects are added, so that going back to index 0 gives a project without
    // them.
    CmdGomChanged::record("erstellt");
    Path &line = addPath({{-500, 0}, {0, 200}, {500, 0}});
    addSign(POI::Text2D, POI::Text3D).setScaleFactor(Which::Only3D, 1);
    picture3D();
    // Shows that the objects do create lists; otherwise the equal counts after the undo would
    // prove nothing.
    EXPECT_GT(countDisplayLists(), listsBefore);

    line.changePathColor(Which::Both, {0, 0, 1});
    line.changeRemovePoint(1);
    // Grabs the frame directly, because picture3D would drape the changed line first.
    EXPECT_FALSE(areaOf(g_view3D->grabFramebuffer(), {0, 0, 1}).isEmpty()) << "before draping";
    stack.setIndex(0);
    EXPECT_TRUE(areaOf(picture3D(), magenta).isEmpty());
    EXPECT_EQ(countDisplayLists(), listsBefore);
    // glGetError reports on the current context, so that of the view has to be made current before
    // asking.
    g_view3D->makeCurrent();
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

TEST_F(ObjectDrawingTest, aBandIsAFortyFifthOfTheEyeHeightWideAndHitNearIt)
{
    Path &path = addPath({{-400, 0}, {400, 0}, {400, 400}});
    const double eye = g_view2D->getCameraPosition().z;
    // This is 0.018 of the eye height, beyond the drawn half width of a ninetieth (0.011), and
    // must still count as a hit.
    EXPECT_TRUE(hits(path, {0, 0.9 * eye / 50}));
    EXPECT_FALSE(hits(path, {200, 100}) || hits(path, {0, 200}));
    // The place lies 1.5 sixtieths of the eye height from the point with index 1. That is within
    // reach for a factor of 2 but not for 1, where -1 means no point.
    EXPECT_EQ(path.findNearestPoint(middle + V2D(400, -1.5 * eye / 60), 2), 1);
    EXPECT_EQ(path.findNearestPoint(middle + V2D(400, -1.5 * eye / 60), 1), -1);

    path.setKind(Path::Area);
    // An area closes from its last point to its first. That edge passes y = 200 at x = 0, so the
    // second place lies on it; at x = -200 it is at y = 100, well below the 300 tested next.
    EXPECT_TRUE(hits(path, {200, 100}) && hits(path, {0, 200}));
    EXPECT_FALSE(hits(path, {-200, 300}));

    path.setKind(Path::Line);
    // Without the upright arm the height of the magenta rectangle is the width of the band.
    path.removePoint(2);
    const QImage picture = g_view2D->grabFramebuffer();
    // The picture spans twice the eye height, so a band of a 45th of the eye height takes a 90th
    // of the picture: 6 of 540 pixels.
    EXPECT_NEAR(areaOf(picture, magenta).height(), picture.height() / 90., 1.5);
}

TEST_F(ObjectDrawingTest, whatAnAreaCoversTwiceStaysEmptyWhateverLiesBelowIt)
{
    // Joins every second corner of a pentagon, so the outline crosses itself and goes twice round
    // the centre but once round the tips.
    const std::vector<V2D> star = {{0, 800}, {470, -647}, {-761, 247}, {761, 247}, {-470, -647}};
    Path &line = addPath({{-900, 0}, {900, 0}});
    line.setPathColor(Which::Both, {0, 0, 1});
    line.setTransparency(Which::Both, 0.5);
    // Four corners lie a million metres away, far outside the view. The area is opaque and drawn
    // over the line, so cyan is what shows around the star and through its centre.
    addPath({{-1e6, -1e6}, {1e6, -1e6}, {1e6, 500}, {0, 600}, {-1e6, 500}}, Path::Area)
        .setPathColor(Which::Both, cyan);
    const Path &area = addPath(star, Path::Area);

    const QImage picture = g_view2D->grabFramebuffer();
    const QImage saved = savedPicture2D();
    // Pixels per metre: with the eye at 1000 m and 600 pixels of height, 0.3.
    const double metre = picture.height() / (2 * g_view2D->getCameraPosition().z);
    for (const V2D place : {V2D(0, 0), {0, 400}, {-400, 150}, {600, 0}, {0, -500}}) {
        // Pixel rows count downwards while y grows to the north, hence the minus.
        const QPoint pixel = picture.rect().center() + QPoint(place.x * metre, -place.y * metre);
        // Holds for these five places: the two with a positive y lie in tips of the star, the
        // others in its centre or outside it.
        const bool isInside = place.y > 0;
        EXPECT_EQ(picture.pixelColor(pixel), isInside ? Qt::magenta : Qt::cyan) << place.x;
        EXPECT_EQ(saved.pixelColor(pixel), picture.pixelColor(pixel)) << place.x;
    }
    EXPECT_TRUE(hits(area, {0, 400}) && !hits(area, {0, 0}));
}

TEST_F(ObjectDrawingTest, textsLieWithinTheirPlatesAndShowingChangesNothing)
{
    POI &sign = addSign(POI::Annotation2D, POI::Text3D);
    sign.setScaleFactor(Which::Both, 1);
    sign.setPosition(sign.get3DPosition() + V3D(0, 0, 20));
    // From here on the project is only drawn, so the flag and the XML must stay as they are.
    registry.clearModified();
    const QString saved = project.toXmlString();

    for (const QImage &picture : {g_view2D->grabFramebuffer(), picture3D()}) {
        const QRect text = areaOf(picture, cyan), plate = areaOf(picture, magenta);
        // The second argument asks for text strictly inside, not touching the border of the plate.
        EXPECT_TRUE(plate.contains(text, true));
        EXPECT_GT(text.height(), plate.height() / 2);
    }
    // One metre to either side of 60 m pins down the left end of the area that takes a hit.
    EXPECT_TRUE(hits(sign, {-59, 0}) && !hits(sign, {-61, 0}));
    // The position set above was 20 m higher, yet the one read back after drawing is on the
    // ground.
    EXPECT_NEAR(sign.get3DPosition().z, installation.heightAt(middle.x), 0.01);
    EXPECT_FALSE(project.isModified());
    EXPECT_EQ(project.toXmlString(), saved);

    registry.setPickable3D(true);
    const QPoint onPlate = areaOf(picture3D(), magenta).center();
    EXPECT_EQ(g_display3D->pick(P2D(onPlate.x(), onPlate.y())), sign.getDrawable3D());
    EXPECT_EQ(g_display3D->pick(P2D(100, g_view3D->height() - 50)), g_display3D->getTerrain());
}

TEST_F(ObjectDrawingTest, aSignFixedInTheViewLooksTheSameFromEveryHeight)
{
    POI &sign = addSign(POI::None2D, POI::Text3D);
    auto &drawable = static_cast<POIDrawable3D &>(*sign.getDrawable3D());
    SignStyle style = drawable.getStyle();
    style.orientation = SignStyle::FixedInView;
    style.backRounded = true;
    style.distance = 10;
    style.scaleFactor = 0.1f;
    drawable.setStyle(style);
    sign.setPosition({5, -10, 0});

    lookFrom(300);
    const QRect low = areaOf(picture3D(), magenta);
    EXPECT_GT(low.width(), 100);
    lookFrom(6000);
    // Seen from twenty times as far, the plate may not grow or move by more than a pixel. The
    // width compared next rules out that it shrank or vanished.
    EXPECT_TRUE(low.adjusted(-1, -1, 1, 1).contains(areaOf(picture3D(), magenta)));
    EXPECT_NEAR(areaOf(picture3D(), magenta).width(), low.width(), 2);
}

TEST_F(ObjectDrawingTest, aFlightFollowsTheGroundOrKeepsItsHeightAboveIt)
{
    ManualClock clock;
    FlightManager &flight = *FlightManager::instance();
    flight.setPath(&addPath({{-3000, 0}, {3000, 0}})); // it climbs by 300 m
    // Flies from the start of the path in 200 steps, putting the clock forward by hand instead of
    // waiting. The result is the height of the eye above the ground at the start, not above the
    // ground below it.
    const auto climbed = [&](bool isLevel, int height) {
        flight.setConstantHeight(isLevel);
        flight.setHeight(height);
        flight.setPositionPercent(0);
        flight.setFlying(true);
        for (int step = 0; step < 200; ++step) {
            clock.advance(500);
            flight.step(flight.getPath());
        }
        return g_display3D->getCamera()->getEye().z - installation.heightAt(middle.x - 3000);
    };
    // The path ends 300 m above its start, so a level flight set to 0 must still be raised to pass
    // 50 m above that end.
    EXPECT_NEAR(climbed(true, 0), 350, 1) << "lifted over the slope";
    // Setting 23 means 537 m above the ground here. A level flight keeps that height, while one
    // that follows the ground gains the 300 m of the slope as well: 837.
    EXPECT_NEAR(climbed(true, 23), 537, 5);
    EXPECT_NEAR(climbed(false, 23), 837, 5);
}

TEST_F(ObjectDrawingTest, aPictureThatCannotBeReadShowsTheDefaultOne)
{
    QImage picture(200, 400, QImage::Format_RGB32);
    picture.fill(Qt::cyan);
    QBuffer png;
    picture.save(&png, "PNG");
    // The first 200 bytes keep the PNG header with its size but not the whole image, so the damage
    // shows only while decoding.
    ASSERT_TRUE(writeFile("tall.png", png.data()) && writeFile("cut.png", png.data().left(200)));
    picture.fill(Qt::black);
    // Aspect is height by width: 16 / 64 = 0.25 here against 400 / 200 = 2 for the tall picture,
    // so the number tells which of them was used.
    ASSERT_TRUE(picture.copy(0, 0, 64, 16).save("default.jpg"));
    // A small file on disk that stands for 400 million pixels.
    ASSERT_TRUE(QImage(20000, 20000, QImage::Format_Mono).save("absurd.png"));

    POI &sign = addSign(POI::Picture2D, POI::None3D);
    sign.setScaleFactor(Which::Both, 2);
    sign.setPictureFile(Which::Only2D, "tall.png");
    const QRect saved = areaOf(savedPicture2D(), cyan);
    EXPECT_NEAR(saved.height(), 2 * saved.width(), 5);
    EXPECT_GT(saved.width(), 50);

    // Draws once between setting the name and reading the aspect, because the drawing is what
    // makes the drawable load the file.
    const auto aspectWith = [&](const QString &file) {
        sign.setPictureFileName(file);
        savedPicture2D();
        return static_cast<POIDrawable2D *>(sign.getDrawable2D())->getPicture().getAspect();
    };
    EXPECT_EQ(aspectWith("cut.png"), 0.25);
    EXPECT_EQ(sign.getPictureFile(Which::Only2D), "cut.png");
    EXPECT_EQ(aspectWith("absurd.png"), 0.25);
    // Opening a pipe without a writer blocks, so a loader that simply opened the file would hang
    // here.
    ASSERT_EQ(mkfifo("pipe.png", 0600), 0);
    EXPECT_EQ(aspectWith("away.png"), 0.25);
    EXPECT_EQ(aspectWith("pipe.png"), 0.25);
    // The name failed before; once the file exists, the same name must give the real picture and
    // not a remembered failure.
    ASSERT_TRUE(QFile::copy("tall.png", "away.png"));
    EXPECT_EQ(aspectWith("away.png"), 2);
}

TEST_F(ObjectDrawingTest, theMapShowsThroughWhereAPictureIsTransparent)
{
    QImage picture(1000, 1000, QImage::Format_ARGB32);
    picture.fill(Qt::transparent); // which is black
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(Qt::cyan);
    painter.setPen(Qt::NoPen);
    painter.drawEllipse(250, 250, 500, 500);
    painter.end();
    // The export leads because it waits for the file, which both kinds of sign share.
    const std::function<QImage()> frames[] = {[this] { return savedPicture2D(); }, // it waits
                                              [] { return g_view2D->grabFramebuffer(); },
                                              [this] { return picture3D(); }};
    QImage maps[std::size(frames)];
    // Taken before the sign is added, as the reference for each way of drawing.
    std::transform(std::begin(frames), std::end(frames), maps,
                   [](const auto &frame) { return frame(); });

    ASSERT_TRUE(picture.save("disc.png"));
    addSign(POI::Picture2D, POI::Picture3D).setPictureFile(Which::Both, "disc.png");
    for (size_t i = 0; i < std::size(frames); ++i) {
        const QImage shown = frames[i]();
        // Two pixels more on each side take in the blended rim, which is not pure cyan.
        const QRect disc = areaOf(shown, cyan).adjusted(-2, -2, 2, 2);
        EXPECT_GT(disc.width(), 14) << i;
        for (int y = disc.top(); y <= disc.bottom(); ++y) {
            // Cyan has full green, so blending it over the map can only raise that channel. A
            // lower value means that the black of the transparent pixels was mixed in; two steps
            // are left for rounding.
            for (int x = disc.left(); x <= disc.right(); ++x)
                ASSERT_GE(shown.pixelColor(x, y).green(), maps[i].pixelColor(x, y).green() - 2)
                    << "darker than the map: " << i;
        }
    }
}

TEST_F(ObjectDrawingTest, theViewsShowAPictureOnceItHasBeenRead)
{
    QImage picture(3000, 2000, QImage::Format_RGB32);
    picture.fill(Qt::cyan);
    // Two files, so that reading the one for 2D does not already provide the one for 3D.
    ASSERT_TRUE(picture.save("photo2D.png") && picture.save("photo3D.png"));
    POI &sign = addSign(POI::Picture2D, POI::Picture3D);
    sign.setPictureFile(Which::Only2D, "photo2D.png");
    sign.setPictureFile(Which::Only3D, "photo3D.png");
    const std::function<QImage()> frames[] = {[] { return g_view2D->grabFramebuffer(); },
                                              [this] { return picture3D(); }};
    for (const auto &frame : frames) {
        // Clears earlier arrivals, so that the wait below cannot end on an old one.
        SignPicture::takeArrivals();
        const QImage first = frame();
        // If the file was read quickly enough, the first frame already shows it and there is no
        // waiting state to check.
        if (areaOf(first, cyan).isEmpty()) {
            EXPECT_TRUE(areaOf(first, {1, 1, 1}).isEmpty()) << "the sign hides the map";
            EXPECT_TRUE(QTest::qWaitFor(SignPicture::takeArrivals, 60000));
            EXPECT_FALSE(areaOf(frame(), cyan).isEmpty());
        }
    }
}
