/*
 * Finds or loads the views of the controllers and hands them over. PreloadView takes a view that
 * is here already or starts LoadView, which makes the object from its template and passes it to
 * Bind. Bind gives it to the controller and notes in the entry whether that worked. Entries that
 * name the same template come to hold the same object, so it is destroyed only with the last of
 * them.
 */
#include "ui/views/BaseViewsManager.h"

#include "base/Clock.h"
#include "core/log/BDebug.h"
#include "core/log/ClassName.h"
#include "engine/assets/LatePictures.h"
#include "engine/assets/ReadView.h"
#include "engine/ui/RectTransform.h"
#include "ui/views/BaseController.h"

namespace Zelk {

using engine::Assets, engine::SceneObject, engine::Template;

DESCRIBE(BaseViewsManager, BASE(engine::Component), FIELD(_root));

void BaseViewsManager::PreloadView(ControllerView& entry) {
    // A load that is over but left the controller without a view does not stop here: it is tried
    // anew.
    if (entry.controller->GetView() || (entry.loading && !entry.loading.IsDone())) return;
    entry.hasFailed = false;
    if (auto* view = FindView(entry.prefab)) {
        Bind(entry, view);
    } else {
        entry.loading = LoadView(entry.type, entry.prefab);
    }
}

std::string BaseViewsManager::TemplateOf(const std::string& prefab) const { return _folder + prefab; }

// The view with its pictures; or without those that are still under way when a player would begin to wait.
static base::Async<engine::Asset<Template>> LoadSoon(std::string name) {
    constexpr double longestWaitForPictures = 0.05;
    engine::Asset<Template> view;
    if (engine::LatePictures::AreAllowed) {
        auto reading = engine::ReadView(name);
        view = co_await reading;
    }
    // The clock starts once the bare view is read. If the whole one is there 0.02 later, that is
    // given; if it is still loading at 0.06, the bare one is. Without a bare one the loop waits to
    // the end.
    const double latest = base::Clock::RealTime() + longestWaitForPictures;
    auto loading = Assets::Load<Template>(name);
    while (!loading.IsDone()) {
        if (view && base::Clock::RealTime() > latest) co_return view;
        co_await base::NextFrame();
    }
    co_return loading.Get();
}

base::Async<> BaseViewsManager::LoadView(int type, std::string prefab) {
    auto loading = LoadSoon(TemplateOf(prefab));
    while (!loading.IsDone()) co_await base::NextFrame();

    // Looked up by its type only now, since the entry may have gone during the wait; a reference
    // kept from before could point nowhere.
    auto* entry = ControllerViewMap.Find(type);
    if (!entry) co_return;
    auto* view = FindView(prefab);  // somebody else may have loaded it meanwhile
    if (!view && !loading.Error() && loading.Get().IsFound()) {
        const Template& loaded = *loading.Get();
        // A view without a rectangle brings its own cameras and canvases.
        view = &loaded.Instantiate(loaded.Model().Rect() ? _root.Get() : nullptr);
        // FindView looks below the root by this name. The object stays off until its presenter's
        // Show.
        view->SetName(prefab);
        view->SetActive(false);
    }
    if (!view) BDebug::LogError(LogCat::CoreViews, "Can't find view for type:{} name:{}", type, prefab);
    Bind(*entry, view);
}

// The view may be null: SetView then refuses it and the entry counts as failed. So does one whose
// controller throws while it takes the view; that is logged and goes no further.
void BaseViewsManager::Bind(ControllerView& entry, SceneObject* view) {
    entry.object = view;
    try {
        entry.hasFailed = !entry.controller->SetView(view);
    } catch (...) {
        base::LogException(std::current_exception(), "the view " + entry.prefab);
        entry.hasFailed = true;
    }
    if (entry.hasFailed) {
        BDebug::LogError(LogCat::CoreViews, "Can't find view for type:{} ctrl:{}", entry.type,
                         ClassName(typeid(*entry.controller)));
    }
}

// The entries come first, because a view without a rectangle does not stand below the root and
// could not be found there.
SceneObject* BaseViewsManager::FindView(const std::string& prefab) const {
    for (const auto& [type, entry] : ControllerViewMap) {
        if (entry.object && entry.prefab == prefab) return entry.object.Get();
    }
    // One may stand there before its controller is made, as the loading screen does.
    return _root && !prefab.empty() ? _root->Find(prefab) : nullptr;
}

BaseViewsManager::ControllerView* BaseViewsManager::FindEntry(const BaseController& controller) {
    for (auto& [type, entry] : ControllerViewMap) {
        if (entry.controller.get() == &controller) return &entry;
    }
    return nullptr;
}

bool BaseViewsManager::IsShared(const ControllerView& entry) const {
    for (const auto& [type, other] : ControllerViewMap) {
        if (&other != &entry && other.object && other.object == entry.object) return true;
    }
    return false;
}

void BaseViewsManager::DestroyView(ControllerView& entry) {
    if (!entry.object) return;
    // Of two entries with one object, the first only lets go of it; for the second it is no longer
    // shared, and it is destroyed.
    if (!IsShared(entry)) entry.object->DestroyNow();
    entry.object = nullptr;
}

}  // namespace Zelk
