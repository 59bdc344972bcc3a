#pragma once

#include "base/Registry.h"
#include "level/hooks/IGameEventMatch3Manager.h"

// Lets a feature take part in levels. The function is called whenever a level's screen is shown, and adds as many
// managers as it likes:
//
//     static void JoinLevel(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
//         if (HasAny(ScreenType::Levels, screen)) managers.AddManager(std::make_shared<ButlerGiftInLevel>());
//     }
//     LEVEL_HOOK("butler", JoinLevel);
#define LEVEL_HOOK(name, Function) REGISTER(::Zelk::LevelHook, name, {Function})

namespace Zelk {

// All that take part in the level on the screen, by their SortOrder. They live as long as the level's context.
class GameEventMatch3ManagersCollection : public base::Service {
public:
    using Manager = std::shared_ptr<IGameEventMatch3Manager>;

    void AddRegistered(IContext& context, ScreenType screen);
    void AddManager(Manager manager);
    const std::vector<Manager>& Managers() const { return _managers; }

    // One that throws is logged: it must cost neither the others nor the player their result.
    void ForEveryManager(const std::function<void(IGameEventMatch3Manager&)>& action) const;
    template <class Method, class... Args>
    void Tell(Method method, Args&&... args) const {
        ForEveryManager([&](IGameEventMatch3Manager& manager) { (manager.*method)(args...); });
    }
    // Waits for one after the other.
    base::Async<> InTurn(std::function<base::Async<>(IGameEventMatch3Manager&)> step);
    // The first answer that differs from the empty one.
    template <class Answer>
    Answer FirstAnswer(Answer (IGameEventMatch3Manager::*question)() const) const {
        for (const Manager& manager : _managers) {
            if (Answer answer = (*manager.*question)(); answer != Answer{}) return answer;
        }
        return {};
    }

    std::string GetFirstActiveGameEventUid() const;
    std::vector<LevelLoss> Losses() const;  // all that giving up now takes, as every window tells it
    LevelEventsReport Report() const;

private:
    std::vector<Manager> _managers;
};

struct LevelHook {
    void (*join)(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers);
};

// Lets a score that its event has booked already fly to the event's counter, with the level's reward.
void ShowEventScore(IContext& context, const Level& level, GameEventGameplayType type, const std::string& eventUid,
                    int score);

}  // namespace Zelk
