#pragma once
#include "engine/ui/Label.h"
#include "social/stealing/PreparedStealData.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

// Another player: picture and name, and their trophies where the view has a place for them.
class SocialUserInfoView : public engine::Component {
public:
    DESCRIBED;

    void Setup(const StealPerson& person) {
        _userName->SetLiteral(person.Name);
        if (_trophiesNumber) _trophiesNumber->text = std::to_string(person.Trophies);
        if (_asyncAvatar) _asyncAvatar->Setup({person.Avatar, person.Country});
    }

private:
    base::Ref<engine::Label> _userName, _trophiesNumber;
    base::Ref<AsyncAvatar> _asyncAvatar;
};

}  // namespace Zelk
