/*
 * Records, calls and gives back OpenGL display lists. Deleting one needs a current context, which
 * clear() may not have, so it only puts the name aside; the next begin() or freeCleared() deletes
 * the names that have gathered.
 */
#include "geoobjects/drawing/DisplayList.h"

#include "engine/Gl.h"
#include "engine/GlScope.h"

#include <utility>
#include <vector>

namespace {

/// Never destroyed: lists may go while the program ends.
std::vector<unsigned> &clearedNames()
{
    static auto *names = new std::vector<unsigned>;
    return *names;
}

void deleteClearedLists()
{
    for (const unsigned name : std::exchange(clearedNames(), {}))
        glDeleteLists(name, 1);
}

} // namespace

void DisplayList::clear()
{
    if (m_name != 0)
        clearedNames().push_back(std::exchange(m_name, 0));
}

void DisplayList::freeCleared()
{
    // With nothing to delete, no GlScope is made.
    if (clearedNames().empty())
        return;
    if (const GlScope scope; scope.isCurrent())
        deleteClearedLists();
}

bool DisplayList::isPicking()
{
    GLint mode = GL_RENDER;
    glGetIntegerv(GL_RENDER_MODE, &mode);
    return mode == GL_SELECT;
}

void DisplayList::begin()
{
    deleteClearedLists();
    m_name = glGenLists(1);
    glNewList(m_name, GL_COMPILE);
}

void DisplayList::end()
{
    glEndList();
}

void DisplayList::call() const
{
    glCallList(m_name);
}
