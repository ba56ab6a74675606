/*
 * Defines the program-wide views and flags, all null or false at first except the height map,
 * which is created before main() runs.
 */
#include "views/Globals.h"

#include "views/JpegHeightMap.h"

WAerolux *g_view3D = nullptr;
DispOpenGL *g_display3D = nullptr;
Viewer2D *g_view2D = nullptr;
ScaleInfo *g_scaleInfo = nullptr;
CoordGrid *g_coordGrid = nullptr;
WSunlight *g_sunlight = nullptr;
Path2D *g_path2D = nullptr;
WPrinter *g_winPrinter = nullptr;
WPrintPath *g_winPrintPath = nullptr;
WPrintPoster *g_winPrintPoster = nullptr;
JpegHeightMap *g_heightMap = new JpegHeightMap;

bool printSuspended = false;
bool eventLoopRunning = false;
