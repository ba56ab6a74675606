#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"

#include <QString>

/// The user's settings, with the values that hold before any file is read. Colours count from 0 to
/// 255 here.
struct Settings
{
    double startActX = 0, startActY = 0;
    int startDataSet = 0; ///< index of the 3D data set of the start camera
    P3D startEye, startCenter;
    V3D startUp;
    QString qmFile;

    bool mipmapping = false, trilinear = false; ///< of the 3D view
    bool useLowRes = false;
    bool showToolbar = false, useBigIcons = false;
    bool showCoords = false, showLevel = false, showHeight = false;
    bool map2DBilinear = false, map2DMipmapping = false, map2DTrilinear = false;
    bool map2DScaleBar = false;
    bool map2DLink3D = false; ///< the 2D view moves along with the 3D camera
    bool map2DGrid = false;
    int fieldOfView = 45; ///< degrees
    int pathWidth = 0;
    int vectorSettings = -1; ///< flags of the street and POI layers
    ColorRGBA pathColor1{0, 0, 0}, pathColor2{0, 0, 0}, pathColor3{0, 0, 0};
    ColorRGBA gridColor{1, 0, 0};
    int heightfieldQuality = 0; ///< 1 to 4
    int coordSystem = 0, coordSubsystem = 0;
    int scaleZ = 100; ///< height of the terrain in the 3D view, percent
    double heightScale() const { return scaleZ > 0 ? scaleZ / 100.0 : 0.001; }
    int smoothing = 100;

    int comPort = 0, baudRate = 0;
    int gpsUpdateInterval = 0, gpsMaxWaypoints = 0, gpsMaxTrackPoints = 0;

    bool surveyMap = false;
    bool showHeight2D = false; ///< height under the cursor of the 2D view
    QString projectDir, tourDir, importDir, exportDir;
    QString picViewer; ///< command of a picture viewer
    int language = 0;  ///< Windows language identifier, 1031 for German
    float gradientSpeed = 10, descentSpeed = 10, plainSpeed = 10; ///< of the tour time, km/h
    int textureCache = -1;
};
