#pragma once

#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct ProfileDataModel;

ENUM(ContactInfoType, Lottery, Rewards);

// Asks for an e-mail address and a phone number, and then says thank you.
class CompetitionEventLotteryInfo : public engine::Component {
public:
    DESCRIBED;
    base::Event<const std::string&, const std::string&> Submitted;  // the address; the number, which may be empty
    base::Event<> BackPressed;

    // `endTime`: of a draw.
    void Setup(bool isSubmitted, base::Moment endTime, const ProfileDataModel& profile, ContactInfoType type);
    static bool IsPhoneNumberValid(std::string_view phone);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void SetSubmitted(bool isSubmitted);
    void Submit();

    base::Ref<engine::SceneObject> _nonSubmitHolder, _submitHolder, _incorrectDataWarningHolder;
    base::Ref<LocalizedText> _notSubmittedTitle, _notSubmittedButtonTitle, _submittedTitle, _submittedSubtitle,
        _submittedDescription;
    base::Ref<engine::Button> _submitButton, _backButton;
    base::Ref<engine::TextInput> _emailInputField, _phoneInputField;
    base::Ref<engine::SceneObject> _liftedByKeyboard;
    float _keyboardLift = 320;
    bool _isLifted = false;
    engine::Tween _lift;
};

}  // namespace Zelk
