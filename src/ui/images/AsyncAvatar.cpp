/*
 * Fills a player's picture through AsyncImage and the flag straight from the game's own sprites.
 * The two are independent, so either can be set alone, and a missing flag image is simply passed
 * over.
 */
#include "ui/images/AsyncAvatar.h"

#include "engine/assets/Assets.h"
#include "ui/images/Countries.h"

namespace Zelk {

DESCRIBE(AsyncAvatar, BASE(engine::Component), FIELD(_avatarImage), FIELD(_flagImage), FIELD(_defaultAvatar));

void AsyncAvatar::Setup(const AvatarInfo& info) {
    SetupAvatar(info.AvatarUrl);
    SetupCountry(info.Country);
}

void AsyncAvatar::SetupAvatar(const std::string& address) {
    if (!_avatarImage) return base::LogError("AsyncImage is not setup for AsyncAvatar: {}", Name());
    // An empty address loads the default at once; a refused or failed one gets it from the error
    // callback, without another load.
    _avatarImage->Load(address.empty() ? _defaultAvatar : address, "Avatars", [this](const std::string&) {
        _avatarImage->ReplaceSprite(AsyncImage::Picture(_defaultAvatar));
    });
}

void AsyncAvatar::SetupCountry(const std::string& country) {
    if (!_flagImage) return;
    // In a list, the flag of whoever had this row before must not stay.
    const std::string flag = "small_" + Countries::ConvertCountryNameToCountryCode(country);
    // Code "fr" asks for "small_fr"; with no such sprite the flag is switched off.
    _flagImage->SetEnabled(engine::Assets::Has<engine::Sprite>(flag));
    if (_flagImage->Enabled()) _flagImage->sprite = AsyncImage::Picture(flag);
}

void AsyncAvatar::ManualStop() {
    if (_avatarImage) _avatarImage->Stop();
}

}  // namespace Zelk
