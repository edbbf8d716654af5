// A game room's tournament as its screens see it. The server alone decides who sits where and who has won.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/view_interfaces.h"
#include "modes/api/enums/room_tournaments.h"

namespace Lexaro {

struct LexaroTournamentDto;
struct LexaroTournamentMatchDto;
struct TournamentMatchModel;

// A seat stays the same object for as long as the tournament lasts: views are bound to it.
struct TournamentPositionModel : ModelBase {
    enum class FrameType : int32_t { Default = 0, Finalist = 1, Winner = 2 };

    int UserId = 0;  // 0: nobody sits here yet
    int Score = 0;
    bool IsWinning = false, IsMatchWinner = false, IsEliminated = false;
    bool IsNextToFill = false;       // whoever enters next sits here
    bool IsWinnerPosition = false;   // of a whole bracket
    int Number = -1;  // the same where a bracket's winner goes on into the last one; −1: none
    FrameType Frame{};
    Ref<TournamentMatchModel> From;  // whose winner sits here; none in the first round

    bool IsEmpty() const { return UserId == 0; }
    bool IsHeldBack() const;  // the result that leads here is still being shown
};

struct TournamentMatchModel : ModelBase {
    std::vector<Ref<TournamentPositionModel>> Positions;
    int WinnerId = 0;  // 0: undecided
    bool ShowsProgress = false;

    bool IsFinished() const { return WinnerId > 0; }
    Ref<TournamentPositionModel> PositionOf(int userId) const;  // or null
    void Update(const LexaroTournamentMatchDto& record, const Text& tournamentId);
};

// What fits on one page: eight players, or the matches between the winners of such pages.
struct TournamentBracketModel : ModelBase, IViewTemplateModel {
    std::vector<Ref<TournamentMatchModel>> Matches;  // 7, 3 or 1, round by round
    Ref<TournamentPositionModel> BracketWinnerPosition = Make<TournamentPositionModel>();

    int ViewTemplateValue() const override { return int(Matches.size()); }
};

struct TournamentModel : ModelBase {
    static constexpr int PLAYERS_PER_BRACKET = 8;
    // as the form sends it: everybody reads it in his language
    static constexpr const char* DefaultName = "Special Tournament";

    Text Id;  // empty until the server has answered
    Text Name, ImageUrl;
    LexaroTournamentType Type{};
    LexaroTournamentStatus Status{};
    int MaxPlayers = 0;
    TimeSpan PlayerTime;  // for all of a player's turns in a match
    int UserId = 0;  // whose device this is
    Text GameId;  // the match that waits for him, if there is one
    int PlayersLeft = 0;
    bool NotAvailable = false;  // the server knows of none

    void Update(const LexaroTournamentDto& record);
    void Update(const std::vector<Ref<LexaroTournamentMatchDto>>& matches);  // the others stay as they are

    // round by round; each two lead to one
    const std::vector<Ref<TournamentMatchModel>>& Matches() const { return _matches; }
    const std::vector<Ref<TournamentBracketModel>>& Brackets() const { return _brackets; }
    std::vector<Ref<TournamentPositionModel>> Entrants(int bracket) const;  // of the first round

    // in the furthest round that he has reached; or null
    Ref<TournamentPositionModel> LastPositionOf(int userId) const;
    bool HasJoined() const { return LastPositionOf(UserId) != nullptr; }
    bool CanJoin() const { return !Id.Empty() && Status == LexaroTournamentStatus::OPEN && !HasJoined(); }
    bool IsTournamentWinner() const;
    Text DisplayName() const;  // only special ones have names of their own
    static Text Readable(const Text& name);
    int TotalPlayersInTournament() const;
    int BracketOf(int userId) const;  // that of his latest match, or −1

    void ShowProgress();  // holds back where the player's last match has led, until
    void EndProgress();
    bool IsShowingProgress() const {
        return std::ranges::any_of(_matches, [](auto& match) { return match->ShowsProgress; });
    }

    int CompareTo(const TournamentModel& other) const;  // open ones first, special before standard

private:
    void Build();

    std::vector<Ref<TournamentMatchModel>> _matches;
    std::vector<Ref<TournamentBracketModel>> _brackets;
};

}
