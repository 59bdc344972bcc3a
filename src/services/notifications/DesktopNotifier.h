#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

struct DBusConnection;

namespace Zelk {

// The desktop's notification service, over D-Bus. It connects when it first shows something. Its calls may wait for
// the bus, so make them on a worker.
class DesktopNotifier {
public:
    ~DesktopNotifier();

    // The desktop's number for it; nothing where there is no such service.
    std::optional<uint32_t> Show(const std::string& title, const std::string& message, const std::string& iconFile);
    // Takes these off the desktop, and tells which notifications the player has clicked since the last call.
    std::vector<uint32_t> Withdraw(const std::vector<uint32_t>& shown);

private:
    bool Connect();
    std::vector<uint32_t> ReadClicks();

    std::mutex _mutex;
    DBusConnection* _bus = nullptr;
};

}  // namespace Zelk
