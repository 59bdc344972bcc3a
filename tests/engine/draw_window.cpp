/*
 * Draws a red square and a green line one pixel wide, passes them through WindowPicture with three
 * limits on the lines, and compares pixels read back from the window.
 */
#include "draw_fixture.h"
#include "engine/draw/WindowPicture.h"

namespace engine {

TEST_F(DrawTest, AWeakDeviceDrawsFewerLinesAndStillFillsTheWindow) {
    WindowPicture picture;
    for (const int mostLines : {0, Height / 4, Height}) {
        SCOPED_TRACE(mostLines);
        renderer.Begin(camera);
        renderer.DrawRect({160, 60, 40, 40}, {}, {.color = Red});
        renderer.DrawRect({20, 0, 1, Height}, {}, {.color = Green});  // between the pixels of the small picture
        renderer.End();
        picture.Render(renderer, window.PixelSize(), mostLines);
        const Bitmap image = window.Read();
        ExpectColor(image, Width - 1, Height - 1, Red);
        ExpectColor(image, 150, 50, Black);
        // Only the quarter height loses the line; 0 acts like the full height.
        ExpectColor(image, 20, 50, mostLines == Height / 4 ? Black : Green);
    }
}

}  // namespace engine
