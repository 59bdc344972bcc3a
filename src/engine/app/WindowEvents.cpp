/*
 * Empties SDL's queue of events and passes each on in the engine's terms. ReadWindowEvents() first
 * brings the platform's text input in line with the focused field, then sends each event through
 * OnEvent(), which sorts by type, and at last checks the mouse button and tells Screen the size of
 * the window. Touches knows the mouse as one more finger. The state that outlives a call is the
 * button's, and whether the game is paused.
 */
#include "engine/app/WindowEvents.h"

#include "engine/app/Application.h"
#include "engine/app/Clipboard.h"
#include "engine/draw/Window.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Touches.h"

#include <SDL2/SDL.h>

namespace engine {

namespace {

constexpr int mouse = -1;  // as a finger

// SDL gives the mouse in units of the window, which on dense displays are larger than pixels,
// hence the scale.
Vec2 MousePoint(const Window& window, int x, int y) {
    return Screen::FromPixels(Vec2{float(x), float(y)} * window.PixelScale());
}

// SDL gives fingers as shares of the window, from 0 to 1.
Vec2 FingerPoint(const SDL_TouchFingerEvent& finger) {
    return Screen::FromPixels(Vec2{finger.x, finger.y} * Screen::PixelSize());
}

void OnKeyDown(const SDL_KeyboardEvent& event) {
    // Escape means "back" only while no field has the focus; otherwise it goes on to the switch
    // below and reaches the field. The back key of a phone means it in either case.
    if (event.keysym.sym == SDLK_AC_BACK || (event.keysym.sym == SDLK_ESCAPE && !Keyboard::Focused())) {
        if (!event.repeat) Application::BackPressed.Guarded();  // a key that is held closes one thing, not all
        return;
    }
    const bool isControl = event.keysym.mod & KMOD_CTRL;
    if (event.keysym.sym == SDLK_v && isControl) return Keyboard::Type(Clipboard::Text());
    if (event.keysym.sym == SDLK_a && isControl) return Keyboard::Press(Key::SelectAll);
    // Cutting is copying and then deleting the selection. With nothing selected the clipboard
    // keeps what it had.
    if ((event.keysym.sym == SDLK_c || event.keysym.sym == SDLK_x) && isControl && Keyboard::Focused()) {
        const std::string text = Keyboard::Focused()->Selection();
        if (text.empty()) return;
        Clipboard::SetText(text);
        if (event.keysym.sym == SDLK_x) Keyboard::Press(Key::Delete);
        return;
    }
    // While a field has the focus, letters reach it as SDL_TEXTINPUT and must not work as
    // shortcuts too. SDL's codes for a to z are their ASCII codes, so the cast gives the letter.
    if (event.keysym.sym >= SDLK_a && event.keysym.sym <= SDLK_z && !Keyboard::Focused() && !event.repeat) {
        return Keyboard::Shortcut.Guarded(char(event.keysym.sym));
    }
    bool shift = event.keysym.mod & KMOD_SHIFT;
    switch (event.keysym.sym) {
    case SDLK_BACKSPACE:
        return Keyboard::Press(Key::Backspace);
    case SDLK_DELETE:
        return Keyboard::Press(Key::Delete);
    case SDLK_LEFT:
        return Keyboard::Press(Key::Left, shift);
    case SDLK_RIGHT:
        return Keyboard::Press(Key::Right, shift);
    case SDLK_HOME:
        return Keyboard::Press(Key::Home, shift);
    case SDLK_END:
        return Keyboard::Press(Key::End, shift);
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Keyboard::Press(Key::Enter, shift);
    case SDLK_TAB:
        return Keyboard::Press(Key::Tab, shift);
    case SDLK_ESCAPE:
        return Keyboard::Press(Key::Escape);
    }
}

// Who lets the button go while the window is away is not heard, and the window library takes his next press for the old
// one. Until it knows better, the mouse itself is asked.
struct {
    bool isDown = false;  // as Touches know it
    // Doubtful: the button was down when the window was left, so its release may go unheard. Let
    // go: it has been seen up since then.
    bool isDoubtful = false, wasLetGo = false;
} button;

void PressButton(Vec2 place) {
    // Both an event and AskMouse() can report the same press; Touches hears of it once.
    if (!std::exchange(button.isDown, true)) Touches::Press(mouse, place);
}

void ReleaseButton(Vec2 place) {
    // The button was seen up and is now released again, so there was a press in between that went
    // unheard. It is made up for here, unless AskMouse() has already done so, and a quick click is
    // not lost.
    if (button.isDoubtful && button.wasLetGo) PressButton(place);
    button = {};
    Touches::Release(mouse, place);
}

// SDL's own idea of the button is what matters here, as that is what would swallow the next press.
// Clearing isDown lets that press reach Touches.
void LeaveButton() { button = {.isDoubtful = bool(SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK)}; }

void AskMouse(const Window& window) {
    if (!button.isDoubtful) return;
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    // The global state comes from the desktop and not from the events SDL has seen. First the
    // button must be found up; found down after that, with the mouse over the window, it is a new
    // press. The doubt lasts until the button's release is heard.
    if (!(SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK)) {
        button.wasLetGo = true;
    } else if (button.wasLetGo && SDL_GetMouseFocus()) {
        PressButton(MousePoint(window, x, y));
    }
}

// The desktop also says "restored" of a window that was only maximised.
void SetPaused(bool paused) {
    static bool isPaused = false;
    if (paused) LeaveButton();
    if (std::exchange(isPaused, paused) != paused) Application::Paused.Guarded(paused);
}

// A phone hands over a link as a desktop does a dropped file.
void OnDrop(const SDL_DropEvent& event) {
    // The receiver of a drop event owns its text, so it is copied and then freed. A dropped file
    // has a path without "://" and is passed over.
    const std::string text = event.file;
    SDL_free(event.file);
    if (text.find("://") != text.npos) Application::LinkOpened.Guarded(text);
}

void OnWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return Application::Focused.Guarded(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        LeaveButton();
        return Application::Focused.Guarded(false);
    case SDL_WINDOWEVENT_MINIMIZED:
        return SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
        return SetPaused(false);
    }
}

void OnEvent(const Window& window, const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        return Application::Quit();
    case SDL_WINDOWEVENT:
        return OnWindow(event.window);
    case SDL_APP_DIDENTERBACKGROUND:
        return SetPaused(true);
    case SDL_APP_WILLENTERFOREGROUND:
        return SetPaused(false);
    case SDL_APP_LOWMEMORY:
        return Application::LowMemory.Guarded();
    case SDL_DROPFILE:
    case SDL_DROPTEXT:
        return OnDrop(event.drop);
    case SDL_KEYDOWN:
        return OnKeyDown(event.key);
    case SDL_TEXTINPUT:
        return Keyboard::Type(event.text.text);
    case SDL_TEXTEDITING:
        return Keyboard::Compose(event.edit.text);
    case SDL_FINGERDOWN:
        return Touches::Press(int(event.tfinger.fingerId), FingerPoint(event.tfinger));
    case SDL_FINGERMOTION:
        return Touches::Move(int(event.tfinger.fingerId), FingerPoint(event.tfinger));
    case SDL_FINGERUP:
        return Touches::Release(int(event.tfinger.fingerId), FingerPoint(event.tfinger));
    // SDL also makes mouse events of touches, which have come already.
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return;
        return PressButton(MousePoint(window, event.button.x, event.button.y));
    case SDL_MOUSEMOTION:
        // A finger that does not touch cannot move, so the mouse counts only while its left button
        // is held.
        if (event.motion.which == SDL_TOUCH_MOUSEID || !(event.motion.state & SDL_BUTTON_LMASK)) return;
        return Touches::Move(mouse, MousePoint(window, event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONUP:
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return;
        return ReleaseButton(MousePoint(window, event.button.x, event.button.y));
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        return Touches::Wheel(MousePoint(window, x, y), {event.wheel.preciseX, event.wheel.preciseY});
    }
    }
}

// Tells the platform whether somebody takes text, and where, so that input methods open beside it.
void ShowKeyboard(const Window& window) {
    KeyboardFocus* focus = Keyboard::Focused();
    if (focus) {
        Rect area = focus->ScreenArea();
        // From points to units of the window. SDL counts y from the top: on a screen 960 points
        // high, a field at 100 with a height of 40 has its upper edge at 820.
        float scale = Screen::PixelsPerPoint() / window.PixelScale();
        SDL_Rect rect{int(area.x * scale), int((Screen::Size().y - area.y - area.height) * scale),
                      int(area.width * scale), int(area.height * scale)};
        SDL_SetTextInputRect(&rect);
    }
    // If a field still has the focus, the lines below start the input again at once, so the input
    // method begins afresh.
    if (Keyboard::TakeCommitted()) SDL_StopTextInput();
    if (bool(focus) == bool(SDL_IsTextInputActive())) return;
    focus ? SDL_StartTextInput() : SDL_StopTextInput();
}

}  // namespace

void ReadWindowEvents(Window& window) {
    ShowKeyboard(window);  // first, so that no letter is lost
    SDL_Event event;
    while (SDL_PollEvent(&event)) base::Guard([&] { OnEvent(window, event); });
    AskMouse(window);
    Screen::SetPixels(window.PixelSize());
}

}  // namespace engine
