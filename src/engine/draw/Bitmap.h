#pragma once

#include "engine/Math.h"

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

namespace engine {

// A picture in memory: four bytes a pixel (r, g, b, a), premultiplied, the lowest row first, as textures have it.
// Touches no graphics context, so decoding may run on any thread. What cannot be read throws a std::runtime_error that
// says why.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;
    // The picture at a half and a quarter of its size, for textures that are drawn small; may be empty. What lies less
    // than four pixels from a part of the picture can show at its edge then.
    std::vector<Bitmap> reduced;

    Bitmap() = default;
    Bitmap(int width, int height, Color fill = Transparent);

    // From the compiled form that the game's own pictures have (see Compile()), or from one that people have
    // (PictureFile.h); reduced pictures included. The bytes may come from anybody.
    static Bitmap Decode(std::span<const std::byte> bytes);
    static Bitmap Load(const std::filesystem::path& file);

    void Reduce();

    // The compiled form: "MTEX", version, width, height, raw size and packed size as 32-bit little-endian numbers,
    // then an LZ4 block of premultiplied pixels, the top row first.
    std::vector<std::byte> Compile() const;
    std::vector<std::byte> EncodePng() const;
    void SavePng(const std::filesystem::path& file) const;

    // Not premultiplied. x and y must lie inside.
    Color Get(int x, int y) const;
    void Set(int x, int y, const Color& color);
};

}  // namespace engine
