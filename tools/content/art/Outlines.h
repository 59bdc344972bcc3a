#pragma once

#include <filesystem>
#include <string>

namespace content {

// All rings of a TopoJSON file of the earth as the data of an SVG path: x is the longitude, y the latitude southwards.
// Specks of land that no player could see are left out.
std::string OutlinesAsPath(const std::filesystem::path& topology);

}  // namespace content
