#include "HalcyonGui/pages/WinAnnotationsPOI.h"
#include "HalcyonGui/pages/WinMarkerPOI.h"
#include "HalcyonGui/pages/WinPicPOI.h"
#include "HalcyonGui/pages/WinTextPOI.h"
#include "core/CoordManager.h"
#include "geoobjects/drawing/SignStyle.h"
#include "geoobjects/model/POI.h"
#include "tests/HalcyonGui/pages/Pages.h"
#include "tests/support/Dialogs.h"

#include <QDesktopServices>
#include <QSignalSpy>

namespace {

/// Stands in for the user's browser and viewers.
class Opener : public QObject
{
    Q_OBJECT

public:
    Opener() { QDesktopServices::setUrlHandler("file", this, "open"); }
    ~Opener() override { QDesktopServices::unsetUrlHandler("file"); }
    QStringList files;

public slots:
    void open(const QUrl &url) { files << url.fileName(); }
};

struct PointPagesTest : Pages
{
    WinTextPOI textPage;
    WinPicPOI picturePage;
    WinMarkerPOI markerPage;
    WinAnnotationsPOI annotationPage;

    POI &add(int kind2D, int kind3D)
    {
        auto *point = new POI(kind2D, kind3D);
        point->setGridPosition(at(0.123, 0.456));
        registry.addObject(point);
        return *point;
    }

    QString writePicture(const QString &name) const
    {
        QImage(4, 4, QImage::Format_RGB32).save(installation.filePath(name), "PNG");
        return installation.filePath(name);
    }
};

} // namespace

TEST_F(PointPagesTest, showingChangesNothingAndEveryControlIsOneUndoStep)
{
    struct Case
    {
        const char *kind;
        PointPage &page;
        int kind2D, kind3D, controls;
    };
    const Case cases[] = {
        {"text", textPage, POI::Text2D, POI::Text3D, 8},
        {"text in 2D alone", textPage, POI::Text2D, POI::None3D, 5},
        {"picture", picturePage, POI::Picture2D, POI::Picture3D, 6},
        {"picture in 3D alone", picturePage, POI::None2D, POI::Picture3D, 5},
        {"marker", markerPage, POI::Marker2D, POI::None3D, 4},
        {"annotation", annotationPage, POI::Annotation2D, POI::None3D, 4},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.kind);
        POI &point = add(c.kind2D, c.kind3D);
        point.setScaleFactor(Which::Both, 500);
        point.setBorderType(Which::Both, 1);
        point.setText(Which::Only2D, "flach");
        registry.clearModified();
        undo.clear();
        const QSignalSpy updates(&c.page, &ObjectPage::sigUpdate);

        c.page.setPOI(&point);
        c.page.activateWidget();
        for (QComboBox *box : c.page.findChildren<QComboBox *>())
            emit box->activated(box->currentIndex());
        QTest::keyClick(&control<QLineEdit>(c.page, "txtY"), Qt::Key_Return);
        EXPECT_FALSE(registry.isModified());
        EXPECT_EQ(undo.count() + updates.count(), 0);

        control<QSpinBox>(c.page, "transparencySpinBox").setValue(41);
        for (QColorPickFrame *frame : c.page.findChildren<QColorPickFrame *>()) {
            if (frame->isEnabled())
                frame->setColor(Qt::cyan);
        }
        for (WinSliderEx *slider : c.page.findChildren<WinSliderEx *>()) {
            if (slider->isEnabled())
                slider->setValue(29);
        }
        EXPECT_EQ(undo.count(), c.controls);
        EXPECT_EQ(updates.count(), c.controls);

        c.page.setPOI(&point);
        EXPECT_EQ(control<QSpinBox>(c.page, "transparencySpinBox").value(), 41);
        for (WinSliderEx *slider : c.page.findChildren<WinSliderEx *>())
            EXPECT_TRUE(!slider->isEnabled() || slider->value() == 29) << slider->value();
    }
}

TEST_F(PointPagesTest, theControlsReachTheirOwnAttributes)
{
    POI &text = add(POI::Text2D, POI::Text3D), &marker = add(POI::Marker2D, POI::None3D);
    text.setDistance(Which::Only3D, 0.625 * text.getSignHeight(Which::Only3D));
    text.setBorderType(Which::Both, 0);
    marker.setBorderType(Which::Both, 0);
    textPage.setPOI(&text);
    markerPage.setPOI(&marker);
    EXPECT_EQ(control<WinSliderEx>(textPage, "sliderArrowLength").value(), 62);

    control<QLineEdit>(textPage, "textLineEdit").clear();
    QTest::keyClicks(&control<QLineEdit>(textPage, "textLineEdit"), "Gipfel");
    EXPECT_EQ(undo.count(), 1);
    control<WinSliderEx>(textPage, "sliderArrowLength").setValue(150);
    control<WinSliderEx>(textPage, "textPointSize2DSlider").setValue(75);
    control<QColorPickFrame>(textPage, "textColorPickFrame").setColor(Qt::cyan);
    control<QColorPickFrame>(textPage, "backColorPickFrame").setColor(Qt::magenta);
    QTest::keyClick(&control<QComboBox>(textPage, "borderTypeComboBox"), Qt::Key_Down);
    QTest::keyClick(&control<QComboBox>(textPage, "arrowTypeComboBox"), Qt::Key_Home);
    for (const int sign : {Which::Only2D, Which::Only3D}) {
        EXPECT_EQ(text.getText(sign), "Gipfel");
        EXPECT_EQ(text.getTextColor(sign), ColorRGBA(0, 1, 1));
        EXPECT_EQ(text.getFrameColor(sign), ColorRGBA(1, 0, 1));
        EXPECT_EQ(text.getBorderType(sign), 2);
    }
    EXPECT_FLOAT_EQ(text.getDistance(Which::Only3D), 1.5 * text.getSignHeight(Which::Only3D));
    EXPECT_EQ(text.getScaleFactor(Which::Only2D), 0.75);
    EXPECT_EQ(text.get3DArrowType(), 0);

    QTest::keyClick(&control<QComboBox>(markerPage, "borderTypeComboBox"), Qt::Key_Down);
    QTest::keyClick(&control<QComboBox>(markerPage, "markerTypeComboBox"), Qt::Key_End);
    EXPECT_EQ(marker.getBorderType(Which::Only2D), 1);
    EXPECT_EQ(marker.getMarkerType(), SignStyle::LastMarker);
}

TEST_F(PointPagesTest, aPointMovesToATypedPositionAndToOnePick)
{
    POI &point = add(POI::Marker2D, POI::None3D);
    markerPage.setPOI(&point);
    const P2D typed(point.getPosition().x + 0.01, point.getPosition().y);
    control<WinCoordWidget>(markerPage, "coordWidget").setPosition(typed.x, typed.y);
    QTest::keyClick(&control<QLineEdit>(markerPage, "txtY"), Qt::Key_Return);
    EXPECT_NEAR(point.getPosition().x, typed.x, 1e-4);
    enter(markerPage, "txtX", "344664o");
    EXPECT_NEAR(point.getPosition().x, typed.x, 1e-4);
    enter(markerPage, "txtY", "Unsinn");
    EXPECT_EQ(undo.count(), 1);

    button(markerPage, "choosePositionButton").click();
    pick(at(300));
    EXPECT_FALSE(window.isPickingActive());
    window.slotActivatePicking(true);
    pick(at(600));
    EXPECT_EQ(point.getGridPosition(), at(300));
}

TEST_F(PointPagesTest, textsThatDoNotReadBackMoveNoPoint)
{
    CoordManager &coordinates = *CoordManager::instance();
    coordinates.setDisplaySystem(CoordSystem::GaussKrueger, 0);
    POI &point = add(POI::Marker2D, POI::None3D);
    point.setWgs84Position({-3.7, 40.4}); // six digits, which mean zone 3 when typed
    markerPage.setPOI(&point);
    Dialogs::expectMessage("Ungültiger Wert!");
    enter(markerPage, "txtY", "4480000");

    coordinates.setDisplaySystem(CoordSystem::Geographic, 2);
    EXPECT_EQ(control<QLineEdit>(markerPage, "txtX").text(), "-3.700000°");
    EXPECT_EQ(control<QLineEdit>(markerPage, "txtY").text(), "40.400000°");

    // Nor does the rounding of the system that was shown before.
    point.setGridPosition(at(0.4, 0.4));
    coordinates.setDisplaySystem(CoordSystem::GaussKrueger, 0);
    markerPage.setPOI(&point);
    coordinates.setDisplaySystem(CoordSystem::GaussKrueger, 2);
    QTest::keyClick(&control<QLineEdit>(markerPage, "txtY"), Qt::Key_Return);
    EXPECT_EQ(undo.count(), 0);
}

TEST_F(PointPagesTest, choosingAPositionEndsWhenThePointIsLockedLeftOrGone)
{
    const std::pair<const char *, std::function<void()>> cases[] = {
        {"locked", [&] { button(textPage, "lockButton").click(); }},
        {"another page", [&] { textPage.show(), textPage.hide(); }},
        {"deleted", [&] { registry.removeAll(), enter(textPage, "textLineEdit", "zu spät"); }},
    };
    for (const auto &[name, end] : cases) {
        SCOPED_TRACE(name);
        textPage.setPOI(&add(POI::Text2D, POI::Text3D));
        button(textPage, "choosePositionButton").click();
        end();
        EXPECT_FALSE(window.isPickingActive());
        emit window.sig2DPointPicked(at(300));
        EXPECT_EQ(undo.count(), 0);
    }
}

TEST_F(PointPagesTest, aPictureIsTakenOnlyWhenItsFileCanBeRead)
{
    const QString file = writePicture("bild.png");
    for (const int kind3D : {POI::Picture3D, POI::None3D}) {
        undo.clear();
        POI &point = add(POI::Picture2D, kind3D);
        picturePage.setPOI(&point);
        Dialogs::expectFile(file);
        button(picturePage, "picPushButton").click();
        Dialogs::expectFile({});
        button(picturePage, "picPushButton").click();
        enter(picturePage, "picLineEdit", file);
        Dialogs::expectMessage("Datei kann nicht gelesen werden.");
        enter(picturePage, "picLineEdit", "fehlt.png");

        EXPECT_EQ(point.getPictureFile(Which::Only2D), file);
        EXPECT_EQ(control<QLineEdit>(picturePage, "picLineEdit").text(), file);
        EXPECT_EQ(undo.count(), 1);
    }
}

TEST_F(PointPagesTest, opensTheLinkOrElseThePicture)
{
    Opener opener;
    POI &point = add(POI::Picture2D, POI::Picture3D);
    picturePage.setPOI(&point);
    const auto open = [&](const QString &link) {
        control<QLineEdit>(picturePage, "linkLineEdit").setText(link);
        button(picturePage, "openLinkButton").click();
    };

    Dialogs::expectMessage("Die Verknüpfung konnte nicht geöffnet werden!");
    markerPage.setPOI(&add(POI::Marker2D, POI::None3D));
    enter(markerPage, "linkLineEdit", "  ");
    button(markerPage, "openLinkButton").click();
    picturePage.setPicture(writePicture("bild.png"));
    open("");
    open(writePicture("absolut.png"));
    writePicture("relativ.png");
    open(" ./relativ.png ");
    Dialogs::expectMessage("Die Verknüpfung konnte nicht geöffnet werden!");
    open("/bin/true");
    EXPECT_EQ(opener.files, (QStringList{"bild.png", "absolut.png", "relativ.png"}));

    // A viewer gets the link as one argument that is no option.
    ConfigManager::instance()->picViewer = "touch -m";
    open("-a; touch b");
    EXPECT_TRUE(QTest::qWaitFor([] { return QFile::exists("-a; touch b"); }));
}

#include "PointPagesTest.moc"
