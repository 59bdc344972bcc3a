#pragma once

#include "base/Async.h"
#include "base/Text.h"

namespace Zelk {

struct PromoCodeResult {
    bool isValid = false;
    std::string payload;  // JSON; a refusal has "errorCode" and "errorMessage"
};

// Asks the publisher about a code that the player has typed. The stand-in takes every code, and always answers.
base::Async<PromoCodeResult> ValidatePromoCode(base::Text promoCode);

}  // namespace Zelk
