// What a game tells of its coming and going, of its troubles, and of its platform's sign-in.
#include "server/rpc/RpcHandlers.h"

#include <fmt/format.h>

namespace Zelk::server {

SERVER_TABLES("client issues", R"(
    CREATE TABLE client_issues (number INTEGER PRIMARY KEY,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, message TEXT NOT NULL);
)");
STAYS_BEHIND(client_issues, profile_id);

// The identity token is a secret and is not kept.
SERVER_TABLES("platform sign-ins", R"(
    CREATE TABLE platform_sign_ins (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        platform_id TEXT NOT NULL, given_name TEXT NOT NULL, family_name TEXT NOT NULL, email TEXT NOT NULL);
)");
GOES_ALONG(platform_sign_ins, profile_id);

namespace {

constexpr int issuesKept = 1000;

// Takes the base type, so that it serves records of different types. Without a matching account
// the update changes no row.
void NoteActivity(Call& call, RPC::CommandBase&) {
    call.db.Run("UPDATE accounts SET last_active = ? WHERE profile_id = ?", call.Milliseconds(), call.Sender());
}

void Resume(Call& call, RPC::Resume& command) {
    try {
        NoteActivity(call, command);
    } catch (const BackendError&) {
        // The error becomes a field of the reply, so for Attempt the command has succeeded. No
        // addition runs then.
        command.Error = RPC::ResumeError::ResumeErrorUserDoesNotExist;
        return;
    }
    // These run outside the try: a refusal that an addition throws reaches Attempt, which also
    // takes back the new last_active.
    for (const auto& addition : base::Registry<ResumeAddition>::All()) addition.entry.add(call, command);
}

void KeepIssue(Call& call, RPC::ClientIssue& issue) {
    call.db.Run("INSERT INTO client_issues (profile_id, message) VALUES (?, substr(?, 1, 8000))", call.Sender(),
                issue.Message.View());
    // The insert must come first, as the limit counts back from its number: after number 1500,
    // those up to 500 go and 501 to 1500 stay.
    call.db.Run("DELETE FROM client_issues WHERE number <= last_insert_rowid() - ?", issuesKept);
}

std::string ListIssues(Call& call, const Words&) {
    std::string list;
    for (const Row& row : call.db.Rows("SELECT profile_id, message FROM client_issues ORDER BY number DESC LIMIT 50")) {
        list += fmt::format("{}  {:?}\n", row.Text(0), row.Text(1));  // escaped: it goes to the operator's terminal
    }
    return list;
}

// A player has one row, so saving another platform id replaces the earlier sign-in as a whole;
// nothing is merged.
void SaveSignIn(Call& call, RPC::SaveAppleData& data) {
    call.db.Run("INSERT OR REPLACE INTO platform_sign_ins (profile_id, platform_id, given_name, family_name, email) "
                "VALUES (?, substr(?, 1, 128), substr(?, 1, 128), substr(?, 1, 128), substr(?, 1, 256))",
                call.Sender(), data.AppleId.View(), data.AppleGivenName.View(), data.AppleFamilyName.View(),
                data.AppleEmail.View());
    // The command travels back as its own reply, so the token would be sent out again if it
    // stayed.
    data.AppleIdToken.reset();
}

void LoadSignIn(Call& call, RPC::LoadAppleData& data) {
    // Both the sender and the platform id must fit, so an id that a later save has replaced finds
    // no row and is refused.
    const auto row = call.db.First(
        "SELECT given_name, family_name, email FROM platform_sign_ins WHERE profile_id = ? AND platform_id = ?",
        call.Sender(), data.AppleId.View());
    if (!row) throw base::BadData("this player has stored no such sign-in");
    data.AppleGivenName = row->Text(0);
    data.AppleFamilyName = row->Text(1);
    data.AppleEmail = row->Text(2);
}

}  // namespace

RPC_COMMAND(RPC::Resume, Resume);
RPC_COMMAND(RPC::LeavingApp, NoteActivity);
RPC_COMMAND(RPC::Logout, NoteActivity);
RPC_COMMAND(RPC::ClientIssue, KeepIssue);
RPC_COMMAND(RPC::SaveAppleData, SaveSignIn);
RPC_COMMAND(RPC::LoadAppleData, LoadSignIn);
OPERATOR_COMMAND("issues", "", "lists what the games have reported, the latest first", ListIssues);

}  // namespace Zelk::server
