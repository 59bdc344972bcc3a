/*
 * Prepares SVG text and draws it into a Picture. Colour works on the text alone: it fills in the
 * palette's colours and then checks the references in the result, reporting mistakes without
 * stopping. Draw opens the text with librsvg, works out the scale in pixels a point, reads the
 * data- attributes of the root element, renders with cairo and trims the empty edges. Unlike
 * Colour, it throws a Mistake when a drawing cannot be used.
 */
#include "content/art/Svg.h"

#include "base/Json.h"
#include "content/Files.h"

#include <librsvg/rsvg.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>
#include <set>
#include <sstream>

namespace content {

namespace {

constexpr int largestPicture = 4096;  // pixels; phones take no larger textures

// Calls back with each text between `before` and the first of `ends` after it, and where it stands.
template <class F>
void ForEach(std::string_view text, std::string_view before, const char* ends, F found) {
    // The search goes on from the start of the found text, not its end. A text that is never
    // closed ends the whole walk.
    for (size_t at = text.find(before); at != text.npos; at = text.find(before, at)) {
        at += before.size();
        const size_t end = text.find_first_of(ends, at);
        if (end == text.npos) return;
        found(text.substr(at, end - at), at);
    }
}

// The drawing library draws nothing where a reference leads nowhere, so that is found here.
void CheckReferences(std::string_view svg, const std::filesystem::path& file, Output& output) {
    // The views point into the SVG text, which outlives this set. The ids are gathered before a
    // reference is checked, since a reference may come before its target.
    std::set<std::string_view> ids;
    const auto add = [&](std::string_view id, size_t) { ids.insert(id); };
    // The space or line break in front keeps out attributes that merely end in these letters, such
    // as data-grid.
    ForEach(svg, " id=\"", "\"", add);
    ForEach(svg, "\nid=\"", "\"", add);
    ForEach(svg, " id='", "'", add);
    const auto check = [&](std::string_view target, size_t at) {
        // Embedded data is part of the picture itself and needs no id.
        if (target.starts_with("data:")) return;
        if (!target.starts_with("#")) {
            output.Wrong(file, LineAt(svg, at),
                         "'" + std::string(target) + "' is outside this picture and stays undrawn");
        } else if (!ids.contains(target.substr(1))) {
            output.Wrong(file, LineAt(svg, at), "nothing here has the id '" + std::string(target.substr(1)) + "'");
        }
    };
    // This also finds xlink:href, since that ends in the same letters.
    ForEach(svg, "href=\"", "\"", check);
    ForEach(svg, "href='", "'", check);
    ForEach(svg, "url(", ")", check);
}

// An attribute of the root element: as many numbers as wanted, or none.
std::vector<double> Numbers(std::string_view svg, const std::string& attribute, size_t count,
                            const std::filesystem::path& file) {
    const size_t start = svg.find("<svg");
    // Only the first svg tag is looked at, up to its closing bracket, so the same attribute on an
    // inner element does not count.
    const std::string_view root = svg.substr(start, svg.find('>', start) - start);
    const size_t at = root.find(attribute + "=\"");
    if (at == root.npos) return {};
    const size_t from = at + attribute.size() + 2;
    std::istringstream text{std::string(root.substr(from, root.find('"', from) - from))};
    std::vector<double> numbers;
    for (double number; text >> number;) numbers.push_back(number);
    // Reading stops at the first thing that is no number. With two wanted, "0.5,1" gives only one
    // because of the comma, and is refused like a wrong count. Spaces at the end do no harm.
    if (numbers.size() != count || !text.eof()) {
        throw Mistake(file, LineAt(svg, start + at), attribute + " needs " + std::to_string(count) + " numbers");
    }
    return numbers;
}

// Owns the librsvg object and keeps the size and origin that Open found for it.
struct Handle {
    std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> svg{nullptr, &g_object_unref};
    double width = 0, height = 0;  // points
    double left = 0, top = 0;      // where the viewBox starts
};

[[noreturn]] void Fail(const std::filesystem::path& file, GError* error) {
    // The message is copied first, because freeing the error frees it too.
    const std::string text = error ? error->message : "cannot be drawn";
    if (error) g_error_free(error);
    // "XML parse error: Error domain 1 code 76 on line 12 column 7 of data: Opening and ending tag mismatch"
    const size_t line = text.find(" on line "), reason = text.find(" of data: ");
    if (line == text.npos || reason == text.npos) throw Mistake(file, 0, text);
    throw Mistake(file, std::atoi(text.c_str() + line + 9),
                  text.substr(reason + 10, text.find_last_not_of('\n') - reason - 9));
}

Handle Open(const std::string& svg, const std::filesystem::path& file) {
    GError* error = nullptr;
    Handle handle;
    handle.svg.reset(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!handle.svg) Fail(file, error);
    gboolean hasWidth, hasHeight, hasBox;
    RsvgLength width, height;
    RsvgRectangle box;
    rsvg_handle_get_intrinsic_dimensions(handle.svg.get(), &hasWidth, &width, &hasHeight, &height, &hasBox, &box);
    // The size cannot be told in pixels if it is missing or given in percent. Then the size of the
    // viewBox counts as points.
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle.svg.get(), &handle.width, &handle.height) && hasBox) {
        handle.width = box.width;
        handle.height = box.height;
    }
    if (hasBox) {
        handle.left = box.x;
        handle.top = box.y;
    }
    // Draw divides by the width, so a drawing without an extent must not get past here.
    if (handle.width <= 0 || handle.height <= 0) throw Mistake(file, 1, "needs a width and height, or a viewBox");
    return handle;
}

Pixels Render(const Handle& handle, int width, int height, const std::filesystem::path& file) {
    Pixels pixels(width, height);
    // Cairo paints straight into the memory of the pixels, four bytes each with no gap between
    // rows, so nothing needs copying afterwards.
    auto* bytes = reinterpret_cast<unsigned char*>(pixels.colours.data());
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_ARGB32, width, height, width * 4),
        &cairo_surface_destroy);
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(surface.get()), &cairo_destroy);
    const RsvgRectangle whole = {0, 0, double(width), double(height)};
    GError* error = nullptr;
    if (!rsvg_handle_render_document(handle.svg.get(), cairo.get(), &whole, &error)) Fail(file, error);
    // Cairo may hold back drawing, so it must be flushed before the memory is read directly.
    cairo_surface_flush(surface.get());
    // From 0xAARRGGBB to the bytes R, G, B, A.
    for (uint32_t& c : pixels.colours) c = (c & 0xff00ff00) | (c >> 16 & 0xff) | (c & 0xff) << 16;
    return pixels;
}

// Cuts off what is empty, but for one pixel, so that edges stay smooth when the sprite is turned or scaled.
void Trim(Picture& picture) {
    const Pixels& all = picture.pixels;
    // The limits start crossed, so that the first row with any colour sets them. Right and bottom
    // are exclusive.
    int left = all.width, right = 0, top = all.height, bottom = 0;
    for (int y = 0; y < all.height; ++y) {
        const uint32_t* row = all.Row(y);
        const uint32_t* first = std::find_if(row, row + all.width, [](uint32_t colour) { return colour != 0; });
        if (first == row + all.width) continue;
        // This ends within the row, since the search from the left has already found a pixel that
        // is not empty.
        int last = all.width - 1;
        while (row[last] == 0) --last;
        left = std::min(left, int(first - row));
        right = std::max(right, last + 1);
        top = std::min(top, y);
        bottom = y + 1;
    }
    // Columns 10 to 19 give the limits 10 and 20, and with the margin 9 and 21, so 12 columns
    // remain. The margin never reaches outside the drawing.
    left = std::max(0, left - 1);
    top = std::max(0, top - 1);
    right = std::min(all.width, right + 1);
    bottom = std::min(all.height, bottom + 1);
    // With nothing painted the limits are still crossed. One empty pixel is kept then, so that a
    // picture never has a size of zero.
    if (right <= left || bottom <= top) left = top = 0, right = bottom = 1;
    Pixels cut(right - left, bottom - top);
    for (int y = 0; y < cut.height; ++y) std::copy_n(all.Row(top + y) + left, cut.width, cut.Row(y));
    // The index needs these to put the cut picture back where it was in the whole drawing.
    picture.left = left;
    picture.top = top;
    picture.pixels = std::move(cut);
}

}  // namespace

Palette ReadPalette(const std::filesystem::path& file) {
    // Without a palette file, any "@name" used as a colour is reported as unknown.
    if (!std::filesystem::exists(file)) return {};
    return base::ReadJson(file).get<Palette>();
}

std::string Colour(const std::string& svg, const Palette& palette, const std::filesystem::path& file, Output& output) {
    static constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-";
    std::string result;
    size_t done = 0;
    for (size_t at = svg.find('@'); at != svg.npos; at = svg.find('@', at + 1)) {
        // A colour stands where a value starts; style sheets and addresses use the sign in other places.
        const size_t before = at ? svg.find_last_not_of(" \n\t", at - 1) : svg.npos;
        // In fill="@sea" the quote comes before the sign, so it is a colour. In "a@b" a letter
        // does, and the text stays as it is.
        if (before == svg.npos || !std::strchr("\"':,(", svg[before])) continue;
        // A name that runs to the end of the text has no character after it, so the end of the
        // text is used.
        const size_t end = std::min(svg.find_first_not_of(letters, at + 1), svg.size());
        const std::string name = svg.substr(at + 1, end - at - 1);
        const auto colour = palette.find(name);
        if (colour == palette.end()) {
            output.Wrong(file, LineAt(svg, at), "unknown colour '@" + name + "'");
            // `done` stays where it was, so the unknown name is copied unchanged with the text
            // that follows.
            continue;
        }
        result.append(svg, done, at - done).append(colour->second);
        done = end;
    }
    result.append(svg, done);
    CheckReferences(result, file, output);
    return result;
}

Picture Draw(const std::string& svg, const Size& size, const std::filesystem::path& file) {
    const Handle handle = Open(svg, file);
    Picture picture;
    // Numbers returns one number or none, so this runs at most once and otherwise leaves the
    // detail at 1.
    for (const double detail : Numbers(svg, "data-detail", 1, file)) picture.detail = std::clamp(detail, 0.05, 1.0);
    // A wanted width replaces the drawing's own: at 200 points wide, with 50 wanted at 2 pixels a
    // point, the scale is 0.5 and the picture 100 pixels wide. The detail then lowers that
    // further.
    const double scale = picture.detail * (size.width > 0 ? size.scale * size.width / handle.width : size.scale);
    picture.name = file.stem().string();
    picture.source = file.string();
    picture.width = std::max(1, int(std::lround(handle.width * scale)));
    picture.height = std::max(1, int(std::lround(handle.height * scale)));
    // Checked before Render, which allocates memory for the full size.
    if (picture.width > largestPicture || picture.height > largestPicture) {
        throw Mistake(file, 1,
                      "is " + std::to_string(picture.width) + " × " + std::to_string(picture.height) +
                          " pixels; 4096 × 4096 is the most");
    }
    // A viewBox that starts elsewhere than at 0, 0 says where this piece belongs in its figure.
    picture.place = {int(std::lround(handle.left * scale)), int(std::lround(handle.top * scale))};
    const auto pivot = Numbers(svg, "data-pivot", 2, file);
    if (!pivot.empty()) picture.pivot = {pivot[0], pivot[1]};
    const auto border = Numbers(svg, "data-border", 4, file);
    if (!border.empty()) {
        picture.border.emplace();
        // The border is given in points and becomes whole pixels, while the pivot is kept just as
        // written.
        std::ranges::transform(border, picture.border->begin(),
                               [&](double points) { return int(std::lround(points * scale)); });
    }
    picture.pixels = Render(handle, picture.width, picture.height, file);
    // A picture with a border keeps its full area, so its left and top stay 0.
    if (!picture.border) Trim(picture);
    return picture;
}

}  // namespace content
