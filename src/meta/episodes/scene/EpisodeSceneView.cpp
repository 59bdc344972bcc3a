/*
 * Keeps which tasks of a scene are built as bits in _built and passes them to the pieces below it,
 * which decide for themselves whether they are seen. ShowTasks and ShowFirst set the whole picture
 * at once, while Build adds one task and lets the pieces play their change. The task configs given
 * to ShowTasks also supply the characters' lines, so without them the view can be built in but has
 * nothing to say.
 */
#include "meta/episodes/scene/EpisodeSceneView.h"

#include "config/tables/Map.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "engine/assets/Backdrops.h"
#include "engine/scene/Scene.h"
#include "meta/episodes/scene/ScenePiece.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(EpisodeSceneView, BASE(engine::Component), FIELD(SnapshotDelay), FIELD(PhotoCentre), FIELD(_buildEffect));

unsigned EpisodeSceneView::BitsOf(const SceneTasks& tasks, const std::vector<std::string>& completedTasks) {
    unsigned bits = 0;
    // Index 0 sets bit 1, so the bits match the task numbers that pieces use and bit 0 stays
    // clear. With the first and third tasks done the result is 2 + 8 = 10. Stopping at 30 tasks
    // keeps the shift within an unsigned.
    for (size_t task = 0; task < std::min<size_t>(tasks.size(), 30); task++) {
        if (std::ranges::count(completedTasks, tasks[task]->Uid) > 0) bits |= 2u << task;
    }
    return bits;
}

bool EpisodeSceneView::Shows(const SceneTasks& tasks, const std::vector<std::string>& completedTasks) const {
    return tasks == _configs && BitsOf(tasks, completedTasks) == _built;
}

void EpisodeSceneView::ShowTasks(SceneTasks tasks, const std::vector<std::string>& completedTasks) {
    _configs = std::move(tasks);
    _built = BitsOf(_configs, completedTasks);
    ShowPieces();
    for (auto* holder : Owner().GetComponentsInChildren<CharacterWithBubblesHolder>(true)) {
        holder->Tapped.Add(this, [this, holder](Character who) { holder->ShowSpeechBubble(who, LatestLineOf(who)); });
    }
}

void EpisodeSceneView::ShowFirst(size_t count) {
    // For a count of 3 this is 16 - 2 = 14, bits 1 to 3; for 0 it is 0.
    _built = (2u << count) - 2;
    ShowPieces();
}

void EpisodeSceneView::ShowPieces() {
    for (auto* piece : Owner().GetComponentsInChildren<ScenePiece>(true)) piece->Show(_built);
}

void EpisodeSceneView::Build(size_t task) {
    // Set before the pieces are told, since a piece that comes with this task checks the new bits.
    // Their coroutines are not awaited, so they all play side by side.
    _built |= 2u << task;
    for (auto* piece : Owner().GetComponentsInChildren<ScenePiece>(true)) piece->Build(int(task) + 1, _built);
    for (auto* holder : Owner().GetComponentsInChildren<CharacterWithBubblesHolder>()) holder->Cheer();
    const BuildButton* button = ButtonOf(task);
    if (!button || !_buildEffect) return;
    engine::SceneObject& effect = _buildEffect->Clone(&Owner());
    effect.SetPosition(button->Owner().Position());
    engine::Tween::Wait(3).OnComplete(&effect, [&effect] { effect.Destroy(); });
}

// The view "airport_scene" is painted from the atlas "airport".
void EpisodeSceneView::Dismiss() {
    const std::string name = Name();
    // Switched off first, so that the search below does not find this view itself and keep the
    // atlas for it.
    Owner().SetActive(false);
    bool standsElsewhere = false;
    engine::Scene::Current().Visit([&](engine::SceneObject& object) {
        standsElsewhere |= object.Active() && object.Name() == name && object.GetComponent<EpisodeSceneView>();
    });
    Owner().Destroy();
    if (!standsElsewhere) engine::Backdrops::FreeAtlas(name.substr(0, name.rfind('_')));
}

BuildButton* EpisodeSceneView::ButtonOf(size_t task) const {
    for (auto* button : Owner().GetComponentsInChildren<BuildButton>(true)) {
        // Just the last character of the name counts: index 0 looks for '1', index 8 for '9'.
        if (button->Name().ends_with(char('1' + task))) return button;
    }
    return nullptr;
}

// --- What the characters say ---

base::Async<> EpisodeSceneView::ShowIntroSpeechBubbles() {
    if (!_configs.empty()) co_await Say(_configs[0]->DizorIntroSpeech, _configs[0]->RuveduIntroSpeech);
}

base::Async<> EpisodeSceneView::ShowTaskSpeechBubbles(size_t task) {
    return Say(_configs.at(task)->DizorSpeech, _configs.at(task)->RuveduSpeech);
}

void EpisodeSceneView::PutBubblesBelow(bool isBelow) {
    for (auto* holder : Owner().GetComponentsInChildren<CharacterWithBubblesHolder>(true))
        holder->PutBubblesBelow(isBelow);
}

base::Async<> EpisodeSceneView::Say(std::string dizorSpeech, std::string ruveduSpeech) {
    // Reported here, once per line, however many holders then speak it.
    if (!dizorSpeech.empty()) VantorFunnelEvent::DialogueNarrative(dizorSpeech);
    if (!ruveduSpeech.empty()) VantorFunnelEvent::DialogueNarrative(ruveduSpeech);
    for (auto* holder : Owner().GetComponentsInChildren<CharacterWithBubblesHolder>()) {
        co_await holder->ShowSpeechBubbles(dizorSpeech, ruveduSpeech);
    }
}

std::string EpisodeSceneView::LatestLineOf(Character character) const {
    const bool isDizor = character == Character::Dizor;
    // Goes from the last task to the first. If tasks 0 to 2 are built and task 2 has no line for
    // this character, task 1's is taken; with none at all, the intro line is.
    for (size_t task = _configs.size(); task-- > 0;) {
        const std::string& line = isDizor ? _configs[task]->DizorSpeech : _configs[task]->RuveduSpeech;
        if (IsBuilt(task) && !line.empty()) return line;
    }
    if (_configs.empty()) return "";
    return isDizor ? _configs[0]->DizorIntroSpeech : _configs[0]->RuveduIntroSpeech;
}

}  // namespace Zelk
