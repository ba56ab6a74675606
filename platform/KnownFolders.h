#pragma once

#include <QString>

/// Folders that the system names. Each exists when it is returned, and ends with "/"; the text is
/// empty when it can't be made. An environment variable points each of them elsewhere.

QString commonDataFolder(); ///< data of programs: AEROLUX_DATA, else ~/.local/share
QString documentsFolder();  ///< the user's documents: AEROLUX_DOCUMENTS, else ~/Documents
QString temporaryFolder();  ///< AEROLUX_TEMP, else the system's
