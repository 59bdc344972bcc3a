/*
 * Shows one attachment as a still image, with a film taking its place for a GIF or an opened
 * video. Setup only notes addresses, turn and shape; the first OnUpdate afterwards starts the
 * still and, for a GIF, the film too. Whichever arrives passes its pixel size to TakeSize, which
 * corrects the ratio and raises RatioChanged. Clear stops the pending work and resets the state
 * that lets OnUpdate load again.
 */
#include "social/chat/attachments/AttachmentPicture.h"

#include "base/Clock.h"
#include "core/states/Finally.h"
#include "engine/film/FilmPlayer.h"
#include "ui/images/AsyncImage.h"

namespace Zelk {

DESCRIBE(AttachmentPicture, BASE(ChatPart), FIELD(_imageTransformationRoot), FIELD(_still), FIELD(_film),
         FIELD(_videoSign), FIELD(_loadingHolder));

namespace {

constexpr double pauseAfterFailedAttachment = 61;  // AsyncImage refuses the address for a minute

// Another player has named it, so it may be nothing but a place on the web.
std::string WebAddressOrNothing(const base::Text& address) {
    return address.View().starts_with("https://") || address.View().starts_with("http://") ? *address : std::string();
}

// A video tells its turn in degrees, a picture in quarters; those from 4 on are mirrored too, which is not shown.
int QuarterTurnsOf(const ChatMessageAttachement& attachment, bool isVideo) {
    if (!attachment.AdditionalProperties) return 0;
    const std::string text =
        TextOfProperty(*attachment.AdditionalProperties, ChatMessageAdditionalProperties::ImageOrientation);
    const long orientation = std::strtol(text.c_str(), nullptr, 10);
    // Whole quarters, brought into 0 to 3 even from below zero: -90 gives -1, then 3, and 450
    // gives 5, then 1.
    if (isVideo) return int(orientation / 90 % 4 + 4) % 4;
    if (orientation > 3) base::LogInfo("Unknown orientation format: {}", orientation);
    // Text that is no number has become 0, and a negative one is raised to 0. From 4 on only the
    // remainder counts, so 6 turns like 2.
    return int(std::max(orientation, 0L) % 4);
}

float BoundedRatio(float width, float height) {
    // An unknown side counts as 0 and gives a square. Extreme shapes are bounded: 4000 by 100
    // would be 40 and becomes 10.
    return width > 0 && height > 0 ? std::clamp(width / height, 0.1f, 10.0f) : 1;
}

}  // namespace

void AttachmentPicture::Setup(const ChatMessage& message) {
    // Must come before the new type is stored, since Clear sets it back to None.
    if (_attachmentType != ChatMessageAttachmentType::None) Clear();
    _attachmentType = message.GetAttachmentType();
    Owner().SetActive(_attachmentType != ChatMessageAttachmentType::None);
    if (!Owner().Active()) return;

    const ChatMessageAttachement& attachment = message.Attachments.front();
    const bool isPicture = _attachmentType == ChatMessageAttachmentType::Image;
    const bool isVideo = _attachmentType == ChatMessageAttachmentType::Video;
    _stillUrl = WebAddressOrNothing(isPicture ? attachment.AssetUrl : attachment.ThumbUrl);
    _filmUrl = isPicture ? "" : WebAddressOrNothing(attachment.AssetUrl);
    _quarterTurns = QuarterTurnsOf(attachment, isVideo);
    _aspectRatio =
        BoundedRatio(float(attachment.OriginalWidth.value_or(0)), float(attachment.OriginalHeight.value_or(0)));
    _imageTransformationRoot->Owner().SetLocalAngle(-90.0f * float(_quarterTurns));
    _film->loop = !isVideo;
    if (_videoSign) _videoSign->SetActive(isVideo);
}

void AttachmentPicture::Clear() {
    // Both tasks go first, because when resumed they would load the still or show the film again.
    _retry.Stop();
    _opening.Stop();
    _still->Stop();
    _still->Hide();
    _film->Close();
    _film->GetComponent<engine::Image>()->SetEnabled(false);
    _attachmentType = ChatMessageAttachmentType::None;
    _wasSeen = false;
    // Zero also marks a first attempt, which OnUpdate grants an immediate retry.
    _nextTry = 0;
}

void AttachmentPicture::OnUpdate() {
    if (_attachmentType == ChatMessageAttachmentType::None) return;
    const engine::Vec2 room = Owner().Rect()->Size();
    // The root is turned, so its sides are swapped beforehand: in a room of 300 by 200 a picture
    // on its side gets 200 by 300 and covers the room once turned.
    const engine::Vec2 size = LiesOnItsSide() ? engine::Vec2{room.y, room.x} : room;
    if (_imageTransformationRoot->SizeDelta() != size) _imageTransformationRoot->SetSizeDelta(size);

    const bool isGif = _attachmentType == ChatMessageAttachmentType::Gif;
    if (!_wasSeen && base::Clock::RealTime() >= _nextTry) {
        _wasSeen = true;
        LoadStill(_nextTry == 0);
        // This block runs again after a failed still, so a film that is open or still opening must
        // not be started anew.
        if (isGif && !_film->IsOpen() && _opening.IsDone()) LoadFilm();
    }
    if (isGif) _film->Play();  // it pauses by itself when it is switched off
    if (_loadingHolder) _loadingHolder->SetActive(!_opening.IsDone());
}

void AttachmentPicture::LoadStill(bool retryOnError) {
    if (_stillUrl.empty() || _film->IsOpen()) return;
    // The first failure leads to one retry; the next one lets OnUpdate try again after the pause,
    // so a failure at 100 s is followed by an attempt at 161 s.
    const auto onError = [this, retryOnError](const std::string& error) {
        if (retryOnError) return void(_retry = RetryLoad());
        base::LogWarning("An attachment cannot be loaded: {}", error);
        _wasSeen = false;
        _nextTry = base::Clock::RealTime() + pauseAfterFailedAttachment;
    };
    _still->Load(_stillUrl, "Attachments", onError,
                 [this](const AsyncImage::Picture&) { TakeSize(_still->Image().PreferredSize(0)); });
}

base::Async<> AttachmentPicture::RetryLoad() {
    _still->Hide();
    co_await base::NextFrame();
    // Without this the address that has just failed would be refused. Passing false below keeps a
    // second failure from coming back here.
    _still->ResetNextLoadCooldown();
    LoadStill(false);
}

base::Async<bool> AttachmentPicture::LoadFilm() {
    _opening.Stop();
    // Kept as well as returned, so that Clear can stop it and the loading sign can follow it.
    return _opening = OpenFilm();
}

base::Async<bool> AttachmentPicture::OpenFilm() {
    if (_filmUrl.empty()) co_return false;
    auto fetching = Game().Resolve<ImageContentCacheSystem>()->FetchBytes(_filmUrl);
    const Finally giveUp([&] { fetching.Stop(); });
    try {
        co_await fetching;
        auto opening = _film->Open(fetching.Take());
        co_await opening;
    } catch (const base::Error& error) {
        base::LogWarning("File load error.\n{}", error.what());
        co_return false;
    }
    _film->SetMuted(true);  // what calls itself a GIF may have a sound
    _film->GetComponent<engine::Image>()->SetEnabled(true);
    // The cover stays until the film is open, so a failure above leaves it on view.
    _still->Stop();
    _still->Hide();
    TakeSize(_film->Size());
    co_return true;
}

void AttachmentPicture::TakeSize(engine::Vec2 pixels) {
    // The size is that of the unturned pixels: 1920 by 1080 on its side gives 1080 / 1920, about
    // 0.56.
    _aspectRatio = LiesOnItsSide() ? BoundedRatio(pixels.y, pixels.x) : BoundedRatio(pixels.x, pixels.y);
    RatioChanged();
}

}  // namespace Zelk
