/*
 * Shows desktop notifications over the D-Bus session bus, takes them back and reports which were
 * clicked. Show connects at its first use and returns the number by which Withdraw later closes
 * the notification. Clicks gather in the connection's queue until Withdraw has ReadClicks empty
 * it. Show and Withdraw hold the mutex throughout, and ReadClicks relies on that lock.
 */
#include "services/notifications/DesktopNotifier.h"

#include <dbus/dbus.h>

#include <memory>

namespace Zelk {

namespace {

constexpr const char *desktopService = "org.freedesktop.Notifications", *desktopPath = "/org/freedesktop/Notifications";
// Holds for each call, so withdrawing three notifications can block for up to six seconds.
constexpr int longestBusWait = 2000;  // milliseconds

using BusMessage = std::unique_ptr<DBusMessage, decltype([](DBusMessage* message) { dbus_message_unref(message); })>;

BusMessage CallOf(const char* method) {
    return BusMessage(dbus_message_new_method_call(desktopService, desktopPath, desktopService, method));
}

// The desktop reads a notification's body as markup.
std::string WithoutMarkup(const std::string& text) {
    std::string plain;
    for (const char sign : text) {
        // The ampersand is replaced too, or a message that spells out an entity would appear as
        // the sign it stands for.
        if (sign == '&' || sign == '<') {
            plain += sign == '&' ? "&amp;" : "&lt;";
        } else {
            plain += sign;
        }
    }
    return plain;
}

BusMessage NotifyCall(const char* title, const char* body, const char* icon) {
    const char* app = "Mossgate";
    // A pair of key and label: "default" is the key for a click on the notification itself.
    const char* actionList[] = {"default", app};
    // The library wants the address of a pointer to the array's first element, which the array
    // itself cannot give.
    const char** actions = actionList;
    const uint32_t replaces = 0;
    const int32_t usualTime = -1;

    BusMessage call = CallOf("Notify");
    dbus_message_append_args(call.get(), DBUS_TYPE_STRING, &app, DBUS_TYPE_UINT32, &replaces, DBUS_TYPE_STRING, &icon,
                             DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &body, DBUS_TYPE_ARRAY, DBUS_TYPE_STRING,
                             &actions, 2, DBUS_TYPE_INVALID);
    // The hints are a dictionary, which the call above cannot append, so an iterator adds an empty
    // one. The time has to follow it, since the arguments are read by position.
    DBusMessageIter arguments, hints;
    dbus_message_iter_init_append(call.get(), &arguments);
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "{sv}", &hints);
    dbus_message_iter_close_container(&arguments, &hints);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &usualTime);
    return call;
}

}  // namespace

DesktopNotifier::~DesktopNotifier() {
    if (!_bus) return;
    // A private connection has to be closed before its last reference is given up.
    dbus_connection_close(_bus);
    dbus_connection_unref(_bus);
}

bool DesktopNotifier::Connect() {
    if (_bus) return true;
    // Private, because ReadClicks takes every message from the queue and would rob other users of
    // a shared connection.
    _bus = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
    if (!_bus) return false;
    // Otherwise the library would end the program when the bus goes away.
    dbus_connection_set_exit_on_disconnect(_bus, false);
    // Without this rule the bus would not deliver clicks. It is set before the first notification
    // can be shown.
    dbus_bus_add_match(_bus, "type='signal',interface='org.freedesktop.Notifications',member='ActionInvoked'", nullptr);
    return true;
}

std::optional<uint32_t> DesktopNotifier::Show(const std::string& title, const std::string& message,
                                              const std::string& iconFile) {
    const std::lock_guard lock(_mutex);
    const std::string body = WithoutMarkup(message);
    // The library ends the program over a text that is not UTF-8.
    for (const std::string* text : {&title, &body, &iconFile}) {
        if (!dbus_validate_utf8(text->c_str(), nullptr)) return std::nullopt;
    }
    if (!Connect()) return std::nullopt;

    const BusMessage call = NotifyCall(title.c_str(), body.c_str(), iconFile.c_str());
    const BusMessage reply(dbus_connection_send_with_reply_and_block(_bus, call.get(), longestBusWait, nullptr));
    uint32_t number = 0;
    // No reply means an error or a timeout; either way there is no number to withdraw by.
    if (!reply || !dbus_message_get_args(reply.get(), nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID)) {
        return std::nullopt;
    }
    return number;
}

std::vector<uint32_t> DesktopNotifier::Withdraw(const std::vector<uint32_t>& shown) {
    const std::lock_guard lock(_mutex);
    // Without a connection, nothing has been shown from here.
    if (!_bus) return {};
    for (const uint32_t number : shown) {
        const BusMessage call = CallOf("CloseNotification");
        dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
        // The reply is of no interest, but all clicks from before it are here once it is.
        const BusMessage reply(dbus_connection_send_with_reply_and_block(_bus, call.get(), longestBusWait, nullptr));
    }
    // Gives clicks on any notification, not just on those withdrawn.
    return ReadClicks();
}

std::vector<uint32_t> DesktopNotifier::ReadClicks() {
    std::vector<uint32_t> clicked;
    // Popping does not read from the bus itself; it takes what earlier calls have queued and gives
    // null at the end. Messages other than clicks are discarded.
    while (const BusMessage signal{dbus_connection_pop_message(_bus)}) {
        uint32_t number = 0;
        if (dbus_message_is_signal(signal.get(), desktopService, "ActionInvoked") &&
            dbus_message_get_args(signal.get(), nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID)) {
            clicked.push_back(number);
        }
    }
    return clicked;
}

}  // namespace Zelk
