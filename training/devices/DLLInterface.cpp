/*
 * Turns each method into a call of the driver's entry point of the same name. __func__ supplies
 * that name, so renaming a method here breaks its link to the library. callOr() and call() take
 * the driver lock, look the name up and build the function's type from the arguments they are
 * given, which therefore have to match the driver's signature exactly.
 */
#include "training/devices/DLLInterface.h"

#include "training/devices/KorvaniLibrary.h"

#include <algorithm>

namespace {

using Truth = std::uint8_t; ///< the driver's truth value

} // namespace

DLLInterface::DLLInterface(const QString &libraryPath)
    : m_library(KorvaniLibrary::instance(libraryPath))
{
}

DLLInterface::~DLLInterface()
{
    KorvaniLibrary::destroyInstance();
}

template <class Result, class... Arguments>
Result DLLInterface::callOr(Result fallback, const char *name, Arguments... arguments)
{
    // Held over the lookup and the call, so that the poll thread cannot enter the driver in
    // between. A caller that already holds the lock simply nests it.
    const DriverLock lock(*this);
    // The compiler cannot check this type against the library. callOr(0.0, name, 3, 4) calls a
    // double (*)(int, int); another type of fallback or argument calls another signature.
    const auto entry = reinterpret_cast<Result (*)(Arguments...)>(m_library->resolve(name));
    return entry ? entry(arguments...) : fallback;
}

template <class... Arguments>
void DLLInterface::call(const char *name, Arguments... arguments)
{
    const DriverLock lock(*this);
    // There is no result to replace, so a missing entry point is passed over.
    if (const auto entry = reinterpret_cast<void (*)(Arguments...)>(m_library->resolve(name)))
        entry(arguments...);
}

double DLLInterface::getDLLVersion()
{
    // The fallback also sets the return type: with 0 in place of 0.0 the function would be called
    // as one that returns an int.
    return callOr(0.0, __func__);
}

bool DLLInterface::setConfigFile(const char *path)
{
    // Taken as a byte and converted afterwards, so that each value but 0 becomes true. A bool read
    // directly from the driver could hold only 0 or 1.
    return callOr<Truth>(false, __func__, path);
}

bool DLLInterface::setDataFile(const char *path)
{
    return callOr<Truth>(false, __func__, path);
}

bool DLLInterface::Init()
{
    return callOr<Truth>(false, __func__);
}

int DLLInterface::getLastErrorCode()
{
    // 0 would say that there is no error, so without a driver the answer has to differ from it.
    return callOr(1, __func__);
}

const char *DLLInterface::getLastErrorCodeText()
{
    // The type is spelled out because nullptr alone would be deduced as std::nullptr_t.
    return callOr<const char *>(nullptr, __func__);
}

int DLLInterface::getNumTrainerTypes()
{
    return callOr(0, __func__);
}

const char *DLLInterface::getTrainerStringInfoListe(int handle, int id)
{
    return callOr<const char *>(nullptr, __func__, handle, id);
}

const char *DLLInterface::getTrainerStringInfoID(int trainerId, int id)
{
    return callOr<const char *>(nullptr, __func__, trainerId, id);
}

double DLLInterface::getTrainerInfoListe(int index, int id)
{
    return callOr(0.0, __func__, index, id);
}

double DLLInterface::getTrainerInfoID(int trainerId, int id)
{
    return callOr(0.0, __func__, trainerId, id);
}

int DLLInterface::searchGeraet(int port, int mode)
{
    return callOr(0, __func__, port, mode);
}

int DLLInterface::getPossibleType(int index)
{
    return callOr(0, __func__, index);
}

int DLLInterface::AppendConnected(int port, int type)
{
    // Real handles lie above 0, so the fallback cannot be mistaken for one.
    return callOr(0, __func__, port, type);
}

void DLLInterface::DeleteConnected(int handle)
{
    call(__func__, handle);
}

bool DLLInterface::ChangeConnectedGeraet(int handle)
{
    return callOr<Truth>(false, __func__, handle);
}

int DLLInterface::searchRemoteControl(int port, int mode)
{
    return callOr(0, __func__, port, mode);
}

void DLLInterface::AttachToConnected(int handle, int port, int type)
{
    call(__func__, handle, port, type);
}

void DLLInterface::RemoveFromConnected(int handle)
{
    call(__func__, handle);
}

int DLLInterface::getNumConnected()
{
    return callOr(0, __func__);
}

int DLLInterface::getHandle(int index)
{
    return callOr(0, __func__, index);
}

void DLLInterface::Trigger()
{
    call(__func__);
}

bool DLLInterface::buttonPressed(int handle, std::array<bool, 4> &keys)
{
    // The driver writes 32-bit values, for which a bool has no room. They start from the caller's
    // keys, so a call that writes nothing leaves those as they were.
    std::array<std::int32_t, 4> states;
    std::copy(keys.begin(), keys.end(), states.begin());
    const bool isRead =
        callOr<Truth>(false, __func__, handle, &states[0], &states[1], &states[2], &states[3]);
    // Any state but 0 becomes true.
    std::copy(states.begin(), states.end(), keys.begin());
    return isRead;
}

int DLLInterface::getInfo(int handle, int id)
{
    return callOr(0, __func__, handle, id);
}

bool DLLInterface::canGetData(int handle, int id)
{
    return callOr<Truth>(false, __func__, handle, id);
}

double DLLInterface::getData(int handle, int id)
{
    return callOr(0.0, __func__, handle, id);
}

bool DLLInterface::canSetData(int handle, int id)
{
    return callOr<Truth>(false, __func__, handle, id);
}

bool DLLInterface::setData(int handle, int id, double value)
{
    return callOr<Truth>(false, __func__, handle, id, value);
}

bool DLLInterface::startTraining(int handle, int memorySlot, int mode)
{
    // Stricter than the other truth values: only 1 counts as started, and an answer of 2 gives
    // false.
    return callOr<Truth>(false, __func__, handle, memorySlot, mode) == 1;
}

bool DLLInterface::endTraining(int handle)
{
    return callOr<Truth>(false, __func__, handle);
}

void DLLInterface::setProgressFunc(ProgressFunc callback)
{
    call(__func__, callback);
}

int DLLInterface::TypKursDaten(int handle)
{
    return callOr(0, __func__, handle);
}

int DLLInterface::getKursDatenBlockSize(int handle)
{
    return callOr(0, __func__, handle);
}

int DLLInterface::readKursDaten(int handle, std::uint16_t *values, int count)
{
    return callOr(0, __func__, handle, values, count);
}

int DLLInterface::writeKursDaten(int handle, std::uint16_t *values, int count)
{
    return callOr(0, __func__, handle, values, count);
}

int DLLInterface::readXMLKursDaten(int handle, const char *name, char *buffer, int size)
{
    return callOr(0, __func__, handle, name, buffer, size);
}

int DLLInterface::writeXMLKursDaten(int handle, const char *name, const char *xml, int length)
{
    return callOr(0, __func__, handle, name, xml, length);
}

int DLLInterface::GeraeteFunktion(int handle, int function, int parameter)
{
    // 0 may be a proper result, so the fallback is negative.
    // DeviceBase::isDeviceFunctionAvailable() relies on that.
    return callOr(-1, __func__, handle, function, parameter);
}
