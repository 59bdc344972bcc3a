// Links, as anybody can type or send them.
#include "Fuzz.h"

#include "base/Json.h"
#include "logic/links/DeepLinkFactory.h"

#include <nlohmann/json.hpp>

using namespace Zelk;

std::vector<std::string> fuzz::Seeds() {
    return {"vantormossgate://gift?uid=welcome&title=F%C3%BCr+dich&immediate=true",
            "https://mossgate.example/play?feature=buddygift&uid=1&from_uid=2&sent_time=3.5#top",
            "vantormossgate://MODAL/?action=levelstart&screen=episodescreen", "x://?link_type=promo&&=&%"};
}

void fuzz::Feed(std::string_view bytes) {
    const auto link = DeepLinkFactory::GenerateFromUrl(std::string(bytes));
    Expect(link.has_value() != bytes.empty(), "every text gives a link");
    if (!link || link->Type == DeepLinkType::None) return;
    Expect(FromQueryString(ToQueryString(link->Params)) == link->Params, "its parameters can be written again");
    // Whatever it holds can travel in a request: writing JSON throws at a broken text.
    Expect(!base::Json(link->Url).dump().empty(), "its address is text");
    for (const auto& [name, value] : link->Params) Expect(!base::Json(name + value).dump().empty(), "and so are they");
}
