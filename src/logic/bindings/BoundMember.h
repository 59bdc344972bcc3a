#pragma once

#include "base/Registry.h"
#include "core/context/IContext.h"
#include "logic/expressions/Callable.h"

// Makes something of the game readable or callable from the expressions in tables, by one line beside its code:
//
//     BOUND_MEMBER("episodes:IsSceneCompleted", &IEpisodeTaskManager::IsSceneCompleted);
//     BOUND_MEMBER("daily_trivia.Streak", [](DailyTriviaManager& trivia) { return trivia.Streak(); });
//
// Methods are named with a colon, properties with a full stop. The class of the method, or the first parameter of the
// lambda, is a service of the player's context, or `Player` for the one of that moment. Up to two parameters follow.
// One name may be bound with several signatures.
#define BOUND_MEMBER(name, ...)                                              \
    [[maybe_unused]] static const bool DESCRIBE_JOIN_(bound_, __COUNTER__) = \
        ::Zelk::BoundMember::Add(name, ::Zelk::bindings::AsFunction(__VA_ARGS__))

namespace Zelk {

class IPlayerManager;
class Player;

struct BoundMember {
    std::string name;
    // The object is looked for in the context at the first call, so nothing needs to exist for compiling.
    std::function<Callable(base::Ref<IContext> context)> bind;

    template <class Result, class Subject, class... Parameters>
    static bool Add(std::string name, std::function<Result(Subject&, Parameters...)> member);
};

}  // namespace Zelk

#include "logic/bindings/BoundMember.inl"
