/*
 * Keeps notifications in two lists and moves them from _pending to _shown when their time comes.
 * ShowWhatIsDue runs with the frame updates, while the calls to the desktop run on a worker. Both
 * lists can change during such a call, so its result is matched by message id afterwards. Opened
 * is raised by Open, or by WithdrawFromDesktop for clicks that it learns of only then.
 */
#include "services/notifications/NotificationTray.h"

#include "base/Frame.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "engine/assets/Folders.h"
#include "services/device/AndroidPermissionsController.h"
#include "services/notifications/DesktopNotifier.h"

namespace Zelk {

SERVICE(NotificationTray);

static const std::string& IdOfItem(const NotificationTray::Item& item) { return item.message.MessageId; }

void NotificationTray::InitializeByContext(IContext& context) {
    _context = &context;
    // Shared because the work on the worker holds its own reference, and may outlast the tray.
    _desktop = std::make_shared<DesktopNotifier>();
    base::Frame::Update.Add(this, &NotificationTray::ShowWhatIsDue);
}

std::string NotificationTray::Schedule(Item item) {
    // Replaces any id that a push message brought, so that ids are unique across both lists.
    item.message.MessageId = std::to_string(++_lastId);
    return IdOfItem(_pending.emplace_back(std::move(item)));
}

void NotificationTray::Cancel(std::string_view messageId) {
    // Reaches pending items only; an unknown id changes nothing.
    std::erase_if(_pending, [&](const Item& item) { return IdOfItem(item) == messageId; });
}

void NotificationTray::CancelAll() {
    _pending.clear();
    // The list is emptied before the desktop is asked. A ShowOnDesktop that is still waiting then
    // misses its item and withdraws the notification itself.
    WithdrawFromDesktop(std::exchange(_shown, {}));
}

void NotificationTray::Open(std::string_view messageId) {
    const auto found = std::ranges::find(_shown, messageId, IdOfItem);
    if (found == _shown.end()) return;
    const Item item = std::move(*found);
    // Taken out before Opened is raised, so a listener may change the list, and a second Open with
    // this id finds nothing.
    _shown.erase(found);
    Opened(item);
}

void NotificationTray::ShowWhatIsDue() {
    if (_pending.empty()) return;
    // Needs a list that is not empty. Of items due at the same moment, the one scheduled first
    // comes first.
    const auto first = std::ranges::min_element(_pending, {}, &Item::due);
    // One item is taken per update: three that are due together are shown in three updates.
    if (first->due > base::Clock::Now()) return;
    Item item = std::move(*first);
    _pending.erase(first);
    // The item has already left _pending, so after a refusal it is dropped and does not wait for
    // the permission.
    if (_context->Resolve<AndroidPermissionsController>()->IsRefused(Permission::PostNotifications)) return;

    BDebug::Log(LogCat::Notification, "shown: {} {}", item.message.Title, item.message.Body);
    _shown.push_back(std::move(item));
    if (!base::Clock::IsSimulated()) ShowOnDesktop(_shown.back().message, IconFile(_shown.back().largeIcon));
}

std::filesystem::path NotificationTray::IconFile(const std::string& largeIcon) {
    const auto folder = std::filesystem::absolute(engine::Folders::Data()) / "pictures/notifications";
    // Only the last part of the name counts, so "a/b" gives "b.png" and the path stays in this
    // folder.
    const auto named = folder / std::filesystem::path(largeIcon + ".png").filename();
    // With an error code, exists does not throw; a failed lookup leads to the generic picture.
    std::error_code error;
    return std::filesystem::exists(named, error) ? named : folder / "large_icon_generic.png";
}

// Takes its arguments by value, since it runs on after the caller has returned, when the item in
// _shown may have moved or gone.
base::Async<> NotificationTray::ShowOnDesktop(PushMessage message, std::string iconFile) {
    auto showing = base::Work(
        [desktop = _desktop, message, iconFile] { return desktop->Show(message.Title, message.Body, iconFile); });
    const std::optional<uint32_t> number = co_await showing;
    // The item stays in _shown without a number: it can still be opened, and a withdrawal passes
    // over it.
    if (!number) co_return base::LogWarning("The desktop shows no notification for: {}", message.Title);
    const auto item = std::ranges::find(_shown, message.MessageId, IdOfItem);
    if (item != _shown.end()) {
        item->desktopNumber = number;
    } else {
        WithdrawFromDesktop({Item{.message = message, .desktopNumber = number}});  // it was cancelled meanwhile
    }
}

base::Async<> NotificationTray::WithdrawFromDesktop(std::vector<Item> items) {
    std::vector<uint32_t> numbers;
    for (const Item& item : items) {
        if (item.desktopNumber) numbers.push_back(*item.desktopNumber);
    }
    if (numbers.empty()) co_return;
    auto withdrawing = base::Work([desktop = _desktop, numbers] { return desktop->Withdraw(numbers); });
    const std::vector<uint32_t> clicked = co_await withdrawing;
    for (const Item& item : items) {
        // An item without a desktop number equals none of the clicked ones, so it is not reported
        // as opened.
        if (std::ranges::count(clicked, item.desktopNumber) > 0) Opened(item);
    }
}

}  // namespace Zelk
