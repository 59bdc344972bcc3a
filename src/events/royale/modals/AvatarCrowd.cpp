/*
 * Fills a grid with a given number of avatars. Show clears the old ones and sets the columns, then
 * Gather fetches the addresses and adds a clone for each.
 */
#include "events/royale/modals/AvatarCrowd.h"

#include "backend/avatars/BrainCloudAvatarsManager.h"
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LayoutGroup.h"

namespace Zelk {

DESCRIBE(AvatarCrowd, BASE(engine::Component), FIELD(_avatarTemplate), FIELD(_mostColumns));

void AvatarCrowd::Show(IContext& context, int count, float seconds) {
    // Stopped before the children go, so that an earlier request cannot add its faces to the new
    // crowd.
    _gathering.Stop();
    Owner().DestroyChildren();
    if (count < 1) return;
    // Rows of about the same length, lest one face be left alone in the last.
    const int rows = (count + _mostColumns - 1) / _mostColumns;
    // With 13 faces and at most 6 columns, rows is 3 and columns 5, which gives 5, 5 and 3 instead
    // of 6, 6 and 1.
    Owner().GetComponent<engine::GridLayout>()->columns = (count + rows - 1) / rows;
    _gathering = Gather(context, count, seconds);
}

base::Async<> AvatarCrowd::Gather(IContext& context, int count, float seconds) {
    auto request = context.Resolve<BrainCloudAvatarsManager>()->GetNumberOfAvatars(count);
    const std::vector<std::string> addresses = co_await request;
    for (size_t i = 0; i < addresses.size(); i++) {
        engine::SceneObject& avatar = _avatarTemplate->Owner().Clone(&Owner());
        avatar.GetComponent<AsyncAvatar>()->SetupAvatar(addresses[i]);
        avatar.SetLocalScale({0, 0, 0});
        // Ten faces over 2 seconds start 0.2 seconds apart, the last at 1.8.
        engine::Tween::Scale(avatar, 1, 0.3f)
            .SetEase(engine::Ease::OutBack)
            .SetDelay(seconds * float(i) / float(count));
    }
}

}  // namespace Zelk
