/*
 * Tells the asset store how sprites, pages, atlases, fonts and materials are made from their index
 * entries. Each loader works in two steps: the function itself prepares, and the Finish that it
 * returns makes the value. Only LoadPage does its reading in the first step; the others leave
 * everything to the second, where sprites, fonts and materials also ask for the assets they name.
 * Make binds a loader and an optional placeholder into a kind, and the definitions at the end
 * attach the kinds to their types. MeasureSprite works from the index alone, so sizes are known
 * without any texture.
 */
#include "engine/assets/Kinds.h"

#include "engine/assets/AssetStore.h"
#include "engine/assets/Backdrops.h"
#include "engine/assets/LatePictures.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Uploads.h"
#include "engine/scene/Screen.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>

namespace engine {

using base::Json;
using Value = AssetKind::Value;
using Finish = AssetKind::Finish;

namespace {

template <size_t N>
std::array<float, N> Numbers(const Json& details, const char* field) {
    std::array<float, N> numbers{};
    auto found = details.find(field);
    // A missing field gives zeros. One that is there but has fewer than N numbers throws.
    if (found == details.end()) return numbers;
    for (size_t i = 0; i < N; i++) numbers[i] = found->at(i).template get<float>();
    return numbers;
}

// Without a window there is nothing to draw on: sprites then have sizes but no texture.
Finish LoadPage(const AssetEntry& entry) {
    if (CurrentWindow() == 0) {
        return [] { return Value(); };
    }
    Bitmap bitmap = Bitmap::Load(entry.file);
    // A backdrop is drawn about as large as it is made, so only a small window has use for its reduced pictures.
    const float scale = entry.details.value("scale", 1.0f);
    // With a scale of 2 the reduced pictures are dropped once a point has more than 1.4 pixels,
    // and kept in a smaller window.
    if (Backdrops::Is(entry.name, entry.details) && Screen::PixelsPerPoint() > 0.7f * scale) bitmap.reduced.clear();
    return Uploads::Begin(std::move(bitmap));
}

Finish LoadSprite(const AssetEntry& entry) {
    return [name = entry.name]() -> Value {
        // The sizes are complete before the texture is asked for, so a layout need not wait for
        // the page.
        auto sprite = std::make_shared<Sprite>(MeasureSprite(name).value());
        LatePictures::GiveTexture(sprite, Assets::Details("sprite", name)->at("page"));
        return sprite;
    };
}

// Of a size that does not break a layout.
Value MissingSprite(const std::string&) {
    auto sprite = std::make_shared<Sprite>();
    sprite->size = {64, 64};
    sprite->trim = {0, 0, 64, 64};
    if (CurrentWindow() != 0) store::Chequer(*sprite);
    sprite->name = "missing";
    return sprite;
}

// {"look": "Glow", "_Glow": 0.5, "_GlowColor": "#ffee00", "_MaskTex": "name of a page"}
Finish LoadMaterial(const AssetEntry& entry) {
    // The details are held by reference, here and in the loaders below, so the index entry must
    // outlive the Finish.
    return [name = entry.name, &details = entry.details]() -> Value {
        auto material = std::make_shared<Material>(name, details.value("look", "Plain"));
        for (const auto& [field, value] : details.items()) {
            if (field == "look") continue;
            if (value.is_number()) {
                material->Set(field, value.get<float>());
            } else if (value.is_array()) {
                auto numbers = Numbers<4>(details, field.c_str());
                // All four numbers are needed; a shorter array throws in Numbers.
                material->Set(field, Vec4{numbers[0], numbers[1], numbers[2], numbers[3]});
            } else if (auto color = Color::Parse(value.get<std::string>())) {
                material->Set(field, *color);
            } else {
                // A string is tried as a colour first, so only one that does not parse as a colour
                // is taken for the name of a page.
                material->Set(field, Asset<Texture>(value.get<std::string>()).Share());
            }
        }
        return material;
    };
}

Finish LoadFont(const AssetEntry& entry) {
    return [file = entry.file, &details = entry.details]() -> Value {
        // An entry without a file must name one of the system's fonts instead, or this throws.
        auto font = Font::Load(file.empty() ? details.at("system").get<std::filesystem::path>() : file,
                               details.value("face", 0));
        std::vector<std::shared_ptr<Font>> fallbacks;
        for (const auto& name : details.value("fallback", std::vector<std::string>())) {
            // A fallback that gives no font is left out, and the others keep their order.
            if (auto fallback = Asset<Font>(name).Share()) fallbacks.push_back(fallback);
        }
        font->SetFallbacks(std::move(fallbacks));
        return font;
    };
}

Finish LoadAtlas(const AssetEntry& entry) {
    return [&details = entry.details]() -> Value {
        auto atlas = std::make_shared<Atlas>();
        atlas->sprites = details.at("sprites").get<std::vector<std::string>>();
        std::ranges::sort(atlas->sprites);
        return atlas;
    };
}

AssetKind Make(const char* name, Finish (*load)(const AssetEntry&),
               Value (*placeholder)(const std::string&) = nullptr) {
    AssetKind kind;
    kind.name = name;
    kind.load = load;
    kind.placeholder = placeholder;
    return kind;
}

AssetKind MaterialKind() {
    auto kind = Make("material", LoadMaterial,
                     [](const std::string& name) -> Value { return std::make_shared<Material>(name); });
    kind.within = "materials";
    return kind;
}

}  // namespace

// Loud enough to be seen.
void store::Chequer(Sprite& sprite) {
    Bitmap bitmap(64, 64, {1, 0, 1, 1});
    for (int i = 0; i < 64 * 64; i++) {
        // Squares of 16 pixels. A row adds 4 to i / 16, which is even, so that term is odd or even
        // by column alone, and the second counts rows of squares. At x 20, y 3, i is 212 and 13 +
        // 0 is odd: dark. At x 20, y 20, i is 1300 and 81 + 1 is even: bright.
        if ((i / 16 + i / 64 / 16) % 2) bitmap.Set(i % 64, i / 64, {0.2f, 0, 0.2f, 1});
    }
    sprite.texture = std::make_shared<Texture>(std::move(bitmap));
    sprite.rect = {0, 0, 64, 64};
}

// The index counts pixels of the page from its upper left; sprites count points from the lower left.
std::optional<Sprite> MeasureSprite(std::string_view name) {
    // An unknown sprite gives nothing, but a known one whose page is unknown throws, as the index
    // then contradicts itself.
    const Json* details = Assets::Details("sprite", name);
    if (!details) return {};
    const std::string page = details->at("page");
    const Json* pageDetails = Assets::Details("page", page);
    if (!pageDetails) throw base::BadData(fmt::format("the sprite '{}' lies on '{}', which is missing", name, page));
    float scale = pageDetails->value("scale", 1.0f);
    auto pageSize = Numbers<2>(*pageDetails, "size");
    auto rect = Numbers<4>(*details, "rect"), border = Numbers<4>(*details, "border");
    auto size = Numbers<2>(*details, "size"), trim = Numbers<2>(*details, "trim"),
         place = Numbers<2>(*details, "place");
    Sprite sprite;
    sprite.name = name;
    // Stays in pixels, as it addresses the page. On a page 1024 high, a picture 50 high that
    // starts 100 from the top begins 874 from the bottom.
    sprite.rect = {rect[0], pageSize[1] - rect[1] - rect[3], rect[2], rect[3]};
    sprite.size = Vec2{size[0], size[1]} / scale;
    // The same turn within the untrimmed picture, then in points: 200 high, 30 cut off at the top
    // and 150 left gives 20 pixels below, or 10 points at a scale of 2.
    sprite.trim = {trim[0] / scale, (size[1] - trim[1] - rect[3]) / scale, rect[2] / scale, rect[3] / scale};
    // Numbers would turn a missing pivot into the corner 0, 0, so the Sprite's own default is kept
    // instead.
    if (details->contains("pivot")) {
        auto pivot = Numbers<2>(*details, "pivot");
        sprite.pivot = {pivot[0], pivot[1]};
    }
    sprite.border = {border[0] / scale, border[1] / scale, border[2] / scale, border[3] / scale};
    sprite.place = Vec2{place[0], place[1]} / scale;
    return sprite;
}

Asset<Sprite> Atlas::Find(std::string_view name) const {
    // A name that is not in this atlas gives an empty handle, even if another atlas has such a
    // sprite.
    return std::find(sprites.begin(), sprites.end(), name) == sprites.end() ? Asset<Sprite>() : Asset<Sprite>(name);
}

}  // namespace engine

// Of these kinds only sprites and materials bring a placeholder; pages, atlases and fonts have
// none.
DEFINE_ASSET_KIND(engine::Sprite, engine::Make("sprite", engine::LoadSprite, engine::MissingSprite))
DEFINE_ASSET_KIND(engine::Texture, engine::Make("page", engine::LoadPage))
DEFINE_ASSET_KIND(engine::Atlas, engine::Make("atlas", engine::LoadAtlas))
DEFINE_ASSET_KIND(engine::Font, engine::Make("font", engine::LoadFont))
DEFINE_ASSET_KIND(engine::Material, engine::MaterialKind())
