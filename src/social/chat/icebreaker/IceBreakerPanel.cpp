/*
 * Shows today's question as a banner and opens the screen for answering it. Refresh draws
 * everything from the manager's state, and runs again after a click, after an answer and, through
 * FollowDay, when the day changes.
 */
#include "social/chat/icebreaker/IceBreakerPanel.h"

#include "social/chat/icebreaker/IceBreakerScreen.h"
#include "social/teams/SocialNotices.h"

namespace Zelk {

DESCRIBE(IceBreakerPanel, BASE(ChatPart), FIELD(_titleText), FIELD(_questionText), FIELD(_characterIcon),
         FIELD(_highlightHolder), FIELD(_answeredSign), FIELD(_alreadyAnsweredHolder), FIELD(_below), FIELD(_screen));

void IceBreakerPanel::OnCreate() {
    ChatPart::OnCreate();
    GetComponent<engine::Button>()->Clicked.Add(this, &IceBreakerPanel::ClickHandler);
    _screen->Answered.Add(this, &IceBreakerPanel::Refresh);
}

void IceBreakerPanel::FollowDay() {
    if (_day != IceBreakerManager::Today()) Refresh();
}

void IceBreakerPanel::Refresh() {
    // Stored before the return for a day without a question, or FollowDay would refresh again and
    // again on such a day.
    _day = IceBreakerManager::Today();
    const auto manager = Game().Resolve<IceBreakerManager>();
    const auto question = manager->GetTodayQuestion();
    Owner().SetActive(question.has_value());
    // Makes room for the banner plus a gap of 4, so a height of 120 gives 124. Without a question
    // the room is given back.
    _below->SetInset({0, 0, 0, question ? Owner().Rect()->Size().y + 4 : 0});
    if (!question) return;
    _titleText->SetTextId(question->Title);
    _questionText->SetTextId(question->Question);
    _characterIcon->sprite = engine::Asset<engine::Sprite>(question->CharacterIcon);
    _answeredSign->SetActive(manager->IsAnswered(*question));
    _highlightHolder->SetActive(!manager->IsAnswered(*question) && !manager->IsShown(*question));
}

void IceBreakerPanel::ClickHandler() {
    const auto manager = Game().Resolve<IceBreakerManager>();
    const auto question = manager->GetTodayQuestion();
    if (!question || manager->IsAnswered(*question)) {
        // A second click starts the three seconds anew; the earlier run would otherwise hide the
        // note too soon.
        _note.Stop();
        _note = Start(ShowAlreadyAnsweredText());
    } else if (!SocialNotices::RefuseIfOffline(Game())) {
        // Marked before Refresh, which then takes the highlight away. When offline, the question
        // stays highlighted.
        manager->MarkAsShown(*question);
        _screen->Show(*question);
        Refresh();
    }
}

base::Async<> IceBreakerPanel::ShowAlreadyAnsweredText() {
    _alreadyAnsweredHolder->SetActive(true);
    co_await base::Seconds(3);
    _alreadyAnsweredHolder->SetActive(false);
}

}  // namespace Zelk
