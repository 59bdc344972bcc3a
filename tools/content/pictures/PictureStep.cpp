/*
 * Draws each SVG picture as a PNG, with its colours taken from the palette. Plan makes one task
 * for each picture and meanwhile collects the names of those that are shipped as well. A last task
 * writes these names as the manifest. Both the copies and the manifest use what ShippedName gives,
 * so they agree.
 */
#include "content/Files.h"
#include "content/Step.h"
#include "content/art/Svg.h"
#include "core/device/IServerPictures.h"
#include "core/text/StringHash.h"

#include <cairo.h>

namespace content {

namespace {

// What drawing has cut off because it is empty is put back, since nothing beside a PNG tells where it belongs.
std::string ToPng(const Picture& picture) {
    // A new image surface is wholly transparent, so the margins that are not written below stay
    // empty.
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height), cairo_surface_destroy);
    auto* whole = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()));
    for (int y = 0; y < picture.pixels.height; y++) {
        // Rows follow each other without a gap, for four bytes a pixel need no padding. With width
        // 100, top 10 and left 5, the first row begins at 1005.
        uint32_t* row = whole + (picture.top + y) * picture.width + picture.left;
        for (int x = 0; x < picture.pixels.width; x++) {
            const uint32_t colour = picture.pixels.Row(y)[x];
            // Alpha and green stay where they are, red and blue change places: 0xff0000ff becomes
            // 0xffff0000.
            row[x] = (colour & 0xff00ff00) | (colour >> 16 & 0xff) | (colour & 0xff) << 16;  // to 0xAARRGGBB
        }
    }
    // The pixels were written past cairo, which must be told so before it reads them.
    cairo_surface_mark_dirty(surface.get());
    std::string png;
    const auto append = [](void* out, const unsigned char* bytes, unsigned count) {
        static_cast<std::string*>(out)->append(reinterpret_cast<const char*>(bytes), count);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_write_to_png_stream(surface.get(), append, &png);
    return png;
}

// The sights' pictures also come with the game, under the names by which its image cache knows their addresses.
std::string ShippedName(const std::filesystem::path& picture) {
    // Expects the path below "pictures", with ".png" already in place, since the hash covers the
    // host and the whole path: a change in either gives another name.
    if (*picture.begin() != "sights") return "";
    const std::string address = std::string(Zelk::IServerPictures::Host) + picture.string();
    return "image" + std::to_string(Zelk::StringHash(address)) + ".zelkimg";
}

}  // namespace

// What the server hands out by address: content/pictures/NAME.svg becomes pictures/NAME.png, a pixel for each point.
class PictureStep : public Step {
public:
    std::string Name() const override { return "pictures"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        const auto palette = folders.content / "art" / "palette.json";
        std::vector<Task> tasks;
        std::string manifest;
        for (const auto& file : FilesBelow(folders.content / "pictures", ".svg")) {
            const std::string place = file.lexically_relative(folders.content).replace_extension(".png");
            const std::string shipped = ShippedName(std::filesystem::path(place).lexically_relative("pictures"));
            if (!shipped.empty()) manifest += shipped + "\n";
            const auto draw = [=](Output& output) {
                const std::string svg = Colour(ReadFile(file), ReadPalette(palette), file, output);
                // A picture with mistakes is neither drawn nor published.
                if (!output.Mistakes().empty()) return;
                const std::string png = ToPng(Draw(svg, {}, file));
                output.Publish(place, png);
                if (!shipped.empty()) output.Publish("Cached/" + shipped, png);
            };
            tasks.push_back({file.string(), {file, palette}, {}, {}, "", draw});
        }
        const auto list = [manifest](Output& output) { output.Publish("Cached/cache_manifest.txt", manifest); };
        // This task reads no file, so the names themselves go into it, and it differs as soon as
        // one of them does.
        if (!manifest.empty()) tasks.push_back({"shipped pictures", {}, {}, {}, manifest, list});
        return tasks;
    }
};

static const Register<PictureStep> pictures;

}  // namespace content
