#pragma once

#include "events/royale/RoyaleEventManager.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

// Which window a royale opens, and what follows when that closes. Everything goes by the royale's uid.
class RoyaleFlows : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // The round, or else the invitation. False for a round that needs the connection.
    bool ShowRoyaleEvent(const std::string& uid, ShowMode mode = ShowMode::Delayed);
    // The foremost royale with something to tell; null if there is none.
    RoyaleEvent* FindDueForAutoShow(RoyaleAutoshowCondition condition) const;
    base::Async<ModalEnd> AutoShow(RoyaleEvent& royale);

    // The round's window has closed: books what it has shown, and shows the prize.
    void FinishViewing(const std::string& uid);
    void EnterLevelFlow() const;

private:
    base::Async<> ShowPrize(std::string uid, int prizePool, int winners, Granted prize);

    base::Ref<IContext> _context;
    base::Ref<RoyaleEventManager> _royales;
};

}  // namespace Zelk
