/*
 * Makes sound ride data for the damage program and reads the damaged forms back. A make function
 * returns the bytes, and a read function loads the file from its folder and tells whether anything
 * came of it. VoiceStrings and SLUserDB are single instances used through instance(), so the
 * database is opened and closed within one call. The table at the end joins the functions.
 */
#include "Sample.h"

#include "sample/training/SamplePhrases.h"
#include "training/control/VoiceStrings.h"
#include "training/database/SLUserDB.h"
#include "training/devices/DemoInterface.h"
#include "training/windows/courses/DevicePrograms.h"

namespace {

Bytes makePhrases(const std::string &)
{
    return toBytes(samplePhrases().toStdString());
}

bool readPhrases(const std::string &folder)
{
    VoiceStrings &strings = *VoiceStrings::instance();
    strings.load(QString::fromStdString(folder + "voice.xml"));
    strings.beginComposite();
    // Counts through the enumerators as integers, so the types from Name to Spm must be
    // consecutive.
    for (int type = VoiceStrings::Name; type <= VoiceStrings::Spm; ++type)
        strings.appendSegment(type, 12.5);
    return !(strings.takeComposite() + strings.getPhrase("Cooldown", 5)).isEmpty();
}

Bytes makePrograms(const std::string &)
{
    SLPath program;
    program.setName("Hügel");
    program.setCourseType(CourseType::Fitness);
    program.setDeviceCourse(true);
    program.setWarmUpStages(1);
    for (const double watt : {50, 125, 75})
        program.getPoint(program.addPoint({}))->watt = watt;
    return toBytes(DevicePrograms::toXml({program, program}).toStdString());
}

bool readPrograms(const std::string &folder)
{
    const Bytes text = readFile(folder + "programs.dk");
    // Just the presence of a value counts here, not which programs it holds.
    return DevicePrograms::fromXml(QByteArray::fromStdString({text.begin(), text.end()}))
        .has_value();
}

Bytes makeSimulatedDevices(const std::string &folder)
{
    DemoInterface devices(nullptr);
    // Set before devices are added: the file is read back right after them, with no call between
    // that saves.
    devices.setConfigFile((folder + "devices.xml").c_str());
    devices.addDevice(DeviceKind::Ergometer);
    devices.addDevice(DeviceKind::Treadmill);
    return readFile(folder + "devices.xml");
}

bool readSimulatedDevices(const std::string &folder)
{
    DemoInterface devices(nullptr);
    devices.setConfigFile((folder + "devices.xml").c_str());
    devices.Init();
    // The handle of a further device shows whether Init found others: firstHandle itself counts as
    // nothing read.
    return devices.addDevice(DeviceKind::Rower) > DemoInterface::firstHandle;
}

Bytes makeUsers(const std::string &folder)
{
    SLUserDB &database = *SLUserDB::instance();
    database.open(QString::fromStdString(folder + "users.db"));
    SLUser user;
    user.setDefaults();
    user.create("Müller", nullptr);
    user.saveViews(1, std::vector<SLUserView>(3));
    SLTraining training;
    training.create("Runde", &user);
    training.saveTrainingData(std::vector<SLTrainingData>(60));
    training.addCoolDown({});
    database.execute("PRAGMA page_size = 512; VACUUM"); // so that damage meets many kinds of pages
    // Closed before reading, so that the bytes are those of a finished file.
    database.close();
    return readFile(folder + "users.db");
}

bool readUsers(const std::string &folder)
{
    SLUserDB &database = *SLUserDB::instance();
    database.open(QString::fromStdString(folder + "users.db"));
    // makeUsers hands over 3 views, 60 data records and one cool-down, 64 rows; one that is left
    // makes the file readable.
    std::size_t rows = 0;
    for (const SLUser &user : database.getAllUsers()) {
        rows += user.getViews(1).size();
        for (const SLTraining &training : user.getTrainings())
            rows += training.getTrainingData().size() + training.getCoolDowns().size();
    }
    database.close();
    return rows > 0;
}

} // namespace

Samples rideSamples()
{
    // The first name selects the kind; asFile must name the file that the reader opens, here
    // devices.xml for simulated-devices.xml.
    return {
        {"voice.xml", makePhrases, asFile("voice.xml"), readPhrases},
        {"programs.dk", makePrograms, asFile("programs.dk"), readPrograms},
        {"simulated-devices.xml", makeSimulatedDevices, asFile("devices.xml"),
         readSimulatedDevices},
        {"users.db", makeUsers, asFile("users.db"), readUsers},
    };
}
