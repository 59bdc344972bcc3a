#include "social/teams/window/TeamDataView.h"

#include "base/Trimmed.h"
#include "base/Utf8.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(TeamLogoSelectionScreen, BASE(engine::Component), FIELD(_closeButton), FIELD(_root), FIELD(_logoTemplate));
DESCRIBE(TeamDataView, BASE(engine::Component), FIELD(_teamLogoSelectionScreen), FIELD(_chooseLogoButton),
         FIELD(_teamLogoView), FIELD(_defaultTeamLogo), FIELD(_minCharacters), FIELD(_maxCharacters),
         FIELD(_minCharactersLimitText), FIELD(_teamNameInputField), FIELD(_teamDescriptionInputField));

void TeamLogoSelectionScreen::OnCreate() {
    _closeButton->Clicked.Add(this, &TeamLogoSelectionScreen::Hide);
    const auto catalogue = TeamsLogoConfig::Load();
    catalogue->Validate();
    for (const TeamLogoConfig& logo : catalogue->TeamLogoConfigs) {
        TeamLogoView& choice = engine::Clone(*_logoTemplate, _root.Get());
        choice.Owner().SetName(logo.Uid);
        choice.Setup(logo);
        choice.SetClickCallback({this, [this, uid = logo.Uid] {
                                     _logoSelectedCallback(uid);
                                     Hide();
                                 }});
    }
}

void TeamLogoSelectionScreen::Show(base::Delegate<const std::string&> logoSelectedCallback) {
    _logoSelectedCallback = std::move(logoSelectedCallback);
    Owner().SetActive(true);
}

void TeamDataView::OnCreate() {
    for (const auto& button : _chooseLogoButton) button->Clicked.Add(this, &TeamDataView::ChooseLogoHandler);
}

void TeamDataView::SetFields(const TeamCreationData& team) {
    _teamNameInputField->SetText(team.Name);
    _teamDescriptionInputField->SetText(team.Description);
    _minCharactersLimitText->Owner().SetActive(false);
    ShowLogo(team.Icon);
}

void TeamDataView::ShowLogo(const std::string& logoUid) {
    _logoUid = logoUid;
    _teamLogoView->Setup(logoUid);
}

void TeamDataView::ChooseLogoHandler() {
    _teamLogoSelectionScreen->Show(
        {this, [this](const std::string& uid) { ShowLogo(uid.empty() ? _defaultTeamLogo : uid); }});
}

std::optional<TeamCreationData> TeamDataView::TryValidate() {
    const auto length = std::ssize(base::FromUtf8(base::Trimmed(_teamNameInputField->Text())));
    if (length < _minCharacters || length > _maxCharacters) {
        _minCharactersLimitText->Owner().SetActive(true);
        _minCharactersLimitText->SetTextId("CREATE_TEAM_NAME_LIMIT_TEXT", {_minCharacters, _maxCharacters});
        return std::nullopt;
    }
    return TeamCreationData{_teamNameInputField->Text(), _teamDescriptionInputField->Text(), _logoUid};
}

}  // namespace Zelk
