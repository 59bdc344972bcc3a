/*
 * Opens the dialog on one message row, keeps its two parts beside that row, and closes it again.
 * Show sets the row; from then on OnLateUpdate places the parts anew through RefreshPosition. A
 * click on _closeButton or Finished from _interactions leads to AnimatedHide, whose fade ends in
 * Hide. _messageView is set only from Show to Hide, and without it nothing is placed.
 */
#include "social/chat/reactions/MessageContextDialog.h"

#include "engine/ui/Canvas.h"

namespace Zelk {

DESCRIBE(MessageContextDialog, BASE(engine::Component), FIELD(_list), FIELD(_interactions), FIELD(_closeButton),
         FIELD(_above), FIELD(_below));

void MessageContextDialog::OnCreate() {
    _closeButton->Clicked.Add(this, &MessageContextDialog::AnimatedHide);
    _interactions->Finished.Add(this, &MessageContextDialog::AnimatedHide);
}

void MessageContextDialog::Show(BaseMessageView& view) {
    constexpr float roomAbove = 110, roomBelow = 200;
    // A fade still running would end in Hide and close the dialog just opened.
    _fade.Kill();
    _messageView = &view;
    Owner().SetActive(true);
    GetComponent<engine::CanvasGroup>()->alpha = 1;
    GetComponent<engine::CanvasGroup>()->interactable = true;
    _interactions->Setup(view.Message());
    _list->Choose(view, roomAbove, roomBelow);
    RefreshPosition();
    for (const auto& part : {_above, _below}) engine::Tween::Play(part->Owner(), "pop");
}

void MessageContextDialog::UpdateMessage(const ChatMessage& message) {
    if (IsAbout(message)) _interactions->Setup(message);
}

void MessageContextDialog::AnimatedHide() {
    // The buttons stop reacting while the fade runs.
    GetComponent<engine::CanvasGroup>()->interactable = false;
    _list->Unchoose();
    _fade.Kill();
    _fade = engine::Tween::Fade(Owner(), 0, 0.15f).OnComplete(this, &MessageContextDialog::Hide);
}

void MessageContextDialog::Hide() {
    _fade.Kill();
    _messageView = nullptr;
    if (_list) _list->Unchoose();
    Owner().SetActive(false);
}

// Both parts follow the message while the list glides, but never leave the list's frame.
void MessageContextDialog::RefreshPosition() {
    if (!_messageView) return;
    const auto areaOf = [this](const engine::RectTransform& rect) {
        const engine::Rect screen = engine::Canvas::ScreenRect(rect);
        return engine::Rect::FromCorners(engine::Canvas::LocalPoint(Owner(), screen.Min()),
                                         engine::Canvas::LocalPoint(Owner(), screen.Max()));
    };
    const engine::Rect frame = areaOf(*_list->Owner().Rect()).Expanded(-12);
    const engine::Rect row = areaOf(*_messageView->Owner().Rect()), bubble = areaOf(_messageView->Bubble());
    const auto place = [&](engine::RectTransform& part, float y) {
        const engine::Vec2 half = part.Size() / 2;
        // The lower bound is applied last, so a part wider than the frame keeps its left edge
        // inside.
        const float x = std::max(frame.x + half.x, std::min(bubble.Centre().x, frame.Max().x - half.x));
        part.SetAnchoredPosition({x, std::max(frame.y + half.y, std::min(y, frame.Max().y - half.y))});
    };
    // Parts are placed by their centre. With a row top of 300 and a part 100 high, 300 + 50 - 8 =
    // 342, so it overlaps the row by 8. The lower part leaves a gap of 12.
    place(*_above, row.Max().y + _above->Size().y / 2 - 8);
    place(*_below, row.y - _below->Size().y / 2 - 12);
}

}  // namespace Zelk
