/*
 * Fills one chat bubble from its message and sizes it by hand. Show sets sender, picture and
 * answer look on the first pass, and repeats text, reactions and layout on updates too. Arrange
 * measures what the parts hold at that moment, so it has to run after a change to the text, the
 * picture's ratio or the header. It ends by reporting the row's full height, from which the list
 * places its rows. Clicks leave as events, except those on a link.
 */
#include "social/chat/messages/BaseMessageView.h"

#include "base/Trimmed.h"
#include "core/device/IUrlOpener.h"
#include "core/time/TimeText.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "social/chat/attachments/AttachmentPicture.h"
#include "social/chat/messages/MessageTexts.h"
#include "social/chat/reactions/Reactions.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(BaseMessageView, BASE(MessageView), FIELD(_senderInfoHolder), FIELD(_name), FIELD(_timeStampText),
         FIELD(_messageText), FIELD(_asyncAvatar), FIELD(_bubble), FIELD(_answerBubble), FIELD(_answerSign),
         FIELD(_attachment), FIELD(_messageReactionsView), FIELD(_translateButton));

void BaseMessageView::OnCreate() {
    MessageView::OnCreate();
    _attachment->RatioChanged.Add(this, &BaseMessageView::Arrange);
    // Message() is read when the click comes, so the event carries the message shown then.
    _attachment->GetComponent<engine::Button>()->Clicked.Add(this, [this] { AttachmentClicked(Message()); });
    _translateButton->Clicked.Add(this, &BaseMessageView::ToggleTranslation);
}

void BaseMessageView::OnUpdate() {
    if (HasGame()) SetupTimestamp();
}

void BaseMessageView::Show(bool isUpdate) {
    if (!isUpdate) {
        if (_name) _name->SetLiteral(SenderLineOf(Message(), Texts()));
        if (_asyncAvatar) _asyncAvatar->SetupAvatar(Message().Sender.Pic);
        const bool isAnswer = Message().GetMessageType() == MessageType::IceBreakerAnswer;
        if (isAnswer) _bubble->sprite = _answerBubble;
        _answerSign->SetActive(isAnswer);
        _attachment->Setup(Message());
        SetupTimestamp();
    }
    SetupText();
    _messageReactionsView->Setup(Message(), isUpdate);
    Arrange();
}

void BaseMessageView::SetHeadless(bool isHeadless) {
    // The exchange stores the new state and yields the old one, so an unchanged state costs no new
    // layout.
    if (std::exchange(_isHeadless, isHeadless) == isHeadless) return;
    _senderInfoHolder->SetActive(!isHeadless);
    Arrange();
}

void BaseMessageView::SetupText() {
    // An empty translation means there is none to offer: the message is the player's own, has no
    // I18n data, or TranslationOf found nothing useful. The button is hidden then.
    const std::string translation =
        IsOwn(Message()) || Message().I18n.empty() ? "" : TranslationOf(Message(), Chat().GetLanguage());
    // The player's wish is kept apart from whether a translation exists. It starts as true, so a
    // translation that arrives with a later update shows at once.
    const bool isTranslated = _shouldUseTranslatedText && !translation.empty();
    _messageText->text = WithLinks(isTranslated ? std::string_view(translation) : base::Trimmed(Message().Text));
    _translateButton->Owner().SetActive(!translation.empty());
    if (translation.empty()) return;
    _translateButton->GetComponent<LocalizedText>()->SetTextId(isTranslated ? "TEAM_CHAT_SHOW_ORIGINAL"
                                                                            : "TEAM_CHAT_SHOW_TRANSLATION");
}

void BaseMessageView::ToggleTranslation() {
    _shouldUseTranslatedText = !_shouldUseTranslatedText;
    SetupText();
    Arrange();
}

void BaseMessageView::SetupTimestamp() {
    // A message stamped slightly ahead of the server seconds would have a negative age; it counts
    // as 0.
    const int64_t age = std::max<int64_t>(ServerSeconds() - Message().CreatedAt, 0);
    // The text is rebuilt only when the whole minutes change: ages 120 to 179 all give 2. Starting
    // at -1 makes the first call write even at age 0.
    if (std::exchange(_shownAge, age / 60) != age / 60) _timeStampText->text = AgeText(age, Texts());
}

// In the bubble the picture, the text and the way to the translation stand below each other.
void BaseMessageView::Arrange() {
    constexpr float widestText = 590, pictureWidth = 420, lowestPicture = 140, highestPicture = 560;
    constexpr float headerHeight = 56, reactionsHeight = 40, lowestText = 48, shadow = 6;
    constexpr engine::Vec2 aroundText{30, 18}, aroundPicture{14, 14};

    engine::Vec2 bubble{110, 0};
    // Each call places a part under what is stacked so far and then grows the bubble, so the order
    // of the calls is the order from top to bottom. The offsets are negative because y points up.
    const auto stack = [&bubble](engine::SceneObject& part, engine::Vec2 size, engine::Vec2 margin) {
        part.Rect()->SetSizeDelta(size);
        part.Rect()->SetAnchoredPosition({margin.x, -bubble.y - margin.y});
        bubble = {std::max(bubble.x, size.x + 2 * margin.x), bubble.y + size.y + 2 * margin.y};
    };
    const bool hasPicture = _attachment->Owner().Active();
    if (hasPicture) {
        // A ratio of 1.5 gives 420 by 280. A ratio of 0.5 would need a height of 840, which is cut
        // to 560, so the width is taken back from the height as 280.
        const float height = std::clamp(pictureWidth / _attachment->AspectRatio(), lowestPicture, highestPicture);
        const float width = std::clamp(height * _attachment->AspectRatio(), lowestPicture, pictureWidth);
        stack(_attachment->Owner(), {width, height}, aroundPicture);
    }
    // Without a picture even an empty text is stacked, so the bubble keeps a height of at least 48
    // + 36 = 84.
    if (!hasPicture || !_messageText->text.empty()) {
        const engine::Vec2 text = _messageText->PreferredSize(widestText);
        const float width = std::min(std::ceil(text.x) + 2, widestText);  // no word may slip into the next line
        stack(_messageText->Owner(), {width, std::max(text.y, lowestText)}, aroundText);
    }
    if (_translateButton->Owner().Active()) stack(_translateButton->Owner(), {300, 56}, {aroundText.x, 0});

    const float top = _isHeadless ? 0 : headerHeight;
    engine::RectTransform& rect = *_bubble->Owner().Rect();
    rect.SetSizeDelta({bubble.x, bubble.y + shadow});
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, -top});
    // A single line without picture or button makes 84 + 6 for the shadow + 56 for the header =
    // 146, or 186 with reactions.
    SetHeight(top + bubble.y + shadow + (_messageReactionsView->IsEmpty() ? 0 : reactionsHeight));
}

void BaseMessageView::OnPointerClick(const engine::Pointer& pointer) {
    engine::SceneObject& text = _messageText->Owner();
    const engine::Vec2 point = engine::Canvas::LocalPoint(text, pointer.start) - text.Rect()->Rect().Min();
    // A tap on a link ends here even if no opener is found, so it does not count as a click on the
    // bubble.
    if (const auto* link = _messageText->Block().LinkAt(point)) {
        if (const auto browser = Game().Find<IUrlOpener>()) browser->OpenUrl(AddressOfLink(link->id));
        return;
    }
    engine::Tween::KillAll(_bubble->Owner());
    engine::Tween::PunchScale(_bubble->Owner(), {0.03f, 0.03f, 0}, 0.25f, 4);
    Clicked(*this);
}

}  // namespace Zelk
