#pragma once

#include "backend/transport/Transport.h"

namespace Zelk {

// Leads to the program mossgate-server.
class HttpTransport : public Transport {
public:
    // "http://127.0.0.1:8420"; without a scheme it is http. BadData if no server can have that address.
    explicit HttpTransport(std::string address);

    std::string Address() const override { return _address; }

protected:
    base::Async<HttpReply> Exchange(HttpRequest request) override;

private:
    std::string _address;
};

}  // namespace Zelk
