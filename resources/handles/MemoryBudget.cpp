/*
 * Gives the texture tables seven tenths of the bytes and the file tables a fixed 16 MiB, whatever
 * was passed.
 */
#include "resources/handles/MemoryBudget.h"

#include "resources/files/CFileManager.h"
#include "resources/textures/CTextureManager.h"

bool initResourceMemoryBudget(uint32_t bytes)
{
    static constexpr uint32_t fileBytes = 16 << 20;
    CTextureManager::instance()->setMaxMemory(uint32_t(0.7 * bytes));
    CFileManager::instance()->setMaxMemory(fileBytes);
    return true;
}
