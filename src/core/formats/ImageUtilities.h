#pragma once

#include "base/Async.h"

#include <string>
#include <string_view>

namespace Zelk {

struct ImageSize {
    int width = 0, height = 0;  // in pixels; the height of a bitmap that is stored top down is negative
    bool operator==(const ImageSize&) const = default;
};

// How large a BMP, GIF, PNG or JPEG picture is, by its first bytes.
class ImageUtilities {
public:
    // Throws BadData if it is none of these, or if the bytes end too early.
    static ImageSize GetDimensions(std::string_view bytes);

    // Brings the bytes from `first` to `last` of a file elsewhere; none if that fails.
    using GetSomeBytes = std::function<base::Async<std::string>(size_t first, size_t last)>;
    // Asks for a kilobyte at a time, twelve at most. 0 by 0 if those do not tell.
    static base::Async<ImageSize> GetWebDimensions(GetSomeBytes getSomeBytes);
};

}  // namespace Zelk
