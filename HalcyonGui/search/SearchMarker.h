#pragma once

#include "base/algebra/Vector.h"

#include <memory>

class POI;

/// The sign in both views that shows the last result of the search. It is no part of the project.
/// Must not outlive the views.
class SearchMarker
{
public:
    SearchMarker();
    ~SearchMarker();

    void moveTo(const P2D &place); ///< longitude and latitude
    void setVisible(bool on);

private:
    std::unique_ptr<POI> m_sign;
};
