#pragma once

class XML_File;

/// The part of the settings file that belongs to the windows. The main window implements it.
class WindowSettings
{
public:
    virtual void writeWindowSettings(XML_File &section) = 0;
    virtual bool readWindowSettings(XML_File &section) = 0;

protected:
    ~WindowSettings() = default;
};
