/*
 * Chooses praise for a combo and plays it after a short wait. RenderAwardForCombo draws a row from
 * the config, finds its text and sounds in the settings asset and hands them to ShowAward, which
 * RenderAward calls directly. Both ways share one sound timer. InitializeByContext has to come
 * first, since it supplies the services used here.
 */
#include "level/overlays/AwardRenderer.h"

#include "core/collections/ListExtensions.h"
#include "core/log/BDebug.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(AwardsSettings::Instance, FIELD(AwardUid), FIELD(LocalizedTextId), FIELD(SoundId), FIELD(SecondarySoundId));
DESCRIBE(AwardsSettings, FIELD(Settings));
DESCRIBE(AwardRenderer, BASE(engine::Component), FIELD(_secondsToPlaySound));

const AwardsSettings::Instance* AwardsSettings::FindByUid(std::string_view uid) const {
    const auto found = std::ranges::find(Settings, uid, &Instance::AwardUid);
    // The pointer leads into Settings, so it holds only while that list lives unchanged.
    return found == Settings.end() ? nullptr : &*found;
}

void AwardRenderer::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _localization = context.Resolve<ILocalizationManager>();
    _game = context.Resolve<GameController>();
    _overlays = context.Resolve<OverlaysRenderer>();
    _playSoundTween.Kill();
}

// Keeps the highest tier in one pass. With rows of 3, 5 and 5 and a count of 6, the 3 enters, the
// first 5 replaces it and the second 5 joins. With a count of 4 the 3 remains.
std::vector<const Match3AwardsConfig*> AwardRenderer::PickAwards(int matchesCount) const {
    std::vector<const Match3AwardsConfig*> best;
    for (const auto& [uid, award] : _config->Get<Match3AwardsConfig>()) {
        const int count = award->MatchesComboCount, bestCount = best.empty() ? 1 : best[0]->MatchesComboCount;
        // The last award is skipped before tiers are compared, so a lower tier steps in if it
        // stood alone at the top.
        if (count > matchesCount || count < bestCount || award->Uid == _lastShownAward) continue;
        if (count > bestCount) best.clear();
        best.push_back(&*award);
    }
    return best;
}

void AwardRenderer::RenderAwardForCombo(int matchesCount) {
    // RenderAward has no such check, so an award can still be shown through it once the game has
    // ended.
    if (_game->GameEnded()) return;
    auto candidates = PickAwards(matchesCount);
    if (candidates.empty())
        return BDebug::LogWarning(LogCat::Match3, "No suitable award found for matches count = {}", matchesCount);
    // What the chances leave over is the chance of no award: 0.5 and 0.3 leave 0.2, which the null
    // candidate stands for.
    float silence = 1;
    std::string uids;
    for (const auto* award : candidates) {
        silence -= award->ChanceToPlay;
        uids += (uids.empty() ? "" : " ") + award->Uid;
    }
    // The small tolerance lets float rounding pass. A larger excess is logged, and the draw still
    // goes on without the null candidate.
    if (silence < -1e-5f) BDebug::LogError(LogCat::Match3, "Sum of chances of {} is > 1", uids);
    if (silence > 0) candidates.push_back(nullptr);
    const auto* drawn =
        *GetRandomItemByWeight(candidates, [&](auto* award) { return award ? award->ChanceToPlay : silence; });
    // A silent draw forgets the last award, so that one may come again next time.
    if (!drawn) return _lastShownAward.clear();

    const engine::Asset<AwardsSettings> settings("AwardsSettings");
    const auto* instance = settings->FindByUid(drawn->Uid);
    if (!instance) return BDebug::LogError(LogCat::Match3, "Award settings instance not found for {}", drawn->Uid);
    _lastShownAward = drawn->Uid;
    ShowAward(instance->LocalizedTextId, false, {instance->SoundId, instance->SecondarySoundId});
}

void AwardRenderer::RenderAward(const std::string& textId, const std::string& soundId, bool victory) {
    ShowAward(textId, victory, {soundId});
}

// Of two awards in quick succession only the second is heard.
void AwardRenderer::ShowAward(const std::string& textId, bool victory, std::vector<std::string> soundIds) {
    // The text is used just for a victory. If the banner cannot be made, the sound still plays.
    if (BoardOverlayEffect* banner = victory ? _overlays->LoadAndLaunchOverlay("level/VictoryBanner") : nullptr) {
        banner->text->text = _localization->getLocalizedText(textId);
    }
    // The ids are copied into the callback because it runs after this method has returned.
    const auto play = [soundIds] {
        for (const std::string& sound : soundIds) {
            if (!sound.empty()) AudioProxy::PlaySound(sound, false, false);
        }
    };
    _playSoundTween.Kill();
    _playSoundTween = engine::Tween::Wait(_secondsToPlaySound).SetOwner(this).OnComplete(base::Delegate<>(this, play));
}

}  // namespace Zelk
