#pragma once

#include <map>
#include <string>
#include <vector>

/// A file of "[section]" and "key = value" lines, read at once and asked one section at a time.
/// Texts are bytes as they stand in the file. A file that can't be read has no sections.
class IniFile
{
public:
    explicit IniFile(const char *fileName);
    IniFile(const IniFile &) = delete;
    IniFile &operator=(const IniFile &) = delete;

    std::vector<std::string> getSectionNames() const; ///< in byte order
    /// Chooses the section that the questions below are about; at first it is the first one.
    void setSection(const std::string &name);

    /// A missing or empty value is the default.
    std::string getString(const std::string &key, const std::string &defaultValue) const;
    /// The number that the value begins with, 0 when it begins with none.
    double getDouble(const std::string &key, double defaultValue) const;

private:
    using Keys = std::map<std::string, std::string>;

    std::map<std::string, Keys> m_sections;
    Keys *m_current = nullptr;
};
