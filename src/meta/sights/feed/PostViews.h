#pragma once

#include "engine/ui/Label.h"
#include "meta/sights/screen/POIScreensSystem.h"
#include "ui/images/AsyncImage.h"

namespace Zelk {

// What fills the picture's place in a post. There is one class for each kind of content.
class PostView : public engine::Component {
public:
    DESCRIBED;
    virtual void Setup(IContext& context, const POIContent& content) = 0;
    virtual void StartLoading() {}
    virtual void Unload() {}
    engine::Button* GetTapButton() const { return _tapButton.Get(); }  // a double tap on it likes; may be null

private:
    base::Ref<engine::Button> _tapButton;
};

// Loads a post's picture. One that cannot be had gives way to the placeholder.
void LoadPostPicture(AsyncImage& image, const std::string& address, engine::SceneObject& placeholder);
void UnloadPostPicture(AsyncImage& image);

}  // namespace Zelk
