/*
 * Loads every template under "board/" ahead of play and holds it until DisposeResources, which
 * also silences the level's audio contexts. A second CacheResources does nothing while views are
 * held.
 */
#include "level/Match3ResourceProvider.h"

#include "engine/assets/Assets.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Assets;

base::Async<> Match3ResourceProvider::CacheResources() {
    if (!_views.empty()) co_return;
    std::vector<base::Async<engine::Asset<engine::Template>>> loading;
    for (const std::string& name : Assets::Names<engine::Template>()) {
        if (name.starts_with("board/")) loading.push_back(Assets::Load<engine::Template>(name));
    }
    for (auto& view : loading) {
        // Caught for each view, so one with bad data is left out and the others still load.
        try {
            _views.push_back(co_await view);
        } catch (const base::BadData& error) {
            base::LogError("A level is played without one of its views: {}", error.what());
        }
    }
}

void Match3ResourceProvider::DisposeResources() {
    SetAudioContexts(false);
    _views.clear();
}

void Match3ResourceProvider::SetAudioContexts(bool on) {
    // Emptying the list first means that switching on twice does not add a context twice.
    for (const auto& settings : std::exchange(_sounds, {})) AudioProxy::RemoveContext(*settings);
    if (!on) return;
    for (const char* name : {Match3SoundsContext, Match3VoiceoverContext}) {
        if (Assets::Has<AudioContextSettings>(name)) AudioProxy::AddContext(*_sounds.emplace_back(name));
    }
}

}  // namespace Zelk
