/*
 * Plays the game with random touches: taps, two fingers at once, swipes, likely matches, and
 * changes of the screen's size. A deriving test supplies Pass, and the gestures call it between
 * press, move and release, so the test can look at the game in the middle of a gesture. The
 * choices are drawn from one seeded source, so their order matters: one more draw changes what
 * follows for the same seed.
 */
#pragma once

#include "engine/app/Application.h"
#include "engine/ui/Canvas.h"
#include "level/LevelFixture.h"

namespace Zelk {

// The fingers of a player without patience or sense, who touches anything at any moment. The test looks at each frame
// that goes by.
class MonkeyHand : public LevelFixture {
protected:
    explicit MonkeyHand(int seed) : luck(uint64_t(seed)) {}
    // Must let that many frames go by and check them. Zero is a possible count, as when two
    // fingers are lifted in the same frame.
    virtual void Pass(int frames) = 0;

    static engine::Vec2 PlaceOf(const engine::Button& button) {
        return engine::Canvas::ScreenRect(*button.Owner().Rect()).Centre();
    }
    // In front of everything at its own middle.
    static bool IsInReach(const engine::Button& button) {
        if (!button.Reacts()) return false;
        std::vector<engine::Graphic*> hits;
        engine::Canvas::Hit(PlaceOf(button), hits);
        // The front graphic may be a child of the button, such as its label, so being inside it is
        // enough.
        return !hits.empty() && hits[0]->Owner().IsInside(button.Owner());
    }
    // Otherwise also those that do not react, are still coming or lie under others.
    std::vector<engine::Button*> Buttons(bool onlyInReach = false) {
        std::vector<engine::Button*> buttons;
        const engine::Rect area = engine::Rect::FromCorners({}, engine::Screen::Size());
        scene.Visit([&](engine::SceneObject& object) {
            auto* button = object.IsActive() ? object.GetComponent<engine::Button>() : nullptr;
            if (button && area.Contains(PlaceOf(*button)) && (!onlyInReach || IsInReach(*button)))
                buttons.push_back(button);
        });
        return buttons;
    }

    void TapAt(engine::Vec2 place) {
        engine::Touches::Press(0, place);
        Pass(luck.Range(1, 4));
        engine::Touches::Release(0, place);
        Pass(1);
    }
    void TapSomeButton() {
        const auto buttons = Buttons();
        if (buttons.empty()) return;
        // The place is kept and not the button, because the first tap may remove the button while
        // the later taps still go to the same spot.
        const engine::Vec2 place = PlaceOf(*OneOf(buttons));
        for (int taps = luck.Range(1, 4); taps > 0; taps--) TapAt(place);
    }
    void TapTwoButtonsAtOnce() {
        const auto buttons = Buttons();
        if (buttons.empty()) return;
        // Both picks may fall on the same button, which then gets two fingers.
        const engine::Vec2 places[] = {PlaceOf(*OneOf(buttons)), PlaceOf(*OneOf(buttons))};
        for (int finger : {0, 1}) engine::Touches::Press(finger, places[finger]);
        Pass(2);
        for (int finger : {0, 1}) {
            engine::Touches::Release(finger, places[finger]);
            Pass(luck.Range(0, 2));
        }
        Pass(1);
    }
    void Swipe(engine::Vec2 from, engine::Vec2 way) {
        engine::Touches::Press(0, from);
        Pass(1);
        // About one swipe in twenty has the back key pressed while the finger is still down.
        if (luck.Chance(0.05f)) engine::Application::BackPressed.Guarded();  // with the other hand
        engine::Touches::Move(0, from + way);
        Pass(1);
        engine::Touches::Release(0, from + way);
        Pass(1);
    }
    void SwipeAnywhere() { Swipe(Anywhere(), engine::Vec2{130, 0}.Rotated(luck.Range(0.0f, 360.0f))); }
    // In a level, whether or not the board takes it just now.
    void SwipeSomeMatch() {
        const auto* board = Game()->GetComponent<GridController>();
        const auto place = [&](Coords cell) {
            return engine::Vec2(board->ToWorldPosition(TileMotionController::ToPoint(cell)));
        };
        // Random neighbours are tried up to thirty times, and if none will do, no touch is made.
        // The upper ends are left out, so the cells run from 0 to 8.
        for (int tries = 30; tries > 0; tries--) {
            const Coords from(luck.Range(0, 9), luck.Range(0, 9));
            const Coords to = from + (luck.Chance(0.5f) ? Coords(1, 0) : Coords(0, 1));
            if (!Board().GetCell(from) || !Board().GetCell(to)) continue;
            // The swap is simulated first, and one whose turn records nothing is passed over.
            if (!Game()->Player().SimulateSync(PlayerInputSwap(from, to))->record.IsNotEmpty()) continue;
            return Swipe(place(from), place(to) - place(from));
        }
    }

    void TurnOrResize() {
        engine::Screen::SetPixels(OneOf(std::vector<engine::Vec2>{{270, 480}, {270, 630}, {360, 480}, {480, 270}}));
    }

    bool IsRunning() { return launcher->Game().HasStarted() && !launcher->Game().IsRestarting(); }
    // The order matters: the launcher is asked first, and IsOpen finds out whether there is a
    // level before the rest use it.
    bool IsAtRest() { return IsRunning() && IsOpen() && !Game()->Player().IsPlaying() && !Game()->IsSwapping(); }
    engine::Vec2 Anywhere() {
        return engine::Screen::Size() * engine::Vec2{luck.Range(0.0f, 1.0f), luck.Range(0.0f, 1.0f)};
    }
    template <class List>
    typename List::value_type OneOf(const List& list) {
        // The range leaves out its upper end, so the size itself is never an index. The list must
        // not be empty.
        return list[size_t(luck.Range(0, int(list.size())))];
    }

    base::Random luck;
};

}  // namespace Zelk
