#pragma once

#include <QString>

/// Fills the two folders of the training module, whose names end with "/", and makes them when they
/// are not there. The data folder gets a simulated device of each kind unless it lists devices
/// already; an empty name leaves that out.
bool writeTrainingFolder(const QString &installDir, const QString &dataDir);

/// Of the install folder's files, only the stand-in driver library and its list of models.
bool writeStandInDriver(const QString &installDir);
