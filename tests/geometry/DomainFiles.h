#pragma once

#include <string>

/// A domain with all four kinds of curve: the rectangle from (0, 0) to (4, 3) with an arch of
/// height 1 on top, and a round hole of radius 0.5 at (2, 1.5).
inline const std::string archedDomainFile = R"(MESH 2D ascii
  MESHTYPE Domain2D
  curves 4
ParamLine2D
(0,0) (4,0)
Domain1D 0 1
PolygonalLine2D
Polygon2D
3
0  (4,0)
1  (4,1)
2  (4,3)
Domain1D 0 1
BSplineCurve2D
Degree 2
Rational 0
knots-size-values 8
  0  0  0  1  1  2  2  2
Polygon3D
5
0  (4,3,1)
1  (2,5,1)
2  (0,3,1)
3  (0,1.5,1)
4  (0,0,1)
Domain1D 0 2
Circle2D
(2,1.5) 0.5
Domain1D 6.28318530718 0
  ENDCURVES
  MESHELEMENTS 2
    0 1 2
    3
  ENDMESHELEMENTS
  BORDERELEMENTS 2
    2 1 0
    3
  ENDBORDER
  NEIGHBOURINFOS 2
    -1 1  -1 0  -1 2
    -2 0
  ENDNEIGHBOURINFOS
  BORDERNEIGHBOURINFOS 2
    0 1  0 0  0 2
    1 0
  ENDBORDER
ENDMESH
)";
constexpr double archedDomainArea = 12 + 8.0 / 3 - 3.14159265 / 4;

/// A domain inside one closed curve over [0, 1].
inline std::string domainFileWithin(const std::string &curve)
{
    return "MESH 2D ascii\nMESHTYPE Domain2D\nCURVES 1\n" + curve
           + "\nDomain1D 0 1\nENDCURVES\nMESHELEMENTS 1\n0\nENDMESHELEMENTS\nENDMESH\n";
}
