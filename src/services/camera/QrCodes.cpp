#include "services/camera/QrCodes.h"

#define ZX_USE_UTF8
#include <ZXing/ReadBarcode.h>

namespace Zelk {

std::optional<std::string> ReadQrCode(const engine::Bitmap& picture) {
    if (picture.pixels.empty()) return std::nullopt;
    // A bitmap has its lowest row first, and the reader wants the top one.
    const int row = picture.width * 4;
    const uint8_t* topRow = picture.pixels.data() + picture.pixels.size() - size_t(row);
    const ZXing::ImageView view(topRow, picture.width, picture.height, ZXing::ImageFormat::RGBX, -row);
    const auto result = ZXing::ReadBarcode(view, ZXing::DecodeHints().setFormats(ZXing::BarcodeFormat::QRCode));
    if (!result.isValid()) return std::nullopt;
    return result.text();
}

}  // namespace Zelk
