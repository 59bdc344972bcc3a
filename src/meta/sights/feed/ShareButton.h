#pragma once

#include "engine/ui/Button.h"
#include "meta/sights/POIContent.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Shares a post as a short link, once. It stands beside its Button.
class ShareButton : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Setup(const POIContent& content);

protected:
    void InitWithContextInternal(IContext& context) override { _services = &context; }

private:
    base::Async<> Share();
    std::string Message() const;

    base::Ref<IContext> _services;
    POIContent _poiContent;
};

}  // namespace Zelk
