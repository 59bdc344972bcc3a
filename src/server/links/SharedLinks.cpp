// The links that players have shared, each under its "uid", or under its short address where it has none; and the gift
// links of the operators. A friend's gift is good once in all, an operator's once for each player.
#include "config/tables/Store.h"
#include "core/formats/QueryString.h"
#include "core/formats/RewardsUtility.h"
#include "protocol/backend/Links.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Saves.h"
#include "server/tables/GameTables.h"

namespace Zelk::server {

// Registers the links that players share, resolves short addresses to them, and decides who may
// receive the gift behind one. RegisterLink stores a link and ties a gift to one of the sender's
// orders. The receiver's game then calls IsLinkValid, which reserves a shared link for him, and
// ConsumeLink, which records it as used; a shared link that he has not reserved cannot be
// consumed. Operators' gifts come from gift_links, filled by MakeGiftLink, and are not reserved,
// only recorded for each player. The calls share no state but these tables.
SERVER_TABLES("shared links", R"(
    CREATE TABLE shared_links (uid TEXT PRIMARY KEY, profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        link TEXT NOT NULL, registered_at INTEGER NOT NULL);
    CREATE INDEX shared_links_by_player ON shared_links (profile_id);
)");

// `taken_by` refers to no account: a gift stays taken when its receiver is deleted.
SERVER_TABLES("shared links 2", R"(
    ALTER TABLE shared_links ADD COLUMN short_link TEXT;
    ALTER TABLE shared_links ADD COLUMN taken_by TEXT;
    CREATE INDEX shared_links_by_address ON shared_links (short_link);
    CREATE TABLE gift_links (uid TEXT PRIMARY KEY, reward TEXT NOT NULL, ends_at INTEGER);
    CREATE TABLE used_links (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, uid TEXT NOT NULL,
        PRIMARY KEY (profile_id, uid));
    INSERT INTO gift_links VALUES ('welcome', 'regular:500,bomb:1,shovel:1', NULL),
        ('newyear2026', 'regular:2026', 1767312000000);
)");

// A gift card is won at the wheel that follows a purchase, so each order is good for one at most.
SERVER_TABLES("shared links 3", R"(
    ALTER TABLE shared_links ADD COLUMN order_id TEXT;
    CREATE INDEX shared_links_by_order ON shared_links (order_id);
)");
GOES_ALONG(shared_links, profile_id);
GOES_ALONG(shared_links, taken_by);
IS_COPIED(used_links, profile_id, "uid");
COUNTS_AS_NOW(shared_links, registered_at);
MAY_LIE_AHEAD(gift_links, ends_at);

// Looks for the product in the Other prizes of each slot of the wheel. Without a configured wheel
// nothing counts as a gift card, so no gift can be registered.
static bool IsOnGiftCards(Call& call, const std::string& productUid) {
    const auto wheel = GameTables::Of(call).Get<GachaConfig>("free_spin");
    if (!wheel) return false;
    for (const auto& prizes : wheel->PrizesConfigFb) {
        for (const auto& slot : prizes.Slots) {
            if (slot.Other.contains(productUid)) return true;
        }
    }
    return false;
}

// The order that has earned the gift.
static std::optional<std::string> OrderForGift(Call& call, const std::string& productUid) {
    constexpr int mostGiftsOfDay = 10;
    constexpr int64_t day = 24 * 3600 * 1000;
    // The day is the last 24 hours, not a calendar day. Links without an order are no gifts and do
    // not count, nor do rows stamped later than now.
    const int64_t sentToday = call.db.Number(
        R"(SELECT count(*) FROM shared_links
           WHERE profile_id = ? AND order_id NOT NULL AND registered_at > ? AND registered_at <= ?)",
        call.Sender(), call.Milliseconds() - day, call.Milliseconds());
    if (sentToday >= mostGiftsOfDay || !IsOnGiftCards(call, productUid)) return std::nullopt;
    // An order is used up by the link that carries its id, so nothing is marked here: RegisterLink
    // has to store the id that this returns. A player with three orders can register three gifts,
    // whichever order each one gets.
    const auto order = call.db.First(R"(SELECT order_id FROM orders WHERE profile_id = ? AND NOT EXISTS
                                        (SELECT 1 FROM shared_links WHERE order_id = orders.order_id) LIMIT 1)",
                                     call.Sender());
    return order ? std::optional(order->Text(0)) : std::nullopt;
}

static BCDeepLinkData RegisterLink(Call& call, const BCRegisterLinkData& body) {
    constexpr size_t longestLink = 2048;
    constexpr int mostLinks = 1000;
    if (body.Url.empty() || body.Url.size() > longestLink || body.DeepLink.size() > longestLink) {
        throw base::BadData("this is no link");
    }
    const QueryArguments query = QueryOfLink(body.DeepLink);
    if (query.contains("reward")) return {SocialLinkStatus::WrongUser};  // only the operator's links may pay

    // ResolveLink goes by the short address alone, so two players must not hold the same one.
    if (call.db.First("SELECT 1 FROM shared_links WHERE short_link = ? AND profile_id != ?", body.Url, call.Sender()))
        return {SocialLinkStatus::AlreadyUsed};
    const std::string& uid = query.contains("uid") ? *query.Find("uid") : body.Url;
    // A repeat is settled before the limit and the orders are looked at, so sending a registration
    // again neither fails at the limit nor takes a second order.
    if (const auto known = call.db.First("SELECT profile_id, link FROM shared_links WHERE uid = ?", uid)) {
        // The product must be the same, or a link registered without a gift could be turned into
        // one that no order has paid for.
        const bool isRepeated = known->Text(0) == call.Sender() &&
                                QueryOfLink(known->Text(1))["iap_uid"] == QueryOfLink(body.DeepLink)["iap_uid"];
        if (!isRepeated) return {SocialLinkStatus::AlreadyUsed};
        // Between two tries the sender may have got another name.
        call.db.Run("UPDATE shared_links SET link = ?, short_link = ? WHERE uid = ?", body.DeepLink, body.Url, uid);
        return {SocialLinkStatus::Success};
    }
    if (call.db.Number("SELECT count(*) FROM shared_links WHERE profile_id = ?", call.Sender()) >= mostLinks) {
        return {SocialLinkStatus::MaxReached};
    }
    // Only a link with a product needs an order; others are stored with a null order_id and do not
    // count towards the gifts of the day.
    const std::string* gift = query.Find("iap_uid");
    const auto order = gift ? OrderForGift(call, *gift) : std::nullopt;
    if (gift && !order) return {SocialLinkStatus::MaxReached};
    call.db.Run("INSERT INTO shared_links (uid, profile_id, link, registered_at, short_link, taken_by, order_id) "
                "VALUES (?, ?, ?, ?, ?, NULL, ?)",
                uid, call.Sender(), body.DeepLink, call.Milliseconds(), body.Url,
                order ? SqlValue(*order) : SqlValue());
    return {SocialLinkStatus::Success};
}
SERVER_CALL(Backend::RegisterDeeplink, RegisterLink);

static BCDeepLinkData ResolveLink(Call& call, const BCConsumeLinkData& body) {
    // One sender may have several links under the same short address, and the oldest row is then
    // the one that is found.
    const auto link =
        call.db.First("SELECT link FROM shared_links WHERE short_link = ? ORDER BY rowid", body.Uid.value_or(""));
    return link ? BCDeepLinkData{SocialLinkStatus::Success, link->Text(0)} : BCDeepLinkData{SocialLinkStatus::NotFound};
}
SERVER_CALL(Backend::ResolveLink, ResolveLink);

// With the picture that others are shown of the sender, whatever the link says.
static std::string AsReceived(Call& call, const std::string& senderId, const std::string& link) {
    QueryArguments query = QueryOfLink(link);
    // A link without a picture is returned exactly as stored, not put together anew.
    if (!query.contains("from_avatar")) return link;
    query["from_avatar"] = Accounts::Find(call, senderId).value().picture;
    // Keeps what stands before the question mark, and the mark itself, and writes the arguments
    // again after it.
    return link.substr(0, link.find('?') + 1) + ToQueryString(query);
}

static BCDeepLinkData IsLinkValid(Call& call, const BCConsumeLinkData& body) {
    const std::string uid = body.Uid.value_or("");
    // This comes first, so whoever has used a link hears that even after it has expired.
    if (call.db.First("SELECT 1 FROM used_links WHERE profile_id = ? AND uid = ?", call.Sender(), uid)) {
        return {SocialLinkStatus::AlreadyUsed};
    }
    // Operators' links are looked up before shared ones, so theirs wins if both have the same uid.
    if (const auto gift = call.db.First("SELECT reward, ends_at FROM gift_links WHERE uid = ?", uid)) {
        // A null end means that the gift does not expire. The end itself is already too late: with
        // ends_at 1000 it is good until 999.
        if (!gift->IsNull(1) && gift->Long(1) <= call.Milliseconds()) return {SocialLinkStatus::Expired};
        // The reward is read from the table at each request, as the link that the operator hands
        // out holds only the uid.
        const QueryArguments query{{"uid", uid}, {"reward", gift->Text(0)}};
        return {SocialLinkStatus::Success, "vantormossgate://gift?" + ToQueryString(query)};
    }
    const auto shared = call.db.First("SELECT profile_id, link, taken_by FROM shared_links WHERE uid = ?", uid);
    if (!shared) return {SocialLinkStatus::NotFound};
    // Senders cannot take their own gift, and this is checked before the link is reserved.
    if (shared->Text(0) == call.Sender()) return {SocialLinkStatus::WrongUser};
    // A link reserved by the caller himself passes, so he can ask again before he has consumed it.
    if (!shared->IsNull(2) && shared->Text(2) != call.Sender()) return {SocialLinkStatus::MaxReached};
    // It belongs to the first who asks; else all who opened it before he had accepted would be paid.
    call.db.Run("UPDATE shared_links SET taken_by = ? WHERE uid = ?", call.Sender(), uid);
    return {SocialLinkStatus::Success, AsReceived(call, shared->Text(0), shared->Text(1))};
}
SERVER_CALL(Backend::IsLinkValid, IsLinkValid);

// Also after the link has expired: the game may have paid it in time, and gone offline.
static BCDeepLinkData ConsumeLink(Call& call, const BCConsumeLinkData& body) {
    const std::string uid = body.Uid.value_or("");
    // For a shared link taken_by must already name the caller, which IsLinkValid sees to. An
    // operator's link only has to exist.
    const bool isTheirs =
        call.db.First("SELECT 1 FROM gift_links WHERE uid = ?", uid) ||
        call.db.First("SELECT 1 FROM shared_links WHERE uid = ? AND taken_by = ?", uid, call.Sender());
    if (!isTheirs) return {SocialLinkStatus::NotFound};
    // From here on IsLinkValid answers this player with AlreadyUsed. IGNORE makes a second call
    // succeed without a second row.
    call.db.Run("INSERT OR IGNORE INTO used_links (profile_id, uid) VALUES (?, ?)", call.Sender(), uid);
    return {SocialLinkStatus::Success};
}
SERVER_CALL(Backend::ConsumeDeeplink, ConsumeLink);

static std::string MakeGiftLink(Call& call, const Words& words) {
    const auto reward = RewardsUtility::RewardStringToDict(words[1]);
    if (!reward || !RewardsUtility::IsRewardValid(*reward)) throw base::BadData("'" + words[1] + "' is no reward");
    // Each item is checked before anything is written, so a refused one leaves no link behind.
    for (const auto& [item, amount] : *reward) Saves::CheckGift(call, item);
    constexpr int64_t day = 24 * 3600 * 1000;
    // Without the third word the link has no end. With 7 it ends 7 * 86400000 = 604800000
    // milliseconds from now.
    const SqlValue end = words.size() > 2 ? SqlValue(call.Milliseconds() + WholeNumber(words[2]) * day) : SqlValue();
    // Using a uid again replaces its reward and end, but used_links keeps its rows, so players who
    // have already used that uid are not paid again.
    call.db.Run("INSERT OR REPLACE INTO gift_links (uid, reward, ends_at) VALUES (?, ?, ?)", words[0], words[1], end);
    return "vantormossgate://gift?" + ToQueryString({{"uid", words[0]}});
}
OPERATOR_COMMAND("giftlink", "UID REWARD [DAYS]", "makes a link that pays each player once: regular:500,bomb:1",
                 MakeGiftLink);

}  // namespace Zelk::server
