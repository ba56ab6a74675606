#pragma once

#include "HalcyonGui/exchange/Gui_Bundesland.h"
#include "HalcyonGui/exchange/SignGrid.h"

/// Asks in which region's grid the positions of a sign file are given, and converts them.
class WinBundesland : public Gui_Bundesland
{
    Q_OBJECT

public:
    using Gui_Bundesland::Gui_Bundesland;

    /// Of the region that is chosen now.
    SignGrid getGrid() const { return {combo_Land->currentIndex(), m_partX, m_partY}; }

public slots:
    bool slotGetBundesland() override { return exec() == Accepted; }
    void setPart(int x, int y);
    /// Tile coordinates to longitude and latitude; false, and both as they were, outside the zone
    /// of the region.
    bool Sign2Geo(double x, double y, double &l, double &b) const;
    bool Geo2Sign(double l, double b, double &x, double &y) const;

protected slots:
    void slot_ButtonOK() override { accept(); }
    void slot_ButtonCancel() override { reject(); }

private:
    int m_partX = 0, m_partY = 0;
};
