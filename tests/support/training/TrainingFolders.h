#pragma once

#include "training/plugin/ModuleFiles.h"

#include <QFile>
#include <QTemporaryDir>

/// Points the module to temporary folders, which are empty at first.
struct TrainingFolders
{
    TrainingFolders()
    {
        QFile values(root.filePath("install-values"));
        values.open(QIODevice::WriteOnly);
        values.write(
            QByteArrayList{ModuleFiles::installKey, ModuleFiles::installValue, install.toUtf8()}
                .join('\t'));
        qputenv("AEROLUX_INSTALL_VALUES", values.fileName().toUtf8());
        qputenv("AEROLUX_DATA", root.filePath("data").toUtf8());
        qputenv("AEROLUX_DOCUMENTS", root.filePath("documents").toUtf8());
    }

    QTemporaryDir root;
    QString install = root.filePath("install/");
    QString data = root.filePath("data/VELMONT/TrailMotion/");
};
