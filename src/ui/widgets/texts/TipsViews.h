#pragma once

#include "config/IConfig.h"
#include "core/text/ILocalizationManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

// What there is to read or to look at while the game loads.

namespace Zelk {

inline constexpr float SingleTipShowDuration = 5;

// One tip of TransitionTipsConfig after another. Its object is switched off while there is none to show.
class TextTipsView : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);
    void SetTipsVisibility(bool isVisible);

private:
    base::Async<> Rotate();
    std::string DrawTip();

    base::Ref<engine::Label> _tipsText;
    base::Ref<IConfig> _config;
    base::Ref<ILocalizationManager> _localizationManager;
    std::string _shownId;
};

// One picture after another, in an order that is drawn once.
class ImageTipsView : public engine::Component {
public:
    DESCRIBED;
    void SetTipsVisibility(bool isVisible);

protected:
    void OnCreate() override;

private:
    base::Async<> Rotate();
    void HideAll();

    std::vector<engine::Asset<engine::Template>> _imageTipPrefabs;
    base::Ref<engine::SceneObject> _imageTipHolder;
    base::OrderedMap<std::string, base::Ref<engine::SceneObject>> _imageTipObjects;
    size_t _next = 0;
};

// Gives the label beside it one of several texts, whenever it is switched on.
class RandomText : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void OnCreate() override { LazyInit(); }
    void OnEnable() override;
    void InitWithContextInternal(IContext& context) override;

private:
    std::vector<std::string> _textKeys;
    base::Ref<ILocalizationManager> _localizationManager;
};

}  // namespace Zelk
