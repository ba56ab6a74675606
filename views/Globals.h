#pragma once

class CoordGrid;
class DispOpenGL;
class JpegHeightMap;
class Path2D;
class ScaleInfo;
class Viewer2D;
class WAerolux;
class WPrintPath;
class WPrintPoster;
class WPrinter;
class WSunlight;

/// The views and what is drawn over them, one of each for the whole run. Null until start-up has
/// come that far; the comment names who sets them.
extern WAerolux *g_view3D;             ///< Win3D
extern DispOpenGL *g_display3D;        ///< Win3D
extern Viewer2D *g_view2D;             ///< Win2D
extern ScaleInfo *g_scaleInfo;         ///< main
extern CoordGrid *g_coordGrid;         ///< main
extern WSunlight *g_sunlight;          ///< WinHalcyon
extern Path2D *g_path2D;               ///< WinHalcyon
extern WPrinter *g_winPrinter;         ///< WinHalcyon
extern WPrintPath *g_winPrintPath;     ///< WinHalcyon
extern WPrintPoster *g_winPrintPoster; ///< WinHalcyon
extern JpegHeightMap *g_heightMap;     ///< exists from the start, main loads it

/// Set while an off-screen print job renders: the idle tick then does nothing.
extern bool printSuspended;
/// Set just before the event loop runs: the 3D view draws nothing before.
extern bool eventLoopRunning;
