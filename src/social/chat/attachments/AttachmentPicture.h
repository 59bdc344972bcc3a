#pragma once

#include "social/chat/ChatPart.h"

namespace engine {
class FilmPlayer;
class RectTransform;
}  // namespace engine

namespace Zelk {

class AsyncImage;

// A message's attachment, upright and whole within its rectangle: a picture, a GIF that plays while it is seen, or a
// video's cover. Nothing is fetched before it is first seen.
class AttachmentPicture : public ChatPart {
public:
    DESCRIBED;

    // Its object is off for a message without an attachment.
    void Setup(const ChatMessage& message);
    void Clear();
    float AspectRatio() const { return _aspectRatio; }  // width over height, from 0.1 to 10
    base::Event<> RatioChanged;

    // Puts the film in the place of its cover, standing still. False if it cannot be had.
    base::Async<bool> LoadFilm();
    engine::FilmPlayer& Player() const { return *_film; }

protected:
    void OnUpdate() override;

private:
    void LoadStill(bool retryOnError);
    base::Async<> RetryLoad();
    base::Async<bool> OpenFilm();
    void TakeSize(engine::Vec2 pixels);
    bool LiesOnItsSide() const { return _quarterTurns % 2 == 1; }

    base::Ref<engine::RectTransform> _imageTransformationRoot;
    base::Ref<AsyncImage> _still;
    base::Ref<engine::FilmPlayer> _film;
    base::Ref<engine::SceneObject> _videoSign, _loadingHolder;  // either may be missing

    ChatMessageAttachmentType _attachmentType = ChatMessageAttachmentType::None;
    std::string _stillUrl, _filmUrl;
    int _quarterTurns = 0;  // clockwise
    float _aspectRatio = 1;
    bool _wasSeen = false;
    double _nextTry = 0;  // in real time, after a failure
    base::Async<> _retry;
    base::Async<bool> _opening;
};

}  // namespace Zelk
