/*
 * Tries out the message dispatcher with three kinds of message: an empty one, one with data and
 * one that comes after a delay. The buttons send them through the dispatcher, and a listener kept
 * by the panel writes what arrives to the log and to the last row.
 */
#include "core/messages/MessageDispatcher.h"
#include "debug/panels/DebugPanelController.h"

#include <fmt/ranges.h>

namespace Zelk {

namespace {

// Hears its own messages while the panel is open.
struct MessagesTest : base::Object {
    struct First {};
    struct Second {
        std::vector<int> data;
    };
    struct Third {};

    void Listen(MessageDispatcher& messages) {
        // Listen runs at each drawing with the same kept object. Without this line the listeners
        // would pile up, and one message would be noted several times.
        messages.Unsubscribe(this);
        messages.AddListener<First>(this, [this](const First&) { Note("TEST EVENT 1 received"); });
        messages.AddListener<Second>(this, [this](const Second& message) {
            // Doubled braces print as single ones, so the data 1, 2, 3 appears as {1,2,3}.
            Note(fmt::format("TEST EVENT 2 received with data {{{}}}", fmt::join(message.data, ",")));
        });
        messages.AddListener<Third>(this, [this](const Third&) { Note("TEST EVENT 3 received with delay"); });
    }
    void Note(std::string text) {
        // Logged before the move, which takes the text away.
        base::LogInfo("{}", text);
        latest = std::move(text);
    }

    std::string latest = "Nothing received yet";
};

void ShowMessagesPanel(DebugPanelController& panel) {
    const auto messages = panel.Service<MessageDispatcher>();
    auto& test = panel.Keep<MessagesTest>();
    test.Listen(*messages);
    panel.Row()
        .Button("At once", [messages] { messages->TriggerEvent(MessagesTest::First{}); })
        .Button("With data", [messages] { messages->TriggerEvent(MessagesTest::Second{{1, 2, 3}}); })
        .Button("In 15 seconds", [messages] { messages->TriggerEventWithDelay(MessagesTest::Third{}, 15); });
    panel.Row().Value([&test] { return test.latest; });
}

}  // namespace

DEBUG_PANEL("messages", ShowMessagesPanel);

}  // namespace Zelk
