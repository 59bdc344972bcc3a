#pragma once

#include "core/device/IUrlOpener.h"
#include "engine/ui/Touches.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Beside a label: tells which <link=…> of it was tapped, and opens web pages if it may.
class TMProHyperlinksClickHandler : public ContextedUiBehaviour, public engine::ClickHandler {
public:
    DESCRIBED;
    base::Event<const std::string&> onHyperlinkClickedEvent;

    void OnPointerClick(const engine::Pointer& pointer) override;

protected:
    void InitWithContextInternal(IContext& context) override { _urlOpener = context.Find<IUrlOpener>(); }

private:
    bool _isAllowedAutoOpenUrl = false;
    base::Ref<IUrlOpener> _urlOpener;
};

}  // namespace Zelk
