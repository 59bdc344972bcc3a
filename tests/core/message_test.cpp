/*
 * Covers two ways of sending messages. MessageDispatcher calls listeners by message type, at once
 * or after a delay, and ties them to an owner object; GameMessenger delivers polymorphic messages
 * by their exact class, at once or from a queue on Tick. Listeners of the dispatcher write into
 * one shared list, so its content and order show who was reached and when. The clock is simulated,
 * and delayed messages move when a test steps a frame.
 */
#include "base/Frame.h"
#include "core/messages/AsyncMessages.h"
#include "core/messages/GameMessenger.h"
#include "core/messages/MessageDispatcher.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::IsEmpty;

struct MovesChanged {
    int moves;
};
struct BoosterEnded {
    std::string uid;
};

// Global, because the Huds, the lambdas and the coroutines all write here. The fixture empties it
// before a test starts.
std::vector<std::string> heard;

class Hud : public base::Object {
public:
    explicit Hud(std::string name) : _name(std::move(name)) {}
    // An entry is the listener's name followed by the content, so "a1" means that a heard of one
    // move.
    void OnMoves(const MovesChanged& message) { heard.push_back(_name + std::to_string(message.moves)); }
    void OnBooster(const BoosterEnded& message) { heard.push_back(_name + message.uid); }

private:
    std::string _name;
};

class MessageTest : public testing::Test {
protected:
    MessageTest() {
        heard.clear();
        base::Clock::Simulate({});
    }
    ~MessageTest() override { base::Clock::Reset(); }
    // Clears the list first, so afterwards it holds what this one frame delivered and nothing
    // older.
    static void Step(double seconds) {
        heard.clear();
        base::Frame::Step(seconds);
    }

    std::shared_ptr<MessageDispatcher> messages = std::make_shared<MessageDispatcher>();
    Hud a{"a"}, b{"b"};
};

TEST_F(MessageTest, ReachesListenersInOrderAndWithinTheCall) {
    messages->AddListener(&a, &Hud::OnMoves);
    messages->AddListener(&b, &Hud::OnMoves);
    // The message type has to be named because it cannot be deduced from a lambda. The object
    // before it is the owner, and the listener goes when that owner unsubscribes.
    messages->AddListener<MovesChanged>(&b, [&](const MovesChanged&) { heard.push_back("lambda"); });
    messages->AddListener(&b, &Hud::OnBooster);
    messages->TriggerEvent(MovesChanged{1});
    EXPECT_THAT(heard, ElementsAre("a1", "b1", "lambda"));

    heard.clear();
    // Removing and adding again leaves one entry, so a hears the next message once.
    messages->RemoveListener(&a, &Hud::OnMoves);
    messages->AddListener(&a, &Hud::OnMoves);
    // Takes away all three listeners of b, across both message types. That is why the BoosterEnded
    // below reaches nobody.
    messages->Unsubscribe(&b);
    messages->TriggerEvent(MovesChanged{2});
    messages->TriggerEvent(BoosterEnded{"x"});
    EXPECT_THAT(heard, ElementsAre("a2")) << "only the listeners of that very object leave";
}

TEST_F(MessageTest, ListenersGoWithTheirObject) {
    auto gone = std::make_unique<Hud>("gone");
    messages->AddListener(gone.get(), &Hud::OnMoves);
    messages->AddListener(&a, &Hud::OnMoves);
    // The object is destroyed without a RemoveListener. Its listener has to vanish with it, or the
    // trigger would call into freed memory.
    gone.reset();
    messages->TriggerEvent(MovesChanged{1});
    EXPECT_THAT(heard, ElementsAre("a1"));
}

TEST_F(MessageTest, AnErrorReachesTheSender) {
    // The exception leaves TriggerEvent at once, so b, which was added later, is not called.
    // GameMessenger behaves differently, as its own test shows.
    messages->AddListener<MovesChanged>(&a, [](const MovesChanged&) { throw base::BadCall("no"); });
    messages->AddListener(&b, &Hud::OnMoves);
    EXPECT_THROW(messages->TriggerEvent(MovesChanged{1}), base::BadCall);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(MessageTest, DelayedMessagesComeInGameTimeAndNeverInTheirOwnFrame) {
    messages->AddListener(&a, &Hud::OnMoves);
    // One that is sent while messages are delivered waits for the next frame.
    messages->AddListener<MovesChanged>(&a, [&](const MovesChanged& message) {
        if (message.moves == 1) messages->TriggerEventNextFrame(MovesChanged{9});
    });
    // Sent in the reverse of the order in which they fall due, to show that the due time decides.
    messages->TriggerEventWithDelay(MovesChanged{3}, 1.5);
    messages->TriggerEventWithDelay(MovesChanged{2}, 1);
    messages->TriggerEventNextFrame(MovesChanged{1});
    EXPECT_THAT(heard, IsEmpty());
    // At scale 0 the frame adds no game time, so the delayed messages stay while the next-frame
    // one comes. Its listener sends the 9 during delivery, which has to wait for another frame.
    base::Clock::SetScale(0);
    Step(1);
    EXPECT_THAT(heard, ElementsAre("a1")) << "the next frame comes even while the game stands still";
    base::Clock::SetScale(0.5f);
    Step(1);
    EXPECT_THAT(heard, ElementsAre("a9"));
    // At half speed the last two frames add 0.5 and 1.5 seconds of game time, 2 in all. Both
    // delays, 1 and 1.5, are over by then, and the shorter one is delivered first.
    Step(3);
    EXPECT_THAT(heard, ElementsAre("a2", "a3"));
}

TEST_F(MessageTest, CancelsWhatASenderHasOnTheWay) {
    messages->AddListener(&a, &Hud::OnBooster);
    messages->AddListener(&a, &Hud::OnMoves);
    // The last argument is the sender, which is what the cancelling goes by. The letter in the
    // expected entries is the listener a, whoever sent the message.
    messages->TriggerEventWithDelay(BoosterEnded{"1"}, 1, &a);
    messages->TriggerEventWithDelay(BoosterEnded{"2"}, 2, &a);
    messages->TriggerEventWithDelay(BoosterEnded{"3"}, 1, &b);
    messages->TriggerEventWithDelay(MovesChanged{4}, 1, &a);
    // Takes 1 and 2, which match in both type and sender. Message 3 has another sender, 4 is of
    // another type, and 5 and 6 are sent afterwards, so they all arrive. Those due at the same
    // time keep the order of sending.
    messages->CancelDelayedEvent<BoosterEnded>(&a);
    messages->TriggerEventWithDelay(BoosterEnded{"5"}, 1, &a);
    messages->TriggerEventWithDelay(BoosterEnded{"6"}, 1.5, &a);
    Step(3);
    EXPECT_THAT(heard, ElementsAre("a3", "a4", "a5", "a6"));
}

struct TimeMessage : IGameMessage {};
struct ServerTimeMessage : TimeMessage {
    bool IsValid() const override { return isValid; }
    bool isValid = true;
};

class Manager : public base::Object, public IGameMessageListener {
public:
    void OnMessage(const IGameMessage& message) override {
        count++;
        // The new message is queued before the throw below; the other way round, the first server
        // message would leave without queuing anything.
        if (count == 1 && again) again->QueueMessage(std::make_unique<ServerTimeMessage>());
        if (count == 1 && dynamic_cast<const ServerTimeMessage*>(&message)) throw base::BadData("first");
    }
    int count = 0;
    GameMessenger* again = nullptr;
};

TEST_F(MessageTest, TheMessengerGoesByTheExactClass) {
    support::ExpectError("first");
    auto messenger = std::make_shared<GameMessenger>();
    Manager time, server, second;
    messenger->Subscribe<TimeMessage>(&time);
    // Subscribing twice must not deliver twice: server ends with a count of 1.
    for (int i = 0; i < 2; i++) messenger->Subscribe<ServerTimeMessage>(&server);
    messenger->Subscribe<ServerTimeMessage>(&second);
    ServerTimeMessage message;
    messenger->TriggerMessage(message);
    // An invalid message is dropped before it reaches anyone, so the counts stay as the first
    // trigger left them.
    message.isValid = false;
    messenger->TriggerMessage(message);
    // A subscription to the base class does not receive the derived message.
    EXPECT_EQ(time.count, 0);
    EXPECT_EQ(server.count, 1);
    EXPECT_EQ(second.count, 1) << "the error of one does not keep the message from the next";

    // Back to zero so that the next message counts as the first again, which makes server queue
    // another one and throw.
    server.count = 0;
    server.again = messenger.get();
    messenger->Unsubscribe<ServerTimeMessage>(&second);
    messenger->QueueMessage(std::make_unique<ServerTimeMessage>());
    EXPECT_EQ(server.count, 0);
    // The first message queues a second and then throws. The tick survives the error and goes on
    // until the queue is empty, giving a count of 2.
    messenger->Tick();
    EXPECT_EQ(server.count, 2) << "what is queued meanwhile arrives in the same tick";
    EXPECT_EQ(second.count, 1);
}

TEST_F(MessageTest, ASenderCanWaitForItsListeners) {
    struct Counter : base::Object {
        // The message is taken by value because the coroutine reads on after the sender's
        // temporary may be gone.
        base::Async<> Count(MovesChanged message) {
            co_await base::Seconds(message.moves * pace);
            heard.push_back("counted");
        }
        float pace = 1;
    } quick, slow;
    slow.pace = 2;
    // With no listeners there is nothing to wait for, and the result is complete without a frame.
    EXPECT_TRUE(TriggerEventAsync(*messages, MovesChanged{1}).Succeeded());
    AddAsyncListener(*messages, &slow, &Counter::Count);
    AddAsyncListener(*messages, &quick, &Counter::Count);
    // Quick needs 1 second and slow needs 2. After 1.5 seconds one has counted and the sender
    // still waits; after 2.5 both are through.
    auto told = TriggerEventAsync(*messages, MovesChanged{1});
    Step(1.5);
    EXPECT_TRUE(heard.size() == 1 && !told.IsDone());
    Step(1);
    EXPECT_TRUE(told.Succeeded());
}

}  // namespace
