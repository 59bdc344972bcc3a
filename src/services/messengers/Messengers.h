#pragma once

#include "base/Enum.h"

#include <filesystem>
#include <string>

namespace Zelk {

ENUM(MessengerKind, SMS, Whatsapp, WeChat, Instagram);

// Hands a text or a picture to another app of the phone. Where there is no phone, it only warns.
class IMessenger {
public:
    virtual ~IMessenger() = default;
    static IMessenger& Of(MessengerKind kind);

    virtual bool isAvailable() const = 0;
    virtual void sendMessage(const std::string& message) = 0;
    virtual void sharePicture(const std::filesystem::path& picture) = 0;
};

}  // namespace Zelk
