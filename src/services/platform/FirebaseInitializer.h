#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

// Finds out whether the cloud services behind links, push messages and crash reports can be used on this device.
class FirebaseInitializer : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext&) override { _check = Check(); }

    bool IsInitialized() const { return _check.Succeeded() && _check.Get(); }
    // Ends with the check: true if they can.
    base::Async<bool> Usable() const { return _check; }

private:
    base::Async<bool> Check();

    base::Async<bool> _check;
};

}  // namespace Zelk
