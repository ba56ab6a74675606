#pragma once

/// A mesh file holds, for each of its meshes, a header of text lines, the vertices, the elements
/// with their neighbours, and the line "ENDMESH". Vertices and elements are either text or 32-bit
/// words.
struct MeshFile
{
    enum Format { Ascii = 0, Binary = 1 };

    /// What reading comes to. Every failure has been reported through LumError.
    enum Result {
        Ok = 0,
        BadMagic = 1,
        WrongVersion = 2,
        EndOfFile = 4,
        OutOfMemory = 8,
        NotOpened = 16,
        TypeMissing = 32,
        KeywordMissing = 64,
        BadStructure = 256,
    };
};
