#pragma once

#include "engine/ui/TextInput.h"
#include "hud/social/TeamLogoView.h"
#include "social/teams/TeamRecords.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// All logos, to choose one. Its grid is built when it is first shown.
class TeamLogoSelectionScreen : public engine::Component {
public:
    DESCRIBED;

    void Show(base::Delegate<const std::string&> logoSelectedCallback);
    void Hide() { Owner().SetActive(false); }

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Button> _closeButton;
    base::Ref<engine::SceneObject> _root;
    base::Ref<TeamLogoView> _logoTemplate;
    base::Delegate<const std::string&> _logoSelectedCallback;
};

// The form for a new team, and for editing one.
class TeamDataView : public engine::Component {
public:
    DESCRIBED;

    void SetFields(const TeamCreationData& team);
    // Nothing if the name is too short or too long, which the form then says, or if the level is no number.
    std::optional<TeamCreationData> TryValidate();

protected:
    void OnCreate() override;
    void OnEnable() override { _teamLogoSelectionScreen->Hide(); }

private:
    void ChooseLogoHandler();
    void ShowLogo(const std::string& logoUid);

    base::Ref<TeamLogoSelectionScreen> _teamLogoSelectionScreen;
    std::vector<base::Ref<engine::Button>> _chooseLogoButton;
    base::Ref<TeamLogoView> _teamLogoView;
    std::string _defaultTeamLogo = "logo_1";
    int _minCharacters = 5, _maxCharacters = 30;
    base::Ref<LocalizedText> _minCharactersLimitText;
    base::Ref<engine::TextInput> _teamNameInputField, _teamDescriptionInputField;
    std::string _logoUid;
};

}  // namespace Zelk
