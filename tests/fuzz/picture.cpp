// Pictures that others send: avatars, attachments, the web's.
#include "Fuzz.h"

#include "base/File.h"
#include "engine/draw/BitmapTools.h"

// Passes the length along, so zero bytes inside the picture do not end the text.
static std::string TextOf(const std::vector<std::byte>& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

std::vector<std::string> fuzz::Seeds() {
    engine::Bitmap picture(9, 5, {1, 0, 0, 0.5f});
    picture.Set(3, 3, {0, 1, 0, 1});
    using namespace std::literals;
    // The GIFs need their s suffix: as plain literals they would end at the first zero byte, after
    // only seven characters.
    return {
        TextOf(picture.EncodePng()), engine::EncodeJpeg(picture, 80), TextOf(picture.Compile()),
        base::ReadFile("tests/engine/red_over_blue.heic").value(),
        "GIF89a\x01\0\x01\0\x80\0\0\xff\0\0\0\0\0,\0\0\0\0\x01\0\x01\0\0\x02\x02\x44\x01\0;"s,
        // Its second picture begins with a header of its own: 8193 × 9745 points.
        "GIF89a\x01\0\x01\0\0\0\0,\0\0\0\0\x01\0\x01\0\0GIF89a\x01\x20\x11\x26\x80\0\0\xff\0\0\0\0\0,\0\0\0\0\x01\0\x01\0\0\x02\x02\x44\x01\0;"s};
}

void fuzz::Feed(std::string_view bytes) {
    const engine::Bitmap picture = engine::Bitmap::Decode(std::as_bytes(std::span(bytes)));
    // Holds for bytes that are no picture at all, too: Decode has to answer with something of a
    // positive size.
    Expect(picture.width > 0 && picture.height > 0, "a picture has a size");
    // Four entries for each point, so 9 × 5 points need 180. The sides are widened before they are
    // multiplied, as their product may not fit an int.
    Expect(picture.pixels.size() == size_t(picture.width) * size_t(picture.height) * 4, "and all its pixels");
}
