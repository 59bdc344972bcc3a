#include "ui/images/AsyncAvatar.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(AsyncAvatar, BASE(engine::Component), FIELD(_avatarImage), FIELD(_flagImage), FIELD(_defaultAvatar));

void AsyncAvatar::Setup(const AvatarInfo& info) {
    SetupAvatar(info.AvatarUrl);
    SetupCountry(info.Country);
}

void AsyncAvatar::SetupAvatar(const std::string& address) {
    if (!_avatarImage) return base::LogError("AsyncImage is not setup for AsyncAvatar: {}", Name());
    _avatarImage->Load(address.empty() ? _defaultAvatar : address, "Avatars", [this](const std::string&) {
        _avatarImage->ReplaceSprite(AsyncImage::Picture(_defaultAvatar));
    });
}

void AsyncAvatar::SetupCountry(const std::string& country) {
    if (!_flagImage || country.empty()) return;
    std::string code = country;
    std::transform(code.begin(), code.end(), code.begin(), [](char letter) { return char(std::tolower(letter)); });
    _flagImage->sprite = AsyncImage::Picture("small_" + code);
}

void AsyncAvatar::ManualStop() {
    if (_avatarImage) _avatarImage->Stop();
}

}  // namespace Zelk
