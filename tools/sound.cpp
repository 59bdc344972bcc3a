/*
 * Times one render from a recipe to an audio file, then prints the balance text, output path and
 * seconds; wrong arguments exit with 2, an exception with 1.
 */
#include "content/sound/RenderSound.h"

#include <fmt/format.h>

#include <chrono>
#include <exception>

// Renders one recipe and tells how loud its parts are, for whoever writes it.
int main(int count, char** arguments) {
    if (count != 3) {
        fmt::print(stderr, "sound RECIPE.json OUT.wav    (or OUT.ogg; see docs/sound.md)\n");
        return 2;
    }
    try {
        const auto start = std::chrono::steady_clock::now();
        content::RenderSound(arguments[1], arguments[2]);
        // Measured before SoundBalance runs, so the figure covers RenderSound alone.
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
        fmt::print("{}{} in {:.2f} s\n", content::SoundBalance(arguments[1]), arguments[2], taken.count());
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
