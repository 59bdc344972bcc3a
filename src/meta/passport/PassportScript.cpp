/*
 * Adds two steps, "passport" and "postcard", to the play script through the PlayerReady hook. Each
 * splits its argument text at whitespace and then works through the game's own managers. A city
 * page is no tab of the booklet, so it travels as a loose leaf inside a PassportVisit, which the
 * modal picks up when it opens. A postcard is put together here from config rows, with samples in
 * the gaps, and handed to PostCardManager.
 */
#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/PlayScript.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "meta/passport/city/PassportTabCityView.h"
#include "meta/passport/postcards/PostCardManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "ui/modals/IModalsBuilder.h"

#include <sstream>

// The developer's door to what no button of the game opens; the README lists these steps.
namespace Zelk {

template <class Page>
static void OpenLooseLeaf(IContext& context, std::function<void(Page&)> setUp) {
    // The modal runs the set-up after the page's Init and before its Show, so the set-up can rely
    // on the context and OnShow sees what it left. The cast is to a reference: a template whose
    // page is of another class throws std::bad_cast.
    const auto visit = std::make_shared<PassportVisit>();
    visit->looseLeaf = Page::View;
    visit->setUpLooseLeaf = [setUp](PassportTabView& page) { setUp(dynamic_cast<Page&>(page)); };
    context.Resolve<IModalsBuilder>()->Open<PassportModalController>([visit](auto& modal) { modal.SetupVisit(visit); });
}

// So that a wonder is left for the page to restore.
static void PassLevelsBehindTheMap(IContext& context, const std::string& locationUid, int count) {
    const auto city = context.Resolve<ILocationManager>()->GetLocationByUid(locationUid);
    if (!city) throw base::BadData("there is no such city");
    for (const auto& level : city->GetLevelStates()) {
        // With a count of 2 the first two levels get stage 1 and the others stay as they are; a
        // count above the number of levels sets them all.
        if (count-- > 0) city->SetLevelStateStage(*level, 1);
    }
}

static void RunPassportStep(IContext& context, const std::string& arguments) {
    std::string what, uid;
    int number = 0;
    // Missing words leave uid empty and number 0, so "city x" passes no levels, while "stamp x"
    // still counts once.
    std::istringstream(arguments) >> what >> uid >> number;
    const auto passport = context.Resolve<PassportManager>();
    if (what == "city") {
        if (number > 0) PassLevelsBehindTheMap(context, uid, number);
        OpenLooseLeaf<PassportTabCityView>(context, [uid](auto& page) { page.SetupLocation(uid); });
    } else if (what == "events") {
        passport->ShowPassportModal(PassportTab::Events);
    } else if (what == "stamp") {
        for (int i = 0; i < std::max(number, 1); i++) passport->IncrementGameEvent(uid);
    } else if (what == "reveal" && !uid.empty()) {
        passport->RevealGameEventStamp(uid);
    } else if (what == "reveal") {
        context.Resolve<MessageDispatcher>()->TriggerEvent(PassportHudRevealGenericEvent{PassportTab::Achievements});
    } else {
        throw base::BadData("this is none of city, events, stamp and reveal");
    }
}

static void RunPostCardStep(IContext& context, const std::string& arguments) {
    std::string setting, uid;
    std::istringstream(arguments) >> setting >> uid;
    const auto cards = context.Resolve<PostCardManager>();
    const auto row = cards->TryGetHelpingHandsConfigForEntity(uid);
    // Either lookup may find nothing for this uid. The card then shows the passport's icon, or
    // starts from an empty config that the samples below fill.
    const auto sight = context.Resolve<IConfig>()->Get<POIEntityConfig>(uid);
    PostCard card;
    card.poiEntityIcon = sight ? sight->Icon : "passport_icon";
    card.locationUid = context.Resolve<IPlayerManager>()->CurrentLocationUid();
    if (row) card.config = *row;
    if (card.config.GrandpaMessage.empty()) card.config.GrandpaMessage = "POSTCARD_SAMPLE_MESSAGE";
    if (card.config.HashTags.empty()) card.config.HashTags = "POSTCARD_SAMPLE_TAGS";
    setting == "win" ? cards->SetupAfterLevelWin(card) : cards->SetupForPassport(card);
}

static void AddPassportSteps(IContext& game) {
    const base::Ref context = &game;
    engine::PlayScript::Add("passport", [context](auto&, auto& arguments) { RunPassportStep(*context, arguments); });
    engine::PlayScript::Add("postcard", [context](auto&, auto& arguments) { RunPostCardStep(*context, arguments); });
}
GAME_HOOK(PlayerReady, Features, AddPassportSteps);

}  // namespace Zelk
