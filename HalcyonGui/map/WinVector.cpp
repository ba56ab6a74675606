/*
 * Translates between the check boxes of the panel and one word of display flags for the vector
 * layer. The table built in the constructor serves both ways: setFlags goes from flags to boxes,
 * apply from boxes to flags. Both remember the word in m_lastFlags and redraw through g_view2D,
 * which must exist by then; only apply writes the settings.
 */
#include "HalcyonGui/map/WinVector.h"

#include "core/ConfigManager.h"
#include "mapdata/features/FeatureManager.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

namespace {

constexpr std::uint32_t bit(int number)
{
    // The number must be below 32.
    return 1u << number;
}

/// They have no box: only the buttons for all streets switch them.
constexpr std::uint32_t simpleStreets = bit(18);

void showInLayer(std::uint32_t flags)
{
    FeatureManager::instance()->setFlags(flags);
    g_view2D->redraw();
}

} // namespace

WinVector::WinVector(QWidget *parent) : GUI_Vector(parent)
{
    m_boxes = {
        {checkHospital, Pois, bit(1)},
        {checkParks, Pois, bit(2)},
        {checkHubs, Pois, bit(3)},
        {checkDests, Pois, bit(4)},
        {checkShop, Pois, bit(5)},
        {checkRest, Pois, bit(6)},
        {checkEntert, Pois, bit(7)},
        {checkAuto, Pois, bit(8)},
        {checkFinancial, Pois, bit(9)},
        {checkBusiness, Pois, bit(10)},
        {checkCommunity, Pois, bit(11)},
        {checkEdu, Pois, bit(12)},
        {checkParking, Pois, bit(13)},
        {checkBorder, Pois, bit(14)},
        {checkNamed, Pois, bit(15)},
        {checkStrassen, Streets, bit(17)},
        {checkAutobahn, Streets, bit(20) | bit(21)},
        {checkBundes, Streets, bit(22)},
        {checkLand, Streets, bit(23) | bit(24) | bit(25)},
        {checkGLand, Borders, bit(26)},
        {checkGKreis, Borders, bit(27)},
        {checkCitys, Pois, bit(30)},
    };
}

void WinVector::setFlags(std::uint32_t flags)
{
    for (const Box &row : m_boxes)
        row.box->setChecked(flags & row.bits);
    m_lastFlags = flags;
    showInLayer(flags);
}

void WinVector::check(int groups, bool on)
{
    for (const Box &row : m_boxes) {
        if (row.group & groups)
            row.box->setChecked(on);
    }
    // The street buttons decide about the simple streets as well; other groups keep their last
    // state.
    if (groups & Streets)
        apply(on);
    else
        slotChanged();
}

void WinVector::slotChanged()
{
    apply(m_lastFlags & simpleStreets);
}

void WinVector::apply(bool showsSimpleStreets)
{
    std::uint32_t flags = showsSimpleStreets ? simpleStreets : 0;
    for (const Box &row : m_boxes) {
        if (row.box->isChecked())
            flags |= row.bits;
    }
    // Compared before m_lastFlags is overwritten. Its initial value has bit 0 set, which no box
    // yields, so a first apply always stores.
    if (flags != m_lastFlags)
        ConfigManager::instance()->setVectorSettings(int(flags));
    m_lastFlags = flags;
    showInLayer(flags);
}
