/*
 * Parses a whole text file into a map of sections, each a map of keys to values, while the
 * constructor runs; the questions then need no file. They look in the section that m_current
 * points to, which the constructor sets to the first in byte order and setSection() moves.
 */
#include "core/IniFile.h"

#include "base/NumberText.h"
#include "platform/Paths.h"

#include <algorithm>
#include <memory>

static std::string trimmed(const std::string &text)
{
    const char *blanks = " \t\n";
    const std::size_t begin = text.find_first_not_of(blanks);
    if (begin == std::string::npos)
        return {};
    return text.substr(begin, text.find_last_not_of(blanks) + 1 - begin);
}

IniFile::IniFile(const char *fileName)
{
    const std::unique_ptr<FILE, int (*)(FILE *)> file(openFile(fileName, "rb"), std::fclose);
    std::string line, section;
    while (file && readTextLine(file.get(), line)) {
        if (line.empty() || line[0] == ';')
            continue;
        if (line[0] == '[') {
            // "[GPS]" has 5 characters, so 3 are taken from index 1: "GPS". The max() keeps a lone
            // "[" from going below zero; it gives the section "".
            section = trimmed(line.substr(1, std::max<std::size_t>(line.size(), 2) - 2));
            // A heading that comes again drops the keys read under it before.
            m_sections[section].clear();
            continue;
        }
        // Without an equals sign the whole line is a key with an empty value. Lines before the
        // first heading go to the section "".
        const std::size_t equals = std::min(line.find('='), line.size());
        m_sections[section][trimmed(line.substr(0, equals))] =
            equals < line.size() ? trimmed(line.substr(equals + 1)) : "";
    }
    // Sections in a std::map keep their address when others are added, so the pointer stays valid;
    // it is not null even for an empty file.
    m_current = m_sections.empty() ? &m_sections[""] : &m_sections.begin()->second;
}

std::vector<std::string> IniFile::getSectionNames() const
{
    std::vector<std::string> names;
    for (const auto &section : m_sections)
        names.push_back(section.first);
    return names;
}

void IniFile::setSection(const std::string &name)
{
    // An unknown name adds an empty section, in which every question gets its default.
    m_current = &m_sections[name];
}

std::string IniFile::getString(const std::string &key, const std::string &defaultValue) const
{
    const auto found = m_current->find(key);
    return found == m_current->end() || found->second.empty() ? defaultValue : found->second;
}

double IniFile::getDouble(const std::string &key, double defaultValue) const
{
    const std::string value = getString(key, "");
    return value.empty() ? defaultValue : parseDouble(value);
}
