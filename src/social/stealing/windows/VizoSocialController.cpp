/*
 * Fills one window with three kinds of list: thieves to pay back, other players to visit, and news
 * of recent thefts. The news is at hand and shown at once, while the two victim lists are fetched
 * and can be switched by tabs. A tapped row writes its uid into a string shared with the caller
 * and closes the window, and ChooseVictim reads it afterwards. The running fetch is kept in
 * _fetch, so that a change of tab or hiding the window can stop it.
 */
#include "core/time/TimeText.h"
#include "logic/locks/ILockManager.h"
#include "social/chat/messages/MessageTexts.h"
#include "social/stealing/MischiefNews.h"
#include "social/stealing/StealingManager.h"
#include "social/stealing/windows/StealWindows.h"
#include "social/stealing/windows/VizoSocialViewPresenter.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/AskServer.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"
#include "ui/widgets/lists/TabBar.h"

namespace Zelk {

// Vizo's lists: whom he can visit, and who has been here.
class VizoSocialController : public BaseModalsController<VizoSocialViewPresenter> {
public:
    // Has to be called before the window is shown, as OnShow picks the list by the mode. The
    // string is null where no choice is wanted.
    void SetMode(VizoSocialMode mode, std::shared_ptr<std::string> chosenUid) {
        _mode = mode;
        _chosenUid = std::move(chosenUid);
    }
    int DisplayPriority() const override { return -100; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override { _fetch.Stop(); }

private:
    using Row = VizoScrollItemViewModel;

    void OnTabSelected(int tab);
    void OnTargetSelected(const std::string& uid);
    base::Async<> ShowVictims();
    base::Async<bool> HasVictims(VizoSocialMode mode);  // false if the server has told of none
    void ShowRows(const std::vector<Row>& rows);
    std::vector<Row> RowsOfThieves(const PreparedStealData& data) const;
    std::vector<Row> RowsOfOthers(const PreparedStealData& data) const;
    std::vector<Row> RowsOfNews() const;
    Row RowOfTheft(Row::Kind kind, const StealPerson& thief, int64_t time, int amount) const;

    base::Ref<ILocalizationManager> _localization;
    VizoSocialMode _mode = VizoSocialMode::MischiefNews;
    std::shared_ptr<std::string> _chosenUid;
    base::Async<> _fetch;
};
MODAL(VizoSocial, VizoSocialController);

void VizoSocialController::Init(IContext& context) {
    ModalsController::Init(context);
    _localization = context.Resolve<ILocalizationManager>();
}

void VizoSocialController::OnShow() {
    ModalsController::OnShow();
    View().OnTargetSelected.Add(this, &VizoSocialController::OnTargetSelected);
    View().Setup(_mode);
    // Leaves before the tabs are touched: the news has none to listen to and needs no fetch.
    if (_mode == VizoSocialMode::MischiefNews) return ShowRows(RowsOfNews());
    // The mode doubles as the index of its tab, so the order of the victim modes must match that
    // of the tabs. The handler is added after the selection, so that this first one isn't taken
    // for a tap.
    View()._tabs->Select(int(_mode));
    View()._tabs->Selected.Add(this, &VizoSocialController::OnTabSelected);
    _fetch = ShowVictims();
}

void VizoSocialController::OnTabSelected(int tab) {
    // Stores the new mode and compares the old one in a single step; a tap on the open tab doesn't
    // fetch again.
    if (std::exchange(_mode, VizoSocialMode(tab)) == VizoSocialMode(tab)) return;
    View().Setup(_mode);
    // Otherwise the answer for the tab just left could still arrive and fill the new one.
    _fetch.Stop();
    _fetch = ShowVictims();
}

void VizoSocialController::OnTargetSelected(const std::string& uid) {
    // Without this write the string stays empty, which the caller takes for a close without a
    // choice.
    if (_chosenUid) *_chosenUid = uid;
    View().HideFromCloseButton();
}

base::Async<> VizoSocialController::ShowVictims() {
    View().ShowLoading();
    AudioProxy::PlaySound("StealMonkeyProgress");
    // The mode is captured by value, so HasVictims can tell whether the tab has changed since the
    // question was asked.
    const auto asking = AskServer(*this, _services, [this, mode = _mode] { return HasVictims(mode); });
    const bool isAnswered = co_await asking;
    if (!IsVisible()) co_return;
    if (!isAnswered) co_return Hide();
    // AskServer gives only yes or no, so the data itself has to be fetched by a second call, which
    // may fail or outlast the window.
    const auto data = co_await _services->Resolve<StealingManager>()->FetchStealsData();
    if (!data || !IsVisible()) co_return;
    ShowRows(_mode == VizoSocialMode::Friends ? RowsOfOthers(*data) : RowsOfThieves(*data));
}

base::Async<bool> VizoSocialController::HasVictims(VizoSocialMode mode) {
    const auto data = co_await _services->Resolve<StealingManager>()->FetchStealsData();
    // Also true once the tab has changed or the window has gone, since the question no longer
    // matters then.
    co_return data || mode != _mode || !IsVisible();
}

void VizoSocialController::ShowRows(const std::vector<Row>& rows) {
    View().ShowRows(rows, _services->Resolve<ILockManager>()->LockedReasonText(
                              StealingManager::MONKEY_LOCK_UID, LockItemType::Social, LockReasonTextType::Short));
}

VizoScrollItemViewModel VizoSocialController::RowOfTheft(Row::Kind kind, const StealPerson& thief, int64_t time,
                                                         int amount) const {
    // The time is in seconds, like the server clock: a theft 120 seconds ago hands 120 to AgeText.
    return {kind, thief, AgeText(ServerSeconds() - time, *_localization),
            _localization->getLocalizedTextWithArgs("STOLEN_AMOUNT_LOC", {amount})};
}

std::vector<VizoScrollItemViewModel> VizoSocialController::RowsOfThieves(const PreparedStealData& data) const {
    std::vector<Row> rows;
    for (const StealPerson& thief : data.GetRevengeInfos()) {
        // Relies on every person in the revenge list having a theft on record, as the result is
        // used without a check.
        const BCStealDto& theft = *data.StolenFromMe(thief.Uid);
        rows.push_back(RowOfTheft(Row::Kind::Revenge, thief, theft.StealTimeUtc, theft.AmountStolen));
    }
    return rows;
}

// A few strangers, then the team mates.
std::vector<VizoScrollItemViewModel> VizoSocialController::RowsOfOthers(const PreparedStealData& data) const {
    std::vector<Row> rows;
    for (const StealPerson& stranger : data.GetRandomInfos()) rows.push_back({Row::Kind::Random, stranger});
    for (const StealPerson& mate : data.GetFriendInfos()) {
        // The reference holds only until the next row is added, so the row is finished within its
        // own pass.
        Row& row =
            rows.emplace_back(Row{Row::Kind::Friend, mate, "", data.GetLastSeenStatusText(mate.Uid, *_localization)});
        if (data.IsLockedFriend(mate.Uid)) row.lockReasonId = "LOCKED_FRIEND_LOCK_INFO";
        // Comes second on purpose of order: if both locks apply, this reason replaces the other.
        if (data.IsLastAttacked(mate.Uid)) row.lockReasonId = "LAST_ATTACKED_LOCK_INFO";
    }
    return rows;
}

std::vector<VizoScrollItemViewModel> VizoSocialController::RowsOfNews() const {
    std::vector<Row> rows;
    // The creation time is in milliseconds and RowOfTheft wants seconds, hence the division:
    // 90,000 becomes 90.
    for (const Theft& theft : _services->Resolve<MischiefNews>()->GetRecentSteals()) {
        // It goes on from the thief's name.
        std::string& deed =
            rows.emplace_back(RowOfTheft(Row::Kind::News, theft.thief, theft.createdAt / 1000, theft.amount))
                .detailsText;
        // The cast is needed because tolower is undefined for negative values, which a plain char
        // may hold. Only the first byte is changed.
        if (!deed.empty()) deed[0] = char(std::tolower(static_cast<unsigned char>(deed[0])));
    }
    return rows;
}

base::Async<std::optional<std::string>> ChooseVictim(IContext& context) {
    const auto uid = std::make_shared<std::string>();
    const base::Ref services = &context;
    const auto data = co_await context.Resolve<StealingManager>()->FetchStealsData();
    // The context may have gone during the fetch, and the reference passed in would then be
    // dangling; the Ref shows whether it is still there.
    if (!services) co_return std::nullopt;
    // Opens on the thieves if there are any, otherwise, or if the fetch has failed, on the other
    // players.
    const bool isRobbed = data && !data->GetRevengeInfos().empty();
    auto window = context.Resolve<IModalsBuilder>()->Open<VizoSocialController>(
        [=](auto& modal) { modal.SetMode(isRobbed ? VizoSocialMode::Revenge : VizoSocialMode::Friends, uid); },
        {.mode = ShowMode::Delayed, .tag = ModalsTags::Steal});
    const ModalEnd end = co_await window;
    // A string still empty at this point means the player closed the list; nullopt is kept for a
    // window that ended in another way.
    if (end != ModalEnd::Closed) co_return std::nullopt;
    co_return *uid;
}

// With no string to write to, a chosen row does no more than close the window. The request carries
// no Steal tag, unlike the one in ChooseVictim.
base::Async<ModalEnd> ShowMischiefNewsModal(IContext& context) {
    return context.Resolve<IModalsBuilder>()->Open<VizoSocialController>(
        [](auto& modal) { modal.SetMode(VizoSocialMode::MischiefNews, nullptr); }, {.mode = ShowMode::Delayed});
}

}  // namespace Zelk
