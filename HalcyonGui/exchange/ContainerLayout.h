#pragma once

/// What packing and unpacking a project container agree on. Keys are Latin-1.
namespace ContainerLayout {

/// The entry that lists the keys of all others, the project's first. A NUL ends it.
constexpr char namesKey[] = "///names.txt";
constexpr char nameSeparator = '|';
constexpr int largestList = 4'000'000; ///< bytes of that entry
/// Behind the container's name, it makes the name of the folder for the files.
constexpr char dataSuffix[] = ".data";
constexpr int sizeLimit = 1 << 29; ///< bytes of an entry

} // namespace ContainerLayout
