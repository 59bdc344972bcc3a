#pragma once

#include "core/context/IContext.h"
#include "engine/scene/Template.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Knows what lies behind a level: by its city, or by its event.
class IBackgroundImageGetter {
public:
    virtual ~IBackgroundImageGetter() = default;
    virtual void InitializeByContext(IContext& context) = 0;
    virtual engine::Asset<engine::Template> GetPrefab() = 0;  // may be empty
    virtual bool ShouldRefreshBg() = 0;
};

// Holds the picture behind a level. It can stay while the rest of the level's view goes.
class BackgroundImageController : public engine::Component {
public:
    DESCRIBED;
    std::shared_ptr<IBackgroundImageGetter> BackgroundImageGetter;

    void InitializeByContext(IContext& context) { BackgroundImageGetter->InitializeByContext(context); }
    void Refresh();
    void MoveUpInHierarchy();
    void RestoreParentInHierarchy() { MoveBelow(_defaultParent.Get()); }

protected:
    void OnCreate() override;

private:
    void MoveBelow(engine::SceneObject* parent);

    base::Ref<engine::SceneObject> _imageGo, _defaultParent, _defaultParentParent;
};

// What somebody in a scene says.
class EpisodeSpeechBubble : public engine::Component {
public:
    DESCRIBED;
    void SetText(const std::string& textId) { _text->SetTextId(textId); }

private:
    base::Ref<LocalizedText> _text;
};

// Both give nothing for what has no picture.
struct FlagsLoader : base::Service {
    static engine::Asset<engine::Sprite> GetSmallCountryFlag(const std::string& countryCode);  // "de"
};
struct CharactersIconsLoader : base::Service {
    static engine::Asset<engine::Sprite> GetCharacterSprite(const std::string& uid);
};

}  // namespace Zelk
