/*
 * Two function objects with matching calls, one filling variables from an XML file and one storing
 * them there. The type of the variable picks the overload and with it the XML call, so a field's
 * type in the header struct also decides how it is stored.
 */
#pragma once

#include "core/XML_File.h"

#include <string>

/// The header files of tiled pictures and heights: one list of fields, gone through by either of
/// these, serves reading and writing.

struct HeaderFieldReader
{
    // Only a reference: the file must be open and outlive this object.
    XML_File &xml;

    void operator()(const char *name, int &value) const { value = xml.readInt(name); }
    void operator()(const char *name, double &value) const { value = xml.readDouble(name); }
    void operator()(const char *name, P2D &value) const { value = xml.readP2D(name); }
    void operator()(const char *name, P3D &value) const { value = xml.readP3D(name); }
    void operator()(const char *name, std::string &value) const
    {
        value = xml.readString(name).toStdString();
    }
};

struct HeaderFieldWriter
{
    XML_File &xml;

    // Values and const references accept the same variables the reader fills, so one template
    // compiles with both.
    void operator()(const char *name, int value) const { xml.writeInt(name, value); }
    void operator()(const char *name, double value) const { xml.writeDouble(name, value); }
    void operator()(const char *name, const P2D &value) const { xml.writeP2D(name, value); }
    void operator()(const char *name, const P3D &value) const { xml.writeP3D(name, value); }
    void operator()(const char *name, const std::string &value) const
    {
        xml.writeString(name, QString::fromStdString(value));
    }
};
