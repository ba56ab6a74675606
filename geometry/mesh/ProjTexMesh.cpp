/*
 * Looks up texture coordinate records by index and follows their redirect and next links to
 * collect the chain of one record.
 */
#include "geometry/mesh/ProjTexMesh.h"

#include "base/LumError.h"

ProjTexMesh::TexCoord *ProjTexMesh::getTexCoord(int i)
{
    if (i >= 0 && i < int(texCoords.size()))
        return &texCoords[i];
    LumError(4, "ProjTexMesh::getTexCoord", "no valid index");
    return nullptr;
}

void ProjTexMesh::getTexCoordChain(int i, PtrArray<TexCoord> &chain)
{
    chain.clear();
    std::size_t stepsLeft = 2 * texCoords.size(); // more can only go round in a circle
    TexCoord *record = getTexCoord(i);
    for (; record && record->redirect >= 0 && stepsLeft > 0; --stepsLeft)
        record = getTexCoord(record->redirect);
    // A record is added before its successor is looked up, so an invalid next index ends the chain
    // behind it and skips the last test.
    for (; record && record->next >= 0 && stepsLeft > 0; --stepsLeft) {
        chain.append(record);
        record = getTexCoord(record->next);
    }
    if (record && m_vertexArray && m_vertexArray->getTexCoord(record->vertex).x != 0)
        chain.append(record);
}
