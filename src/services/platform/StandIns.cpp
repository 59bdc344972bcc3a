#include "services/platform/StandIns.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "engine/app/PlayScript.h"

#include <map>
#include <sstream>

namespace Zelk {

SERVICE(StandIns);

namespace {

// Static, so presets belong to no single StandIns instance and stay until replaced or forgotten.
std::map<StandIn, Answer> presetAnswers;

Answer PresetOf(StandIn standIn) {
    // A preset of Ask is found here too, and so beats the simulated Accept below.
    if (const auto found = presetAnswers.find(standIn); found != presetAnswers.end()) return found->second;
    // These two come unasked, and would stop every script.
    const bool comesUnasked = standIn == StandIn::Consent || standIn == StandIn::Permission;
    return {comesUnasked && base::Clock::IsSimulated() ? Outcome::Accept : Outcome::Ask};
}

void PresetByScript(engine::App&, const std::string& arguments) {
    std::istringstream words(arguments);
    std::string who, how;
    int choice = 0;
    // The number may be left out: "Payment Fail" keeps choice at 0.
    words >> who >> how >> choice;
    const auto standIn = base::Parse<StandIn>(who);
    const auto outcome = base::Parse<Outcome>(how);
    if (!standIn || !outcome)
        throw base::BadData("answer needs something like 'Payment Fail', not '" + arguments + "'");
    StandIns::Preset(*standIn, *outcome, choice);
}

// The comma expression registers the step while statics are initialized.
[[maybe_unused]] const bool hasAnswerStep = (engine::PlayScript::Add("answer", PresetByScript), true);

}  // namespace

Sheet Sheet::PageOf(const std::string& name) {
    return {.textIds = {{"Title", "SHEET_" + name + "_TITLE"}, {"Body", "SHEET_" + name + "_TEXT"}}};
}

void StandIns::Preset(StandIn standIn, Outcome outcome, int choice) { presetAnswers[standIn] = {outcome, choice}; }

void StandIns::ForgetPresets() { presetAnswers.clear(); }

Outcome StandIns::OutcomeOf(StandIn standIn) { return PresetOf(standIn).outcome; }

bool StandIns::Succeeds(StandIn standIn) {
    return OutcomeOf(standIn) == Outcome::Ask || OutcomeOf(standIn) == Outcome::Accept;
}

bool StandIns::SucceedsOnline(StandIn standIn) { return Connectivity::Reachable && Succeeds(standIn); }

base::Async<Answer> StandIns::Ask(Sheet sheet) {
    const Answer preset = PresetOf(sheet.kind);
    const auto sheets = _context->Find<IPlatformSheets>();
    if (preset.outcome == Outcome::Ask && sheets) co_return co_await sheets->Show(std::move(sheet));
    co_await base::NextFrame();
    // Ask without a sheet service becomes Fail, so callers never receive Ask from this branch.
    co_return preset.outcome == Outcome::Ask ? Answer{Outcome::Fail} : preset;
}

}  // namespace Zelk
