/*
 * Drives two kinds of state machine. In the first, the states judge each input themselves, and one
 * that is done hands the input on to its followers; in the second, a state is a table from input
 * to target. The Word states record what they were asked, which shows the order in which the
 * machine tries them.
 */
#include "core/states/FSMState.h"
#include "core/states/StateMachine.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;

// Goes on with some letters and is done with one.
struct Word : BaseState<char> {
    Word(std::string letters, char last) : letters(std::move(letters)), last(last) {}
    // The letter is recorded before it is judged, so denied letters show up in heard too. The last
    // letter is checked first and need not be among the others.
    ProcessState Execute(const char& letter) override {
        heard += letter;
        if (letter == last) return ProcessState::Done;
        return letters.find(letter) == std::string::npos ? ProcessState::Denied : ProcessState::Processed;
    }
    std::string letters, heard;
    char last;
};

TEST(StateMachineTest, TheFirstFollowerThatAcceptsTakesOver) {
    Word origin("a", '-'), deaf("", '!'), first("-b", '.'), second("-", '.');
    for (Word* next : {&deaf, &first, &second}) origin.AddTransition(*next);
    StateMachine<char> machine(origin);
    // The x is denied and the machine stays in origin. The - finishes origin and is offered to the
    // followers in the order they were added: deaf denies it, first takes it, second is not asked.
    // The b then goes to first alone.
    for (char letter : {'a', 'x', '-', 'b'}) machine.Handle(letter);
    EXPECT_EQ(&machine.CurrentState(), &first);
    EXPECT_EQ(origin.heard + " " + deaf.heard + " " + first.heard + " " + second.heard, "ax- - -b ");
    machine.Handle('.');
    EXPECT_EQ(&machine.CurrentState(), &origin) << "nobody follows";
}

ENUM(Move, None, Push, Pull);
ENUM(Door, None, Shut, Open, Broken);

TEST(StateMachineTest, ATransitionKeepsItsFirstTarget) {
    support::ExpectError("FSMState ERROR: State Shut already has transition");
    support::ExpectError("Can not add default transition enum value");
    FSMState<Move, Door> shut(Door::Shut);
    // A second target for the same input is refused with an error and Open stays. None cannot be
    // an input, and asking for an input without a transition gives Door::None.
    shut.AddTransition(Move::Push, Door::Open);
    shut.AddTransition(Move::Push, Door::Broken);
    shut.AddTransition(Move::None, Door::Broken);
    EXPECT_EQ(shut.GetOutputState(Move::Push), Door::Open);
    EXPECT_EQ(shut.GetOutputState(Move::None), Door::None);
    shut.DeleteTransition(Move::Push);
    EXPECT_EQ(shut.GetOutputState(Move::Push), Door::None);
}

}  // namespace
