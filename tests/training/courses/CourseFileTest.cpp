/*
 * Checks how courses are written, read and listed, and how points and paths behave. save() writes
 * an enciphered file, yet load() also takes plain XML, which loadPlain() uses to feed in damaged
 * or sparse content. scanCourseHeader() is checked on the same files, since it yields name, id and
 * languages without an SLPath.
 */
#include "training/courses/CourseFile.h"

#include "platform/WriteFile.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

constexpr quint16 german = 0x0407, english = 0x0409;

struct CourseFileTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("kurs.krs");
    SLPath course;

    QByteArray contents() const
    {
        QFile in(file);
        return in.open(QIODevice::ReadOnly) ? in.readAll() : QByteArray();
    }

    bool loadPlain(const QByteArray &elements)
    {
        return writeFile(file, "<Root>" + elements + "</Root>") && course.load(file);
    }
};

TEST_F(CourseFileTest, aCourseComesBackWholeFromItsEncipheredFile)
{
    course.setCourseType(CourseType::Pulse);
    // The largest unsigned 64-bit number, which neither a signed one nor a double could bring
    // back.
    course.setId(18446744073709551615u);
    course.setName("Höhen & <Täler>");
    course.setVirtualDirectory("/A//B/");
    course.addLanguageStrings({english, "Hills", "first", "second"});
    course.setNoEnd(true);
    course.setCustomizable(false);
    course.setDeviceCourse(true);
    course.setCoolDownStages(3);
    course.addLabel({"Gipfel", {1.5, 2}});
    SLPathPoint point;
    point.setGeoPosition({9.25, 50.5});
    point.setDateTime({{2009, 3, 14}, {18, 5, 12}});
    point.setWatt(125);
    // 0 is a value of its own: it has to come back as set, while the pulse, never given, comes
    // back as not set.
    point.setRPM(0);
    point.setLinkID(7);
    point.bridgeMode = 2;
    course.addPoint(point);
    ASSERT_TRUE(course.save(file));

    EXPECT_EQ(contents().left(4).toHex(), "e04b0dcc");
    EXPECT_FALSE(contents().contains("Root"));
    EXPECT_TRUE(unpackEnvelope(contents()).startsWith("<Root FileFormat=\"VelmontCourse\">\n"));
    EXPECT_TRUE(unpackEnvelope(contents()).contains("<Name>Höhen &amp;"));
    EXPECT_FALSE(unpackEnvelope(contents()).contains("<MaxPulse>"));

    SLPath loaded;
    ASSERT_TRUE(loaded.load(file));
    // The type comes first, then the parts of the virtual directory without the empty ones, then
    // the plain name, as only English strings were given.
    EXPECT_EQ(loaded.getTitle(german), "Puls - A - B - Höhen & <Täler>");
    EXPECT_EQ(loaded.getComment2(english), "second");
    EXPECT_FALSE(loaded.getPoint(0)->hasPulse());
    EXPECT_TRUE(loaded.getPoint(0)->hasRPM());
    EXPECT_NEAR(loaded.getPoint(0)->mapPosition.y, point.mapPosition.y, 0.01);
    const QByteArray first = contents();
    ASSERT_TRUE(SLPath(loaded).save(file));
    // Compares the unpacked text, so two saves need not give the same enciphered bytes.
    EXPECT_EQ(unpackEnvelope(contents()), unpackEnvelope(first));

    ScannedCourse scanned;
    ASSERT_TRUE(scanCourseHeader(file, scanned));
    EXPECT_EQ(scanned.name, "Höhen & <Täler>");
    EXPECT_EQ(scanned.idText, "18446744073709551615");
    EXPECT_EQ(scanned.languageStrings.at(0).langName, "Hills");
    EXPECT_FALSE(scanned.customizable);
}

TEST_F(CourseFileTest, aCourseWithAVeryLongHeadIsStillListed)
{
    course.setId(5);
    course.setName("Lang");
    // Each of these letters takes two bytes in UTF-8, so the comment alone fills 18000 bytes of
    // the head.
    course.setComment2(QString(9000, u'ä'));
    ASSERT_TRUE(course.save(file));
    ScannedCourse scanned;
    ASSERT_TRUE(scanCourseHeader(file, scanned));
    EXPECT_EQ(scanned.name, "Lang");
    EXPECT_EQ(scanned.idText, "5");
}

TEST_F(CourseFileTest, aDamagedFileIsNoCourse)
{
    const std::pair<const char *, QByteArray> cases[] = {
        {"not well formed", "<PathPoints>"},
        {"no list of points", "<ID>1</ID>"},
        {"a point is missing", "<PathPoints><count>3</count><Point_0/><Point_2/></PathPoints>"},
    };
    // The last case announces three points but lacks Point_1: such a course is refused, not loaded
    // with a gap.
    for (const auto &[fault, elements] : cases)
        EXPECT_FALSE(loadPlain(elements)) << fault;
    EXPECT_FALSE(course.load(dir.filePath("missing.krs")));
    EXPECT_FALSE(course.save(dir.filePath("missing/kurs.krs")));
}

TEST_F(CourseFileTest, aPlainFileWithGapsGivesTheDefaults)
{
    // A height of -990000 counts as not set, while -989999 as watts is kept as a value. The label
    // count is huge and the only label has number 9; the result is one label with the default
    // name, so the count alone decides nothing.
    ASSERT_TRUE(loadPlain("<PathPoints><count>1</count><Point_0><Height>-990000</Height>"
                          "<Watt>-989999</Watt><BridgeMode>-1</BridgeMode></Point_0></PathPoints>"
                          "<Labels><count>2147483647</count><Label_9/></Labels>"));
    EXPECT_TRUE(course.isCustomizable());
    EXPECT_FALSE(course.anyPointHasHeight());
    EXPECT_EQ(course.getPoint(0)->getWatt(), -989999);
    EXPECT_EQ(course.getMaxWatt(), 0);
    EXPECT_EQ(course.getPoint(0)->getBridgeMode(), 0);
    ASSERT_EQ(course.getLabelCount(), 1);
    EXPECT_EQ(course.getLabel(0).name, "Label");
}

TEST(SLPathTest, aPointBetweenTwoOthersBlendsWhatEitherHas)
{
    SLPathPoint a, b, between;
    a.setDateTime({{2020, 1, 1}, {10, 0, 0}});
    b.setDateTime({{2020, 1, 1}, {10, 0, 9}});
    b.mapPosition = {3, 4};
    b.setPulse(100);
    // Halfway between 0 and 9 s is 4.5, cut to 4. A pulse that only one point has is blended with
    // 0, giving 50; watts that neither has stay unset.
    between.interpolate(a, b, 0.5);
    EXPECT_EQ(between.getDateTime().time(), QTime(10, 0, 4));
    EXPECT_EQ(between.pulse, 50);
    EXPECT_FALSE(between.hasWatt());
    // A share above 1 is held at 1: y is 4, not 6.
    between.interpolate(a, b, 1.5);
    EXPECT_EQ(between.mapPosition.y, 4);

    SLPath path;
    path.addPoint(a);
    path.addPoint(a);
    path.replacePoint(1, new SLPathPoint(b));
    // Replaces the point by itself, which must not destroy it. The length is then the distance
    // over 3 and 4, which is 5.
    path.replacePoint(1, path.getPoint(1));
    EXPECT_EQ(path.getLength(), 5);
}

} // namespace
