#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "meta/sights/POIContent.h"
#include "meta/sights/POILikesManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// A post's heart, and how many have given one.
class LikesWidget : public ContextedUiBehaviour {
public:
    DESCRIBED;
    // Two taps within a second on the other button count as one on the heart.
    void Setup(const POIContent& content, engine::Button* doubleTapLikeButton = nullptr);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    void Refresh();
    void Show(LikeInfo info);
    void OnLikeButton();
    void OnDoubleTapLikeButton();

    base::Ref<engine::SceneObject> _likeImage, _emptyLikeImage, _sparks;
    base::Ref<engine::Label> _likesCount;
    base::Ref<engine::Button> _likesButton;

    base::Ref<POILikesManager> _likesManager;
    std::string _contentUid, _entityUid;
    std::optional<double> _firstTapTime;
};

}  // namespace Zelk
