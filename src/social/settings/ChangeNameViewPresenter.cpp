/*
 * Lets the player edit the display name and pick an avatar, and keeps both choices ready for
 * whoever reads SelectedDisplayName and SelectedAvatar. OnCreate connects the buttons and the text
 * field; each OnShow starts again from the profile and builds the list of avatars anew. A typed
 * name passes through SubmitProfileName, which takes it over if its length is right and otherwise
 * keeps the last good one. Nothing here sends the name or the avatar to the account: that is left
 * to the owner of the window.
 */
#include "social/settings/ChangeNameViewPresenter.h"

#include "base/Trimmed.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/DefaultAvatars.h"
#include "engine/scene/Template.h"
#include "player/IAccountManager.h"
#include "ui/connection/CheckConnection.h"
#include "ui/effects/IFloatingTextManager.h"

namespace Zelk {

DESCRIBE(AvatarItem, BASE(engine::Component), FIELD(_avatarImage), FIELD(_selectedHolder));
DESCRIBE(ChangeNameViewPresenter, BASE(ModalsViewPresenter), FIELD(_minLength), FIELD(_maxLength),
         FIELD(_defaultNameColor), FIELD(_overridenNameColor), FIELD(_changeNameButton), FIELD(_doneButton),
         FIELD(_nameInputField), FIELD(_errorHandler), FIELD(_avatarsRoot), FIELD(_asyncAvatar), FIELD(_scrollRect),
         FIELD(_avatarTemplate));

namespace {

// It stands for an account that the player has not linked yet, and is never chosen.
constexpr std::string_view placeholderAvatar = "avatar_facebook";

// The whole characters that fit into so many 16-bit units.
std::string_view CutToUnits(std::string_view text, int units) {
    // The text is UTF-8. A lead byte from 0xF0 up starts a character of two units, a continuation
    // byte costs nothing, and the other bytes cost one. The budget runs out at the first byte of a
    // character, so the cut never splits one. With 3 units "Anna" becomes "Ann".
    for (size_t at = 0; at < text.size(); at++) {
        const auto byte = static_cast<unsigned char>(text[at]);
        units -= byte >= 0xF0 ? 2 : (byte & 0xC0) != 0x80;
        if (units < 0) return text.substr(0, at);
    }
    return text;
}

}  // namespace

void AvatarItem::Setup(std::string avatarName) {
    AvatarName = std::move(avatarName);
    // A picture from an account goes by an address, which is kept out of the scene's object names.
    Owner().SetName(AvatarName.starts_with("avatar_") ? AvatarName : "Picture");
    SetAsSelected(false);
    // If the picture does not load, the first of the game's own takes its place. The callback
    // holds the image and not the item, since FillAvatars may destroy the item while the picture
    // is still loading.
    _avatarImage->Load(AvatarName, "Avatars", [image = _avatarImage](const std::string&) {
        if (image) image->Image().sprite = engine::Asset<engine::Sprite>(DefaultAvatars[0]);
    });
}

void ChangeNameViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _doneButton->Clicked.Add(this, &ChangeNameViewPresenter::DoneButtonClickedHandler);
    _changeNameButton->Clicked.Add(this, &ChangeNameViewPresenter::EnableInputField);
    _nameInputField->Ended.Add(this, &ChangeNameViewPresenter::SubmitProfileName);
}

Profile& ChangeNameViewPresenter::OwnProfile() const { return _context->Resolve<IAccountManager>()->Profile(); }

void ChangeNameViewPresenter::OnShow() {
    ModalsViewPresenter::OnShow();
    SelectedDisplayName = CutToUnits(base::Trimmed(OwnProfile().DisplayName()), _maxLength);
    _nameInputField->SetText(SelectedDisplayName);
    // A stored name that is too short shows the error at once, before the player types.
    SubmitProfileName(SelectedDisplayName);
    RefreshNameColor();
    FillAvatars();
    _scrollRect->SetVerticalPosition(1);
}

void ChangeNameViewPresenter::OnHide() {
    ModalsViewPresenter::OnHide();
    _nameInputField->Unfocus();
    _asyncAvatar->ManualStop();
}

// --- The name ---

bool ChangeNameViewPresenter::IsValid(std::string_view name) const {
    // The first test asks for more than _minLength - 1 units, the second for at most _maxLength.
    // With 4 and 22, a name of 3 units survives the first cut unchanged and is refused; one of 23
    // is changed by the second and refused too.
    return CutToUnits(name, _minLength - 1) != name && CutToUnits(name, _maxLength) == name;
}

void ChangeNameViewPresenter::SubmitProfileName(const std::string& text) {
    const std::string name(base::Trimmed(text));
    _errorHandler->SetActive(!IsValid(name));
    // An emptied field gets the last accepted name back, while a name of the wrong length stays
    // there for the player to mend.
    if (name.empty()) _nameInputField->SetText(SelectedDisplayName);
    if (IsValid(name)) SelectedDisplayName = name;
}

// The button lies over the whole field, which takes letters only after a tap on it. They replace the name that stands
// there; after a second tap they go on behind it.
void ChangeNameViewPresenter::EnableInputField() {
    _errorHandler->SetActive(false);
    // Has to be read before Focus, which would make each tap look like the second.
    const bool isFirstTap = !_nameInputField->IsFocused();
    _nameInputField->Focus();
    engine::Keyboard::Press(isFirstTap ? engine::Key::SelectAll : engine::Key::End);
    OwnProfile().Set(&ProfileDataModel::IsDisplayNameOverriden, true);
    RefreshNameColor();
}

void ChangeNameViewPresenter::RefreshNameColor() {
    _nameInputField->label->color =
        OwnProfile().Data().IsDisplayNameOverriden ? _overridenNameColor : _defaultNameColor;
}

void ChangeNameViewPresenter::DoneButtonClickedHandler() {
    _nameInputField->Unfocus();
    // The field itself is checked, because SelectedDisplayName keeps the last good name and would
    // hide that the present text is wrong.
    if (!IsValid(base::Trimmed(_nameInputField->Text()))) return;
    if (Connectivity::Reachable) return TriggerOnCloseClicked();
    _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&_doneButton->Owner(), "OFFLINE_CONNECTION_PROBLEM");
}

// --- The picture ---

std::string ChangeNameViewPresenter::GetSocialAvatarName() const {
    const ProfileDataModel& data = OwnProfile().Data();
    // The order is the precedence: the first picture that is not empty wins.
    for (const std::string* picture : {&data.FacebookAvatar, &data.GoogleAvatar, &data.RaveAvatar}) {
        if (!picture->empty()) return *picture;
    }
    // An account without a picture gives an empty name, which FillAvatars leaves out. The
    // placeholder is for a player with neither of these two entries.
    return data.AppleId.empty() && data.RaveDisplayName.empty() ? std::string(placeholderAvatar) : "";
}

// That of the linked account, the present one, then the game's own.
void ChangeNameViewPresenter::FillAvatars() {
    for (const auto& item : std::exchange(_avatars, {})) item->Owner().Destroy();
    // The old items are gone, and Select would otherwise reach for one of them to clear its mark.
    _selected = nullptr;
    std::vector<std::string> names{GetSocialAvatarName(), OwnProfile().Avatar()};
    names.insert(names.end(), DefaultAvatars.begin(), DefaultAvatars.end());
    for (const std::string& name : names) {
        const auto isThere = [&](const auto& item) { return item->AvatarName == name; };
        // A picture that is listed already is skipped. If the present avatar is one of the game's
        // own, it stands near the front and does not come again further down.
        if (name.empty() || std::ranges::any_of(_avatars, isThere)) continue;
        AvatarItem* item = _avatars.emplace_back(&engine::Clone(*_avatarTemplate, _avatarsRoot.Get())).Get();
        item->Setup(name);
        item->GetComponent<engine::Button>()->Clicked.Add(this, [this, item] { AvatarSelectedHandler(*item); });
        if (name == OwnProfile().Avatar()) Select(*item);
    }
}

void ChangeNameViewPresenter::AvatarSelectedHandler(AvatarItem& item) {
    if (item.AvatarName != placeholderAvatar) return Select(item);
    // A tap on the placeholder is an offer to log in. The selection stays as it was.
    LogInteraction("edit_profile", "login");
    if (CheckConnection(*_context)) _context->Resolve<IAccountManager>()->LoginToPlatforms();
}

void ChangeNameViewPresenter::Select(AvatarItem& item) {
    if (_selected) _selected->SetAsSelected(false);
    _selected = &item;
    item.SetAsSelected(true);
    _asyncAvatar->Setup({item.AvatarName, OwnProfile().Country()});
}

}  // namespace Zelk
