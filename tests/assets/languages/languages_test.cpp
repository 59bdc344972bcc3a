/*
 * Checks that the device's language counts at the first start and the player's choice from the
 * next restart on, and that a text short of arguments is shown unformatted.
 */
#include "core/states/Finally.h"
#include "core/text/ILocalizationManager.h"
#include "support/game/Playing.h"

namespace Zelk {

class Languages : public Playing {
protected:
    std::string Say(const std::string& id) { return Service<ILocalizationManager>()->getLocalizedText(id); }
};

TEST_F(Languages, TheDeviceChoosesOnceAndThenThePlayer) {
    // The facts about the device outlive the game, so they are put back however the test ends.
    const Finally restore([facts = PlatformUtil::Facts()] { PlatformUtil::SetFacts(facts); });
    PlatformUtil::SetFacts({.language = SystemLanguage::German});
    Start();
    EXPECT_EQ(Say("PLAY_NEXT"), "Weiter");
    Play("language JA");
    EXPECT_EQ(Say("PLAY_NEXT"), "Weiter") << "no bare ids on the way to the restart";
    Play("from 2");
    EXPECT_EQ(Say("PLAY_NEXT"), "次へ");
    EXPECT_EQ(Service<ILocalizationManager>()->GetLocalizedFilename("Images/banner.png"), "banner_DE.png");
    // There are no Polish texts, so English ones are shown.
    Play("language PL; from 2");
    EXPECT_EQ(Say("PLAY_NEXT"), "Next");
}

TEST_F(Languages, ATextThatCannotBeFormattedIsShownAsItIs) {
    support::ExpectError("Format exception for 'GOALS_REMAIN_TEXT'");
    Start();
    EXPECT_EQ(Service<ILocalizationManager>()->getLocalizedTextWithArgs("GOALS_REMAIN_TEXT", {3}),
              "{0} of {1} to\u00a0go");
}

}  // namespace Zelk
