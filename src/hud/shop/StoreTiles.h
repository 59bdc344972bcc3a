#pragma once

#include "base/Async.h"
#include "base/Registry.h"
#include "config/tables/Shop.h"
#include "core/context/IContext.h"

// Puts tiles of a feature into a tab of the store. The function is asked anew at each opening. Rows of an order
// below 0 stand before those of IAPStoreCategoryConfig, the others after them:
//
//     static StoreRows TriviaRows(IContext& context) {
//         if (IsLocked(context)) return {};
//         return {StoreRow("dailytrivia", "trivia/StoreTile")};
//     }
//     STORE_ROWS("featured", 30, TriviaRows);
//
// The view has a component that is an IStoreTile. It keeps its height and gets the list's width, about 1000, or the
// share that its StoreGridCell names. In place of a tab, "PromotionCarousel" names the pages of that carousel.
#define STORE_ROWS(tab, order, Function) REGISTER(::Zelk::StoreRowSource, tab " " #Function, {tab, Function}, order)

namespace Zelk {

ENUM(StoreItemType, Market = 0, Virtual = 1, Pack = 2, VIP = 3, Generic = 99);

using StoreRows = std::vector<PBConfig::IAPStoreItemConfig>;

// For a tile that knows by itself what it shows. The uid is in lower case: badges and links scroll to it.
inline PBConfig::IAPStoreItemConfig StoreRow(std::string uid, std::string view, std::string predicate = {}) {
    PBConfig::IAPStoreItemConfig row;
    row.Type = int(StoreItemType::Generic);
    row.ItemUid = std::move(uid);
    row.Prefab = std::move(view);
    row.Predicate = std::move(predicate);
    return row;
}

struct StoreRowSource {
    std::string_view tab;
    StoreRows (*rows)(IContext& context);
};

struct StoreTileVisit {
    using Detour = std::function<void(std::function<base::Async<>()> way)>;

    base::Ref<IContext> services;
    std::string uid;
    Detour leaveFor;  // the store gives way while that runs, and comes back at this tile
    Detour buy;       // the same for a purchase, which ends the visit of a player who only came for coins
};

// A tile is used again for other rows and other openings, so this sets all that it shows.
class IStoreTile {
public:
    virtual ~IStoreTile() = default;
    virtual void ShowInStore(const StoreTileVisit& visit) = 0;
};

}  // namespace Zelk
