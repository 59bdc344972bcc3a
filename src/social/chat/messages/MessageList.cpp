/*
 * Turns chat messages into rows and keeps them placed, scrolled and culled. Changes to rows mostly
 * raise flags, and OnLateUpdate acts on them in a fixed order: Arrange sets tops and content
 * height, FollowEnd needs that height to find the end, and Cull needs both the tops and the
 * offset. _rows is in display order, and joinsPrevious and _lastWriter must stay in step with it
 * when rows come or go. While a message is chosen the list is held and does not follow its end.
 */
#include "social/chat/messages/MessageList.h"

#include "base/Clock.h"
#include "core/time/TimeText.h"
#include "engine/scene/Template.h"
#include "hud/social/IRunningTeamEvent.h"
#include "social/chat/messages/Cards.h"

namespace Zelk {

DESCRIBE(MessageList, BASE(ChatPart), FIELD(_scrollRect), FIELD(_ownMessage), FIELD(_otherMessage),
         FIELD(_ownAskForLives), FIELD(_otherAskForLives), FIELD(_sharedPurchase), FIELD(_nudge), FIELD(_announcement));

namespace {

constexpr double secondsOfGap = 2;  // so that the next button is still where the player has seen it

// Null for a row that is a card, which makes this the test for a bubble as well.
BaseMessageView* BubbleOf(MessageView* view) { return dynamic_cast<BaseMessageView*>(view); }

}  // namespace

// --- Which messages get a row

const MessageView* MessageList::TemplateFor(const ChatMessage& message) {
    const bool isOwn = IsOwn(message);
    switch (message.GetMessageType()) {
    case MessageType::Unknown:
        return nullptr;
    case MessageType::Regular:
    case MessageType::Attachment:
    case MessageType::IceBreakerAnswer:
        return isOwn ? _ownMessage.Get() : _otherMessage.Get();
    case MessageType::AskForLives:
        // This is asked when a row is made. A request that fills up later keeps its row, because
        // Update only sets it up again.
        if (std::ssize(message.Helps) >= MostHelpsOfRequest || !IsFromTimeOfMembership(message)) return nullptr;
        return isOwn ? _ownAskForLives.Get() : _otherAskForLives.Get();
    case MessageType::IAPShared:
        if (isOwn || Chat().AlreadyClaimedIap(message) || !IsFromTimeOfMembership(message)) return nullptr;
        return _sharedPurchase.Get();
    case MessageType::NudgeTeamEvent:
        return IsNudgeOfUse(message, true) ? _nudge.Get() : nullptr;
    case MessageType::NudgeTeamVsTeamEvent: {
        // This nudge is addressed to one member, so the rest of the team gets no row for it.
        const std::string receiver = message.Property(ChatMessageAdditionalProperties::TeamVsTeamRecipientUid);
        return !isOwn && Chat().IsLocalUser(receiver) && IsNudgeOfUse(message, false) ? _nudge.Get() : nullptr;
    }
    default:
        // A type not named above becomes an announcement. A new one also needs its case in
        // AnnouncementOf, or its row has no text.
        return _announcement.Get();
    }
}

bool MessageList::IsFromTimeOfMembership(const ChatMessage& message) {
    const RPC::TeamData* team = Game().Resolve<ISocialManager>()->CurrentTeam();
    // Without a team nothing qualifies. A message from the very second of joining does.
    return team && message.CreatedAt >= team->JoinedAt;
}

bool MessageList::IsNudgeOfUse(const ChatMessage& message, bool isCoop) {
    constexpr int nudgeLifetime = 86400;
    const auto event = RunningTeamEventIn(Game());
    const bool isRunning =
        event && event->isCoop == isCoop && event->showsIcon && !event->finished && !event->completed;
    // Both sides are in seconds: a nudge created at 1000 gets a row up to and including 87400.
    return isRunning && ServerSeconds() <= message.CreatedAt + nudgeLifetime;
}

// --- Rows come and go

void MessageList::Clear() {
    // The exchange empties _rows before the views die, so the list never holds rows that are being
    // destroyed.
    for (const Row& row : std::exchange(_rows, {})) row.view->Owner().DestroyNow();
    _lastWriter.reset();
    // _isNew lets the first move to the end jump instead of glide.
    _needsArranging = _wantsEnd = _isNew = true;
}

void MessageList::Rebuild() {
    Clear();
    for (const auto& [id, message] : Chat().Messages()) MakeRow(message);
}

void MessageList::Add(const ChatMessage& message) {
    // This only sets a flag, and it does so even if the message gets no row. In a held list it
    // takes effect after Unchoose.
    ScrollToEnd();
    MessageView* view = MakeRow(message);
    if (!view) return;
    // In a held list the new row starts as dim as the others, and Unchoose brightens it with them.
    view->GetComponent<engine::CanvasGroup>()->alpha = _isHeld ? dimmed : 0;
    if (!_isHeld) engine::Tween::Fade(view->Owner(), 1, 0.25f);
}

MessageView* MessageList::MakeRow(const ChatMessage& message) {
    // Cleared up front, so a card or a message without a row ends a sender's run: the same
    // sender's next bubble has a header again.
    const std::optional<std::string> writerBefore = std::exchange(_lastWriter, std::nullopt);
    const MessageView* model = TemplateFor(message);
    if (!model) return nullptr;
    MessageView& view = engine::Clone(*model, &_scrollRect->content->Owner());
    view.Resized.Add(this, [this] { _needsArranging = true; });
    view.UsedUp.Add(this, [this, id = message.Id] { Remove(id); });
    view.Setup(message);
    // The row must be in the list before the bubble branch below, which writes to _rows.back().
    _rows.push_back({&view});
    _needsArranging = true;

    if (BaseMessageView* bubble = BubbleOf(&view)) {
        _lastWriter = message.Sender.Id;
        bubble->SetHeadless(_rows.back().joinsPrevious = writerBefore == _lastWriter);
        bubble->Clicked.Add(this, [this](BaseMessageView& clicked) { MessageClicked(clicked); });
        bubble->AttachmentClicked.Add(this, [this](const ChatMessage& clicked) { AttachmentClicked(clicked); });
    }
    return &view;
}

std::vector<MessageList::Row>::iterator MessageList::RowOf(const std::string& messageId) {
    return std::ranges::find_if(_rows, [&](const Row& row) { return row.view->Message().Id == messageId; });
}

void MessageList::Update(const ChatMessage& message) {
    // A purchase that has been claimed loses its row instead of being refreshed.
    if (message.GetMessageType() == MessageType::IAPShared && Chat().AlreadyClaimedIap(message))
        return Remove(message.Id);
    if (const auto row = RowOf(message.Id); row != _rows.end()) row->view->Setup(message);
}

void MessageList::Remove(const std::string& messageId) {
    const auto row = RowOf(messageId);
    if (row == _rows.end()) return;
    // Copied because the erase invalidates the iterator, while the view is still needed for the
    // fade.
    const Row gone = *row;
    const auto next = _rows.erase(row);
    // The gap stays open for two seconds, and another removal starts the time anew. A change that
    // needs arranging closes it at once.
    _closesGapsAt = base::Clock::RealTime() + secondsOfGap;
    if (next == _rows.end()) {
        // With the last row gone, the next message has to be compared with the row that is last
        // now.
        const bool endsInBubble = !_rows.empty() && BubbleOf(_rows.back().view.Get());
        _lastWriter = endsInBubble ? std::optional(_rows.back().view->Message().Sender.Id) : std::nullopt;
    } else if (next->joinsPrevious && !gone.joinsPrevious) {
        // The bubble that carried the header is gone, so the next one takes it over. Of three by
        // one sender, removing the first gives the second a header; removing the second changes
        // nothing for the third.
        BubbleOf(next->view.Get())->SetHeadless(next->joinsPrevious = false);
    }

    engine::SceneObject& object = gone.view->Owner();
    object.GetComponent<engine::CanvasGroup>()->catchesTouches = false;
    // A fade-in may still be running and would work against the fade-out.
    engine::Tween::KillAll(object);
    engine::Tween::Fade(object, 0, 0.18f).OnEnd(&object, &engine::SceneObject::Destroy);
}

// --- Where they stand

void MessageList::OnLateUpdate() {
    if (_needsArranging || base::Clock::RealTime() >= _closesGapsAt) Arrange();
    if (!_isHeld) FollowEnd();
    Cull();
}

void MessageList::Arrange() {
    constexpr float above = 16, between = 6, below = 56;  // below is the line that tells who writes
    _needsArranging = false;
    _closesGapsAt = never;
    // Rows 100 and 50 high get the tops 16 and 122, and the content becomes 178 + 56 = 234 high.
    float top = above;
    for (Row& row : _rows) {
        row.top = top;
        row.view->Owner().Rect()->SetAnchoredPosition({0, -top});
        top += row.view->Height() + between;
    }
    _scrollRect->content->SetSizeDelta({0, top + below});
}

// A list that shows its end keeps doing so when rows grow or the window shrinks. Otherwise it stays where it is.
void MessageList::FollowEnd() {
    const float end = std::max(_scrollRect->content->SizeDelta().y - WindowHeight(), 0.0f);
    // _end is still the end of the last frame here, so this asks whether the list stood there
    // before it changed. A running glide counts as being there, or growth during it would leave
    // the list short.
    const bool wasAtEnd = _glide.IsActive() || Offset() > _end - 4;
    const bool hasEndMoved = std::exchange(_end, end) != end;
    // The player's finger wins over the glide. _wantsEnd is not consumed, so a wish to see the end
    // is met after the drag.
    if (_scrollRect->IsDragged()) return _glide.Kill();
    if (std::exchange(_wantsEnd, false) || (hasEndMoved && wasAtEnd)) GlideTo(end, _isNew ? 0 : 0.25f);
    _isNew = false;
}

void MessageList::GlideTo(float offset, float seconds) {
    _glide.Kill();
    _scrollRect->StopMoving();
    if (seconds == 0) return _scrollRect->content->SetAnchoredPosition({0, offset});
    _glide = engine::Tween::MoveAnchored(_scrollRect->content->Owner(), {0, offset}, seconds);
    _glide.SetEase(engine::Ease::InOutSine);
}

void MessageList::Cull() {
    const float top = Offset(), bottom = top + WindowHeight();
    // With offset 500 and a window of 800, a row from 450 to 510 is on and one that starts at 1300
    // is off.
    for (const Row& row : _rows) row.view->Owner().SetActive(row.top + row.view->Height() > top && row.top < bottom);
}

// --- One is chosen

void MessageList::Choose(const MessageView& view, float roomAbove, float roomBelow) {
    _isHeld = true;
    _scrollRect->SetEnabled(false);
    for (const Row& row : _rows) {
        const bool isChosen = row.view.Get() == &view;
        engine::Tween::Fade(row.view->Owner(), isChosen ? 1 : dimmed, 0.2f);
        if (!isChosen) continue;
        // Offsets from least to most leave the wanted room on both sides, and the list moves no
        // further than needed. With least 500 and most 950, an offset of 300 goes to 500 and 700
        // stays. If both rooms do not fit, the one below wins.
        const float least = row.top + view.Height() + roomBelow - WindowHeight(), most = row.top - roomAbove;
        GlideTo(std::max(least, std::min(Offset(), most)), 0.3f);
    }
}

void MessageList::Unchoose() {
    if (!std::exchange(_isHeld, false)) return;
    // A glide left over from Choose would look to FollowEnd like a list standing at its end.
    _glide.Kill();
    _scrollRect->SetEnabled(true);
    for (const Row& row : _rows) {
        if (row.view) engine::Tween::Fade(row.view->Owner(), 1, 0.2f);
    }
}

}  // namespace Zelk
