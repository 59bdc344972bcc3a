/*
 * Declares the settings view and the flag item that it clones for each language. Data is pushed in
 * through the public methods, and the player's choices go out through the public buttons and
 * LanguageSelected, so the view itself changes neither the language nor the profile.
 */
#pragma once

#include "core/device/PlatformUtil.h"
#include "social/settings/DeleteAccountPanel.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class IExternalLinksOpener;
class Profile;

// One flag in the list of languages.
class LanguageItemView : public engine::Component {
public:
    DESCRIBED;
    void Init(SystemLanguage language, const base::Event<SystemLanguage>& selected);
    // Compares with the language that Init stored, so Init has to come first.
    void ShowChoice(SystemLanguage chosen) { _mark->SetActive(chosen == _language); }

private:
    base::Ref<engine::Image> _flag;
    base::Ref<engine::SceneObject> _mark;
    base::Ref<LocalizedText> _name;
    SystemLanguage _language{};
};

// The view of the settings. Its controller listens to the buttons.
class SocialLoginViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> BackgroundButton, ChangeNameButton, SaveProgressButton, HelpButton, RestoreButton,
        CommunityButton, FacebookButton, FacebookGroupButton, InstagramButton, PrivacyPolicyButton, TermsServiceButton,
        ResetAccountButton, DeleteAccountButton;
    base::Ref<DeleteAccountPanel> DeletePanel;
    // Each flag item holds a reference to this event, which therefore must not be replaced or
    // destroyed before the items.
    base::Event<SystemLanguage> LanguageSelected;

    void ShowProfile(const Profile& profile, bool isAnyPlatformLoggedIn);
    // Those that there are.
    void OfferPages(const IExternalLinksOpener& links);
    void OfferLanguages(const std::vector<SystemLanguage>& languages);
    void SetLanguage(SystemLanguage language);

protected:
    void OnCloseButtonClick() override;

private:
    base::Ref<engine::Label> _playerName;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<LocalizedText> _loginText, _loginHint, _currentLanguageText;
    base::Ref<engine::SceneObject> _languages;
    base::Ref<LanguageItemView> _languageTemplate;
    // Filled by OfferLanguages alone; once it holds something, the list counts as built.
    std::vector<base::Ref<LanguageItemView>> _flags;
};

}  // namespace Zelk
