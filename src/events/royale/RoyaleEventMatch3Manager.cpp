/*
 * Ties the joined royales to one level. Setup notes which royales take part; MakeScoresPenalizable
 * then sets their steps aside, and the level's end restores them and counts a win or a loss. Later
 * calls reach a royale only through Royales(), which leaves out rounds joined after Setup and
 * those already decided. BeforeRetry lets the player see a lost round before the next attempt.
 */
#include "events/royale/RoyaleEventVisualConfig.h"
#include "events/royale/RoyaleFlows.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"

namespace Zelk {

// The part of all joined royales in a level.
class RoyaleEventMatch3Manager : public base::Service, public IGameEventMatch3Manager {
public:
    RoyaleEventMatch3Manager(IContext& context, bool hasOwnMap)
        : _context(&context), _manager(context.Resolve<RoyaleEventManager>()), _hasOwnMap(hasOwnMap) {}

    engine::Asset<engine::Template> Background() const override {
        // A level with its own map keeps its own background; otherwise the foremost joined royale
        // provides it, and null stands for no royale background.
        const RoyaleEvent* royale = _hasOwnMap ? nullptr : _manager->GetHighestPriorityEvent(&RoyaleEvent::Joined);
        if (!royale) return nullptr;
        return RoyaleEventVisualConfig::ThemedView(*_context, royale->Uid(), ThemePlacementId::Level_BG);
    }
    void Setup(BoardSetup&) override {
        // Setup starts the list afresh, so that royales of an earlier attempt are not counted in
        // this one.
        _activeEvents.clear();
        for (const auto& royale : _manager->GetEvents(&RoyaleEvent::Joined)) {
            _activeEvents.push_back(royale->Uid());
            royale->BeginAttempt();
        }
    }
    void MakeScoresPenalizable() override {
        for (const auto& royale : Royales()) royale->CacheToPenalizableData();
    }
    void AddLosses(std::vector<LevelLoss>& losses) const override {
        for (const auto& royale : Royales()) {
            // Nothing is at stake once the time is up, since ResetStep then leaves the step as it
            // is.
            if (royale->HasRunOutOfTime()) continue;
            const auto icon = _manager->Resources().FindSprite(royale->Uid(), "icon");
            // The amount reads as step over last step, so step 3 gives "3/" and then LastStep.
            // CurrentStep() still tells the true step while it is set aside.
            losses.push_back({OutOfMovesContentTypes::RoyaleEvent, icon ? icon.Name() : "loading_balloon",
                              fmt::format("{}/{}", royale->CurrentStep(), RoyaleEvent::LastStep), royale->Uid(),
                              "KVR_OOM_BALLOON_ROYALE_WARNING_TEXT"});
        }
    }
    void RestorePenalizableScore() override {
        for (const auto& royale : Royales()) royale->TryRestorePenalizableScore();
    }
    void ProcessOnLevelWin() override {
        for (const auto& royale : Royales()) royale->WinStep();
    }
    void ProcessOnLevelLose() override {
        for (const auto& royale : Royales()) royale->ResetStep();
    }
    base::Async<> BeforeRetry() override {
        const auto flows = _context->Resolve<RoyaleFlows>();
        RoyaleEvent* lost = flows->FindDueForAutoShow(RoyaleAutoshowCondition::Match3);
        // With no window to show, the retry goes on at once; otherwise it waits until the window
        // has closed.
        if (!lost || _hasOwnMap) co_return;
        auto window = flows->AutoShow(*lost);
        co_await window;
    }
    void Report(LevelEventsReport& report) const override {
        // Goes by the noted uids and not by Royales(), so a round that this very level decided is
        // still reported.
        for (const std::string& uid : _activeEvents) report.multipliers.Set(uid, 0);
    }

private:
    // Those joined when the attempt began, and still undecided.
    std::vector<std::shared_ptr<RoyaleEvent>> Royales() const {
        // Shared pointers keep the royales alive while the callers loop, even if a rebuild
        // replaces them meanwhile.
        return _manager->GetEvents([this](const RoyaleEvent& royale) {
            return royale.IsRoundOpen() && std::ranges::count(_activeEvents, royale.Uid());
        });
    }

    base::Ref<IContext> _context;
    base::Ref<RoyaleEventManager> _manager;
    std::vector<std::string> _activeEvents;
    bool _hasOwnMap;  // the level is of another event, whose look and windows it keeps
};

static void JoinLevelWithRoyales(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    if (HasAny(ScreenType::PopupCity, screen) || !context.Find<RoyaleEventManager>()) return;
    managers.AddManager(
        std::make_shared<RoyaleEventMatch3Manager>(context, HasAny(ScreenType::AlternateLevelScreen, screen)));
}
LEVEL_HOOK("royales", JoinLevelWithRoyales);

}  // namespace Zelk
