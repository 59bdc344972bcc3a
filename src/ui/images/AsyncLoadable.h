#pragma once

#include "engine/assets/Assets.h"
#include "ui/images/LoadingIndicator.h"

namespace Zelk {

// What those share that show one of the game's own assets by its name, without a hitch: one load at a time, of which
// only the last one counts, and an indicator while it takes.
class AsyncLoadable : public engine::Component {
public:
    DESCRIBED;

protected:
    // `show` is called once it is there; never, and the log tells, if it cannot be had.
    template <class T>
    void Load(const std::string& name, std::function<void(engine::Asset<T>)> show) {
        Release();
        _name = name;
        _loading = Fetch<T>(std::move(show));
    }
    void Release();
    const std::string& LoadedName() const { return _name; }

    bool _loadingIndicatorEnabled = true;

private:
    template <class T>
    base::Async<> Fetch(std::function<void(engine::Asset<T>)> show) {
        auto loading = engine::Assets::Load<T>(_name);
        if (!loading.IsDone()) ShowIndicator();
        try {
            auto asset = co_await loading;
            if (!asset) throw base::NotFound("there is nothing of that name");
            _indicator.Hide();
            show(std::move(asset));
        } catch (const base::Error& error) {
            Fail(error);
        }
    }
    void ShowIndicator();
    void Fail(const base::Error& error);

    base::Ref<engine::SceneObject> _indicatorHolder;  // none: its own object
    LoadingIndicator _indicator;
    std::string _name;
    base::Async<> _loading;
};

}  // namespace Zelk
