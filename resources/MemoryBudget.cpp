/*
 * Gives the texture manager 70 percent of the budget and the file manager a fixed 16 MiB.
 */
#include "resources/MemoryBudget.h"

#include "resources/CFileManager.h"
#include "resources/CTextureManager.h"

bool initResourceMemoryBudget(uint32_t bytes)
{
    static constexpr uint32_t fileBytes = 16 << 20;
    CTextureManager::instance()->setMaxMemory(uint32_t(0.7 * bytes));
    CFileManager::instance()->setMaxMemory(fileBytes);
    return true;
}
