#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

#include <string>
#include <vector>

// For a player who has got somewhere before its bundles did:
//
//     const auto arrival = AwaitBundles(*this, context, {"downloadable/cards/all"});
//     if (co_await arrival) OpenAlbum();
//
// True at once if they are here. Otherwise he watches them come, and it is true if he then taps the button to go on.
// If they cannot come he reads why, and may try again. The wait ends with its owner; the download goes on whatever he
// does.
namespace Zelk {

base::Async<bool> AwaitBundles(base::Object& owner, base::Ref<IContext> context, std::vector<std::string> names);
// The same for those of a city or a scene.
base::Async<bool> AwaitLocation(base::Object& owner, base::Ref<IContext> context, const std::string& locationUid);

}  // namespace Zelk
