/*
 * Times the main thread's frames while a long feed is built and scrolled. The posts are gathered
 * at home and kept outside both lambdas, because only the first measured frame hands them to the
 * screen. That frame also finds the scroll view which the later ones move.
 */
#include "ScreenBench.h"
#include "meta/sights/POIManager.h"
#include "meta/sights/feed/POIZereruvorevScreen.h"

namespace Zelk {

namespace {

// All the posts of the game, over and over.
std::vector<POIContent> TwoHundredPosts(IContext& services) {
    std::vector<POIContent> posts;
    for (const char* city : {"airport", "coast", "mountains", "paris", "newyork", "amsterdam"}) {
        for (const auto& sight : services.Resolve<POIManager>()->GetLocation(city).AllEntities) {
            for (POIContent& post : sight->AllContentInstances()) posts.push_back(std::move(post));
        }
    }
    // Repeats from the front until there are 200: with 80 posts, i runs from 0 to 119 and from 80
    // on copies copies. A longer list stays whole.
    for (size_t i = 0; posts.size() < 200; i++) posts.push_back(POIContent(posts[i]));
    return posts;
}

// The feed is built, its pictures arrive, and it scrolls to its end.
void FrameOnFeed(benchmark::State& state) {
    std::vector<POIContent> posts;
    base::Ref<engine::ScrollView> list;
    const auto prepare = [&](IContext& services) {
        posts = TwoHundredPosts(services);
        services.Resolve<POIManager>()->GetEntity("paris_eiffel")->Visit();
        services.Resolve<PoiParameterStack>()->PushTransition(POIScreenParameter{"", "paris_eiffel"});
    };
    const auto scroll = [&](int frame) {
        // Of 900 frames, number 450 stands at 0.5 and the last at about 0.001.
        if (frame > 0) return list->SetVerticalPosition(1 - float(frame) / float(state.max_iterations));
        auto& feed = *engine::Scene::Current().FindComponent<POIZereruvorevScreen>();
        feed.ShowPosts(posts);
        list = feed.GetComponentInChildren<engine::ScrollView>();
    };
    ScreenBench{ScreenType::POIScreen, prepare, scroll}.Run(state);
}
BENCHMARK(FrameOnFeed)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(900);

}  // namespace

}  // namespace Zelk
