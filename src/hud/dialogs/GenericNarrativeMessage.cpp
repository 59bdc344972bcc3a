/*
 * Lays out, writes and removes the speech bubble of one phrase. Setup must come before Show, since
 * Show counts the letters of the text that Setup has set. The entrance is kept in _motion, so that
 * FastForward can cut it short, and Hide does so before the bubble vanishes and is destroyed.
 */
#include "hud/dialogs/GenericNarrativeMessage.h"

#include "engine/ui/RectTransform.h"

namespace Zelk {

DESCRIBE(SpeechBubbleColorSettings, FIELD(ColorPalette), FIELD(MessageTextColor), FIELD(TagBackgroundColor),
         FIELD(TagOutlineColor));
DESCRIBE(GenericNarrativeMessage, BASE(engine::Component), FIELD(_tip), FIELD(_body), FIELD(_tag), FIELD(_goOn),
         FIELD(_tagText), FIELD(_messageText), FIELD(_colorSettingsList), FIELD(_lettersPerSecond));

// Only the tip goes to the speaker: the words stay in the middle, where the eye is already.
void GenericNarrativeMessage::Setup(const NarrativeCharacterWidget& speaker, const PBConfig::Phrase& phrase) {
    const float flip = speaker.BubbleType() == SpeechBubbleType::LeftHandGeneric ? 1 : -1;
    const engine::Vec2 tip = speaker.MessagePosition();
    Owner().SetLocalPosition(tip);
    _tip->SetLocalScale({flip, 1, 1});
    // The root has moved to the tip, so the body moves back sideways by as much: with the tip at x
    // = -300 it gets +300 and stays in the middle.
    _body->Rect()->SetAnchoredPosition({-tip.x, _body->Rect()->AnchoredPosition().y});
    // This mirrors the position the tag has now, so it counts on the tag still standing where it
    // was laid out.
    _tag->Rect()->SetAnchoredPosition(_tag->Rect()->AnchoredPosition() * engine::Vec2{flip, 1});

    const SpeechBubbleColorSettings& colors = GetSettings(speaker.Palette());
    _tag->GetComponent<engine::Image>()->color = colors.TagBackgroundColor;
    _tagText->GetComponent<engine::Label>()->outlineColor = colors.TagOutlineColor;
    _messageText->GetComponent<engine::Label>()->color = colors.MessageTextColor;

    _tag->SetActive(!phrase.NameTag.empty());
    if (!phrase.NameTag.empty()) _tagText->SetTextId(phrase.NameTag);
    _messageText->SetTextId(phrase.Text);
}

// There is no fallback: a palette without an entry in the list throws.
const SpeechBubbleColorSettings& GenericNarrativeMessage::GetSettings(SpeechBubbleColorPalette palette) const {
    const auto found = std::ranges::find(_colorSettingsList, palette, &SpeechBubbleColorSettings::ColorPalette);
    if (found != _colorSettingsList.end()) return *found;
    throw base::BadData(base::ToText(palette) + " color palette is not found in narrative settings");
}

base::Async<> GenericNarrativeMessage::Show() {
    using engine::Tween;
    const base::Ref words(_messageText->GetComponent<engine::Label>());
    const int letters = int(words->Block().Characters().size());
    const auto write = [words](int shown) { words->shown = shown; };
    Owner().SetLocalScale({});
    // The writing starts before the bubble is fully grown. At 70 letters a second, 140 letters
    // take 2 seconds and end at 2.12.
    _motion =
        engine::Sequence()
            .Append(Tween::Scale(Owner(), 1, 0.25f).SetEase(engine::Ease::OutBack))
            .Insert(
                0.12f,
                Tween::Value(this, 0, letters, float(letters) / _lettersPerSecond, write).SetEase(engine::Ease::Linear))
            .SetOwner(this)
            .OnComplete(this, [this] { _goOn->SetActive(true); });
    return _motion.Done();
}

base::Async<> GenericNarrativeMessage::Hide() {
    FastForward();
    // Finishing the motion can switch this on through OnComplete, so it goes off only afterwards.
    _goOn->SetActive(false);
    return engine::Tween::Play(Owner(), "vanish").OnComplete(this, [this] { Owner().Destroy(); }).Done();
}

}  // namespace Zelk
