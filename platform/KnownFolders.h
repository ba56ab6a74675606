#pragma once

#include <QString>

/// Folders that the system names, absolute and with "/" at the end. They are made when they are
/// missing. One that can't be made has its path all the same: what is written there fails and can
/// name it, and never lands in the working folder. An environment variable points each elsewhere.

QString commonDataFolder(); ///< data of programs: AEROLUX_DATA, else ~/.local/share
QString documentsFolder();  ///< the user's documents: AEROLUX_DOCUMENTS, else ~/Documents
QString temporaryFolder();  ///< AEROLUX_TEMP, else the system's
