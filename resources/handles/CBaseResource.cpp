/*
 * Sets the common fields of a resource back and ranks resources by importance.
 */
#include "resources/handles/CBaseResource.h"

#include <cstdio>
#include <tuple>

void CBaseResource::init()
{
    CBaseObject::init();
    priority = 1;
    age = 0;
    ownerTag = 0;
    lastAccess = 0;
    loadTime = 0;
}

bool CBaseResource::lessThan(CBaseResource &other)
{
    const auto order = [](CBaseResource &r) {
        // The first difference decides: priority 1 comes before priority 2 however recent its
        // access, and size counts only when the other two are equal.
        return std::make_tuple(r.priority.load(), r.lastAccess.load(), r.sizeInBytes());
    };
    return order(*this) < order(other);
}

std::string CBaseResource::dump()
{
    char text[80];
    snprintf(text, sizeof text, "CBaseResource %p type %d", static_cast<void *>(this),
             int(getType()));
    return text;
}
