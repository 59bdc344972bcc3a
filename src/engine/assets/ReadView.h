#pragma once

#include "engine/assets/Assets.h"

namespace engine {

class Template;

// Reads a view on another thread, without its pictures: for one that will be needed, but is not shown yet. Whoever
// shows it awaits Assets::Load, which brings them. Empty if there is none of that name.
base::Async<Asset<Template>> ReadView(std::string name);

}  // namespace engine
