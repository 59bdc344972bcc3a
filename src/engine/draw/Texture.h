#pragma once

#include "engine/draw/Bitmap.h"

#include <memory>

namespace engine {

// A picture on the graphics card. Texture coordinates have their origin at the lower left, like points.
// Made and changed on the main thread, while there is a window; may be destroyed anywhere.
class Texture {
public:
    enum class Filter { Smooth, Pixels };
    enum class Wrap { Clamp, Repeat };
    enum class Format { Rgba, Single };  // Single: one byte a pixel, read as (r, 0, 0, 1)

    explicit Texture(Bitmap image, bool keepPixels = false);
    // Empty; with its pixels kept they can be read and written one by one.
    Texture(int width, int height, Format format = Format::Rgba, bool keepPixels = true);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int Width() const { return _width; }
    int Height() const { return _height; }
    Vec2 Size() const { return {float(_width), float(_height)}; }

    void SetFilter(Filter filter);
    void SetWrap(Wrap wrap);

    // Whether GetPixel and SetPixel work: made empty, or with its pixels kept.
    bool IsReadable() const { return !_image.pixels.empty(); }
    // Outside the texture reads give Transparent and writes do nothing.
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, const Color& color);
    void Fill(const Color& color);
    // Uploads what SetPixel and Fill changed since the last call.
    void Apply();
    // Replaces a part, which must lie inside.
    void Upload(int x, int y, const Bitmap& part);
    // The same for one byte a pixel, lowest row first, in a texture that has one and does not keep its pixels.
    void Upload(int x, int y, int width, int height, const std::uint8_t* single);

    unsigned Id() const { return _id; }  // for the renderer

private:
    friend class Uploads;
    struct Unfilled {};
    Texture(const Bitmap& image, Unfilled);  // with the memory for it, which shows anything before UploadAll(image)
    void UploadAll(const Bitmap& image);

    void Create();
    void UploadRows(int x, int y, int width, int height, const std::uint8_t* pixels, int rowPixels);

    int _width = 0, _height = 0;
    Format _format = Format::Rgba;
    int _levels = 1;  // with the reduced pictures
    unsigned _id = 0, _window = 0;
    Bitmap _image;  // empty when the pixels are not kept
    Rect _changed;  // since the last Apply()
};

}  // namespace engine
