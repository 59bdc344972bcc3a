/*
 * Keeps a picture in graphics memory and, on request, a copy of its pixels that can be read and
 * changed. The constructors get storage through Create() and then send the pixels, except the
 * unfilled one, which leaves that to later uploads. Changes to single pixels only touch the copy
 * and widen a changed rectangle; Apply() sends that rectangle in one go. The copy has four bytes a
 * pixel in both formats, and UploadRows() picks out the red ones for single-channel textures.
 * Uploads and settings bind the texture to unit 0 and leave it there.
 */
#include "engine/draw/Texture.h"

#include "base/Error.h"
#include "engine/draw/Graphics.h"

#include <GLES3/gl3.h>

#include <cstring>

namespace engine {

Texture::Texture(Bitmap image, bool keepPixels) : _width(image.width), _height(image.height) {
    // Reduced pictures would not follow when single pixels change.
    if (keepPixels) image.reduced.clear();
    _levels = int(image.reduced.size()) + 1;
    Create();
    UploadAll(image);
    if (keepPixels) _image = std::move(image);
}

Texture::Texture(const Bitmap& image, Unfilled)
    : _width(image.width), _height(image.height), _levels(int(image.reduced.size()) + 1) {
    Create();
}

void Texture::UploadAll(const Bitmap& image) {
    UploadRows(0, 0, _width, _height, image.pixels.data(), _width);
    // The calls below rely on UploadRows() having left this texture bound.
    for (int level = 1; level < _levels; ++level) {
        const Bitmap& half = image.reduced[std::size_t(level) - 1];
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, half.width, half.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        half.pixels.data());
    }
}

Texture::Texture(int width, int height, Format format, bool keepPixels)
    : _width(width), _height(height), _format(format), _image(width, height) {
    Create();
    // Storage has no defined content until it is written, so the blank picture is sent even when
    // no copy is kept.
    UploadRows(0, 0, _width, _height, _image.pixels.data(), _width);
    if (!keepPixels) _image = {};
}

static TextureShape ShapeOf(int width, int height, int levels, Texture::Format format) {
    return {width, height, levels, unsigned(format == Texture::Format::Rgba ? GL_RGBA8 : GL_R8)};
}

Texture::~Texture() { LetGoTexture(_id, _window, ShapeOf(_width, _height, _levels, _format)); }

// Checks for a window before the first driver call, since those need a context. The storage's
// size, format and number of levels are fixed from here on.
void Texture::Create() {
    _window = CurrentWindow();
    if (_window == 0) throw base::BadCall("textures need an open window");
    if (_width <= 0 || _height <= 0) throw base::BadCall("a texture needs a size");
    const TextureShape shape = ShapeOf(_width, _height, _levels, _format);
    // Takes a texture of the same shape if there is one; 0 means that a new one is needed.
    _id = TakeOverTexture(shape);
    if (_id == 0) {
        glGenTextures(1, &_id);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, _id);
        glTexStorage2D(GL_TEXTURE_2D, shape.levels, shape.format, shape.width, shape.height);
        if (glGetError() == GL_OUT_OF_MEMORY) throw base::Unavailable("no graphics memory for a texture");
    }
    // Set in both cases, as a texture taken over may still have other settings.
    SetFilter(Filter::Smooth);
    SetWrap(Wrap::Clamp);
}

void Texture::SetFilter(Filter filter) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _id);
    const bool smooth = filter == Filter::Smooth;
    // With reduced pictures the nearest level is chosen and smoothed within. A filter that asks
    // for levels must not be used on a texture without them.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    !smooth       ? GL_NEAREST
                    : _levels > 1 ? GL_LINEAR_MIPMAP_NEAREST
                                  : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
}

void Texture::SetWrap(Wrap wrap) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _id);
    const GLint value = wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, value);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, value);
}

Color Texture::GetPixel(int x, int y) const {
    if (!IsReadable() || x < 0 || y < 0 || x >= _width || y >= _height) return Transparent;
    return _image.Get(x, y);
}

void Texture::SetPixel(int x, int y, const Color& color) {
    if (!IsReadable() || x < 0 || y < 0 || x >= _width || y >= _height) return;
    // For a single channel the copy holds what the texture can show: red alone, opaque.
    _image.Set(x, y, _format == Format::Single ? Color{color.r, 0, 0, 1} : color);
    if (_changed.Empty()) {
        _changed = {float(x), float(y), 1, 1};
    } else {
        // One rectangle around all changes: pixels (2, 3) and (5, 3) give x 2, y 3, width 4,
        // height 1. Far apart changes thus send what lies between them too.
        _changed = _changed.Union({float(x), float(y), 1, 1});
    }
}

void Texture::Fill(const Color& color) {
    if (!IsReadable()) return;
    _image = Bitmap(_width, _height, _format == Format::Single ? Color{color.r, 0, 0, 1} : color);
    _changed = {0, 0, float(_width), float(_height)};
}

void Texture::Apply() {
    if (_changed.Empty()) return;
    const int x = int(_changed.x), y = int(_changed.y);
    UploadRows(x, y, int(_changed.width), int(_changed.height),
               _image.pixels.data() + (std::size_t(y) * _width + x) * 4, _width);
    _changed = {};
}

void Texture::Upload(int x, int y, const Bitmap& part) {
    if (x < 0 || y < 0 || x + part.width > _width || y + part.height > _height) {
        throw base::BadCall("the part to upload does not fit into the texture");
    }
    // The copy has to follow, or a later Apply() would send the old pixels again.
    if (IsReadable()) {
        for (int row = 0; row < part.height; ++row) {
            std::memcpy(_image.pixels.data() + (std::size_t(y + row) * _width + x) * 4,
                        part.pixels.data() + std::size_t(row) * part.width * 4, std::size_t(part.width) * 4);
        }
    }
    UploadRows(x, y, part.width, part.height, part.pixels.data(), part.width);
    // The reduced pictures still show the old content. Counting one level makes SetFilter() choose
    // a filter that reads only the full size.
    if (_levels > 1) {
        _levels = 1;
        SetFilter(Filter::Smooth);
    }
}

void Texture::UploadRows(int x, int y, int width, int height, const std::uint8_t* pixels, int rowPixels) {
    if (_format == Format::Rgba) {
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, _id);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        // Lets the driver step over the rest of each row when the part is narrower than its
        // source. It is set back to 0, rows as wide as the part, because other uploads count on
        // that.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, rowPixels);
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        return;
    }
    // The driver wants one byte a pixel here, so the first of every four is packed tightly,
    // without the source's row gaps.
    std::vector<std::uint8_t> single(std::size_t(width) * height);
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            single[std::size_t(row) * width + column] = pixels[(std::size_t(row) * rowPixels + column) * 4];
        }
    }
    Upload(x, y, width, height, single.data());
}

void Texture::Upload(int x, int y, int width, int height, const std::uint8_t* single) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _id);
    // Rows are not padded: with the usual 4, a width of 3 would be read as 4 bytes a row and the
    // picture would slant.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RED, GL_UNSIGNED_BYTE, single);
}

}  // namespace engine
