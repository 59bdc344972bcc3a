#pragma once

#include <functional>
#include <string>

namespace engine {

class App;

// Plays by a list of steps, in exact game time: "wait 2; tap Play; drag 200,900 800,900 0.5; shot after.png".
//
//     wait SECONDS              tap PLACE              press PLACE SECONDS        drag FROM TO [SECONDS]
//     pinch CENTRE FROM TO [SECONDS], the distances of two fingers                wheel PLACE STEPS
//     type TEXT                 key Enter              back
//     pause  resume             lowmemory              link ADDRESS               size 1080x2340
//     blur  focus               turn, the device on its side or back
//     date 2026-05-01T12:00     shot FILE              tree, which prints what is in the scene
//     until OBJECT [SECONDS], it is there, rests and reacts       gone OBJECT [SECONDS]       push OBJECT: until, tap
//     expect LABEL PART OF ITS TEXT                               days 1.5, which the game spends in the background
//
// A place is x,y in points from the upper left, as one sees it in a picture, or an object's name or the end of its
// path.
class PlayScript {
public:
    // Throws base::BadData at a step that it does not know or cannot do.
    static void Run(App& app, const std::string& steps);

    // For those who can do more, such as going offline.
    using Action = std::function<void(App& app, const std::string& arguments)>;
    static void Add(const std::string& name, Action action);
};

}  // namespace engine
