#pragma once

#include "events/competition/CompetitionGameEvent.h"
#include "ui/themes/Palette.h"

namespace Zelk {

// A competition that is played on a map of its own, one round after the other. Nobody has to qualify for it, and it
// has no leagues.
class SideMapGameEvent : public CompetitionGameEvent {
public:
    SideMapGameEvent(std::shared_ptr<const GameEventConfig> eventConfig, GameEventManager& manager);

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::SideMap; }
    virtual ScreenType HomeScreen() const { return ScreenType::SideMapScreen; }
    virtual ScreenType LevelScreen() const { return ScreenType::SideMapLevelScreen; }

    // --- Rounds ---
    int CurrentRound() const { return State ? State->CurrentRound : 0; }  // so many are won
    void CompleteRound();
    std::vector<std::string> GetLevels() const;
    std::string CurrentLevel() const;  // empty without a list
    // Which of `count` levels that round plays: first all in their order, then shuffled by the seed.
    static int LevelIndexOf(int round, int count, uint32_t seed);

    // --- Score and reward ---
    void AddScore(int delta, bool append) override;
    void DebugSetScore(int score) override;
    int GenerateScore(Stage) const override { return 1; }
    float ProgressRatio() const override { return 0; }
    float ProgressRatioLastDelta() const override { return 0; }
    RewardDict ClaimReward() override;
    GameEventRewardLocParams GetCurrentRewardLocalizationParams() const override { return {}; }

    // --- Its way ---
    bool IsQualified() const override { return false; }
    bool IsReadyToRelease() const override;
    void MigrateData(GameEventBase& other) override;

    // --- How it shows itself ---
    bool CanShowInScreen(ScreenType screen) const override;
    bool ShouldQualificationAnnouncementBeAutoShown() const override { return false; }
    bool ShouldEndAnnouncementBeAutoShown() const override {
        return IsEnded() && IsReadyToQualify() && (IsWon() || HoldsUpNext());
    }
    bool IsIntroducedOn(ScreenType screen) const override {
        return screen == HomeScreen() && IntroductionAlreadyShown();
    }
    void DescribeForHud(HudMapEvent& shown) override;
    std::pair<std::string, std::string> GetDialogueHeader() const override;
    std::string GetStartNotificationTitle() const override;
    std::string GetStartNotificationMessage() const override;

protected:
    bool CanFetchData() const override;
    void HandleLaunch() override;
    virtual bool HasTakenPart() const { return InfoAlreadyShown() && CurrentScore() > 0; }
    virtual void OnPlaceClaimed() {}
    // For "mayor_paris" and the prefix "mayor_", the text PARIS_NAME.
    std::string CityNameAfter(std::string_view prefix) const;
    std::string TextWithCity(const std::string& textId, const std::string& city) const;
};

// What is left to play after the last level of the road. The level button leads to it, and it has no icon.
class EndOfContentGameEvent : public SideMapGameEvent {
public:
    using SideMapGameEvent::SideMapGameEvent;

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::EndOfContent; }
    bool IsReadyToRelease() const override;
    bool ShouldAutoShowInfo() const override { return false; }
    bool ShouldShowIntroduction() const override { return false; }  // it waits for the button
    void MarkIntroRead() override {}                                // only who enters becomes its guest
    bool ShouldEndAnnouncementBeAutoShown() const override {
        return IsEnded() && IsReadyToQualify() && !IsUpdatingDataNow();
    }

protected:
    bool HasTakenPart() const override { return IntroductionAlreadyShown() && CurrentScore() > 0; }
    void OnPlaceClaimed() override;
};

// Each is null if there is no such event.
SideMapGameEvent* FindSideMap(const IContext& context, const std::string& eventUid);
SideMapGameEvent* CurrentSideMap(const IContext& context);  // on whose screen the player is, or is about to be
// The foremost of that kind that runs, or has ended and is not claimed yet.
SideMapGameEvent* ForemostSideMap(const IContext& context, GameEventGameplayType type);

std::string NameOfCurrentRound(const IContext& context);  // "Round 3"
engine::Asset<PaletteSettings> PaletteOfCurrentEvent(const IContext& context);

}  // namespace Zelk
