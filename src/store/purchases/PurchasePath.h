#pragma once

#include "core/context/IContext.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

// The steps by which the player has come to a purchase, for analytics. A change of screens empties it.
class PurchasePath : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    void Start(std::string step) { _steps = {std::move(step)}; }
    void Append(std::string step);
    std::string GetPath() const;  // "[hud,starter_pack]"

private:
    std::vector<std::string> _steps;
};

}  // namespace Zelk
