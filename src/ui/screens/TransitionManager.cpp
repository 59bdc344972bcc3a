/*
 * Closes and opens the curtain around a change of screens, and runs the bar and the tips in front
 * of it. BeginTransition picks a curtain and waits until it covers the screen; EndTransition waits
 * for the least time, hides the extras and starts the opening, whose end IsGone reports. Between
 * the two, SetProgressValue can be called at any time and does nothing until a bar is due.
 * _current and _kind describe the change under way; a null _current means that there is no
 * curtain.
 */
#include "ui/screens/TransitionManager.h"

#include "base/Clock.h"
#include "base/Patience.h"
#include "config/tables/System.h"
#include "core/collections/ListExtensions.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "ui/audio/AudioProxy.h"
#include "ui/themes/IThemeManager.h"

namespace Zelk {

using base::Clock, engine::Assets, engine::Template;

DESCRIBE(TransitionManager, BASE(engine::Component), FIELD(_curtain), FIELD(_progressBar), FIELD(_loadingBar),
         FIELD(_tipsPlate), FIELD(_tipsText), FIELD(_progressTweenTime), FIELD(_timeBeforeShowingProgressBar),
         FIELD(_timeBeforeShowingTips));

namespace {

constexpr double tipTime = 7, longestCurtainWait = 10;

// As the table of screens says; null for those that it does not name.
std::shared_ptr<DefaultTransition> KindOfTransition(const IContext& context, const std::string& uid) {
    const auto config = context.Find<IConfig>();
    auto row = config ? config->Get<ScreenConfig>(uid) : nullptr;
    auto kind = row ? CreateTransition(row->Transition) : nullptr;
    if (!kind) return nullptr;
    // Splits at the commas and skips empty names: "a,,b" gives "a" and "b". Blanks are not trimmed
    // and become part of a name.
    std::string_view names = row->TransitionPrefab;
    while (!names.empty()) {
        const size_t end = std::min(names.find(','), names.size());
        if (end) kind->Prefabs.emplace_back(names.substr(0, end));
        names.remove_prefix(std::min(end + 1, names.size()));
    }
    return kind;
}

}  // namespace

void TransitionManager::OnCreate() { HideExtras(); }

base::Async<ScreenFadeOutParams> TransitionManager::BeginTransition(ScreenType screen, ScreenType previousScreen,
                                                                    const IContext& context) {
    // Cleared first, so that the early returns below leave no curtain: IsGone is then true and
    // EndTransition has nothing to open.
    _kind = nullptr;
    _current = nullptr;
    // The loading screen is a curtain itself: it stays until the next one is there, and fades.
    if (previousScreen == ScreenType::LoadingScreen) co_return ScreenFadeOutParams{0, 0.5f};
    if (screen == ScreenType::LoadingScreen) co_return ScreenFadeOutParams{};

    const base::Ref services(&context);
    const auto kind = KindOfTransition(context, base::ToText(screen));
    if (kind && !kind->HasCurtain()) co_return ScreenFadeOutParams{};
    std::string name = kind ? kind->PickCurtain(context) : "";
    if (name.empty()) name = _curtain->Name();
    // The themed curtain is tried first, then the one with the plain name, and at last _curtain.
    if (const auto themes = context.Find<IThemeManager>())
        _current = co_await FindCurtain(themes->GetThemedTransition(name));
    if (!_current) _current = co_await FindCurtain(name);
    if (_current) _kind = kind;
    if (!_current) _current = _curtain;
    _current->Init(*services);
    _begun = Clock::RealTime();
    // The curtain of a city or an event comes silently, and so does the plain one.
    const bool isAnnounced = _kind && std::ranges::find(_kind->Prefabs, name) != _kind->Prefabs.end();
    // The name compared is the one before theming, so a themed curtain is announced like its plain
    // form.
    if (isAnnounced && previousScreen != ScreenType::LevelScreen) AudioProxy::PlaySound("TransitionScreenIn");
    _current->Show();
    base::Patience patience("the closed curtain", longestCurtainWait);
    while (_current && !_current->IsShown() && patience.Lasts()) co_await base::NextFrame();
    // Started only now that the curtain is closed or has used up its time. The handle is kept
    // because HideExtras must stop the tips.
    if (_kind && _kind->AllowShowingTips()) _tips = ShowTips(services);
    if (_loadingBar && !(_kind && _kind->AllowShowingProgressBar())) {
        _loadingBar->Owner().SetActive(true);
        _loadingBar->Rebind();
    }
    co_return ScreenFadeOutParams{};
}

base::Async<base::Ref<TransitionPrefab>> TransitionManager::FindCurtain(std::string name) {
    // An entry whose curtain has been destroyed since, or never was one, does not count and is
    // loaded again.
    if (auto* known = _curtains.Find(name); known && *known) co_return *known;
    if (_curtain && name == _curtain->Name()) co_return _curtain;
    const std::string file = "curtains/" + name;
    if (name.empty() || !Assets::Has<Template>(file)) co_return nullptr;
    auto loading = Assets::Load<Template>(file);
    // After 2 seconds the caller goes on with another curtain. Nothing is stored in that case, so
    // the next change tries to load this one again.
    base::Patience patience(file, 2);
    while (!loading.IsDone()) {
        if (!patience.Lasts()) co_return nullptr;  // the next time, perhaps
        co_await base::NextFrame();
    }
    if (!loading.Succeeded() || !loading.Get().IsFound()) co_return nullptr;
    auto& object = loading.Get()->Instantiate(&Owner());
    object.MoveToBack();  // bar and tips are in front
    // Inactive until Show, or IsVisible would be true before the curtain is used.
    object.SetActive(false);
    base::Ref<TransitionPrefab> curtain = object.GetComponent<TransitionPrefab>();
    if (!curtain) BDebug::LogError(LogCat::Resources, "{} is no curtain", file);
    _curtains[name] = curtain;
    co_return curtain;
}

base::Async<> TransitionManager::EndTransition() {
    // Counts from just before the curtain began to close, so its closing motion is part of the
    // least time. With HintsTransition and _begun at 100, it cannot start to open before 101.
    const double earliest = _begun + (_kind ? _kind->MinimumTime() : 0);
    base::Patience patience("the moment to open the curtain", longestCurtainWait);
    while (_current && (Clock::RealTime() < earliest || !_current->CanBeEnded()) && patience.Lasts()) {
        co_await base::NextFrame();
    }
    HideExtras();
    if (!_current) co_return;
    if (_kind && !_kind->Prefabs.empty()) AudioProxy::PlaySound("TransitionScreenOut");
    // Only starts the motion. _current is kept, since IsGone watches it until it is no longer
    // visible.
    _current->Hide();
}

void TransitionManager::HideExtras() {
    // The tips run in an endless loop, so this is what ends them.
    _tips.Stop();
    _progressTarget = 0;
    if (_progressBar) _progressBar->Clean();
    if (_progressBar) _progressBar->SetProgress(0);
    if (_progressBar) _progressBar->Owner().SetActive(false);
    if (_tipsPlate) _tipsPlate->Hide();
    if (!_loadingBar) return;
    // A bar that is turning leaves with its own motion; in another state it would have none to
    // play, and is switched off at once.
    _loadingBar->State() == "Turning" ? _loadingBar->SetTrigger("Outro") : _loadingBar->Owner().SetActive(false);
}

// Quick changes show no bar: with the preset 0.5 seconds and _begun at 100, it is allowed only
// after 100.5, and only once the curtain is closed.
bool TransitionManager::CanShowProgressBar() const {
    return _progressBar && _current && _current->IsShown() && _kind && _kind->AllowShowingProgressBar() &&
           Clock::RealTime() > _begun + _timeBeforeShowingProgressBar;
}

void TransitionManager::SetProgressValue(float value) {
    if (!CanShowProgressBar()) return;
    // Until something is known it creeps ahead: a bar that stands still looks broken. It never goes back.
    if (!_progressBar->Owner().Active()) {
        _progressBar->Owner().SetActive(true);
        FillTo(0.5f, 10);
    }
    // With the bar at 0.1 and no target yet, 0.3 is taken and ends the slow creep. Had the bar
    // crept to 0.35 already, 0.3 would be ignored.
    if (value <= std::max(_progressTarget, _progressBar->Progress())) return;
    _progressTarget = value;
    FillTo(value, _progressTweenTime);
}

void TransitionManager::FillTo(float value, float seconds) {
    _progressBar->Clean();
    _progressBar->AnimateProgressTo(value, seconds, engine::Ease::OutCubic).SetRealTime();
}

base::Async<> TransitionManager::ShowTips(base::Ref<const IContext> context) {
    const auto texts = context->Find<ILocalizationManager>();
    const auto tips = context->Resolve<IConfig>()->Get<TransitionTipsConfig>();
    // Without a plate, a label, texts or tips there is nothing to show, and it ends before its
    // first wait.
    if (!_tipsPlate || !_tipsText || !texts || tips.empty()) co_return;
    co_await base::RealSeconds(_timeBeforeShowingTips);
    for (;;) {
        _tipsText->text = texts->getLocalizedText(GetRandomItem(tips)->second->TipLocalizedTextUid);
        // A tip without a text in this language hides the plate for its 7 seconds, so that no
        // empty plate is seen.
        _tipsText->text.empty() ? _tipsPlate->Hide() : _tipsPlate->Show();
        co_await base::RealSeconds(tipTime);
    }
}

}  // namespace Zelk
