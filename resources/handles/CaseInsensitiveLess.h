#pragma once

#include <string>
#include <strings.h>

/// The order of file names that are the same in any letter case.
struct CaseInsensitiveLess
{
    bool operator()(const std::string &a, const std::string &b) const
    {
        return strcasecmp(a.c_str(), b.c_str()) < 0;
    }
};
