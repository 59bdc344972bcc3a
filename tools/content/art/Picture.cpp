/*
 * Stores a drawn sprite as one string, reads it back, and makes its index entry. Write puts one
 * line of JSON in front of the packed pixels, and Read splits the two at the first line break, so
 * both must agree on the fields.
 */
#include "content/art/Picture.h"

#include "base/Json.h"

#include <nlohmann/json.hpp>

namespace content {

std::string Picture::Write() const {
    base::Json json = {
        {"name", name}, {"source", source}, {"size", {width, height}}, {"trim", {left, top}}, {"place", place}};
    json["detail"] = detail;
    if (pivot) json["pivot"] = *pivot;
    if (border) json["border"] = *border;
    // An unindented dump has no raw line break, even if a name contains one, so the first one in
    // the string ends the JSON.
    return json.dump() + '\n' + WriteTexture(pixels, false);
}

Picture Picture::Read(const std::string& bytes) {
    const size_t end = bytes.find('\n');
    const auto json = base::Json::parse(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(end));
    Picture picture;
    picture.name = json.at("name");
    picture.source = json.at("source");
    picture.width = json.at("size")[0];
    picture.height = json.at("size")[1];
    picture.left = json.at("trim")[0];
    picture.top = json.at("trim")[1];
    picture.place = json.at("place");
    picture.detail = json.at("detail");
    if (json.contains("pivot")) picture.pivot = json["pivot"].get<std::array<double, 2>>();
    if (json.contains("border")) picture.border = json["border"].get<std::array<int, 4>>();
    picture.pixels = ReadTexture(std::string_view(bytes).substr(end + 1));
    return picture;
}

// The rect has the size of the trimmed pixels on the page, while the size is that of the whole
// drawing. Zero trims and places are left out, as are a missing pivot or border.
std::string Picture::Entry(const std::string& atlas, const std::string& page, int x, int y) const {
    base::Json json = {
        {"atlas", atlas}, {"page", page}, {"rect", {x, y, pixels.width, pixels.height}}, {"size", {width, height}}};
    if (left || top) json["trim"] = {left, top};
    if (place != std::array{0, 0}) json["place"] = place;
    if (pivot) json["pivot"] = *pivot;
    if (border) json["border"] = *border;
    return json.dump();
}

}  // namespace content
