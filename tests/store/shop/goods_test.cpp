/*
 * Compares the pictures and amounts that shop views display with the goods their products really
 * bring. Views come from three sources: the content folder, the shelves of the store, and one pack
 * view filled by hand. Each is built in the running game and searched for known icons with a
 * number beside them. Views that show no goods pass, so every test also demands a least or exact
 * number of views that did show some.
 */
#include "base/File.h"
#include "engine/scene/Template.h"
#include "player/InventoryIds.h"
#include "store/Shopping.h"
#include "store/promotions/views/IAPInfo.h"
#include "store/purchases/Product.h"
#include "store/shop/StoreItemViews.h"
#include "store/widgets/PackContents.h"
#include "ui/screens/ScreensManager.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

#include <filesystem>

namespace Zelk {
namespace {

using testing::HasSubstr;

// Whatever shows what one pays for is held against what comes.
class ShownGoods : public Shopping {
protected:
    engine::SceneObject& Make(const std::string& view) {
        return engine::Asset<engine::Template>(view)->Instantiate(&scene.FindComponent<ScreensManager>()->Owner());
    }
    std::shared_ptr<const IAPStoreMarketItemConfig> Product(const std::string& uid) {
        return Service<IConfig>()->Get<IAPStoreMarketItemConfig>(uid);
    }

    // The number that a player takes for the amount of a picture: in the same group, or in the one around it.
    static std::string AmountBeside(const engine::Image& icon) {
        // Tries the icon's parent and then the parent of that, and takes the first label with a
        // digit in it. The nearer group wins, so an amount of its own goes before a shared one.
        // Without a number the result is empty.
        const engine::SceneObject* group = icon.Owner().Parent();
        for (int level = 0; group && level < 2; level++, group = group->Parent()) {
            for (const auto* label : group->GetComponentsInChildren<engine::Label>()) {
                if (label->text.find_first_of("0123456789") != std::string::npos) return label->text;
            }
        }
        return "";
    }

    // A view may show none of the goods; one that shows some shows all of them, each with its own amount.
    void ExpectTrue(const engine::SceneObject& view, const CurrencyDictionary& goods) {
        std::vector<std::string> known{"regular", "premium"};
        // All boosters are known, not just those in the goods, so that a picture of one that does
        // not come is recognised and reported.
        for (const auto& uid : InventoryItems::BoosterUids) known.emplace_back(uid);
        for (const auto& [uid, amount] : goods) known.push_back(uid);
        const auto texts = Service<ILocalizationManager>();
        CurrencyDictionary shown;
        for (const auto* icon : view.GetComponentsInChildren<engine::Image>()) {
            const auto uid = std::ranges::find_if(known, [&](const std::string& one) {
                // An icon is recognised by the name of its sprite; one without a sprite matches
                // nothing.
                return icon->sprite && CurrencyIcon(one).Name() == icon->sprite.Name();
            });
            const std::string amount = uid == known.end() ? "" : AmountBeside(*icon);
            // A picture without a number promises no amount and is passed over.
            if (amount.empty()) continue;
            const int64_t* comes = goods.Find(*uid);
            if (!comes) {
                ADD_FAILURE() << *uid << " is shown, and none comes";
                continue;
            }
            // Keyed by uid, so goods pictured twice count once when the sizes are compared below.
            shown[*uid] = *comes;
            // Either of the two ways in which AmountText can write the amount will do.
            EXPECT_TRUE(amount == AmountText(*uid, *comes, *texts) || amount == AmountText(*uid, *comes, *texts, false))
                << *uid << ": " << amount << " are shown, and " << *comes << " come";
        }
        if (shown.empty()) return;
        EXPECT_EQ(shown.size(), goods.size()) << "not all of it is shown";
        // Reached only if something was shown, so the counts at the end of the tests prove that
        // goods were really compared.
        checked++;
    }

    int checked = 0;
};

TEST_F(ShownGoods, AreThoseThatComeInEveryViewThatNamesAProduct) {
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/views")) {
        // Folders and unreadable files give no text and are skipped in the next line.
        const auto text = file.is_regular_file() ? base::ReadFile(file.path()) : std::nullopt;
        if (!text || text->find("\"StoreItemUid\"") == std::string::npos) continue;
        // The asset's name is the path below content/views without its extension.
        const auto view = std::filesystem::relative(file.path(), "content/views").replace_extension().string();
        SCOPED_TRACE(view);
        engine::SceneObject& object = Make(view);
        auto* info = object.GetComponentInChildren<IAPInfo>(true);
        ASSERT_TRUE(info && info->Setup(launcher->Game().WidestContext()));
        ExpectTrue(object, GoodsOf(*Product(info->StoreItemUid)));
        object.SetActive(false);  // nobody has set up the rest of it
        object.Destroy();
    }
    EXPECT_GE(checked, 8);
}

TEST_F(ShownGoods, AreThoseThatComeOnEveryTileOfTheStore) {
    StoreShelves shelves(launcher->Game().WidestContext());
    for (const auto& category : shelves.Categories()) {
        for (const StoreItem& item : shelves.ItemsOf(*category)) {
            // Product looks in the table of market items, so other kinds of tile have nothing
            // there to be compared with.
            if (item.Type != StoreItemType::Market) continue;
            SCOPED_TRACE(item.Uid);
            engine::SceneObject& tile = Make(item.Prefab);
            ASSERT_TRUE(tile.GetComponent<BaseStoreItemView>()->SetStoreItem(item));
            ExpectTrue(tile, GoodsOf(*Product(item.Uid)));
            tile.Destroy();
        }
    }
    EXPECT_GE(checked, 3);
}

TEST_F(ShownGoods, ShareOneAmountOnlyIfItIsTheSame) {
    engine::SceneObject& view = Make("store/PackContents");
    // Three boosters of 5 each may stand around one number, while 3, 1 and 2 need their own. The
    // same view is filled twice, so a picture or amount left over from the first set would fail
    // the second.
    for (const CurrencyDictionary& goods :
         {CurrencyDictionary{{"shovel", 5}, {"horizontal", 5}, {"vertical", 5}},
          CurrencyDictionary{{"regular", 100}, {"shovel", 3}, {"horizontal", 1}, {"vertical", 2}, {"bomb_inf", 60}}}) {
        view.GetComponent<PackContents>()->Show(goods);
        ExpectTrue(view, goods);
    }
    EXPECT_EQ(checked, 2);
}

}  // namespace
}  // namespace Zelk
