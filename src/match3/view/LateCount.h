#pragma once

#include <memory>

namespace Zelk {

// How many icons still fly to a counter. The board has counted them already; the counter shows them when they land. An
// icon has landed when its ticket is let go, so a turn that is cut short leaves none behind.
class LateCount {
public:
    using Ticket = std::shared_ptr<void>;

    Ticket Expect() {
        Ticket ticket = _tickets.lock();
        if (!ticket) _tickets = ticket = std::make_shared<char>();
        // Copies of one ticket are one icon.
        return std::make_shared<Ticket>(std::move(ticket));
    }
    int OnTheirWay() const { return static_cast<int>(_tickets.use_count()); }

private:
    std::weak_ptr<void> _tickets;
};

}  // namespace Zelk
