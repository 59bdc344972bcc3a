#pragma once
#include "social/stealing/PreparedStealData.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/lists/LoopScroll.h"

namespace Zelk {

class GenericSpeechBubble;
class LocalizedText;
class SkeletonGraphicRandomPlayer;
class TabBar;

// The first two are the tabs of the victims.
enum class VizoSocialMode { Revenge, Friends, MischiefNews };

// A row: somebody who can be robbed, or who has done so.
struct VizoScrollItemViewModel {
    enum class Kind { Random, Revenge, Friend, News };  // the order of their templates

    Kind kind = Kind::Random;
    StealPerson person;
    std::string timestampText = {}, detailsText = {};
    std::string lockReasonId = {};  // empty: they can be chosen
};

class VizoSocialViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<const std::string&> OnTargetSelected;

    void Setup(VizoSocialMode mode);
    void ShowLoading();
    // `unlockingLevel` is the name of the level that opens Vizo, while he is locked.
    void ShowRows(const std::vector<VizoScrollItemViewModel>& rows, const std::string& unlockingLevel);
    void Explain(const std::string& textId, const engine::SceneObject& about);

    base::Ref<TabBar> _tabs;

protected:
    void OnContextInitialized(IContext& context) override;
    void OnHide() override;

private:
    void HideSpeechBubble();

    void FitTo(const std::vector<VizoScrollItemViewModel>& rows);

    base::Ref<engine::RectTransform> _panel;
    int _mostRows = 0;  // so many find room on the panel as it is in the view
    std::optional<float> _fullHeight;
    base::Ref<LocalizedText> _titleText, _subTitleText, _vizoLockedText;
    base::Ref<engine::SceneObject> _bottomDescText, _topRuveduGo, _loadingIndicator, _noStealsText;
    base::Ref<SkeletonGraphicRandomPlayer> _vizoPlayer;
    std::vector<std::string> _vizoAnimations, _vizoRevengeAnimations;
    base::Ref<LoopScroll> _list;
    std::vector<base::Ref<LoopScrollListItem>> _itemTemplateList;
    base::Ref<GenericSpeechBubble> _genericSpeechBubble;
};

}  // namespace Zelk
