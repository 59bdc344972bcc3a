/*
 * Turns layer and sorting layer names into numbers and back. Each kind has one list of names for
 * the whole program, and a name's place in it is its number. A name met for the first time is
 * appended, so reading a value from text can also lengthen the list.
 */
#include "engine/scene/Layer.h"

#include "base/Error.h"

#include <algorithm>

namespace engine {

namespace {

std::vector<std::string> layers{"Default"}, sortingLayers{"Default", "Overlay"};

int Number(std::vector<std::string>& names, std::string_view name) {
    auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) found = names.insert(found, std::string(name));
    return int(found - names.begin());
}

}  // namespace

Layer::Layer(std::string_view name) : number(Number(layers, name)) {
    // Number() has appended the new name by now, so it is taken off again before the throw. Number
    // 31 is the last that Bit() can shift into 32 bits.
    if (number < 32) return;
    layers.pop_back();
    throw base::BadCall("there are 32 layers already; no room for " + std::string(name));
}

const std::string& Layer::Name() const { return layers.at(size_t(number)); }

SortingLayer::SortingLayer(std::string_view name) : number(Number(sortingLayers, name)) {}

const std::string& SortingLayer::Name() const { return sortingLayers.at(size_t(number)); }

}  // namespace engine

bool base::ValueText<engine::Layer>::Read(std::string_view text, engine::Layer& layer) {
    layer = engine::Layer(text);
    return true;
}

bool base::ValueText<engine::SortingLayer>::Read(std::string_view text, engine::SortingLayer& layer) {
    layer = engine::SortingLayer(text);
    return true;
}
