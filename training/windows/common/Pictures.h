#pragma once

#include <QIcon>
#include <QString>

/// One of the module's pictures: "ergometer" is training/pictures/ergometer.svg.
QIcon trainingIcon(const QString &name);
