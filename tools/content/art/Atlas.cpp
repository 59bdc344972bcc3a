#include "content/art/Atlas.h"

#include "content/art/Picture.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace content {

namespace {

constexpr int largest = 2048;
// Around each picture. Drawn small, it comes from a page of a quarter of the size, where one pixel stands for four.
constexpr int gap = 4;

void AddPage(const std::string& atlas, const std::string& page, const Pixels& pixels, double scale, Output& output) {
    const std::string file = "art/" + page + ".tex";
    output.Publish(file, WriteTexture(pixels, true));
    output.Add("page", page,
               fmt::format(R"({{"file":"{}","size":[{},{}],"scale":{},"atlas":"{}"}})", file, pixels.width,
                           pixels.height, scale, atlas),
               file);
}

// The edge pixels are repeated into the gap, so that smoothing at the edge does not mix in the neighbour.
void Paste(const Pixels& from, Pixels& to, int left, int top) {
    for (int y = -gap; y < from.height + gap; ++y) {
        const uint32_t* row = from.Row(std::clamp(y, 0, from.height - 1));
        uint32_t* target = to.Row(top + y) + left;
        std::copy_n(row, from.width, target);
        std::fill_n(target - gap, gap, row[0]);
        std::fill_n(target + from.width, gap, row[from.width - 1]);
    }
}

// Puts as many as fit on a page and takes them from the list.
std::vector<stbrp_rect> FillPage(std::vector<stbrp_rect>& rects) {
    double area = 0;
    int width = 64;
    for (const stbrp_rect& rect : rects) {
        area += double(rect.w) * rect.h;
        width = std::max(width, int(rect.w));
    }
    // Roughly square, and wide enough for the widest.
    width = std::clamp(int(std::sqrt(area * 1.05)), width, largest);
    std::vector<stbrp_node> nodes(width);
    stbrp_context context;
    stbrp_init_target(&context, width, largest, nodes.data(), width);
    stbrp_pack_rects(&context, rects.data(), static_cast<int>(rects.size()));
    const auto rest =
        std::stable_partition(rects.begin(), rects.end(), [](const auto& rect) { return rect.was_packed; });
    std::vector<stbrp_rect> page(rects.begin(), rest);
    rects.erase(rects.begin(), rest);
    return page;
}

}  // namespace

void MakeAtlas(const std::string& name, const std::vector<std::string>& parts, double scale, Output& output) {
    std::vector<Picture> pictures;
    std::vector<stbrp_rect> rects;
    for (const std::string& part : parts) {
        Picture picture = Picture::Read(output.Part(part));
        if (picture.IsAlone()) continue;  // has its page already
        rects.push_back(
            {int(pictures.size()), picture.pixels.width + 2 * gap, picture.pixels.height + 2 * gap, 0, 0, 0});
        pictures.push_back(std::move(picture));
    }
    for (int number = 0; !rects.empty(); ++number) {
        const std::vector<stbrp_rect> placed = FillPage(rects);
        const std::string page = fmt::format("{}-{}", name, number);
        int width = 0, height = 0;
        for (const stbrp_rect& rect : placed) {
            width = std::max(width, int(rect.x + rect.w));
            height = std::max(height, int(rect.y + rect.h));
        }
        Pixels pixels(width, height);
        for (const stbrp_rect& rect : placed) {
            const Picture& picture = pictures[rect.id];
            Paste(picture.pixels, pixels, rect.x + gap, rect.y + gap);
            output.Add("sprite", picture.name, picture.Entry(name, page, rect.x + gap, rect.y + gap), picture.source);
        }
        AddPage(name, page, pixels, scale, output);
    }
}

void MakeLonePage(const std::string& atlas, const Picture& picture, double scale, Output& output) {
    AddPage(atlas, picture.name, picture.pixels, scale * picture.detail, output);
    output.Add("sprite", picture.name, picture.Entry(atlas, picture.name, 0, 0), picture.source);
}

}  // namespace content
