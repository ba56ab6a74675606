/*
 * Puts one sign into the render queues of both views when constructed and takes it out again when
 * destroyed; in between, the sign is only moved, shown or hidden.
 */
#include "HalcyonGui/search/SearchMarker.h"

#include "geoobjects/model/POI.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

SearchMarker::SearchMarker() : m_sign(std::make_unique<POI>(POI::Picture2D, POI::Picture3D))
{
    m_sign->addToRenderQueues(g_view2D->getRenderQueue(), g_view3D->getRenderQueue());
    m_sign->setPictureFile(Which::Only2D, "select.tif");
    m_sign->setPictureFile(Which::Only3D, "pfeil.tif");
    m_sign->setBorderType(Which::Both, 0);
    m_sign->set3DArrowType(0);
    m_sign->setDistance(Which::Only3D, 10);
}

SearchMarker::~SearchMarker()
{
    m_sign->removeFromRenderQueues();
}

void SearchMarker::moveTo(const P2D &place)
{
    m_sign->setWgs84Position(place);
}

// Redraws both views itself; moveTo has no such call, so move first.
void SearchMarker::setVisible(bool on)
{
    m_sign->setVisible(on);
    g_view3D->redraw();
    g_view2D->redraw();
}
