#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

// Shows the end of a scene whose reward and successor are in the save already: cheers, the photograph, the reward, and
// then the next scene. It ends with `showing`.
base::Async<> CelebrateScene(base::Object& showing, IContext* context, std::string sceneUid,
                             std::string shutterSoundId);

}  // namespace Zelk
