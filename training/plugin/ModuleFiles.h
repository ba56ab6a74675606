#pragma once

/// The names of the module's files and folders, and the folder of ApplicationProxy they lie in.
namespace ModuleFiles {

constexpr char settings[] = "velmont.xml";             ///< data folder
constexpr char userDatabase[] = "VelmontUsers.db";     ///< data folder, or the one of the settings
constexpr char userCourses[] = "UserCourses/";         ///< likewise
constexpr char phrases[] = "voice.xml";                ///< install folder
constexpr char simulatedDevices[] = "VelmontDemo.xml"; ///< data folder
constexpr char driverDevices[] = "VelmontDevices.ini"; ///< data folder; the driver's own
constexpr char deviceModels[] = "Velmont.krl"; ///< data folder, else install folder; likewise
constexpr char standardCourses[] = "Courses/"; ///< install folder

/// The install value that names the install folder.
constexpr char installKey[] = "SOFTWARE\\Orbiscape\\VELMONT\\TrailMotion\\Aerolux\\2.0";
constexpr char installValue[] = "INSTDIR";

} // namespace ModuleFiles
