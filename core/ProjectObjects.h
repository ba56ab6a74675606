#pragma once

class XML_File;

/// What a project holds besides its name and description: the registry of the map objects, as the
/// project file sees it.
class ProjectObjects
{
public:
    virtual int getObjectCount() const = 0;
    virtual bool isModified() const = 0;
    /// False also marks every object unchanged.
    virtual void setModified(bool isModified) = 0;
    virtual void removeAll() = 0;
    /// Removes and deletes the last objects: what a failed load() left behind.
    virtual void removeLastObjects(int count) = 0;

    virtual bool save(XML_File &content) = 0;
    /// Adds the objects of the file behind those that are there. False: some may have been added.
    virtual bool load(XML_File &content) = 0;

protected:
    ~ProjectObjects() = default;
};
