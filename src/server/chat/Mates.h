#pragma once

#include "base/Random.h"
#include "server/chat/Channel.h"

namespace Zelk::server {

// What a made-up member can do.
ENUM(MateDeed, Talk, Say, Type, Post, AskForLives, Help, React, SharePurchase, Nudge, Join, GoOffline, CallAgain);

// The life of a team's made-up members. Nothing ticks: what they will do is noted with its time, and done with that
// date by the next call that concerns the team. So they also live while no game runs. Only teams with a real member do.
//
// Mates.cpp has what makes them plan something, Mates_deeds.cpp how they do it.
class Mates {
public:
    Mates(Call& call, std::string teamId);

    // Does all that is due. It comes before whatever else reads or changes the team.
    void CatchUp();
    // The same just before a real player joins, who should find a chat with a past.
    void WakeUp();
    std::vector<std::string> Online() const;

    // --- What real players have done ---
    void OnFounded(const std::string& founderId);
    void OnJoined(const std::string& playerId);
    void OnVisit();
    void OnMessage(const BCMessageData& message);
    void OnHelped(const std::string& askerId, const std::string& helperId);

    // Without an actor, any of them does it. The subject is a line, or the id of a message.
    void Plan(MateDeed deed, int inSeconds, const std::string& actor = {}, const std::string& subject = {});

private:
    bool PlanHours();  // false if this one is planned already
    void PlanHour();
    void RemoveInactivePlayers();
    void PlanNewcomers();
    bool IsFirstWelcomeOfDay(const std::string& playerId);
    void PlanHelps(const BCMessageData& request, int count, int fromSeconds, int toSeconds);
    void PlanReactions(const BCMessageData& message, int count);
    // They are seen typing first. Returns when it is said.
    int PlanLine(const std::string& line, int inSeconds, const std::string& actor);
    void PlanTalk(const std::vector<std::string>& lines, int inSeconds, const std::string& opener);
    void PlanAnswer(const std::vector<std::string>& lines, int inSeconds, const std::string& toWhom,
                    const std::string& actor = {});

    void Do(MateDeed deed, std::string actor, const std::string& subject);
    void Talk(const std::string& actor);
    void Post(const std::string& actor);
    void AskForLives(const std::string& actor);
    void Help(const std::string& actor, const std::string& requestId);
    void SharePurchase(const std::string& actor);
    void Nudge(const std::string& actor);
    void Join();
    std::string DrawNewcomer();
    std::string TakeFromAnotherTeam(bool isFounded);
    void ComeOnline(const std::string& actor);
    bool HavePaidForThisDay() const;

    // So many different ones, or all that there are; those who are playing are likelier.
    std::vector<std::string> Some(int count, const std::string& except = {});
    std::string Anybody(const std::string& except = {});
    // A player may call the team for lives, or to an event, only so often. So may they.
    std::string AnybodyWhoMayCall(MateDeed call);
    void WaitWithNext(MateDeed call, const std::string& actor, int seconds);
    // The place of one that the team has not heard for a day, which counts as heard from now on.
    std::optional<size_t> DrawFresh(const std::vector<std::string>& lines);
    Channel Chat() const { return Channel(_call, _teamId, _time); }

    Call& _call;
    std::string _teamId;
    int64_t _time;  // of what is being done, in Unix milliseconds
    base::Random _dice;
};

}  // namespace Zelk::server
