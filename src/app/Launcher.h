#pragma once

#include "app/AppController.h"
#include "core/device/Unasked.h"

namespace engine {
class App;
}

namespace Zelk {

class EnvSelection;

// Keeps the game running. When it asks for a restart, everything in it is made anew, as if the program had started
// again; only the window and what has been loaded for it stay.
class Launcher : public base::Object {
public:
    explicit Launcher(BuildFlags flags = {}, std::shared_ptr<Unasked> unasked = std::make_shared<Unasked>());
    ~Launcher() override;

    // A build for developers has none until its servers are chosen.
    bool HasGame() const { return _game != nullptr; }
    AppController& Game() const;

    // To be called before the program ends: what the player has done last is for his other devices, too. A server that
    // does not answer keeps nobody waiting.
    void SendLastSave(engine::App& app);

private:
    void AddToPlayScript();
    void GoOnFrom(engine::App& app, int level);
    void OnFrameEnd();
    void Begin(double begun);
    void End();

    const BuildFlags _flags;
    const std::shared_ptr<Unasked> _unasked;
    EnvType _environment = EnvType::Prod;
    base::Ref<EnvSelection> _selection;
    std::shared_ptr<Preferences> _preferences;  // one for the whole process: two would overwrite each other's file
    std::unique_ptr<AppController> _game;
};

}  // namespace Zelk
