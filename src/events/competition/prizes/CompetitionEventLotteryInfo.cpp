/*
 * A contact form with two faces, one for input and one for thanks, of which SetSubmitted shows
 * exactly one. Setup fills both, so Submit only has to switch them and raise Submitted; storing
 * the data is left to the listener. OnUpdate moves the form out of the keyboard's way.
 */
#include "events/competition/prizes/CompetitionEventLotteryInfo.h"

#include "core/text/TextUtility.h"
#include "engine/ui/Keyboard.h"
#include "player/database/DataModels.h"

namespace Zelk {

DESCRIBE(CompetitionEventLotteryInfo, BASE(engine::Component), FIELD(_nonSubmitHolder), FIELD(_submitHolder),
         FIELD(_incorrectDataWarningHolder), FIELD(_notSubmittedTitle), FIELD(_notSubmittedButtonTitle),
         FIELD(_submittedTitle), FIELD(_submittedSubtitle), FIELD(_submittedDescription), FIELD(_submitButton),
         FIELD(_backButton), FIELD(_emailInputField), FIELD(_phoneInputField), FIELD(_liftedByKeyboard),
         FIELD(_keyboardLift));

void CompetitionEventLotteryInfo::OnCreate() {
    _submitButton->Clicked.Add(this, &CompetitionEventLotteryInfo::Submit);
    _backButton->Clicked.Add(this, [this] { BackPressed(); });
}

void CompetitionEventLotteryInfo::Setup(bool isSubmitted, base::Moment endTime, const ProfileDataModel& profile,
                                        ContactInfoType type) {
    SetSubmitted(isSubmitted);
    _incorrectDataWarningHolder->SetActive(false);
    // An address the player has given wins over the one from Facebook, which is only a suggestion.
    _emailInputField->SetText(profile.ProvidedEmail.empty() ? profile.FacebookEmail : profile.ProvidedEmail);
    _phoneInputField->SetText(profile.PhoneNumber);

    const std::string set = type == ContactInfoType::Lottery ? "LOTTERY_" : "REWARDS_";
    const std::chrono::year_month_day end(std::chrono::floor<std::chrono::days>(endTime));
    // The month comes first: 5 March 2031 reads 03/05/2031.
    const std::string date = fmt::format("{:02}/{:02}/{}", unsigned(end.month()), unsigned(end.day()), int(end.year()));
    _notSubmittedTitle->SetTextId(set + "NONSUBMIT_TITLE");
    _notSubmittedButtonTitle->SetTextId(set + "SUBMIT_BUTTON");
    _submittedTitle->SetTextId(set + "SUBMITTED_TITLE");
    _submittedSubtitle->SetTextId(set + "SUBMITTED_TITLE2");
    _submittedDescription->SetTextId(set + "SUBMITTED_DESC", {date});
}

// Only digits are counted, so spaces, dashes and a leading plus don't matter: "+00 000 000 000"
// has 11 and passes, "000 000 000" has 9 and fails. An empty number passes because it is optional.
bool CompetitionEventLotteryInfo::IsPhoneNumberValid(std::string_view phone) {
    const auto digits = std::ranges::count_if(phone, [](char sign) { return sign >= '0' && sign <= '9'; });
    return phone.empty() || (digits >= 11 && digits <= 21);
}

void CompetitionEventLotteryInfo::SetSubmitted(bool isSubmitted) {
    _submitHolder->SetActive(isSubmitted);
    _nonSubmitHolder->SetActive(!isSubmitted);
}

void CompetitionEventLotteryInfo::Submit() {
    const std::string email = _emailInputField->Text(), phone = _phoneInputField->Text();
    const bool isValid = IsValidEmail(email);
    // Set on both outcomes, so a corrected address also clears the warning. A wrong one keeps the
    // form open, with the cursor back in its field and no event raised.
    _incorrectDataWarningHolder->SetActive(!isValid);
    if (!isValid) return _emailInputField->Focus();
    // The thanks appear at once, without waiting for what the listener does.
    SetSubmitted(true);
    Submitted(email, phone);
}

void CompetitionEventLotteryInfo::OnUpdate() {
    const bool isLifted = engine::Keyboard::IsOnScreen();
    // Stores the new state and compares the old one, so a tween starts only when the keyboard
    // comes or goes, not on each frame.
    if (std::exchange(_isLifted, isLifted) == isLifted) return;
    // Stops a move still under way, so that two tweens don't pull at the same object.
    _lift.Kill();
    _lift = engine::Tween::MoveAnchored(*_liftedByKeyboard, {0, isLifted ? _keyboardLift : 0}, 0.2f);
}

}  // namespace Zelk
