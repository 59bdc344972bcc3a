#pragma once

#include "protocol/json/JsonConvertExtensions.h"
#include "server/Call.h"

// What the server tells players unasked. A game that listens polls for it; who has not polled for a while is offline.
namespace Zelk::server::Pushes {

bool IsOnline(Call& call, const std::string& profileId);

// Nothing happens for a player who is offline or made up.
void SendJson(Call& call, const std::string& profileId, std::string_view service, std::string_view operation,
              const std::string& data);
// Pushes::Send(call, member, "chat", "INCOMING", message);
template <class Record>
void Send(Call& call, const std::string& profileId, std::string_view service, std::string_view operation,
          const Record& data) {
    SendJson(call, profileId, service, operation, JsonConvertExtensions::SerializeObject(data));
}

}  // namespace Zelk::server::Pushes
