/*
 * Chooses the banner cards for a player who is out of moves or lives and puts them into a
 * carousel. Choose asks the templates first, so a card that doesn't fit is not instantiated, and
 * Fill makes the carousel only if something was chosen. AddBanners then sorts the cards, creates
 * them and hands them the visit, which carries the services, the placement and the way out of the
 * window. From then on the container watches the pages and reports those that come to rest in
 * view.
 */
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "engine/ui/RectTransform.h"
#include "hud/frame/HudDoors.h"
#include "hud/social/ISocialManager.h"
#include "level/Level.h"
#include "level/hooks/LevelAdditions.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/banners/BannerView.h"
#include "store/shop/IAPCarousel.h"

namespace Zelk {

// Reads the component on the template itself, without making an instance. Choose drops banners for
// which this is null, and AddBanners relies on that when it sorts.
static const BannerView* CardOf(const Banner& banner) { return banner.Prefab->Model().GetComponent<BannerView>(); }

// "promotions/Carousel": fills the IAPCarousel beside it, and tells analytics of each page that has come to be seen.
class BannerContainer : public engine::Component {
public:
    DESCRIBED;
    int TargetBannersNumber = 4;

    void AddBanners(std::vector<Banner> banners, const BannerVisit& visit) {
        // The sort is stable, so cards of equal order stay as Choose found them: orders 5, 0, 5
        // become 0, 5, 5 with the same 5 still ahead. It comes after the choice, so the order
        // decides the place of a card and not whether it gets in.
        std::ranges::stable_sort(banners, {}, [](const Banner& banner) { return CardOf(banner)->SortOrder(); });
        auto& carousel = *GetComponent<IAPCarousel>();
        for (const Banner& banner : banners) {
            engine::SceneObject& card = banner.Prefab->Instantiate(&Owner());
            carousel.AddChild(card, Owner().Rect()->Size().x);
            card.GetComponent<BannerView>()->Setup(banner, visit);
            // A card without a promotion gets an entry too, because OnUpdate finds entries by the
            // card's sibling index and a gap would shift those after it.
            _unreportedItems.emplace_back(banner.Promotion ? banner.Promotion->Uid() : "");
        }
        carousel.FinishSetup();
        _family = visit.AnalyticsName() + "_shown";
    }

protected:
    void OnUpdate() override {
        const engine::SceneObject* card = _pages->Page(_pages->CurrentPage());
        // With no current page the place becomes the size of the list, which the range check below
        // turns away.
        const size_t place = card ? size_t(card->SiblingIndex()) : _unreportedItems.size();
        if (!_pages->IsResting() || place >= _unreportedItems.size()) return;
        // The exchange leaves nullopt behind, so a page is logged once however often the player
        // returns to it. The test is whether there is an entry, not whether its text is empty, so
        // cards without a promotion are logged as well.
        if (const auto item = std::exchange(_unreportedItems[place], {})) LogInteraction("carousel", _family, *item);
    }

private:
    base::Ref<PagedScroll> _pages;
    std::string _family;
    std::vector<std::optional<std::string>> _unreportedItems;  // by card
};
DESCRIBE(BannerContainer, BASE(engine::Component), FIELD(TargetBannersNumber), FIELD(_pages));

// content/settings/BannersConfig.json: the cards that belong to no promotion.
struct BannersConfig {
    DESCRIBED;
    base::OrderedMap<std::string, engine::Asset<engine::Template>> BannerPrefabsByUid;
};
DESCRIBE(BannersConfig, FIELD(BannerPrefabsByUid));

// Chooses the cards under the windows for a player who is out of moves or out of lives.
class BannerManager : public base::Service, public IContextInitializable, public IOutOfLivesBanners {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    bool FillContainerWithBanners(engine::SceneObject& container, Detour detour) override {
        return Fill(container, {_context, BannerPlacement::OutOfLives, std::move(detour)});
    }

    // False if there is no card.
    bool Fill(engine::SceneObject& holder, const BannerVisit& visit) const {
        const engine::Asset<engine::Template> carousel("promotions/Carousel");
        const auto banners =
            Choose(visit.placement, carousel->Model().GetComponent<BannerContainer>()->TargetBannersNumber);
        // Leaving before the carousel is instantiated keeps the holder untouched when there is
        // nothing to show.
        if (banners.empty()) return false;
        carousel->Instantiate(&holder).GetComponent<BannerContainer>()->AddBanners(banners, visit);
        return true;
    }

private:
    // `most` limits the promotions but not the built-in cards, which are offered first and take up
    // places. With a limit of 4 and the team's card accepted, up to three promotions follow. A
    // promotion whose card declines uses no place.
    std::vector<Banner> Choose(BannerPlacement placement, int most) const {
        std::vector<Banner> banners;
        const auto offer = [&](const Banner& banner) {
            const BannerView* card = banner.Prefab ? CardOf(banner) : nullptr;
            if (card && card->BelongsTo(placement) && card->ShouldBeShown(*_context)) banners.push_back(banner);
        };
        if (placement == BannerPlacement::OutOfMoves) offer(BuiltIn("out_of_moves_gacha"));
        // Without a connection the wheel's card is the only one that can be left.
        if (!Connectivity::Reachable) return banners;
        if (placement == BannerPlacement::OutOfLives && _context->Resolve<ISocialManager>()->IsSocialUnlocked()) {
            offer(BuiltIn("ask_for_lives"));
        }
        for (const auto& promotion : _context->Resolve<PromotionManager>()->ActivePromotions()) {
            if (std::ssize(banners) >= most) break;
            // A promotion whose banner is not loaded yet is passed over for this showing; nothing
            // here waits for it.
            if (promotion->IsLoaded(PromotionPlace::Banner))
                offer({promotion->GetPrefab(PromotionPlace::Banner), promotion});
        }
        return banners;
    }

    // On an unknown uid the banner comes back without a prefab, which `offer` ignores, so the
    // callers need no check of their own.
    static Banner BuiltIn(const std::string& bannerUid) {
        const engine::Asset<BannersConfig> config("BannersConfig");
        if (const auto* prefab = config->BannerPrefabsByUid.Find(bannerUid)) return {*prefab};
        base::LogError("Couldn't find banner prefab with uid: {}", bannerUid);
        return {};
    }

    base::Ref<IContext> _context;
};
SERVICE(BannerManager, IOutOfLivesBanners);

static bool ShowOutOfMovesBanners(const LevelSlotVisit& visit) {
    return visit.services.Resolve<BannerManager>()->Fill(
        visit.holder, {&visit.services, BannerPlacement::OutOfMoves, visit.detour, visit.level.LevelUid()});
}
LEVEL_ADDITION(OutOfMovesBanner, 10, ShowOutOfMovesBanners);

}  // namespace Zelk
