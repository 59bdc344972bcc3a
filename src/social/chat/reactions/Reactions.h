#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "social/chat/ChatPart.h"

namespace Zelk {

struct ReactionConfig {
    DESCRIBED;
    std::string ReactionUid;
    engine::Asset<engine::Sprite> ReactionIcon;
};

// content/settings/ChatReactions.json.
struct ReactionsConfig {
    DESCRIBED;
    std::vector<ReactionConfig> Reactions;

    static std::vector<ReactionConfig> Usable();  // those with an icon
};

// One reaction: in the strip below a message with its count, in the picker with a mark if the player has given it.
class ReactionView : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Image> icon;
    base::Ref<engine::Label> count;
    base::Ref<engine::SceneObject> selected;
};

// The strip below a message. Reactions stay in the order in which they have appeared.
class MessageReactionsView : public engine::Component {
public:
    DESCRIBED;

    // In an update, those that are new pop up.
    void Setup(const ChatMessage& message, bool reactionsUpdate);
    bool IsEmpty() const { return _currentReactions.empty(); }

private:
    base::Ref<ReactionView> _reactionViewTemplate;
    base::OrderedMap<std::string, base::Ref<ReactionView>> _currentReactions;
};

// What the player can do about one message: react, and delete an own one or report another's.
class MessageInteractions : public ChatPart {
public:
    DESCRIBED;

    void Setup(const ChatMessage& message);
    bool IsAbout(const ChatMessage& message) const { return IsActive() && message.Id == _message.Id; }
    // Deleted, reported, or a reaction has failed: whatever shows this should close.
    base::Event<> Finished;

protected:
    void OnCreate() override;

private:
    void MakeButtons();
    base::Async<> ReactionSelectedHandler(std::string reactionUid);
    void Finish(void (ChatActions::*action)(const ChatMessage&));

    base::Ref<engine::SceneObject> _reactionsRoot;
    base::Ref<ReactionView> _reactionViewTemplate;
    base::Ref<engine::Button> _deleteButton, _flagButton;

    ChatMessage _message;
    base::OrderedMap<std::string, base::Ref<ReactionView>> _reactionViews;
};

}  // namespace Zelk
