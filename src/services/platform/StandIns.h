#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "core/context/IContext.h"

namespace Zelk {

// What stands in for a phone and for the publisher. Those up to Alert have a sheet, the others answer unseen.
ENUM(StandIn, Consent, Payment, SignIn, Profile, Share, Film, Permission, Settings, Page, Alert, Cloud, Billing, Products,
     Deletion, ShortLink, PromoCode, AdsStart, AdLoad, Review);

// How a stand-in answers. The buttons of the sheets have these names.
ENUM(Outcome,
     Ask,      // as in real play: the sheet is shown, and what has none succeeds
     Accept,   // yes, buy, shared, watched to the end
     Decline,  // no, cancel, closed early
     Fail,     // the service has an error
     Never);  // a permission is refused for good; a service that starts, never does

struct Answer {
    Outcome outcome = Outcome::Ask;
    int choice = 0;  // which of a sheet's choices was accepted
};

struct SheetChoice {
    std::string picture, title, subtitle;
};

// What speaks against the texts in a sheet's fields.
struct Objection {
    std::string textId;  // empty: nothing does
    std::string field;   // to be typed again; empty: none
};
using TypedTexts = base::OrderedMap<std::string, std::string>;  // by the names of the fields

// What a sheet shows beside its fixed texts, by the names of its labels.
struct Sheet {
    StandIn kind = StandIn::Page;
    base::OrderedMap<std::string, std::string> texts;  // shown literally
    base::OrderedMap<std::string, std::string> textIds;
    std::string picture;
    std::vector<SheetChoice> choices;
    // Asked when the player accepts. The sheet tells of an objection, and stays.
    std::function<base::Async<Objection>(TypedTexts typed)> check;

    // The name is that of its texts: "TERMS" shows SHEET_TERMS_TITLE and SHEET_TERMS_TEXT.
    static Sheet PageOf(const std::string& name);
};

// Draws the sheets over all of the game.
class IPlatformSheets {
public:
    virtual ~IPlatformSheets() = default;
    virtual base::Async<Answer> Show(Sheet sheet) = 0;
    virtual bool IsShowing() const = 0;
};

// Decides how each stand-in answers: as a test or the script step "answer Payment Fail" has said, else as the player
// does. In simulated time consent and permissions count as given, unless Ask is preset.
class StandIns : public base::Service, public IContextInitializable {
public:
    // Holds until another one is given, also over a restart.
    static void Preset(StandIn standIn, Outcome outcome, int choice = 0);
    static void ForgetPresets();
    static Outcome OutcomeOf(StandIn standIn);
    // For those without a sheet: nothing but success is preset.
    static bool Succeeds(StandIn standIn);
    // The same for those that need the network.
    static bool SucceedsOnline(StandIn standIn);

    void InitializeByContext(IContext& context) override { _context = &context; }

    // Never answers in the frame of the question.
    base::Async<Answer> Ask(Sheet sheet);

private:
    base::Ref<IContext> _context;
};

}  // namespace Zelk
