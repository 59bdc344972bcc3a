#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "core/context/IContext.h"

#include <set>

namespace Zelk {

ENUM(NarrativeDialogsPlaces, Info, VipEnd, LevelStartMatch3, LevelFinishedCityMap);

// Plays the dialogs that LevelNarrativeConfig ties to levels, each once in a run of the game.
class LevelNarrativeController : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    // Ends when the dialog has, in whatever way; at once if there is nothing to tell.
    base::Async<> Tell(std::string levelUid, NarrativeDialogsPlaces place);

private:
    base::Ref<IContext> _context;
    std::set<std::string> _shownDialogsWithinASession;
};

}  // namespace Zelk
