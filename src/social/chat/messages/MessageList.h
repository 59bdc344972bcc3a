#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/ScrollView.h"
#include "social/chat/messages/BaseMessageView.h"

namespace Zelk {

// The scrolling messages: which of them get a row and of what kind, and where the rows stand. It places them by itself
// and only after a change, and switches off those out of sight, so a frame costs no more than what is seen.
class MessageList : public ChatPart {
public:
    DESCRIBED;

    void Rebuild();  // from the chat's messages, in the channel's order
    void Clear();
    void Add(const ChatMessage& message);
    // These two pass over a message that has no row.
    void Update(const ChatMessage& message);
    void Remove(const std::string& messageId);
    void ScrollToEnd() { _wantsEnd = true; }

    // Dims all others, brings that one into sight with so much room around it, and holds the list still.
    void Choose(const MessageView& view, float roomAbove, float roomBelow);
    void Unchoose();

    base::Event<BaseMessageView&> MessageClicked;
    base::Event<const ChatMessage&> AttachmentClicked;

protected:
    void OnLateUpdate() override;

private:
    static constexpr float dimmed = 0.25f;

    struct Row {
        base::Ref<MessageView> view;
        bool joinsPrevious = false;  // a bubble that came right after one of the same sender
        float top = 0;               // from the top of the list down
    };

    const MessageView* TemplateFor(const ChatMessage& message);
    bool IsFromTimeOfMembership(const ChatMessage& message);
    bool IsNudgeOfUse(const ChatMessage& message, bool isCoop);
    MessageView* MakeRow(const ChatMessage& message);
    std::vector<Row>::iterator RowOf(const std::string& messageId);

    void Arrange();
    void FollowEnd();
    void Cull();
    float Offset() const { return _scrollRect->content->AnchoredPosition().y; }
    float WindowHeight() const { return _scrollRect->Owner().Rect()->Size().y; }
    void GlideTo(float offset, float seconds);

    base::Ref<engine::ScrollView> _scrollRect;
    base::Ref<MessageView> _ownMessage, _otherMessage, _ownAskForLives, _otherAskForLives;
    base::Ref<MessageView> _sharedPurchase, _nudge, _announcement;

    std::vector<Row> _rows;
    std::optional<std::string> _lastWriter;  // the sender of the last message, if that was a bubble
    float _end = 0;                          // the offset that shows the newest row
    bool _needsArranging = false, _wantsEnd = false, _isNew = false, _isHeld = false;
    static constexpr double never = std::numeric_limits<double>::infinity();
    double _closesGapsAt = never;  // where rows have gone
    engine::Tween _glide;
};

}  // namespace Zelk
