#include "core/text/ILocalizationManager.h"
#include "engine/assets/Assets.h"
#include "engine/ui/Image.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Gives the Image beside it the picture for the device's language, if somebody has drawn one:
// "LocalizedImage": {"localizedImage": "stamp_welcome"} shows "stamp_welcome_DE" on a German one.
class LocalizedImage : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void SetLocalizedImage(std::string name) {
        localizedImage = std::move(name);
        Load();
    }

protected:
    void OnCreate() override { LazyInit(); }
    void OnEnable() override { Load(); }
    void InitWithContextInternal(IContext& context) override {
        _localization = context.Find<ILocalizationManager>();
        Load();
    }

private:
    void Load() {
        if (localizedImage.empty() || !_localization) return;
        const std::string name = _localization->GetLocalizedFilename(localizedImage);
        if (engine::Assets::Has<engine::Sprite>(name))
            GetComponent<engine::Image>()->sprite = engine::Asset<engine::Sprite>(name);
    }

    std::string localizedImage;
    base::Ref<ILocalizationManager> _localization;
};
DESCRIBE(LocalizedImage, BASE(ContextedUiBehaviour), FIELD(localizedImage), METHOD(SetLocalizedImage));

}  // namespace Zelk
