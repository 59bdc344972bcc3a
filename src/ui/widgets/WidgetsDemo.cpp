/*
 * Fills a scene of widgets with fixed sample values and offers a few actions to try on them.
 * OnStart sets the counters, bar, timer, price and rewards, then fills the list with player
 * numbers, which WidgetsDemoRow turns into rows. Collect depends on the rewards that OnStart has
 * set up, since it looks up its starting points among them.
 */
#include "engine/scene/Template.h"
#include "ui/widgets/CurrencyIcon.h"
#include "ui/widgets/DoFlyAnimator.h"
#include "ui/widgets/GenericSpeechBubble.h"
#include "ui/widgets/LoopScrollAnimaionController.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/UIPriceComponent.h"
#include "ui/widgets/UIRewardComponent.h"
#include "ui/widgets/UITimerComponent.h"

namespace Zelk {

// Brings the widgets to life that "widgets/All" shows: tools/shot widgets/All out.png --do "tap Collect; wait 0.6"
class WidgetsDemo : public engine::Component {
public:
    DESCRIBED;
    int rows = 10000;

    void Collect();
    void Climb() { _climb->AnimatedMoveItemHighlightedWithAutofocus(24, 3); }
    void Explain() { _bubble->Say("Hearts come back\none by one, every half hour", *_heart); }

protected:
    void OnStart() override;

private:
    base::Ref<UICurrencyBaseComponent> _coins, _gems;
    base::Ref<ProgressBar> _progress;
    base::Ref<UITimerComponent> _timer;
    base::Ref<UIPriceComponent> _price;
    base::Ref<UIRewardComponent> _rewards;
    base::Ref<GenericSpeechBubble> _bubble;
    base::Ref<engine::SceneObject> _heart;
    base::Ref<LoopScroll> _list;
    base::Ref<LoopScrollAnimaionController> _climb;
    base::Ref<LoopScrollListItem> _row;
};

DESCRIBE(WidgetsDemo, BASE(engine::Component), FIELD(rows), FIELD(_coins), FIELD(_gems), FIELD(_progress),
         FIELD(_timer), FIELD(_price), FIELD(_rewards), FIELD(_bubble), FIELD(_heart), FIELD(_list), FIELD(_climb),
         FIELD(_row), METHOD(Collect), METHOD(Climb), METHOD(Explain));

// A row of that list.
class WidgetsDemoRow : public LoopScrollListItem {
public:
    DESCRIBED;
    // The model has to hold exactly an int, as OnStart puts in; any_cast throws on another type.
    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        const int player = std::any_cast<int>(model);
        // The index counts from 0 and the rank from 1.
        _rank->text = std::to_string(index + 1);
        _name->text = player == 24 ? "You" : "Traveller " + std::to_string(player);
        // Scores fall by 7 for each player, so player 24 has 99832 and the list is sorted from the
        // start.
        _score->SetValue(100000 - 7 * player);
        // The colour is set in both cases, so that a row set up again for another player does not
        // keep the highlight.
        GetComponent<engine::Image>()->color = player == 24 ? engine::Color(1, 0.94f, 0.6f) : engine::Color();
    }

private:
    base::Ref<engine::Label> _rank, _name;
    base::Ref<UICurrencyBaseComponent> _score;
};
DESCRIBE(WidgetsDemoRow, BASE(LoopScrollListItem), FIELD(_rank), FIELD(_name), FIELD(_score));

void WidgetsDemo::OnStart() {
    _coins->SetValue(1250);
    _gems->SetValue(40);
    // Ends at "13/20" with 0.65 of the bar filled.
    _progress->SetupProgressBarWithAnimation(0, 13, 20);
    _timer->SetupTime(754);
    // Gives the same amounts as the two counters above, but as constants: collecting does not
    // change what the price is compared with.
    _price->Init([](const std::string& uid) { return uid == "regular" ? 1250 : 40; });
    // 900 of 1250 can be paid, while 60 of 40 cannot, so both looks of a part are seen.
    _price->SetupPrice({{"regular", 900}, {"premium", 60}});
    _rewards->SetupReward({{"regular", 250}, {"premium", 5}, {"life", 1}});
    // Each entry pairs a player's number with the row template; the list is refreshed once, after
    // all are in.
    for (int i = 0; i < rows; i++) _list->contentModel.push_back({i, _row});
    _list->RefreshVisibleLayout();
}

void WidgetsDemo::Collect() {
    auto& flights = DoFlyAnimator::Instance();
    // A reward that is not found is skipped. The amounts repeat those given to SetupReward and
    // have to be changed together with them.
    if (auto* prize = _rewards->Find("regular"))
        flights.Collect(CurrencyIcon("regular"), 250, prize->Target(), *_coins);
    if (auto* prize = _rewards->Find("premium")) flights.Collect(CurrencyIcon("premium"), 5, prize->Target(), *_gems);
}

}  // namespace Zelk
