#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/TextInput.h"
#include "social/chat/ChatPart.h"
#include "social/chat/icebreaker/IceBreakerManager.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class UIRewardComponent;

// Where the question of the day is answered: by one of up to three answers, or in the player's own words.
class IceBreakerScreen : public ChatPart {
public:
    DESCRIBED;

    void Show(const IceBreakerQuestion& question);
    base::Event<> Answered;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { _isOpen = false; }

private:
    static constexpr int NoAnswer = -1, CustomAnswerIndex = 3;

    void AnswerSelectedHandler(int index);
    void TryToAnswer();
    base::Async<> Answer(std::string choice, bool isOwnWords);
    void HideWithAnimation();

    base::Ref<LocalizedText> _titleText, _questionText;
    base::Ref<engine::Image> _characterIcon;
    std::vector<base::Ref<engine::Button>> _answers;
    std::vector<base::Ref<engine::SceneObject>> _selectedHolders;  // of those, then of the own answer
    base::Ref<engine::TextInput> _answerInputField;
    base::Ref<engine::Button> _answerButton, _closeButton;
    base::Ref<UIRewardComponent> _reward;

    IceBreakerQuestion _question;
    base::Async<> _answering;
    int _selectedIndex = NoAnswer;
    bool _isOpen = false;  // false once the window has closed over it: it does not come back with the window
};

}  // namespace Zelk
