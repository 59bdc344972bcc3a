/*
 * Packs distance fields row by row into square textures and opens a new page when the last one has
 * no room; earlier pages are not tried again. Each page begins with a filled block, which Solid()
 * points into. Add() and Solid() both go through Window() first, so pages of an earlier window are
 * dropped before anything is placed.
 */
#include "engine/text/GlyphAtlas.h"

#include "engine/draw/Graphics.h"

namespace engine {

namespace {

constexpr int SolidSide = 8;

}  // namespace

GlyphAtlas& GlyphAtlas::Instance() {
    static auto* atlas = new GlyphAtlas;
    return *atlas;
}

unsigned GlyphAtlas::Window() {
    if (_window != CurrentWindow()) {
        _window = CurrentWindow();
        _pages.clear();
    }
    return _window;
}

GlyphAtlas::Place GlyphAtlas::Add(const DistanceField& field) {
    Window();
    // A field too wide for the rest of the row is judged by the row it would open: at x = 1000 a
    // width of 40 reaches 1040, beyond 1024, so its height counts from below the current row.
    const auto fits = [&](const Page& page) {
        return page.x + field.width <= Side ? page.y + std::max(page.rowHeight, field.height) <= Side
                                            : page.y + page.rowHeight + field.height <= Side;
    };
    if (_pages.empty() || !fits(_pages.back())) {
        Page page{std::make_shared<Texture>(Side, Side, Texture::Format::Single, false), SolidSide, 0, SolidSide};
        const std::vector<std::uint8_t> solid(SolidSide * SolidSide, 255);
        page.texture->Upload(0, 0, SolidSide, SolidSide, solid.data());
        _pages.push_back(std::move(page));
    }
    Page& page = _pages.back();
    if (page.x + field.width > Side) {
        page.y += page.rowHeight;
        page.x = page.rowHeight = 0;
    }
    page.texture->Upload(page.x, page.y, field.width, field.height, field.pixels.data());
    const Rect uv{float(page.x) / Side, float(page.y) / Side, float(field.width) / Side, float(field.height) / Side};
    page.x += field.width;
    page.rowHeight = std::max(page.rowHeight, field.height);
    return {page.texture, uv};
}

GlyphAtlas::Place GlyphAtlas::Solid() {
    Window();
    if (_pages.empty()) Add({1, 1, {0}});
    constexpr float middle = float(SolidSide) / 2 / Side;
    return {_pages.back().texture, {middle, middle, 0, 0}};
}

}  // namespace engine
