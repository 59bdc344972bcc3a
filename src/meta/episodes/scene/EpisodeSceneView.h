#pragma once

#include "config/SceneRules.h"
#include "meta/episodes/scene/CharacterWithBubblesHolder.h"
#include "ui/buttons/BuildButton.h"

namespace Zelk {

// The top of a scene's view. It finds its pieces, buttons and characters below itself, so a scene is nothing but
// content: docs/scenes.md. Tasks go by their index here, which is one less than the number in their names.
class EpisodeSceneView : public engine::Component {
public:
    DESCRIBED;
    float SnapshotDelay = 0.5f;  // before the photograph at the end of several tasks in a row
    engine::Vec2 PhotoCentre;    // what the photograph is aimed at

    // Shows these tasks as built, at once. A scene that has been built in is not set up again: make a new one.
    void ShowTasks(SceneTasks tasks, const std::vector<std::string>& completedTasks);
    bool Shows(const SceneTasks& tasks, const std::vector<std::string>& completedTasks) const;
    void ShowFirst(size_t count);
    void ShowFinished() { ShowFirst(9); }
    // The old things go and the new ones come, while the characters cheer.
    void Build(size_t task);

    // Destroys it, and gives back the memory of its pictures unless the same scene stands elsewhere.
    void Dismiss();

    const SceneTasks& Tasks() const { return _configs; }
    bool IsBuilt(size_t task) const { return _built >> (task + 1) & 1; }
    BuildButton* ButtonOf(size_t task) const;  // null if the view lacks it

    base::Async<> ShowIntroSpeechBubbles();
    base::Async<> ShowTaskSpeechBubbles(size_t task);
    void PutBubblesBelow(bool isBelow);

private:
    static unsigned BitsOf(const SceneTasks& tasks, const std::vector<std::string>& completedTasks);
    void ShowPieces();
    base::Async<> Say(std::string dizorSpeech, std::string ruveduSpeech);
    std::string LatestLineOf(Character character) const;

    base::Ref<engine::SceneObject> _buildEffect;  // copied to the button of the task that is built
    SceneTasks _configs;
    unsigned _built = 0;
};

}  // namespace Zelk
