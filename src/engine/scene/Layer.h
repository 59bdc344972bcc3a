#pragma once

#include "base/Type.h"

#include <string>
#include <vector>

namespace engine {

// A named layer: each object is in one, and cameras choose which they see. "Default" is the first; there are 32 at
// most.
struct Layer {
    int number = 0;

    Layer() = default;
    explicit Layer(std::string_view name);
    const std::string& Name() const;
    uint32_t Bit() const { return 1u << number; }
    bool operator==(const Layer&) const = default;
};

// What is drawn over what, whatever the depth: at first "Default", then "Overlay". One that is
// named for the first time comes last.
struct SortingLayer {
    int number = 0;

    SortingLayer() = default;
    explicit SortingLayer(std::string_view name);
    const std::string& Name() const;
    auto operator<=>(const SortingLayer&) const = default;
};

}  // namespace engine

template <>
struct base::ValueText<engine::Layer> {
    static bool Read(std::string_view text, engine::Layer& layer);
    static std::string Write(const engine::Layer& layer) { return layer.Name(); }
};
template <>
struct base::ValueText<engine::SortingLayer> {
    static bool Read(std::string_view text, engine::SortingLayer& layer);
    static std::string Write(const engine::SortingLayer& layer) { return layer.Name(); }
};
