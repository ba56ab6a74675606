#pragma once

#include "HalcyonGui/map/GUI_Vector.h"

#include <cstdint>
#include <vector>

/// The panel that chooses what the vector layer draws. Each check box stands for some bits of the
/// layer's display flags; every change goes to the layer and into the settings at once.
class WinVector : public GUI_Vector
{
    Q_OBJECT

public:
    explicit WinVector(QWidget *parent = nullptr);

    /// Shows the flags and hands them to the layer, bits without a box included. The settings stay.
    void setFlags(std::uint32_t flags);

public slots:
    void slotAllStreet() override { check(Streets, true); }
    void slotNoStreet() override { check(Streets, false); }
    void slotAllPOI() override { check(Pois, true); }
    void slotNoPOI() override { check(Pois, false); }
    void slotAllBorders() override { check(Borders, true); }
    void slotNoBorders() override { check(Borders, false); }
    void slotAll() override { check(Streets | Pois | Borders, true); }
    void slotNo() override { check(Streets | Pois | Borders, false); }
    void slotChanged() override;

private:
    enum Group { Streets = 1, Pois = 2, Borders = 4 };
    struct Box
    {
        QCheckBox *box;
        Group group;
        std::uint32_t bits;
    };

    void check(int groups, bool on);
    void apply(bool showsSimpleStreets);

    std::vector<Box> m_boxes;
    std::uint32_t m_lastFlags = ~0u; ///< last stored or handed in
};
