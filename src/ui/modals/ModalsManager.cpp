/*
 * Decides when a requested modal may open, and follows it until it has closed. PushModal merges a
 * request, puts it in the immediate or the delayed queue, or passes it straight to Display.
 * ServeQueues takes from the queues frame by frame while nothing blocks. Display waits for the
 * view and Present shows it, so a modal moves from a queue through _loading to _open, and through
 * _hiding while its view leaves. HideModal undoes whichever of these stages it finds. The result
 * of a request is posted once its last holder lets go, so moving or dropping a Waiting also
 * settles its fate.
 */
#include "ui/modals/ModalsManager.h"

#include "base/Clock.h"
#include "base/Patience.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/log/BDebug.h"
#include "core/log/ClassName.h"
#include "engine/app/Application.h"
#include "engine/assets/Backdrops.h"
#include "engine/assets/LatePictures.h"
#include "engine/ui/Keyboard.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/views/ViewsResources.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(ModalsManager, BASE(BaseViewsManager), FIELD(_locker));

namespace {

constexpr double longestWait = 30;               // for a view; after that the player gets the screen back
constexpr double longestWaitForPictures = 0.05;  // the rest comes while the window appears
constexpr double secondsUntilRest = 1.5;
constexpr int mostWindowsWithPictures = 3;
constexpr size_t mostViewsKept = 6;

template <class List>
bool Has(const List& list, const ModalsController& modal) {
    return std::any_of(list.begin(), list.end(), [&](auto& held) { return held == &modal; });
}

bool AnySays(const std::vector<std::function<bool()>>& tests) {
    return std::any_of(tests.begin(), tests.end(), [](auto& test) { return test(); });
}

// Equal to another Subject with the same text, and to no other kind of parameters.
class Subject : public ModalSetupParamsBase {
public:
    explicit Subject(std::string subject) : _subject(std::move(subject)) {}
    bool Equals(const ModalSetupParamsBase& other) const override {
        const auto* same = dynamic_cast<const Subject*>(&other);
        return same && same->_subject == _subject;
    }

private:
    std::string _subject;
};

}  // namespace

ModalSetupParams About(std::string subject) { return std::make_shared<Subject>(std::move(subject)); }

void ModalsManager::OnCreate() {
    engine::Application::LowMemory.Add(this, [this] { OnLowMemory(); });
    if (_locker) _locker->SetActive(false);
}

void ModalsManager::InitializeByContext(IContext& context) {
    // Kept for the controllers, which are made later, when their type is first asked for.
    _context = &context;
    _screens = context.Find<IScreensManager>();
    _blocker = context.Find<IGenericModalsBlocker>();
    if (!_screens) return;
    _screens->OnScreenChangingStarted.Add(this, &ModalsManager::OnScreenChanging);
    _screens->OnScreenTransitionComplete.Add(this, [this](ScreenType) { RemoveLongUnseen(); });
}

void ModalsManager::ReleaseByContext(IContext&) {
    for (auto& [type, entry] : ControllerViewMap) {
        base::Guard([&controller = *entry.controller] {
            if (controller.OwnsView()) controller.GetView()->DisposeResources();
            if (controller.OwnsView()) controller.GetView()->DisposeContext();
            controller.DisposeContext();
        });
    }
}

ModalsController* ModalsManager::TryCreateModalView(ModalsType type) {
    const std::string prefab = ViewsResources::GetPrefabName(type).Or("");
    if (type == ModalsType::None || prefab.empty()) return nullptr;
    if (!ControllerViewMap.contains(int(type))) {
        const auto* maker = base::Registry<ModalMaker>::Find(base::ToText(type));
        auto made = maker ? maker->make() : std::make_shared<ModalsController>();
        // Set before Init, because that runs OnContextInitialized, where a controller may already
        // ask for its type.
        made->_type = type;
        made->Init(*_context);
        ControllerViewMap[int(type)] = {int(type), prefab, made, {}, {}};
    }
    auto& entry = ControllerViewMap.at(int(type));
    // Asked for on each call, since RemoveViews may have destroyed the view while the controller
    // stayed.
    PreloadView(entry);
    return static_cast<ModalsController*>(entry.controller.get());
}

void ModalsManager::PushModal(ModalsController& modal, ShowMode mode, base::Text tag, ModalSetupParams params,
                              std::shared_ptr<ModalRequest> request) {
    auto* entry = FindEntry(modal);
    if (!entry) return BDebug::LogError(LogCat::General, "{} is no modal of this game", ClassName(typeid(modal)));
    ModalPushed.Guarded(modal);
    PreloadView(*entry);
    Waiting waiting{&modal, std::move(tag), std::move(params), std::move(request)};
    // This merely marks the request. It ends with that mark when the local Waiting goes out of
    // scope on return.
    const auto merge = [&] {
        if (waiting.request) waiting.request->end = ModalEnd::Merged;
    };
    const auto isSame = [&](const Waiting& other) { return other == &modal && waiting.IsSameAs(other.params); };
    if (IsOpen(modal) && waiting.IsSameAs(_asked[modal.Type()])) return merge();
    // Its turn has come with equal parameters, but its view is not ready yet. It is in no queue
    // then, so the queues alone would not show the repeat.
    const bool comes = Has(_loading, modal) && waiting.IsSameAs(_asked[modal.Type()]);
    if (waiting.params && (comes || std::ranges::any_of(_immediate, isSame))) return merge();

    if (mode == ShowMode::Delayed) {
        const auto same = std::ranges::find_if(_delayed, isSame);
        if (same != _delayed.end()) {
            // The repeat gives its newer tag to the one in line, which keeps its place.
            // PickDelayed goes by that tag.
            same->tag = std::move(waiting.tag);
            merge();
        } else {
            _delayed.push_back(std::move(waiting));
        }
        // While a modal is open no loop is needed for the delayed ones; HideModal starts it when
        // the last one closes.
        if (_open.empty()) Serve();
        return;
    }
    const bool isInLine = Has(_immediate, modal) || Has(_loading, modal);
    // Without a set-up it would bring nothing new to the one that is coming.
    if (isInLine && !waiting.HasSetUp()) return merge();
    // One controller shows one request at a time, so a second has to wait even if nothing blocks.
    // A view that is still leaving counts as taken, too.
    if (isInLine || IsOpen(modal) || modal.IsVisible() || (!modal.CanBypassTransition() && IsBlocked())) {
        _immediate.push_back(std::move(waiting));
        Serve();
    } else {
        Display(std::move(waiting));
    }
}

void ModalsManager::Serve() {
    // One loop at a time, or two could take modals from the queues side by side.
    if (_serving.IsDone()) _serving = ServeQueues();
}

// As long as something waits and may come next.
base::Async<> ModalsManager::ServeQueues() {
    while (!_immediate.empty() || (!_delayed.empty() && _open.empty())) {
        // Requests made within the same frame are in line before one is picked.
        co_await base::NextFrame();
        if (IsBlocked() || !_loading.empty()) continue;
        auto& queue = _immediate.empty() ? _delayed : _immediate;
        // A modal may have opened during the frame just waited for, so this is asked again.
        if (&queue == &_delayed && (!_open.empty() || AnySays(_delayedHolds))) continue;
        auto next = &queue == &_delayed ? PickDelayed() : PickImmediate();
        // Those in line may belong to modals that are still open or leaving; the next frame tries
        // again.
        if (next == queue.end()) continue;
        Waiting waiting = std::move(*next);
        queue.erase(next);
        co_await Display(std::move(waiting));
        co_await base::NextFrame();  // each has a moment of its own
    }
}

// The modal that was asked for last, once its view has finished leaving; its requests are served in their order.
ModalsManager::Queue::iterator ModalsManager::PickImmediate() {
    // With shop, race 1 and race 2 in line, the search from the back finds the race window, and
    // the one from the front then gives race 1. While that is open race 2 is passed over, so the
    // shop can come next, on top.
    const auto last = std::find_if(_immediate.rbegin(), _immediate.rend(),
                                   [this](auto& one) { return !IsHiding(*one.modal) && !IsOpen(*one.modal); });
    if (last == _immediate.rend()) return _immediate.end();
    return std::find(_immediate.begin(), _immediate.end(), last->modal.Get());
}

// What goes on with the last one's subject comes first, then the lowest priority, then the newest.
ModalsManager::Queue::iterator ModalsManager::PickDelayed() {
    bool byTag = !_lastTag.IsEmpty() &&
                 std::any_of(_delayed.begin(), _delayed.end(), [this](auto& one) { return one.tag == _lastTag; });
    auto best = _delayed.end();
    for (auto at = _delayed.begin(); at != _delayed.end(); ++at) {
        if (IsHiding(*at->modal) || (byTag && at->tag != _lastTag)) continue;
        // With "<=" a later one wins a tie: priorities 5, 2, 2 give the third.
        if (best == _delayed.end() || at->modal->DisplayPriority() <= best->modal->DisplayPriority()) best = at;
    }
    if (best == _delayed.end() || !best->HasSetUp()) return best;
    // Requests with set-ups for the same modal and tag form a series, so its earliest is taken
    // instead of the newest. If there is none before it, the search ends at best itself.
    return std::find_if(_delayed.begin(), best,
                        [&](auto& one) { return one.modal == best->modal && one.tag == best->tag; });
}

base::Async<> ModalsManager::Display(Waiting waiting) {
    Modal modal = waiting.modal;
    if (!modal) co_return;
    _lastTag = waiting.tag;
    // From here on the modal counts as in line, so a push from its own set-up is not taken for a
    // new one. Taking it out of this list is how HideModal cancels the opening.
    _loading.push_back(modal);
    CrashLoggerService::Log("PushModal NotReady " + base::ToText(modal->Type()));
    _asked[modal->Type()] = waiting.params;
    if (waiting.params) base::Guard([&] { modal->Setup(*waiting.params); });
    // This may run before the view is there; what needs the view goes through DoWhenReady and runs
    // in Present.
    if (waiting.HasSetUp()) base::Guard([&] { waiting.request->setUp(*modal); });
    base::Patience patience("the modal " + base::ToText(modal->Type()), longestWait);
    // Tells a sweep of all modals during the wait from a plain Hide. After a sweep the count
    // differs, and a request that must be seen goes back in line.
    const int sweeps = _sweeps;
    // Where late pictures are allowed they delay the window by 0.05 seconds at most, otherwise by
    // up to 30. The view itself is waited for in either case.
    const double endOfPictures =
        base::Clock::RealTime() + (engine::LatePictures::AreAllowed ? longestWaitForPictures : longestWait);
    base::Async<> pictures;
    if (auto* entry = FindEntry(*modal); entry && entry->object) pictures = engine::Backdrops::Restore(*entry->object);
    const auto lacksPictures = [&] { return !pictures.IsDone() && base::Clock::RealTime() < endOfPictures; };
    while (modal && Has(_loading, *modal) && (!modal->IsReady() || lacksPictures())) {
        auto* entry = FindEntry(*modal);
        // The modal stays in the loading list here, so it still counts as wanted. Unless it is
        // ready it ends in the error below, and its request as Dropped.
        if (!entry || entry->hasFailed || !patience.Lasts()) break;
        ShowLocker();
        co_await base::NextFrame();
    }
    // HideModal has taken it out if nobody wants it any more.
    bool isWanted = modal && Has(_loading, *modal);
    std::erase_if(_loading, [&](auto& held) { return !held || held == modal; });
    ShowLocker();
    if (!isWanted) {
        if (sweeps != _sweeps && waiting.MustBeSeen()) PutOff(std::move(waiting));
        co_return;
    }
    if (modal->IsReady()) {
        modal->_request = std::move(waiting.request);
        Present(*modal);
    } else {
        BDebug::LogError(LogCat::Resources, "the modal {} cannot open", base::ToText(modal->Type()));
    }
}

void ModalsManager::Present(ModalsController& modal) {
    auto& entry = *FindEntry(modal);
    engine::Backdrops::FreeWhileHidden(*entry.object);
    // Moved to the end, so the list runs from the longest unseen view to the latest, as
    // RemoveLongUnseen expects.
    std::erase(_seen, entry.object);
    _seen.push_back(entry.object);
    // A copy, because Hide takes modals out of the open list during the loop.
    for (auto& other : std::vector(_open)) {
        if (other && FindEntry(*other)->object == entry.object) other->Hide();  // one view shows one modal at a time
    }
    // The view now belongs to this modal, so an earlier one that was leaving with it no longer
    // counts as leaving.
    std::erase_if(_hiding, [&](auto& held) { return !held || held->GetView() == modal.GetView(); });
    // Before the events and Show, so whoever asks from there already finds it open, and a Hide
    // from there closes it properly.
    _open.push_back(&modal);
    CrashLoggerService::Log("ShowModal WaitForControllerIsReady " + base::ToText(modal.Type()));
    ModalShown.Guarded(modal);
    ModalShownType.Guarded(modal.Type());
    entry.object->MoveToFront();
    engine::Keyboard::Focus(nullptr);  // it was for what lies below now
    try {
        // The stored set-ups fill the view before it is shown, so old content does not appear
        // first.
        modal.TriggerDoWhenReady();
        modal.Show();
        TellLater(&modal);
    } catch (...) {
        base::LogException(std::current_exception(), "the modal " + entry.prefab);
        modal.Hide();  // half a modal would only be in the way
    }
}

// Until the player has come to where it can be seen.
void ModalsManager::PutOff(Waiting waiting) {
    _delayed.push_back(std::move(waiting));
    Serve();
}

base::Async<> ModalsManager::TellLater(Modal modal) {
    co_await base::NextFrame();
    co_await base::NextFrame();
    // One that was closed within these two frames hears nothing of having been shown.
    if (modal && IsOpen(*modal)) modal->OnPostShow();
}

void ModalsManager::HideModal(ModalsController& modal) {
    CrashLoggerService::Log("HideModal " + base::ToText(modal.Type()));
    std::erase_if(_hiding, [](auto& held) { return !held || !held->IsVisible(); });
    // Not open, so this calls off what is still to come. The requests taken out of the queues keep
    // their initial end, Dropped.
    if (!IsOpen(modal)) {
        // A second tap on a modal that is leaving does not mean those who wait for it with a set-up of their own.
        const auto isMeant = [&](const Waiting& one) { return one == &modal && !(one.HasSetUp() && IsHiding(modal)); };
        std::erase_if(_delayed, isMeant);
        std::erase_if(_immediate, isMeant);
        std::erase_if(_loading, [&](auto& held) { return held == &modal; });
        return;
    }
    // Its view may take a while to leave, and until then the modal cannot be picked again.
    if (modal.IsVisible() && !Has(_hiding, modal)) _hiding.push_back(&modal);
    std::erase_if(_open, [&](auto& held) { return !held || held == &modal; });
    ModalSetupParams asked = std::exchange(_asked[modal.Type()], nullptr);
    // Taken off the modal, so it ends with this block unless LeadOn or the queue still holds it.
    // One that is put off gets its final end when it closes later.
    if (auto request = std::exchange(modal._request, nullptr)) {
        request->end = _isSweeping ? ModalEnd::SweptAway : ModalEnd::Closed;
        if (_isSweeping && request->mustBeSeen) PutOff({&modal, _lastTag, std::move(asked), std::move(request)});
    }
    // Told after the lists are up to date, so a listener sees the modal as closed and may push
    // another.
    ModalHidden.Guarded(modal);
    if (_open.empty() && HasModalInQueue()) Serve();
    if (_open.empty()) FreePictures();
}

// A change of screens does this too. Who opens one window after the other at home would not come to that.
base::Async<> ModalsManager::FreePictures() {
    co_await base::Seconds(secondsUntilRest);
    // Asked after the wait, because another window may have opened or come into line in the
    // meantime.
    if (!IsShowingAModal(true)) engine::Backdrops::FreeWindows(mostWindowsWithPictures);
}

void ModalsManager::HideAllModals() {
    // The old value is restored later, so a sweep started from within another does not end the
    // outer one early.
    const bool wasSweeping = std::exchange(_isSweeping, true);
    const auto isPassing = [](const Waiting& waiting) { return !waiting.MustBeSeen(); };
    _sweeps++;
    for (auto& modal : std::vector(_open)) {
        if (modal && !IsHiding(*modal)) base::Guard([&] { modal->Hide(); });
        if (modal && IsOpen(*modal)) HideModal(*modal);  // it has thrown, or has a Hide of its own that takes a while
    }
    _isSweeping = wasSweeping;
    _open.clear();
    for (auto* queue : {&_delayed, &_immediate}) {
        Queue dropped = std::exchange(*queue, {});
        // Those that may go come first, and both groups keep their order. A late purchase, an
        // offer and a second purchase become offer, purchase, purchase; the two purchases, if they
        // must be seen, return to the queue.
        const auto kept = std::ranges::stable_partition(dropped, isPassing);
        queue->assign(std::make_move_iterator(kept.begin()), std::make_move_iterator(kept.end()));
        dropped.erase(kept.begin(), kept.end());
        // Told from a list of its own, so a push from here cannot disturb the loop.
        for (const Waiting& one : dropped) base::Guard([&] { one.modal->OnDiscard(); });
    }
    // Display notices that its modal is gone from the list and puts the request off if it must be
    // seen. One that may open over a curtain goes on loading.
    std::erase_if(_loading, [](auto& modal) { return !modal || !modal->CanBypassTransition(); });
    _serving.Stop();
    if (HasModalInQueue()) Serve();
    ShowLocker();
}

void ModalsManager::ShowLocker() {
    // The locker follows the loading list, so this is called after a change to it. When HideModal
    // has changed it, the waiting Display does so in its next frame.
    if (_locker) _locker->SetActive(!_loading.empty());
}

bool ModalsManager::IsBlocked() const {
    return (_screens && _screens->IsTransitionInProgress()) || (_blocker && _blocker->IsBlocked()) || AnySays(_holds);
}

bool ModalsManager::IsOpen(const ModalsController& modal) const { return Has(_open, modal); }

// The list may still hold modals whose views have finished leaving, so visibility decides as well.
bool ModalsManager::IsHiding(const ModalsController& modal) const { return Has(_hiding, modal) && modal.IsVisible(); }

// One that is loading has left its queue but is not open yet; without it there would seem to be
// nothing coming.
bool ModalsManager::HasModalInQueue() const { return !_immediate.empty() || !_delayed.empty() || !_loading.empty(); }

bool ModalsManager::IsShowingAModal(bool includingQueue) const {
    return !_open.empty() || (includingQueue && HasModalInQueue());
}

bool ModalsManager::IsShowingModal(ModalsType type, bool includingQueue) const {
    auto* entry = ControllerViewMap.Find(int(type));
    // A type that was never asked for has no entry, and so cannot be open or in line.
    if (!entry) return false;
    auto& modal = static_cast<ModalsController&>(*entry->controller);
    return IsOpen(modal) ||
           (includingQueue && (Has(_delayed, modal) || Has(_immediate, modal) || Has(_loading, modal)));
}

base::Async<> ModalsManager::AtRest() const {
    constexpr int aMoment = 4;  // frames
    for (int frame = 0; frame < aMoment; frame++) {
        // Each busy check starts the count again: after the last one come three quiet checks, a
        // frame apart. That bridges the short gap in which one window has closed and its caller
        // opens the next.
        if (IsShowingAModal(true) || IsBlocked() || _sequences.Any()) frame = 0;
        co_await base::NextFrame();
    }
}

std::string ModalsManager::LogQueue() const {
    auto list = [](const char* name, const std::vector<Waiting>& queue) {
        std::string tags;
        for (const auto& waiting : queue) tags += std::string(tags.empty() ? "" : ",") + waiting.tag.Or("");
        return fmt::format("{} = [{}]", name, tags);
    };
    // For example "_modalsQueue = [race,shop], _immediateModalsQueue = []". A modal that is
    // loading is in neither list.
    return list("_modalsQueue", _delayed) + ", " + list("_immediateModalsQueue", _immediate);
}

std::vector<ModalsType> ModalsManager::OnLowMemory() {
    return RemoveViews([](auto&) { return true; });
}

std::vector<ModalsType> ModalsManager::RemoveRareModals() {
    return RemoveViews([](engine::SceneObject& object) {
        const auto* view = object.GetComponent<ModalsViewPresenter>();
        return view && view->IsDestroyable();
    });
}

// Behind a curtain. A player opens the same few windows again and again; all others would only fill the memory.
void ModalsManager::RemoveLongUnseen() {
    std::erase_if(_seen, [](const auto& view) { return !view; });
    if (_seen.size() <= mostViewsKept) return;
    const auto latest = _seen.end() - mostViewsKept;
    // With eight views seen, the first two may go and the latest six stay. A view that was loaded
    // but never shown is not in the list, so it stays as well.
    RemoveViews([&](engine::SceneObject& view) { return std::find(_seen.begin(), latest, &view) != latest; });
}

// Destroys the chosen views that are not in use and returns their types. The controllers remain,
// and the next request loads the view again.
std::vector<ModalsType> ModalsManager::RemoveViews(const std::function<bool(engine::SceneObject&)>& isMeant) {
    auto isInUse = [this](const ControllerView& entry) {
        auto& modal = static_cast<ModalsController&>(*entry.controller);
        return IsShowingModal(modal.Type(), true) || IsHiding(modal);
    };
    std::vector<ModalsType> removed;
    for (auto& [type, entry] : ControllerViewMap) {
        // Several types may share one view, so it stays as long as one of them is open, in line or
        // leaving.
        auto isUser = [&, &entry = entry](auto& other) {
            return other.second.object == entry.object && isInUse(other.second);
        };
        if (!entry.object || std::any_of(ControllerViewMap.begin(), ControllerViewMap.end(), isUser)) continue;
        if (!isMeant(*entry.object)) continue;
        removed.push_back(ModalsType(type));
        DestroyView(entry);
    }
    return removed;
}

}  // namespace Zelk
