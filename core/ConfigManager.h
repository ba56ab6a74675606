#pragma once

#include "core/Settings.h"

#include <QCoreApplication>

class WindowSettings;
class XML_File;
struct LanguageEntry;

/// The settings of this run of the map program, their files, and the languages to choose from.
/// Everyone reads and writes the fields of Settings directly; the setters below also raise a flag.
/// GUI thread only.
class ConfigManager : public Settings
{
    Q_DECLARE_TR_FUNCTIONS(ConfigManager)

public:
    static ConfigManager *instance();

    /// The main window hooks its section in at start-up, and null when it goes.
    void setWindowSettings(WindowSettings *windows) { m_windows = windows; }

    /// False, after a message: the settings (or the file) are as before.
    bool load(const QString &fileName, bool withWindowSettings);
    bool save(const QString &fileName, bool withWindowSettings);
    bool loadUserSettings(bool withWindowSettings);
    bool saveUserSettings(bool withWindowSettings);
    bool loadDefaultSettings(bool withWindowSettings); ///< the ones shipped with the program

    /// These raise textureFilterChanged when the value is another one.
    void setMipmapping(bool on) { setFilter(mipmapping, on); }
    void setTrilinear(bool on) { setFilter(trilinear, on); }
    void setMap2DMipmapping(bool on) { setFilter(map2DMipmapping, on); }
    void setMap2DTrilinear(bool on) { setFilter(map2DTrilinear, on); }

    /// These raise isModified.
    void setMap2DScaleBar(bool on) { set(map2DScaleBar, on); }
    void setMap2DGrid(bool on) { set(map2DGrid, on); }
    void setVectorSettings(int flags) { set(vectorSettings, flags); }
    void setGradientSpeed(float kmh) { set(gradientSpeed, kmh); }
    void setDescentSpeed(float kmh) { set(descentSpeed, kmh); }
    void setPlainSpeed(float kmh) { set(plainSpeed, kmh); }

    bool isModified = false;           ///< since the last load or save
    bool textureFilterChanged = false; ///< the 2D view clears it once it has reloaded its textures

    /// The languages of the installation; none without one.
    int getTranslationCount() const;
    const LanguageEntry *getLanguage(int index) const; ///< null outside the list
    void setLanguage(int index);
    int getLanguageIndex() const;    ///< -1 when the chosen one is not installed
    QString getLanguageCode() const; ///< "de"; null when the chosen one is not installed

private:
    ConfigManager() = default;

    void readSettings(XML_File &section);
    void writeSettings(XML_File &section) const;

    void setFilter(bool &field, bool on);
    template <typename T>
    void set(T &field, T value)
    {
        field = value;
        isModified = true;
    }

    WindowSettings *m_windows = nullptr;
};
