/*
 * Checks store purchases, posts scores, changes currency in debug builds and uploads files, all as
 * calls through the Send, Tell or Ask of the same class. ValidateIap also turns an unreadable
 * receipt or a reply without details into a BackendError. UploadFileFromMemory needs two calls in
 * order, the second under the id that the first returns.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"
#include "protocol/backend/Files.h"
#include "protocol/backend/Leaderboards.h"
#include "protocol/backend/Receipts.h"
#include "protocol/backend/Vip.h"

namespace Zelk {

namespace {

// The text under that key of a JSON object; empty if there is none.
std::string TextIn(const std::string& json, const char* key) {
    using JsonConvertExtensions::DeserializeObject;
    // The other members stay raw text, so only the one asked for has to be a string.
    const auto members = DeserializeObject<base::OrderedMap<std::string, RawJson>>(json);
    const RawJson* member = members.Find(key);
    return member && !member->text.empty() ? DeserializeObject<std::string>(member->text) : std::string();
}

// The reason is logged, so it must quote nothing from the receipt.
[[noreturn]] void FailValidation(const std::string& why) {
    BDebug::LogError(LogCat::Iap, "[Iap validation] {}", why);
    throw BackendError(BackendError::ClientStatus, BrainCloudError::Unknown, why);
}

// Logs how the post ends and passes a failure on, so the caller still has to handle it.
base::Async<> LogPost(const char* name, base::Async<> post) {
    try {
        co_await post;
        BDebug::Log(LogCat::Leaderboards, "{} Success | ", name);
    } catch (const BackendError& error) {
        BDebug::Log(LogCat::Leaderboards, "{} Failed | {}  {}  {}", name, error.Status, error.ReasonCode, error.what());
        throw;
    }
}

}  // namespace

// Whoever has the receipt can claim the purchase, so no log gets it, nor the reply.
base::Async<BCIapData> BrainCloudManager::ValidateIap(std::string storeSpecificId, std::string transactionId,
                                                      std::string receipt) {
    const bool isItunes = PlatformUtil::Facts().platform == "iOS";
    const char* storeId = isItunes ? "itunes" : "googlePlay";
    base::Async<BCIapData> verifying;
    try {
        // The receipt nests JSON as text. From {"Payload":"{\"token\":\"t1\"}"} the payload is
        // {"token":"t1"}, and outside iOS a second reading takes t1 from it. On iOS the payload is
        // sent as it is.
        const std::string payload = TextIn(receipt, "Payload");
        if (isItunes) {
            verifying = Send(Backend::VerifySealedPurchase, storeId, BCSealedReceiptData{payload});
        } else {
            const BCReceiptData data{storeSpecificId, transactionId, TextIn(payload, "token")};
            verifying = Send(Backend::VerifyPurchase, storeId, data);
        }
    } catch (const base::BadData&) {
        FailValidation("the receipt cannot be read");
    }
    CrashLoggerService::Log(fmt::format("Send to BC - VerifyPurchase: {} product:{}", storeId, storeSpecificId));

    BCIapData reply;
    try {
        reply = co_await verifying;
    } catch (const BackendError& error) {
        BDebug::LogError(LogCat::Iap, "[Validation] failed. error={} code={} statusMessage={}", error.what(),
                         error.ReasonCode, error.Status);
        throw;
    }
    CrashLoggerService::Log("[Validation] success.");
    // A reply that lacks the list of details fails, though an empty list passes.
    if (!reply.transactionSummary || !reply.transactionSummary->transactionDetails) FailValidation("no details");
    for (TransactionDetail& detail : *reply.transactionSummary->transactionDetails) {
        // A purchase handled before is no failure here: the caller gets it marked and has to look
        // at the mark.
        if (detail.TransactionResultCode == int(TransactionResultError::ResultFailedAlreadyProcessed))
            detail.Duplicated = true;
    }
    co_return reply;
}

base::Async<> BrainCloudManager::PostScoreToLeaderboard(std::string leaderboardId, int score, std::string otherData) {
    return LogPost("PostScoreToLeaderboard",
                   Send(Backend::PostScoreToLeaderboard, leaderboardId, score, RawJson{otherData}));
}

base::Async<> BrainCloudManager::PostScoreToDynamicLeaderboardUtc(BCPostDynamicScoreInput post) {
    return LogPost("PostScoreToDynamicLeaderboardDaysUTC", Send(Backend::PostScoreToDynamicLeaderboardUtc, post));
}

void BrainCloudManager::DebugAddCurrency(const std::string& uid, int64_t value, bool reset) {
    // Does nothing unless InitializeByContext found the debug flag.
    if (_isDebugBuild) Tell(Backend::DebugSetCurrency, std::vector{BCDebugCurrencyInfo{uid, value, reset}});
}

base::Async<BCFileUploadedResponse> BrainCloudManager::UploadFileFromMemory(std::string cloudPath, std::string name,
                                                                            std::string bytes) {
    // The size must be read here, since the next line moves the bytes away.
    const BCFileUploadResponse prepared = co_await Send(Backend::PrepareUpload, cloudPath, name, int64_t(bytes.size()));
    HttpRequest request = RequestFor(Backend::FinishUpload, std::move(bytes));
    request.method = "PUT";
    // The id from the first call completes the path. The body is the raw file, so Send, which
    // would serialize it as JSON, cannot be used.
    request.path = ServerPaths::Uploads + prepared.fileDetails.uploadId;
    auto sent = Ask<BCFileUploadedResponse>(&Backend::FinishUpload, std::move(request));
    BCFileUploadedResponse uploaded = co_await sent;
    co_return uploaded;
}

}  // namespace Zelk
