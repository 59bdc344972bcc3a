/*
 * Describes the records of the binary protocol and decodes a batch from its bytes. Fields are
 * numbered here, so a number must keep its meaning for both sides to understand each other.
 */
#include "protocol/rpc/CommandBase.h"

#include "base/Record.h"

namespace Zelk::RPC {

DESCRIBE(Response, FIELD(1, Status), FIELD(2, Message), FIELD(3, ErrorCode), FIELD(4, ServerTime));

DESCRIBE(CommandBase, FIELD(1, Id), FIELD(2, TimeCreated), FIELD(3, ResponseStatus));

DESCRIBE(Payload, FIELD(1, DModel), FIELD(2, SysMem), FIELD(3, GDevice), FIELD(4, GName), FIELD(5, GVendor),
         FIELD(6, GVendorId), FIELD(7, GDeviceVersion), FIELD(8, GMem), FIELD(9, Os), FIELD(10, Cpu),
         FIELD(11, CpuType), FIELD(12, Platform), FIELD(13, Tz), FIELD(14, BundleIdentifier), FIELD(15, BundleVersion),
         FIELD(16, BundleDisplayName), FIELD(17, BuildNumber), FIELD(18, Language), FIELD(19, Country), FIELD(20, Uid),
         FIELD(21, DeviceUid), FIELD(22, Session), FIELD(23, Time), FIELD(24, DName), FIELD(25, AdvertisingId),
         FIELD(26, IsDebug), FIELD(27, TzOffset));

// CommandBase uses the numbers 1 to 3 itself, so it is placed at 100, away from the batch's own 1
// and 2.
DESCRIBE(CommandBatch, BASE(CommandBase, 100), FIELD(1, Commands).Pairs(), FIELD(2, Payload));

CommandBatch ReadBatch(std::string_view bytes) {
    const auto record = base::Decode<std::shared_ptr<CommandBase>>(bytes);
    auto* batch = dynamic_cast<CommandBatch*>(record.get());
    // The cast gives null both for another kind of command and for an empty pointer, so either
    // ends in BadData.
    if (!batch) throw base::BadData("this is no batch of commands");
    return std::move(*batch);
}

}  // namespace Zelk::RPC
