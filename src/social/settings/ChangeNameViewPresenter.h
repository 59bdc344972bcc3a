/*
 * Declares the view for changing name and avatar, and the item that stands for one picture in its
 * list. The view clones items from a template, marks one of them as selected, and offers the two
 * choices to its controller through its public members.
 */
#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/images/AsyncImage.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class Profile;

// One picture to choose.
class AvatarItem : public engine::Component {
public:
    DESCRIBED;
    std::string AvatarName;  // one of the game's own, or an address

    void Setup(std::string avatarName);
    void SetAsSelected(bool selected) { _selectedHolder->SetActive(selected); }

private:
    // Setup gives it a default picture if its own fails to load.
    base::Ref<AsyncImage> _avatarImage;
    base::Ref<engine::SceneObject> _selectedHolder;
};

class ChangeNameViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    std::string SelectedDisplayName;  // the last one that was long and short enough
    // Empty as long as no item is selected, which is so if the profile's avatar is empty and the
    // player has not picked one.
    std::string SelectedAvatar() const { return _selected ? _selected->AvatarName : ""; }

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override { _context = &context; }
    void OnShow() override;
    void OnHide() override;

private:
    Profile& OwnProfile() const;
    bool IsValid(std::string_view name) const;
    void SubmitProfileName(const std::string& text);
    void EnableInputField();
    void RefreshNameColor();
    void DoneButtonClickedHandler();

    void FillAvatars();
    std::string GetSocialAvatarName() const;
    void AvatarSelectedHandler(AvatarItem& item);
    void Select(AvatarItem& item);

    // Both limits are inclusive: 4 and 22 units are accepted.
    int _minLength = 4, _maxLength = 22;  // in 16-bit units, as servers count
    engine::Color _defaultNameColor, _overridenNameColor;
    base::Ref<engine::Button> _changeNameButton, _doneButton;
    base::Ref<engine::TextInput> _nameInputField;
    base::Ref<engine::SceneObject> _errorHandler, _avatarsRoot;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::ScrollView> _scrollRect;
    base::Ref<AvatarItem> _avatarTemplate;

    base::Ref<IContext> _context;
    // Rebuilt on each show; _selected points to one of these or is empty, so the two have to be
    // reset together.
    std::vector<base::Ref<AvatarItem>> _avatars;
    base::Ref<AvatarItem> _selected;
};

}  // namespace Zelk
