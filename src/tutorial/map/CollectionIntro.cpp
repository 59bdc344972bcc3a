#include "collection/CollectionManager.h"
#include "collection/CollectionWindows.h"
#include "tutorial/TutorialStep.h"

namespace Zelk {

static bool MayShowCollection(const TutorialSetup& setup) {
    return setup.Context.Resolve<CollectionManager>()->ShouldShowIntro();
}
static bool IsCollectionKnown(const TutorialSetup&) { return false; }  // the level's win and the record suffice
TUTORIAL_SETUP("CollectionIntro", MayShowCollection, IsCollectionKnown);

// Within the flow at home: the cards have a window of their own that introduces them.
static base::Async<> CollectionIntro(TutorialStep& step) {
    co_await step.Context.Resolve<CollectionWindows>()->ShowIntroModal();
}
TUTORIAL_STEP("CollectionIntro", CollectionIntro);

}  // namespace Zelk
