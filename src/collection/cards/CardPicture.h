#pragma once

#include "engine/assets/Kinds.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class CollectionResourceManager;

// Puts one of the downloaded pictures into the image beside it. A stand-in shows until it has come, or if it never
// does.
class CardPicture : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Show(std::string spriteName);  // empty: the stand-in

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnDisable() override { Clear(); }  // so that it can leave the memory
    void OnEnable() override { Show(_spriteName); }

private:
    base::Async<> Load();
    void Clear();

    engine::Asset<engine::Sprite> _placeholder;
    base::Ref<CollectionResourceManager> _resources;
    std::string _spriteName;
    base::Async<> _loading;
};

}  // namespace Zelk
