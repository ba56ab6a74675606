/*
 * Builds memory dumps of a heart rate device with HeartRateDump, writes them to a file and checks
 * the trainings, channel values and notices that CicloHac reads from it. The fixture's dump
 * gathers trainings in the order of the calls, and toFile() turns it into the bytes of a file.
 * Covered are both layouts, trainings with faults and files damaged as a whole.
 */
#include "gps/heartrate/CicloHac.h"

#include "sample/installation/HeartRateDump.h"
#include "tests/support/Folder.h"

#include <sys/stat.h>

namespace {

using Values = std::vector<int>;
const Values steady(6, HeartRateDump::sample(100, 0, 0));

} // namespace

struct CicloHacTest : testing::Test
{
    Folder folder;
    HeartRateDump dump{HeartRateDump::Text, 0x2008};

    CicloHac read(const QByteArray &file) const { return CicloHac(folder.write("a.dat", file)); }
    // Date and time hold their decimal digits as hexadecimal ones: 0x0930 is 09:30. The data
    // record's six samples last 20 seconds each, so 120 seconds are used up and the final record
    // gets the rest.
    void addTraining(int date, int seconds = 180)
    {
        dump.start(date, 0x0930, 500, 100);
        dump.addData(steady);
        dump.finish(steady, seconds - 120);
    }
};

TEST_F(CicloHacTest, readsTheStepsOfBothLayoutsAlsoAcrossTheEndOfTheRing)
{
    const struct
    {
        // The descent is the one fall within the altitudes: 634 - 562 = 72 and 529 - 513 = 16. The
        // temperature of -5 comes out of the text layout as an unsigned byte, 256 - 5 = 251. A
        // wrapped case must give the same values as the one above it.
        const char *name;
        HeartRateDump::Layout layout;
        int firstWord, ascent, descent, temperature;
        Values altitudes;
    } cases[] = {
        {"text", HeartRateDump::Text, 160, 136, 72, 251, {500, 513, 634, 562}},
        {"text, wrapped", HeartRateDump::Text, 16'376, 136, 72, 251, {500, 513, 634, 562}},
        {"binary", HeartRateDump::Binary, 160, 31, 16, -5, {500, 513, 529, 513}},
        {"binary, wrapped", HeartRateDump::Binary, 32'752, 31, 16, -5, {500, 513, 529, 513}},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        dump = {c.layout, 0x2005};
        dump.next = c.firstWord;
        dump.start(0x1231, 0x2359, 500, 100);
        dump.addData({0x2345, 0xF7C0, 0x0A0F, 0x0040, 0x0040, 0}, -5, 90);
        dump.finish(steady, 70);
        const CicloHac reader = read(dump.toFile());

        ASSERT_EQ(reader.getNumTrainings(), 1);
        const CicloTraining training = reader.getTraining(0);
        EXPECT_EQ(training.startDateTime, QDateTime({2005, 12, 31}, {23, 59}));
        EXPECT_EQ(Values({training.distance, training.duration, training.movingTime,
                          training.maxPulse, training.ascent, training.descent}),
                  Values({600, 190, 110, 104, c.ascent, c.descent}));
        const auto firstFour = [&](CicloChannel channel) {
            Values values = reader.getChannel(0, channel, false, 20);
            values.resize(4);
            return values;
        };
        EXPECT_EQ(firstFour(CicloChannel::Altitude), c.altitudes);
        EXPECT_EQ(firstFour(CicloChannel::Pulse), Values({100, 104, 102, 102}));
        EXPECT_EQ(firstFour(CicloChannel::Speed), Values({0, 7, 0, 25}));
        EXPECT_EQ(firstFour(CicloChannel::Cadence)[1], 90);
        EXPECT_EQ(firstFour(CicloChannel::Temperature)[1], c.temperature);

        // By distance in steps of 1, a length of 600 gives 601 values, as both ends count. At 25
        // the pulse is halfway from 100 to 104. The next sample covers no distance, its speed
        // being 0, so the fall from 104 to 102 happens within one step.
        const Values pulse = reader.getChannel(0, CicloChannel::Pulse, true, 1);
        ASSERT_EQ(pulse.size(), 601u);
        EXPECT_EQ(Values({pulse[25], pulse[50], pulse[51]}), Values({102, 104, 102}));
    }
}

TEST_F(CicloHacTest, listsTrainingsByDateAndTellsWhatIsWrongWithThem)
{
    addTraining(0x0701, 120 + 255); // more seconds than the last record has samples for
    addTraining(0x0601, 160);       // too short
    addTraining(0x0229);
    addTraining(0x1301);
    addTraining(0x0801);
    dump.memory[dump.next - 7] = dump.next - 8; // the end record points at itself
    const CicloHac reader = read(dump.toFile());

    // Of five trainings, the one that is too short and the one with the damaged end record fall
    // out. The one in month 13 stays, without a date, and is sorted first.
    ASSERT_EQ(reader.getNumTrainings(), 3);
    EXPECT_TRUE(reader.getTraining(0).startDateTime.isNull());
    EXPECT_EQ(reader.getTraining(1).startDateTime.date(), QDate(2008, 3, 1));
    // 255 seconds would need 13 samples, but the last record has six: 6 + 6 samples of 100 give
    // 1200.
    EXPECT_EQ(reader.getTraining(2).distance, 1200);
    EXPECT_TRUE(reader.getChannel(3, CicloChannel::Pulse, true, 1).empty());
    ASSERT_EQ(reader.getNotices().size(), 3u);
    EXPECT_FALSE(reader.getNotices()[0].isWarning);
    EXPECT_TRUE(reader.getNotices()[1].text.endsWith("(j=2008,m=13,d=1)"));
    EXPECT_TRUE(reader.getNotices()[2].text.contains("Nr. 4, Inkonsitenz"));
}

TEST_F(CicloHacTest, aDamagedFileHasNoTrainings)
{
    addTraining(0x0701);
    const QByteArray sound = dump.toFile();
    const std::pair<const char *, QByteArray> cases[] = {
        {"empty", {}},
        {"cut", sound.left(81'928)},
        {"foreign", "AFRI" + sound.mid(4)},
        {"wrong check sum", QByteArray(sound).replace(5, 1, "1")},
        {"a cut binary dump", HeartRateDump(HeartRateDump::Binary, 0).toFile().left(65'689)},
    };
    // The undamaged dump has to yield its training, otherwise the zeros below would prove nothing.
    EXPECT_EQ(read(sound).getNumTrainings(), 1);
    for (const auto &[fault, file] : cases)
        EXPECT_EQ(read(file).getNumTrainings(), 0) << fault;

    // Opening a pipe for reading normally blocks until somebody opens it for writing, so CicloHac
    // has to turn it down without waiting.
    const QString pipe = folder / "pipe.dat"; // nobody ever writes into it
    ASSERT_EQ(mkfifo(qPrintable(pipe), 0600), 0);
    EXPECT_EQ(CicloHac(pipe).getNumTrainings(), 0);
}
