#pragma once

#include <QString>

/// The file for a help entry of the edition: the entry itself, or "ENTRY_de.chm" where there are
/// languages to choose from.
QString localizedHelpFile(const QString &entry);

/// Opens a help file in a viewer for compiled help. Where the file or a viewer is missing, the web
/// page of the same name (".html") serves. When nothing can be shown the user is told.
void showHelp(const QString &file);
