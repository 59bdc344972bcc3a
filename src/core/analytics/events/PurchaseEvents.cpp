/*
 * Builds the events of a purchase from click to result, the event of the verified purchase, and
 * those of starts and installs through links. The callback, verification and result stages go
 * through PurchaseStage and so have the same keys. UnpackReceipt stands apart: it makes no event,
 * but reads the signed data out of the store's receipt.
 */
#include "core/analytics/events/PurchaseEvents.h"

#include "base/JsonOrNull.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// The key "failure_reason" exists only if a reason was given; a success normally has none.
BaseEvent PurchaseStage(const char* name, std::string_view status, std::string_view id, const base::Text& reason) {
    BaseEvent event{name, {{"status", status}, {"product_id", id}}};
    if (reason.has_value()) event.EventParameters.Set("failure_reason", reason);
    return event;
}

// Absent unless `json` is an object that has a text under that name.
base::Text TextMember(std::string_view json, const char* name) {
    const auto object = base::ParseJsonOrNull(json);
    const auto member = object.find(name);
    // On a value that is not an object, find gives end(), so a null from failed parsing stops
    // here. The type is checked because get would throw on a number or an object.
    if (member == object.end() || !member->is_string()) return {};
    return member->get<std::string>();
}

}  // namespace

BaseEvent IAPClickedEvent(std::string_view source, std::string_view id) {
    return {"iap_clicked", {{"purchase_source", source}, {"product_id", id}}};
}

BaseEvent IAPNativeDialogCallBackReceivedEvent(std::string_view status, std::string_view id,
                                               const base::Text& failureReason) {
    return PurchaseStage("iap_native_dialog_callback", status, id, failureReason);
}

BaseEvent IAPVerificationEvent(std::string_view status, std::string_view id) {
    // This stage has no way to pass a reason, so a failed verification is told by its status
    // alone.
    return PurchaseStage("iap_verification", status, id, {});
}

BaseEvent IAPResultEvent(std::string_view status, std::string_view id, const base::Text& failureReason) {
    return PurchaseStage("iap_result", status, id, failureReason);
}

// Amount is not part of the event either, and the purchase path goes out as the text it is held
// in.
BaseEvent IAPPurchaseEvent::ToEvent() const {
    return {"iap",
            {{"event_id", EventId},
             {"purchase_value", Price},
             {"localize_price", LocalizePrice},
             {"product_id", ProductId},
             {"product_family", ProductFamily},
             {"currency_name", IsoCurrency},
             {"store_product_id", StoreProductId},
             {"purchase_source", PurchaseSource},
             {"purchase_path", PurchasePathString},
             {"num_retry", Retries}}};
}

IAPPurchaseEvent::SignedData IAPPurchaseEvent::UnpackReceipt() const {
    // The payload is itself JSON written as a text, so it needs a second parsing. A receipt
    // {"Payload": "{\"json\": \"a\", \"signature\": \"b\"}"} gives "a" and "b". If just one of the
    // two is there, the other stays absent.
    const base::Text payload = TextMember(Receipt, "Payload");
    return {TextMember(payload.View(), "json"), TextMember(payload.View(), "signature")};
}

BaseEvent DeepLinkReceivedEvent(std::string_view feature, std::string_view url) {
    return {"deep_link_received", {{"feature", feature}, {"url", url}}};
}

BaseEvent PoiInstallEvent(std::string_view poiUid, std::string_view senderUid) {
    return {"poi_install", {{"poi_uid", poiUid}, {"sender_uid", senderUid}}};
}

BaseEvent ArtSelfieInstallEvent() { return {"art_selfie_install"}; }

BaseEvent ReplayInstall(std::string_view levelUid, std::string_view senderUid) {
    return {"replay_install", {{"level_uid", levelUid}, {"sender_uid", senderUid}}};
}

}  // namespace Zelk
