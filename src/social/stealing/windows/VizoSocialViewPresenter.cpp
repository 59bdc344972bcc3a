/*
 * Fills the panel that lists people for stealing, in three modes: revenge, friends and news. Setup
 * has to come first, because it shows or hides the tabs, and ShowRows and FitTo later tell the
 * news by the tabs being off. ShowLoading is ShowRows with no rows and the indicator on top. Each
 * row finds the presenter among its parents and hands it a tap, which becomes either
 * OnTargetSelected or a speech bubble with the reason for the lock.
 */
#include "social/stealing/windows/VizoSocialViewPresenter.h"

#include "social/stealing/windows/SocialUserInfoView.h"
#include "ui/animators/SkeletonGraphicRandomPlayer.h"
#include "ui/widgets/lists/TabBar.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// A row of any kind. One of the news has no buttons.
class VizoScrollItemView : public LoopScrollListItem {
public:
    DESCRIBED;

    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        // A copy is kept because Select and ExplainLock read the row long after this call. A model
        // of another type makes any_cast throw.
        _row = std::any_cast<const VizoScrollItemViewModel&>(model);
        _socialUserInfoView->Setup(_row.person);
        if (_detailsText) _detailsText->text = _row.detailsText;
        if (_timestampText) _timestampText->text = _row.timestampText;
        // A template without this button ends here, so a locked button only works beside a select
        // button.
        if (!_selectButton) return;
        // Exactly one of the two buttons shows: an empty lockReasonId gives the select button, a
        // filled one the locked button.
        _selectButton->Owner().SetActive(_row.lockReasonId.empty());
        _selectButton->Clicked.Add(this, &VizoScrollItemView::Select);
        if (!_lockedButton) return;
        _lockedButton->Owner().SetActive(!_row.lockReasonId.empty());
        _lockedButton->Clicked.Add(this, &VizoScrollItemView::ExplainLock);
    }

private:
    // The result is dereferenced unchecked, so a row must live below the presenter in the scene.
    VizoSocialViewPresenter& Window() const { return *Owner().GetComponentInParent<VizoSocialViewPresenter>(); }
    void Select() { Window().OnTargetSelected(std::string(_row.person.Uid)); }
    void ExplainLock() { Window().Explain(_row.lockReasonId, _lockedButton->Owner()); }

    base::Ref<SocialUserInfoView> _socialUserInfoView;
    base::Ref<engine::Label> _detailsText, _timestampText;
    base::Ref<engine::Button> _selectButton, _lockedButton;
    VizoScrollItemViewModel _row;
};
DESCRIBE(VizoScrollItemView, BASE(LoopScrollListItem), FIELD(_socialUserInfoView), FIELD(_detailsText),
         FIELD(_timestampText), FIELD(_selectButton), FIELD(_lockedButton));

DESCRIBE(VizoSocialViewPresenter, BASE(ModalsViewPresenter), FIELD(_panel), FIELD(_mostRows), FIELD(_tabs),
         FIELD(_titleText), FIELD(_subTitleText), FIELD(_vizoLockedText), FIELD(_bottomDescText), FIELD(_topRuveduGo),
         FIELD(_loadingIndicator), FIELD(_noStealsText), FIELD(_vizoPlayer), FIELD(_vizoAnimations),
         FIELD(_vizoRevengeAnimations), FIELD(_list), FIELD(_itemTemplateList), FIELD(_genericSpeechBubble));

void VizoSocialViewPresenter::OnContextInitialized(IContext&) {
    // The bubble is shown about a button in a row, and the row moves away as soon as the list is
    // dragged.
    _list->onDragStarted.Add(this, &VizoSocialViewPresenter::HideSpeechBubble);
}

void VizoSocialViewPresenter::OnHide() {
    HideSpeechBubble();
    _loadingIndicator->SetActive(false);
}

void VizoSocialViewPresenter::Setup(VizoSocialMode mode) {
    const bool isNews = mode == VizoSocialMode::MischiefNews, isRevenge = mode == VizoSocialMode::Revenge;
    const std::string prefix = isNews      ? "STEAL_MODAL_NEWS"
                               : isRevenge ? "STEAL_SOCIAL_REVENGE"
                                           : "STEAL_SOCIAL_FRIENDS";
    _titleText->SetTextId(prefix + "_TITLE");
    _subTitleText->SetTextId(prefix + "_SUBTITLE");
    // This is the only record of the mode; whoever switches the tabs elsewhere changes how
    // ShowRows and FitTo behave.
    _tabs->Owner().SetActive(!isNews);
    _bottomDescText->SetActive(isNews);
    _topRuveduGo->SetActive(!isRevenge);
    _vizoPlayer->PlayRandomSequentialMix(isRevenge ? _vizoRevengeAnimations : _vizoAnimations);
}

void VizoSocialViewPresenter::ShowLoading() {
    // This must come first: ShowRows turns the indicator off and, having no rows, turns
    // _noStealsText on, and the next two lines reverse both.
    ShowRows({}, "");
    _noStealsText->SetActive(false);
    _loadingIndicator->SetActive(true);
}

void VizoSocialViewPresenter::ShowRows(const std::vector<VizoScrollItemViewModel>& rows,
                                       const std::string& unlockingLevel) {
    HideSpeechBubble();
    _loadingIndicator->SetActive(false);
    _list->Clear();
    // The kind is the index of the template: News is 3 and takes the fourth. With a shorter list,
    // at() throws.
    for (const auto& row : rows) _list->contentModel.push_back({row, _itemTemplateList.at(size_t(row.kind))});
    FitTo(rows);
    _list->RefreshVisibleLayout();
    _noStealsText->SetActive(rows.empty());
    const bool isNews = !_tabs->Owner().Active();
    if (isNews && rows.empty()) _subTitleText->SetTextId("STEAL_MODAL_NEWS_NONE");
    _bottomDescText->SetActive(isNews && !rows.empty());
    _vizoLockedText->Owner().SetActive(rows.empty() && !unlockingLevel.empty());
    _vizoLockedText->SetTextId("STEAL_MODAL_NEWS_LOCKED_EMPTY_STATE", {unlockingLevel});
}

// The news are few on most days. The tabs keep the panel as it is, lest it jump with each of them.
void VizoSocialViewPresenter::FitTo(const std::vector<VizoScrollItemViewModel>& rows) {
    // Measured once, before the first change of size, since afterwards the panel may already be
    // shrunk.
    if (!_fullHeight) _fullHeight = _panel->Size().y;
    float height = *_fullHeight;
    const bool isNews = !_tabs->Owner().Active();
    if (isNews) {
        const float row = _itemTemplateList.back()->Owner().Rect()->Size().y + _list->spacing;
        // With _mostRows at 5, two rows take off three row heights, none counts as one and takes
        // off four, and eight take off nothing. _mostRows must be at least 1, as std::clamp needs
        // its bounds in order.
        height -= row * float(_mostRows - std::clamp(int(rows.size()), 1, _mostRows));
    }
    _panel->SetSize({_panel->Size().x, height});
}

void VizoSocialViewPresenter::Explain(const std::string& textId, const engine::SceneObject& about) {
    _genericSpeechBubble->ShowSpeechBubble(textId, about);
}

void VizoSocialViewPresenter::HideSpeechBubble() { _genericSpeechBubble->HideSpeechBubble(); }

}  // namespace Zelk
