#include "services/camera/QrCodes.h"

#include "base/SharedLibrary.h"

#define ZX_USE_UTF8
#include <ZXing/ReadBarcode.h>

namespace Zelk {

std::optional<std::string> ReadQrCode(const engine::Bitmap& picture) {
    if (picture.pixels.empty()) return std::nullopt;
    // The library has no C interface, so ReadBarcode and Result::utf8 are found by the names that the linker knows.
    static const base::SharedLibrary zxing("libZXing.so.2");
    const auto read =
        zxing.Get<decltype(ZXing::ReadBarcode)>("_ZN5ZXing11ReadBarcodeERKNS_9ImageViewERKNS_11DecodeHintsE");
    const auto textOf = zxing.Get<std::string(const ZXing::Result*)>("_ZNK5ZXing6Result4utf8B5cxx11Ev");

    // A bitmap has its lowest row first, and the reader wants the top one.
    const int row = picture.width * 4;
    const uint8_t* topRow = picture.pixels.data() + picture.pixels.size() - size_t(row);
    const ZXing::ImageView view(topRow, picture.width, picture.height, ZXing::ImageFormat::RGBX, -row);
    const ZXing::Result result = read(view, ZXing::DecodeHints().setFormats(ZXing::BarcodeFormat::QRCode));
    if (!result.isValid()) return std::nullopt;
    return textOf(&result);
}

}  // namespace Zelk
