// A driver library that talks to no hardware. It knows the models that simulated devices need and
// pretends an ergometer on port 1, which keeps its programs in memory.

#include "sample/training/module/StandInControls.h"
#include "training/devices/DeviceIds.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <fstream>
#include <map>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace {

using Clock = std::chrono::steady_clock;
using Lock = std::lock_guard<std::mutex>;

constexpr int ergometerPort = 1, lastPort = 16, noDevice = -1, noFurtherPort = -10;
constexpr int blockSize = 384;
enum Error { NoError, NoModels, NotConnected };

struct Model
{
    std::array<std::string, 5> texts;
    std::array<double, 12> infos{};
};

struct Device
{
    int type = 0;
    std::map<int, double> data, startValues;
    std::map<int, int> infos;
    std::array<bool, 4> keys{};
    Clock::time_point lastStep;
    std::map<std::string, std::string> programs;
    std::vector<std::uint16_t> block;
};

std::mutex mutex;
std::string configFile, dataFile;
Error lastError = NoError;
std::map<int, Model> models;   ///< by trainer id
std::map<int, Device> devices; ///< by port, which is also the handle
void (*reportProgress)(int) = nullptr;
void (*reportCommand)(int, int, double) = nullptr;
bool (*takesCommand)(int, int, double) = nullptr;

template <class Value>
Value *find(std::map<int, Value> &map, int key)
{
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

/// What \a use gives for the device; 0 or false when there is none.
template <class Use>
auto withDevice(int handle, Use use)
{
    const Lock lock(mutex);
    Device *device = find(devices, handle);
    return device ? use(*device) : decltype(use(*device))();
}

std::ifstream openText(const std::string &path)
{
    std::ifstream in(path);
    in.imbue(std::locale::classic());
    return in;
}

/// A line for each: infos 1 to 11, then texts 1 to 4.
void readModels()
{
    std::ifstream in = openText(dataFile);
    for (Model model;;) {
        std::for_each(model.infos.begin() + 1, model.infos.end(),
                      [&](double &info) { in >> info; });
        std::for_each(model.texts.begin() + 1, model.texts.end(),
                      [&](std::string &text) { in >> text; });
        if (!in)
            return;
        models[int(model.infos[TrainerInfoId::Id])] = model;
    }
}

bool connect(int port, int type)
{
    const Model *model = find(models, type);
    if (!model || port < 1 || port > lastPort || devices.count(port))
        return false;
    devices[port].type = type;
    devices[port].infos = {{InfoId::TrainerId, type},
                           {InfoId::Connected, 1},
                           {InfoId::Kind, int(model->infos[TrainerInfoId::Kind])}};
    return true;
}

/// Out of reach a device tells nothing but what it is.
bool isInReach(Device &device)
{
    return device.infos[InfoId::Connected];
}

void writeConnections()
{
    std::ofstream out(configFile);
    for (const auto &[port, device] : devices)
        out << std::to_string(port) << ' ' << std::to_string(device.type) << '\n';
}

/// A rider who never tires, once a second.
void pedal(Device &device)
{
    if (!device.infos[InfoId::Running] || Clock::now() - device.lastStep < std::chrono::seconds(1))
        return;
    device.lastStep += std::chrono::seconds(1);
    const auto &infos = models[device.type].infos;
    std::map<int, double> &data = device.data;
    data[DataId::Time] += 1;
    data[DataId::Rate] = 70;
    data[DataId::Speed] = infos[TrainerInfoId::SpeedFactor] * data[DataId::Rate] / 60;
    data[DataId::Distance] += data[DataId::Speed] / 3.6;
    data[DataId::Energy] += data[DataId::Power] * infos[TrainerInfoId::EnergyFactor];
    data[DataId::Pulse] += (80 + data[DataId::Power] / 3 - data[DataId::Pulse]) / 10;
    device.infos[InfoId::NewData] = 1;
}

int transferred(std::size_t count)
{
    if (reportProgress)
        reportProgress(100);
    return int(count);
}

} // namespace

extern "C" {

double getDLLVersion()
{
    return 1;
}

bool setConfigFile(const char *path)
{
    const Lock lock(mutex);
    configFile = path;
    lastError = NoError;
    return true;
}

bool setDataFile(const char *path)
{
    const Lock lock(mutex);
    dataFile = path;
    return true;
}

bool Init()
{
    const Lock lock(mutex);
    models.clear();
    devices.clear();
    reportProgress = nullptr;
    reportCommand = nullptr;
    takesCommand = nullptr;
    readModels();
    std::ifstream connections = openText(configFile);
    for (int port, type; connections >> port >> type;)
        connect(port, type);
    lastError = models.empty() ? NoModels : NoError;
    return lastError == NoError;
}

int getLastErrorCode()
{
    const Lock lock(mutex);
    return lastError;
}

const char *getLastErrorCodeText()
{
    const char *const texts[] = {"", "the file of models can't be read",
                                 "the device does not answer"};
    return texts[getLastErrorCode()];
}

int getNumTrainerTypes()
{
    const Lock lock(mutex);
    return int(models.size());
}

const char *getTrainerStringInfoListe(int handle, int id)
{
    return withDevice(
        handle, [=](Device &) { return id == TrainerTextId::HandleInfo ? "01 SE Attrappe" : ""; });
}

const char *getTrainerStringInfoID(int trainerId, int id)
{
    const Lock lock(mutex);
    const Model *model = find(models, trainerId);
    return model && std::size_t(id) < model->texts.size() ? model->texts[id].c_str() : "";
}

double getTrainerInfoID(int trainerId, int id)
{
    const Lock lock(mutex);
    const Model *model = find(models, trainerId);
    return model && std::size_t(id) < model->infos.size() ? model->infos[id] : 0;
}

double getTrainerInfoListe(int index, int id)
{
    return getTrainerInfoID(simulatedTrainerId(DeviceKind::Ergometer + index - 1), id);
}

int searchGeraet(int port, int)
{
    return port == ergometerPort ? 0 : port > lastPort ? noFurtherPort : noDevice;
}

int getPossibleType(int index)
{
    return index == 0 ? 1 : simulatedTrainerId(DeviceKind::Ergometer);
}

int AppendConnected(int port, int type)
{
    const Lock lock(mutex);
    if (!connect(port, type))
        return 0;
    writeConnections();
    return port;
}

void DeleteConnected(int handle)
{
    const Lock lock(mutex);
    devices.erase(handle);
    writeConnections();
}

// Its devices stay what they are and have no remote controls.
bool ChangeConnectedGeraet(int)
{
    return false;
}
int searchRemoteControl(int, int)
{
    return noFurtherPort;
}
void AttachToConnected(int, int, int) {}
void RemoveFromConnected(int) {}

int getNumConnected()
{
    const Lock lock(mutex);
    return int(devices.size());
}

int getHandle(int index)
{
    const Lock lock(mutex);
    return index >= 1 && index <= int(devices.size()) ? std::next(devices.begin(), index - 1)->first
                                                      : 0;
}

void Trigger()
{
    withDevice(ergometerPort, pedal);
}

bool buttonPressed(int handle, int *key1, int *key2, int *key3, int *key4)
{
    return withDevice(handle, [=](Device &device) {
        std::tie(*key1, *key2, *key3, *key4) = std::tuple_cat(device.keys);
        return true;
    });
}

int getInfo(int handle, int id)
{
    return withDevice(handle, [=](Device &device) {
        if (id != InfoId::TrainerId && id != InfoId::Kind && !isInReach(device))
            return 0;
        return id == InfoId::NewData ? std::exchange(device.infos[id], 0) : device.infos[id];
    });
}

bool canGetData(int handle, int id)
{
    return withDevice(handle, [=](Device &) { return id >= 1 && id <= DataId::RecoveryEndPulse; });
}

double getData(int handle, int id)
{
    return withDevice(handle,
                      [=](Device &device) { return isInReach(device) ? device.data[id] : 0; });
}

bool canSetData(int handle, int id)
{
    return withDevice(handle, [=](Device &) { return id >= 1 && id <= SettingId::StartStrokes; });
}

bool setData(int handle, int id, double value)
{
    if (reportCommand)
        reportCommand(handle, id, value);
    if (takesCommand && !takesCommand(handle, id, value))
        return false;
    return withDevice(handle, [=](Device &device) {
        if (!isInReach(device))
            return false;
        switch (id) {
        case SettingId::TargetPower:
            device.data[DataId::Power] = device.data[DataId::TargetPower] = value;
            return true;
        case SettingId::TargetIncline:
            device.data[DataId::Incline] = device.data[DataId::TargetIncline] = value;
            return true;
        case SettingId::TargetSpeed:
            device.data[DataId::Speed] = device.data[DataId::TargetSpeed] = value;
            return true;
        }
        device.startValues[id] = value;
        return id >= SettingId::StartDistance && id <= SettingId::StartStrokes;
    });
}

bool startTraining(int handle, int, int)
{
    return withDevice(handle, [](Device &device) {
        lastError = device.infos[InfoId::Connected] ? NoError : NotConnected;
        if (lastError)
            return false;
        device.data = {{DataId::Distance, device.startValues[SettingId::StartDistance]},
                       {DataId::Energy, device.startValues[SettingId::StartEnergy]},
                       {DataId::Time, device.startValues[SettingId::StartTime]},
                       {DataId::Strokes, device.startValues[SettingId::StartStrokes]},
                       {DataId::Pulse, 70}};
        device.infos[InfoId::Running] = 1;
        device.lastStep = Clock::now();
        return true;
    });
}

bool endTraining(int handle)
{
    if (reportCommand)
        reportCommand(handle, 0, 0);
    if (takesCommand && !takesCommand(handle, 0, 0))
        return false;
    return withDevice(handle, [](Device &device) {
        device.infos[InfoId::Running] = 0;
        device.startValues.clear();
        return true;
    });
}

void setProgressFunc(void (*callback)(int))
{
    reportProgress = callback;
}

int TypKursDaten(int handle)
{
    return withDevice(handle, [](Device &) { return 2; });
}

int getKursDatenBlockSize(int handle)
{
    return withDevice(handle, [](Device &) { return blockSize; });
}

int readKursDaten(int handle, std::uint16_t *values, int count)
{
    return transferred(withDevice(handle, [=](Device &device) {
        const int known = std::min(count, int(device.block.size()));
        std::copy_n(device.block.begin(), known, values);
        return known;
    }));
}

int writeKursDaten(int handle, std::uint16_t *values, int count)
{
    return transferred(withDevice(handle, [=](Device &device) {
        device.block.assign(values, values + count);
        return count;
    }));
}

int readXMLKursDaten(int handle, const char *name, char *buffer, int size)
{
    return transferred(withDevice(
        handle, [=](Device &device) { return device.programs[name].copy(buffer, size); }));
}

int writeXMLKursDaten(int handle, const char *name, const char *xml, int length)
{
    return transferred(withDevice(
        handle, [=](Device &device) { return device.programs[name].assign(xml, length).size(); }));
}

/// Every function is there, and a belt runs at once.
int GeraeteFunktion(int handle, int, int)
{
    return withDevice(handle, [](Device &) { return true; }) ? 2 : -1;
}

void standInSetData(int handle, int id, double value)
{
    withDevice(handle, [=](Device &device) { device.data[id] = value; });
}

void standInSetInfo(int handle, int id, int value)
{
    withDevice(handle, [=](Device &device) { device.infos[id] = value; });
}

void standInSetKey(int handle, int key, bool isDown)
{
    withDevice(handle, [=](Device &device) { device.keys.at(key - 1) = isDown; });
}

void standInSetListener(void (*listener)(int, int, double))
{
    reportCommand = listener;
}

void standInSetTaker(bool (*taker)(int, int, double))
{
    takesCommand = taker;
}

} // extern "C"
