/*
 * Provides messengers that only log a warning, in an available and an unavailable form.
 */
#include "services/messengers/Messengers.h"

#include "base/Log.h"

namespace Zelk {

namespace {

class DesktopMessenger : public IMessenger {
public:
    explicit DesktopMessenger(bool isAvailable) : _isAvailable(isAvailable) {}

    bool isAvailable() const override { return _isAvailable; }
    void sendMessage(const std::string&) override { Warn(); }
    void sharePicture(const std::filesystem::path&) override { Warn(); }

private:
    static void Warn() { base::LogWarning("Not supported on Editor"); }
    bool _isAvailable;
};

}  // namespace

IMessenger& IMessenger::Of(MessengerKind kind) {
    // Both objects are shared by all callers and live until the program ends, so nobody has to
    // delete the reference. WeChat and Instagram get the unavailable one.
    static DesktopMessenger offered(true), missing(false);
    return kind == MessengerKind::SMS || kind == MessengerKind::Whatsapp ? offered : missing;
}

}  // namespace Zelk
