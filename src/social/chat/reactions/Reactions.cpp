/*
 * Draws a message's reactions as a strip, and offers the picker with its delete and report
 * buttons. At each Setup the strip compares its views with the message, keeps those that still
 * apply, makes the new and destroys the rest. The picker makes its buttons once and then only
 * resets their marks. A tap changes the mark and the picker's own copy of the message before the
 * server has answered.
 */
#include "social/chat/reactions/Reactions.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(ReactionConfig, FIELD(ReactionUid), FIELD(ReactionIcon));
DESCRIBE(ReactionsConfig, FIELD(Reactions));
DESCRIBE(ReactionView, BASE(engine::Component), FIELD(icon), FIELD(count), FIELD(selected));

std::vector<ReactionConfig> ReactionsConfig::Usable() {
    std::vector<ReactionConfig> reactions = engine::Asset<ReactionsConfig>("ChatReactions")->Reactions;
    std::erase_if(reactions, [](const ReactionConfig& reaction) { return !reaction.ReactionIcon; });
    return reactions;
}

// --- The strip

DESCRIBE(MessageReactionsView, BASE(engine::Component), FIELD(_reactionViewTemplate));

void MessageReactionsView::Setup(const ChatMessage& message, bool reactionsUpdate) {
    constexpr float widthAlone = 68, widthWithCount = 108;
    // Starts as all the views on show. What the message still has is taken out, and the rest is
    // destroyed below.
    auto gone = _currentReactions;
    for (const auto& [uid, players] : message.Reactions) {
        // Skipped before gone.erase, so a reaction whose last giver has left loses its view.
        if (players.empty()) continue;
        if (!_currentReactions.contains(uid)) {
            const std::vector<ReactionConfig> catalogue = ReactionsConfig::Usable();
            const auto reaction = std::ranges::find(catalogue, uid, &ReactionConfig::ReactionUid);
            if (reaction == catalogue.end()) {
                base::LogInfo("Unsupported reaction type: {}", uid);
                continue;
            }
            ReactionView& made = engine::Clone(*_reactionViewTemplate, &Owner());
            made.icon->sprite = reaction->ReactionIcon;
            if (reactionsUpdate) engine::Tween::Play(made.Owner(), "pop");
            _currentReactions[uid] = &made;
        }
        gone.erase(uid);
        ReactionView& view = *_currentReactions[uid];
        // One giver shows the bare icon at width 68. From two on, the number appears and the width
        // is 108.
        view.count->text = players.size() > 1 ? std::to_string(players.size()) : "";
        engine::RectTransform& rect = *view.Owner().Rect();
        rect.SetSizeDelta({players.size() > 1 ? widthWithCount : widthAlone, rect.SizeDelta().y});
    }
    // Runs over the copy, since erasing from the map being walked would upset the loop.
    for (const auto& [uid, view] : gone) {
        view->Owner().DestroyNow();
        _currentReactions.erase(uid);
    }
    Owner().SetActive(!IsEmpty());
}

// --- The picker and its two buttons

DESCRIBE(MessageInteractions, BASE(ChatPart), FIELD(_reactionsRoot), FIELD(_reactionViewTemplate), FIELD(_deleteButton),
         FIELD(_flagButton));

void MessageInteractions::OnCreate() {
    ChatPart::OnCreate();
    _deleteButton->Clicked.Add(this, [this] { Finish(&ChatActions::Delete); });
    _flagButton->Clicked.Add(this, [this] { Finish(&ChatActions::Report); });
}

void MessageInteractions::MakeButtons() {
    for (const ReactionConfig& reaction : ReactionsConfig::Usable()) {
        ReactionView& view = engine::Clone(*_reactionViewTemplate, _reactionsRoot.Get());
        view.Owner().SetName(reaction.ReactionUid);
        view.icon->sprite = reaction.ReactionIcon;
        view.GetComponent<engine::Button>()->Clicked.Add(
            this, [this, uid = reaction.ReactionUid] { ReactionSelectedHandler(uid); });
        _reactionViews[reaction.ReactionUid] = &view;
    }
}

void MessageInteractions::Setup(const ChatMessage& message) {
    // The catalogue does not depend on the message, so the buttons serve later messages too.
    if (_reactionViews.empty()) MakeButtons();
    _message = message;
    _deleteButton->Owner().SetActive(IsOwn(message));
    _flagButton->Owner().SetActive(!IsOwn(message));
    for (const auto& [uid, view] : _reactionViews)
        view->selected->SetActive(Chat().HasOwnReactionOnMessage(message, uid));
}

// The mark changes at once. What is true comes with the message's update. The server is sent what the player has seen.
base::Async<> MessageInteractions::ReactionSelectedHandler(std::string reactionUid) {
    engine::SceneObject& mark = *_reactionViews[reactionUid]->selected;
    // Taken before the local change and kept across the wait, because Setup may put another
    // message into _message meanwhile.
    const ChatMessage message = _message;
    mark.SetActive(!mark.Active());
    std::vector<std::string>& givers = _message.Reactions[reactionUid];
    const std::string self = Game().Resolve<BrainCloudManager>()->ProfileId();
    // A toggle: erase returns how many it removed, so 0 means the player had not given this
    // reaction and is added.
    if (std::erase(givers, self) == 0) givers.push_back(self);
    auto reacting = Actions().React(message, reactionUid);
    const bool isSent = co_await reacting;
    // If the picker has moved on to another message or is no longer active, a late failure must
    // not close it.
    if (!isSent && IsAbout(message)) Finished();
}

void MessageInteractions::Finish(void (ChatActions::*action)(const ChatMessage&)) {
    // Closing starts before the action, which still gets the _message that the buttons were set up
    // for.
    Finished();
    (Actions().*action)(_message);
}

}  // namespace Zelk
