#pragma once

#include "base/Async.h"
#include "base/Clock.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "services/notifications/Notification.h"

#include <filesystem>

namespace Zelk {

class DesktopNotifier;

// Stands in for the system's notification centre. What is due goes to the desktop while the game still runs; in
// simulated time, and where the desktop has no such service, it is only a line of the log.
class NotificationTray : public base::Service, public IContextInitializable {
public:
    struct Item {
        PushMessage message;
        base::Moment due;
        bool isLocal = true;
        std::string largeIcon;  // a picture of content/pictures/notifications
        std::optional<uint32_t> desktopNumber;
    };

    void InitializeByContext(IContext& context) override;

    // Gives the item its message id, by which it can be cancelled or opened.
    std::string Schedule(Item item);
    void Cancel(std::string_view messageId);
    // Pending and shown ones alike. Of those that the player has clicked meanwhile, Opened still tells.
    void CancelAll();
    // As a click on it does; each is opened once.
    void Open(std::string_view messageId);
    base::Event<const Item&> Opened;

    // The game's own icon unless the name is that of another picture.
    static std::filesystem::path IconFile(const std::string& largeIcon);

    const std::vector<Item>& Pending() const { return _pending; }
    const std::vector<Item>& Shown() const { return _shown; }

private:
    void ShowWhatIsDue();
    base::Async<> ShowOnDesktop(PushMessage message, std::string iconFile);
    base::Async<> WithdrawFromDesktop(std::vector<Item> items);

    base::Ref<IContext> _context;
    std::shared_ptr<DesktopNotifier> _desktop;
    std::vector<Item> _pending, _shown;
    int _lastId = 0;
};

}  // namespace Zelk
