/*
 * Lets callers reach the driver library through BaseInterface without knowing that its functions
 * are looked up by name at run time. The public methods fix the names and types, while two private
 * templates do the locking, the lookup and the call. Those templates are defined in the source
 * file, so only code there can use them.
 */
#pragma once

#include "training/devices/BaseInterface.h"

// Declarations are enough here, as the header needs only a pointer and a reference.
class KorvaniLibrary;
class QString;

/// Hands every call to the driver library. Where that or the entry point is missing, the answer is
/// 0, false or null; the error code is then 1 and a device function fails.
class DLLInterface : public BaseInterface
{
public:
    explicit DLLInterface(const QString &libraryPath);
    ~DLLInterface() override; ///< unloads the library

    double getDLLVersion() override;
    bool setConfigFile(const char *path) override;
    bool setDataFile(const char *path) override;
    bool Init() override;
    int getLastErrorCode() override;
    const char *getLastErrorCodeText() override;
    int getNumTrainerTypes() override;
    const char *getTrainerStringInfoListe(int handle, int id) override;
    const char *getTrainerStringInfoID(int trainerId, int id) override;
    double getTrainerInfoListe(int index, int id) override;
    double getTrainerInfoID(int trainerId, int id) override;
    int searchGeraet(int port, int mode) override;
    int getPossibleType(int index) override;
    int AppendConnected(int port, int type) override;
    void DeleteConnected(int handle) override;
    bool ChangeConnectedGeraet(int handle) override;
    int searchRemoteControl(int port, int mode) override;
    void AttachToConnected(int handle, int port, int type) override;
    void RemoveFromConnected(int handle) override;
    int getNumConnected() override;
    int getHandle(int index) override;
    void Trigger() override;
    // The keys go in as well as out: they stay as they are when the driver writes nothing.
    bool buttonPressed(int handle, std::array<bool, 4> &keys) override;
    int getInfo(int handle, int id) override;
    bool canGetData(int handle, int id) override;
    double getData(int handle, int id) override;
    bool canSetData(int handle, int id) override;
    bool setData(int handle, int id, double value) override;
    // True only when the driver answers with exactly 1.
    bool startTraining(int handle, int memorySlot, int mode) override;
    bool endTraining(int handle) override;
    void setProgressFunc(ProgressFunc callback) override;
    int TypKursDaten(int handle) override;
    int getKursDatenBlockSize(int handle) override;
    int readKursDaten(int handle, std::uint16_t *values, int count) override;
    int writeKursDaten(int handle, std::uint16_t *values, int count) override;
    int readXMLKursDaten(int handle, const char *name, char *buffer, int size) override;
    int writeXMLKursDaten(int handle, const char *name, const char *xml, int length) override;
    int GeraeteFunktion(int handle, int function, int parameter) override;

private:
    // Result follows from the fallback unless it is named, and the arguments are passed by value.
    // Together they form the signature that is called.
    template <class Result, class... Arguments>
    Result callOr(Result fallback, const char *name, Arguments... arguments);
    template <class... Arguments>
    void call(const char *name, Arguments... arguments);

    // Comes from KorvaniLibrary::instance() and is given up through destroyInstance(), not deleted
    // here.
    KorvaniLibrary *m_library;
};
