/*
 * Assembles one post around a view for its kind of content, and governs when its pictures are
 * loaded. Setup sizes the parts and clones the view. Once StartLoading has been called, enabling
 * the item loads its pictures and disabling it unloads them, so culling decides what is held.
 * ChangeSize animates the height and raises Resized at each step, so that the list can move the
 * posts below.
 */
#include "meta/sights/feed/ZereruvorevItem.h"

#include "core/analytics/events/InteractionEvents.h"
#include "core/device/IUrlOpener.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(ZereruvorevItem, BASE(engine::Component), FIELD(_asyncAvatar), FIELD(_titleText), FIELD(_subTitleText),
         FIELD(_holderTransform), FIELD(_bottomBar), FIELD(_likesWidget), FIELD(_shareButton), FIELD(_socialUrlButton),
         FIELD(_expandableTextController), FIELD(_descriptionParams), FIELD(_toggleableObjects), FIELD(_regularBars),
         FIELD(_textBars), FIELD(_margin), FIELD(_defaultAvatar));

void ZereruvorevItem::Setup(IContext& context, const POIContent& content, const PostView& viewTemplate, float width) {
    _context = &context;
    _content = content;
    Owner().SetName(content.Uid);

    const bool isText = content.Kind == POIContentKind::Text;
    const auto [top, bottom] = isText ? _textBars : _regularBars;
    // A width of 1000, a margin of 50 and a ratio of 1.5 give a holder of 900 by 600. With bars of
    // 100 and 200 the post is 900 high, the holder sits at -100 and the bottom bar at -700.
    const engine::Vec2 holderSize{width - 2 * _margin, (width - 2 * _margin) / content.AspectRatio};
    for (const auto& object : _toggleableObjects) object->SetActive(!isText);
    Owner().Rect()->SetSize({width, top + holderSize.y + bottom});
    _holderTransform->SetSize(holderSize);
    _holderTransform->SetAnchoredPosition({0, -top});
    _bottomBar->SetAnchoredPosition({0, -top - holderSize.y});

    _view = &engine::Clone(viewTemplate, &_holderTransform->Owner());
    _view->Owner().Rect()->SetSize(holderSize);
    _view->Setup(context, content);
    // The tap button has to be the clone's and not the template's, so the view is made first.
    _likesWidget->Setup(content, _view->GetTapButton());
    _shareButton->Setup(content);
    _titleText->text = content.Title;
    _subTitleText->text = content.SubTitle;
    _socialUrlButton->Owner().SetActive(!content.SocialUrl.empty());
    _socialUrlButton->Clicked.Add(this, &ZereruvorevItem::OnSocialButton);
    if (!isText)
        _expandableTextController->Setup(this, _descriptionParams, content.Description, "EXPAND_SHORTCUT_TEXT");
}

void ZereruvorevItem::StartLoading() {
    _mayLoad = true;
    // An item that is already active gets no OnEnable from the engine, so it is called by hand. An
    // inactive one loads when it is next enabled.
    if (IsActive()) OnEnable();
}

void ZereruvorevItem::OnDisable() {
    // An item that is disabled before its Setup has neither of them.
    if (!_view || !_context) return;
    // Comes before the cleaning, so that this post no longer holds its picture then.
    _view->Unload();
    // The pictures that other posts show stay with those.
    if (const auto cache = _context->Find<ImageContentCacheSystem>())
        cache->CleanRamCacheForTag(POIScreensSystem::PictureTag);
}

void ZereruvorevItem::OnEnable() {
    // An item can be enabled before Setup has given it a view; this holds it back until
    // StartLoading.
    if (!_mayLoad) return;
    _asyncAvatar->SetupAvatar(_content.AuthorAvatarUrl.empty() ? _defaultAvatar : _content.AuthorAvatarUrl);
    _view->StartLoading();
}

void ZereruvorevItem::OnSocialButton() {
    LogInteraction("poi", "poi_open_link", _content.PoiEntityUid);
    _context->Resolve<IUrlOpener>()->OpenUrl(_content.SocialUrl);
}

void ZereruvorevItem::ChangeSize(float delta) {
    const auto setHeight = [this](float height) {
        Owner().Rect()->SetSize({Owner().Rect()->Size().x, height});
        Resized();
    };
    // Both ends are fixed at the call: from 900 a delta of 150 runs to 1050, and a negative one
    // shrinks the post.
    engine::Tween::Value(this, Height(), Height() + delta, _descriptionParams.ChangeDuration, setHeight)
        .SetEase(_descriptionParams.ChangeEase);
}

}  // namespace Zelk
