#pragma once

#include "base/Hold.h"
#include "meta/episodes/screen/EpisodeScreenViewPresenter.h"

namespace Zelk {

class EpisodicScenesManager;
class GenericHudManager;
class IEpisodeTaskManager;
class MessageDispatcher;

// The construction view: a hammer over each thing that can be built, and one button that builds all that the stars pay
// for. A tap pays and saves at once; stars, dust and words only show it. It lives as long as one showing of the screen,
// so whatever it holds or waits for ends with that.
class EpisodeConstruction : public base::Object {
public:
    EpisodeConstruction(IContext& context, EpisodeScreenViewPresenter& view);

    // Raised when the scene's last task has been shown, and the HUD's bar is full. The view has closed by then.
    base::Event<const std::string&> SceneCompleted;

    void Show();
    // Waits until the buttons have appeared, and is ignored while something is being built.
    void Hide();
    // It closes with what is being built now, before the two at the roadside speak of it.
    void HideAfterThisTask() { _isHideRequested = _state == State::Building; }
    bool IsOpen() const { return _state != State::Hidden; }
    bool CanHideConstruction() const { return _state == State::Hidden || _state == State::Shown; }

private:
    enum class State { Hidden, Showing, Shown, Building };
    base::Async<> Offer();
    void OfferBatch();
    BuildButton* OfferTask(size_t task, const std::vector<std::string>& phase);
    void Close();
    base::Async<> TellNotEnoughStars();
    void TellNotReady(engine::SceneObject* anchor);

    void OnTaskTapped(size_t task);
    void OnBatchTapped();
    base::Async<> Build(std::vector<size_t> tasks, base::Ref<BuildButton> button);
    std::vector<size_t> Pay(const std::vector<size_t>& tasks);
    base::Async<> Comment(size_t task);  // the two at the roadside
    base::Async<> FlyStars(base::Ref<BuildButton> button, base::Hold starsOnCounter);
    base::Async<> FinishScene();
    bool IsPhoto(size_t task) const { return task + 1 == _view->Scene().Tasks().size(); }

    IContext& _context;
    base::Ref<EpisodeScreenViewPresenter> _view;
    base::Ref<EpisodicScenesManager> _scenes;
    base::Ref<IEpisodeTaskManager> _tasks;
    base::Ref<GenericHudManager> _hud;
    base::Ref<MessageDispatcher> _messages;
    const std::string _sceneUid;

    State _state = State::Hidden;
    base::Hold _noHud, _starsBar;
    std::vector<size_t> _batch;
    int _landedStars = 0;
    bool _isHideRequested = false, _progressBarFillReady = true;
};

}  // namespace Zelk
