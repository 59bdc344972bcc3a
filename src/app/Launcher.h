#pragma once

#include "app/AppController.h"

namespace Zelk {

// Keeps the game running. When it asks for a restart, everything in it is made anew, as if the program had started
// again; only the window and what has been loaded for it stay.
class Launcher : public base::Object {
public:
    Launcher();
    ~Launcher() override;

    AppController& Game() const { return *_game; }

private:
    void AddToPlayScript();
    void OnFrameEnd();
    void End();

    std::shared_ptr<Preferences> _preferences;  // one for the whole process: two would overwrite each other's file
    std::unique_ptr<AppController> _game;
};

}  // namespace Zelk
