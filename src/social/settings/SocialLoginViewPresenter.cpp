/*
 * Fills the settings view from data handed in and hides what has nothing to offer. The profile,
 * the page addresses and the languages each come through a call of their own. The language list is
 * built by cloning a template; a click on a flag only raises LanguageSelected, and the marks move
 * when SetLanguage is called. Closing is refused once the delete panel is beyond return.
 */
#include "social/settings/SocialLoginViewPresenter.h"

#include "core/text/LanguageHelper.h"
#include "engine/scene/Template.h"
#include "player/profile/Profile.h"
#include "services/IExternalLinksOpener.h"

namespace Zelk {

DESCRIBE(LanguageItemView, BASE(engine::Component), FIELD(_flag), FIELD(_mark), FIELD(_name));
DESCRIBE(SocialLoginViewPresenter, BASE(ModalsViewPresenter), FIELD(BackgroundButton), FIELD(ChangeNameButton),
         FIELD(SaveProgressButton), FIELD(HelpButton), FIELD(RestoreButton), FIELD(CommunityButton),
         FIELD(FacebookButton), FIELD(FacebookGroupButton), FIELD(InstagramButton), FIELD(PrivacyPolicyButton),
         FIELD(TermsServiceButton), FIELD(ResetAccountButton), FIELD(DeleteAccountButton), FIELD(DeletePanel),
         FIELD(_playerName), FIELD(_asyncAvatar), FIELD(_loginText), FIELD(_loginHint), FIELD(_currentLanguageText),
         FIELD(_languages), FIELD(_languageTemplate));

void LanguageItemView::Init(SystemLanguage language, const base::Event<SystemLanguage>& selected) {
    _language = language;
    Owner().SetName(base::ToText(language));
    _flag->sprite = engine::Asset<engine::Sprite>("language_" + LanguageHelper::GetAGLanguages().at(language));
    _name->SetTextId(base::ToText(language) + "_TRANSLATED");
    // The lambda keeps a reference to the event, not a copy, so the event must outlive this item.
    // The presenter passes its own LanguageSelected.
    GetComponent<engine::Button>()->Clicked.Add(this, [this, &selected] { selected(_language); });
}

void SocialLoginViewPresenter::ShowProfile(const Profile& profile, bool isAnyPlatformLoggedIn) {
    _playerName->SetLiteral(profile.Name());
    _asyncAvatar->Setup({profile.Avatar(), profile.Country()});
    _loginText->SetTextId(isAnyPlatformLoggedIn ? "SOCIAL_LOGOUT" : "SOCIAL_LOGIN_WHEN_LOGGED_BY_OTHER");
    const std::string account = engine::Label::Literal(profile.Data().RaveDisplayName);
    _loginHint->SetTextId(isAnyPlatformLoggedIn ? "SETTINGS_LOGGED_IN" : "SETTINGS_LOGIN_HINT", {account});
}

void SocialLoginViewPresenter::OfferPages(const IExternalLinksOpener& links) {
    bool hasAny = false;
    for (const auto& [button, page] : {std::pair(CommunityButton, OwnPage::Community),
                                       {FacebookButton, OwnPage::Facebook},
                                       {FacebookGroupButton, OwnPage::FacebookGroup},
                                       {InstagramButton, OwnPage::InstagramWeb}}) {
        const bool isThere = !links.AddressOf(page).empty();
        button->Owner().SetActive(isThere);
        hasAny |= isThere;
    }
    // The parent is hidden too when none of the four pages has an address. With only Instagram
    // filled in, three buttons vanish and the parent stays.
    CommunityButton->Owner().Parent()->SetActive(hasAny);
}

void SocialLoginViewPresenter::OfferLanguages(const std::vector<SystemLanguage>& languages) {
    constexpr size_t mostOfLargeFlags = 4;
    // A second call would clone every flag again, so the first list that is not empty stands.
    if (!_flags.empty()) return;
    for (const SystemLanguage language : languages) {
        _flags.emplace_back(&engine::Clone(*_languageTemplate, _languages.Get()))->Init(language, LanguageSelected);
    }
    // Four languages are shown at 1.5 times the size; with five the container keeps its own scale.
    if (languages.size() <= mostOfLargeFlags) _languages->SetLocalScale({1.5f, 1.5f, 1});
}

void SocialLoginViewPresenter::SetLanguage(SystemLanguage language) {
    // Only flags that exist already get a mark, so this has to follow OfferLanguages.
    for (const auto& flag : _flags) flag->ShowChoice(language);
    _currentLanguageText->SetTextId(base::ToText(language) + "_TRANSLATED");
}

// The back key comes here too.
void SocialLoginViewPresenter::OnCloseButtonClick() {
    if (!DeletePanel->IsBeyondReturn()) ModalsViewPresenter::OnCloseButtonClick();
}

}  // namespace Zelk
