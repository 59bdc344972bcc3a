/*
 * Answers when a promotion may start, end and come up by itself, and loads its views. The
 * constructor turns the row into screens, actions and view names. The later answers combine the
 * schedule, the levels passed, Lua conditions and the activation times that PromotionManager
 * keeps. Views load separately: PreloadBundles has to finish before GetPrefab can give one, and
 * the state in _views connects the two.
 */
#include "store/promotions/Promotion.h"

#include "core/formats/EnumText.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ReadView.h"
#include "logic/bindings/LuaManager.h"
#include "player/ILevelsOrderingManager.h"
#include "player/ILocationManager.h"
#include "store/promotions/PromotionManager.h"

#include <cmath>

namespace Zelk {

// Positions in StartLevelCondition: the level that opens the promotion and the one that closes it.
// A shorter list gives an empty uid for what is absent.
constexpr size_t StartLevelIndex = 0, EndLevelIndex = 1;

// The schedule is made from _row and not from row, which has been moved from by then. This relies
// on _row being declared before _schedule.
Promotion::Promotion(IContext& context, std::shared_ptr<const UnifiedPromotionConfig> row)
    : _context(&context), _row(std::move(row)), _schedule(*_row) {
    ReadPlaces();
    ReadActions();
    FindViews();

    const std::string priority = InLowerCase(_row->AutoshowPriority);
    if (priority == "high") {
        AutoShowPriority = PromotionAutoShowPriority::High;
    } else if (priority != "low" && !priority.empty()) {
        BDebug::LogError(LogCat::Promotions, "Couldn't parse: {}", _row->AutoshowPriority);
    }
    // "spring,bundle" gives the family "spring" and the item "bundle". With "spring" alone, the
    // uid serves as the item.
    const auto names = PiecesOf(_row->Analytics, ',');
    if (!names.empty()) AnalyticsFamily = names[0];
    AnalyticsItem = names.size() > 1 ? names[1] : Uid();
}

void Promotion::ReadPlaces() {
    if (_row->ActiveScreens.empty()) ActiveScreens = {ScreenType::EpisodeScreen};
    for (const std::string& name : _row->ActiveScreens) {
        // Screens are tried before modals, so a name that both enums know counts as a screen.
        if (const auto screen = TryParseToEnum<ScreenType>(name, true); screen != ScreenType::None) {
            ActiveScreens.push_back(screen);
        } else if (const auto modal = TryParseToEnum<ModalsType>(name, true); modal != ModalsType::None) {
            ActiveModals.push_back(modal);
        } else {
            BDebug::LogError(LogCat::Promotions, "Couldn't parse: {}", name);
        }
    }
}

void Promotion::ReadActions() {
    AutoShowActions = _row->AutoshowActions;
    if (AutoShowActions.empty() && !_row->ModalPrefab.empty()) {
        AutoShowActions.push_back({"show_promotion", {{"promotion_uid", Uid()}}});
    }
    // AutoShowActions must be complete by now, with the default for a modal, because the icon and
    // the banner fall back on them.
    HudActions = _row->HudActions.empty() ? AutoShowActions : _row->HudActions;
    BannerActions = _row->BannerActions.empty() ? AutoShowActions : _row->BannerActions;
}

int Promotion::Priority() const {
    return _row->CategoryParams ? _row->CategoryParams->Priority : std::numeric_limits<int>::max();
}

// --- When ---

bool Promotion::HasBegun() const {
    const auto manager = _context->Resolve<PromotionManager>();
    return IsCycled() ? manager->WasActiveInCurrentCycle(Uid()) : manager->WasActive(Uid());
}

double Promotion::GetExpirationTime() const {
    // The earliest of up to three ends counts. With a start at 1000, a Duration of 600 and a
    // schedule that ends at 1500, the result is 1500 and not 1600.
    double end = _schedule.End().value_or(std::numeric_limits<double>::max());
    if (_row->Duration > 0) {
        // One that a link opens before its time has all of it left.
        const double start = HasBegun() ? _context->Resolve<PromotionManager>()->GetPromotionActivationTime(Uid())
                                        : PromotionSchedule::Now();
        end = std::min(end, start + double(_row->Duration));
    }
    const auto cycle = _schedule.CurrentCycle(PromotionSchedule::Now());
    return cycle ? std::min(end, cycle->end) : end;
}

int64_t Promotion::SecondsLeft() const {
    constexpr double longest = std::numeric_limits<int>::max() - 1;
    // Adding one after the cut makes a timer round up: 59.4 seconds left show as 60. It reaches 0
    // a full second after the end, as PromotionDeadline does, and the upper bound keeps the sum
    // within an int.
    return int64_t(std::clamp(GetExpirationTime() - PromotionSchedule::Now(), -1.0, longest)) + 1;
}

bool Promotion::IsTimestampInCurrentCycle(double timeStamp) const {
    const auto cycle = _schedule.CurrentCycle(PromotionSchedule::Now());
    return cycle && cycle->start <= timeStamp && timeStamp <= cycle->end;
}

bool Promotion::CanBeActivated() const {
    const std::string startLevel = LevelOfWindow(StartLevelIndex);
    // A missing start level counts as reached and a missing end level as still ahead, since
    // IsPassed is false for an empty uid.
    const bool isInWindow = (startLevel.empty() || IsPassed(startLevel)) && !HasLeftLevels();
    return isInWindow && _schedule.HasStarted(PromotionSchedule::Now()) && !IsExpired();
}

bool Promotion::CanBeActivatedByPredicates() const {
    // An empty StartCondition has to be let through here, because Holds is false for an empty
    // text. For EndCondition that same answer means that nothing ends it.
    return (_row->StartCondition.empty() || Holds(_row->StartCondition)) && !Holds(_row->EndCondition);
}

bool Promotion::ShouldBeDeactivated() const {
    const auto cycle = _schedule.CurrentCycle(PromotionSchedule::Now());
    // An activation from before the current cycle belongs to an earlier one, so the promotion has
    // to stop before it can begin anew.
    const bool isOfEarlierWeek =
        cycle && _context->Resolve<PromotionManager>()->GetPromotionActivationTime(Uid()) < cycle->start;
    return IsExpired() || isOfEarlierWeek || HasLeftLevels() || Holds(_row->EndCondition);
}

// Playing fast does not shorten a countdown that the player has been shown.
bool Promotion::HasLeftLevels() const {
    // With a Duration of 3600 and a start already recorded, passing the end level changes nothing;
    // before that start it still rules the promotion out.
    const bool hasClockOfItsOwn = _row->Duration > 0 && HasBegun();
    return !hasClockOfItsOwn && IsPassed(LevelOfWindow(EndLevelIndex));
}

// A promotion without an AutoshowCondition does not come up by itself.
bool Promotion::CanAutoShow() const { return IsModalReady() && Holds(_row->AutoshowCondition); }

void Promotion::ExecuteResetCall() const {
    for (const std::string& statement : PiecesOf(_row->ActivationCall, ';')) {
        if (!statement.empty()) _context->Resolve<LuaManager>()->Evaluate(statement);
    }
}

std::string Promotion::LevelOfWindow(size_t index) const {
    return index < _row->StartLevelCondition.size() ? _row->StartLevelCondition[index] : "";
}

bool Promotion::IsPassed(const std::string& levelUid) const {
    return !levelUid.empty() && _context->Resolve<ILocationManager>()->GetLevelStage(levelUid) > 0;
}

bool Promotion::Holds(const std::string& condition) const {
    return !condition.empty() && _context->Resolve<LuaManager>()->CachedEvaluateExpression(condition);
}

// --- Its views ---

void Promotion::FindViews() {
    // The names must stand in the order of PromotionPlace, whose values serve as indexes here.
    _views = {{{_row->ModalPrefab}, {_row->HudPrefab}, {_row->BannerPrefab}, {_row->IapPrefab}}};
    for (const PromotionPlace place : base::ValuesOf<PromotionPlace>()) {
        std::string& name = _views[size_t(place)].name;
        if (name.empty() || engine::Assets::Has<engine::Template>(name)) continue;
        BDebug::LogError(LogCat::Promotions, "Couldn't find {} prefab {} of promotion {}",
                         InLowerCase(base::ToText(place)), name, Uid());
        // With the name cleared, NeedsLoading is false, so a view that does not exist is not asked
        // for again and again.
        name.clear();
    }
}

bool Promotion::ShouldPreloadBundles() const {
    const std::string startLevel = LevelOfWindow(StartLevelIndex);
    if (startLevel.empty() || std::ranges::none_of(_views, &View::NeedsLoading)) return false;
    // Loading begins one level early: if level 20 opens the promotion, passing level 19 is enough.
    // If no level comes before it, the start level itself must be passed.
    const std::string before = _context->Resolve<ILevelsOrderingManager>()->GetPreviousLevelUid(startLevel, false);
    return IsPassed(before.empty() ? startLevel : before) && !IsPassed(LevelOfWindow(EndLevelIndex)) && !IsExpired() &&
           !Holds(_row->EndCondition);
}

base::Async<bool> Promotion::PreloadBundles() {
    std::vector<std::pair<View*, base::Async<engine::Asset<engine::Template>>>> loads;
    for (View& view : _views) {
        if (!view.NeedsLoading()) continue;
        // Set before the first wait, so that a call made in the meantime does not load the same
        // view twice.
        view.isLoading = true;
        // Its icon is seen at once. The pictures of the others come when a window shows them.
        const bool isIcon = &view == &_views[size_t(PromotionPlace::Hud)];
        loads.emplace_back(&view,
                           isIcon ? engine::Assets::Load<engine::Template>(view.name) : engine::ReadView(view.name));
    }
    bool hasArrived = false;
    for (const auto& load : loads) {
        View& view = *load.first;
        // A failure is caught for one view at a time, so the others still arrive. The flag is
        // cleared either way, which lets a later call try again.
        try {
            view.loaded = co_await load.second;
        } catch (const std::exception& error) {
            BDebug::LogWarning(LogCat::Promotions, "The view {} has not come: {}", view.name, error.what());
        }
        view.isLoading = false;
        hasArrived = hasArrived || view.loaded;
    }
    co_return hasArrived;
}

engine::Asset<engine::Template> Promotion::GetPrefab(PromotionPlace place) const {
    const View& view = ViewAt(place);
    // Asking IsLoaded first avoids the errors below, which tell apart a view on its way, one not
    // asked for and one without a name.
    if (view.loaded) return view.loaded;
    const std::string kind = base::ToText(place);
    if (view.isLoading) {
        BDebug::LogError(LogCat::Promotions, "{} is still loading: {}", kind, Uid());
    } else if (!view.name.empty()) {
        BDebug::LogError(LogCat::Promotions, "{} prefab was not loaded and is not being loaded {}", kind, Uid());
    } else {
        BDebug::LogError(LogCat::Promotions, "Attempt to load empty {} bundle info {}", InLowerCase(kind), Uid());
    }
    return {};
}

}  // namespace Zelk
