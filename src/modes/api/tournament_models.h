// The models of a game room's tournament, as screens show them. The server decides who gets which seat, and
// who has won.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/view_interfaces.h"
#include "modes/api/enums/room_tournaments.h"

namespace Lexaro {

struct LexaroTournamentDto;
struct LexaroTournamentMatchDto;
struct TournamentMatchModel;

// A seat in a match. It stays the same object during the whole tournament, because views are bound to it.
struct TournamentPositionModel : ModelBase {
    enum class FrameType : int32_t { Default = 0, Finalist = 1, Winner = 2 };

    int UserId = 0;  // 0: the seat is free
    int Score = 0;
    bool IsWinning = false, IsMatchWinner = false, IsEliminated = false;
    bool IsNextToFill = false;      // the next player who joins gets this seat
    bool IsWinnerPosition = false;  // the seat is for the winner of a bracket
    bool HidesResult = false;       // the match still looks undecided (see ShowProgress)
    // Helps to find the winner of a bracket in the last bracket: both seats have the same number. −1: none.
    int Number = -1;
    FrameType Frame{};
    Ref<TournamentMatchModel> PreviousMatch;  // its winner gets this seat; null in the first round

    bool IsEmpty() const { return UserId == 0; }
    bool IsHeldBack() const;  // the player on this seat isn't shown yet (see ShowProgress)
};

struct TournamentMatchModel : ModelBase {
    std::vector<Ref<TournamentPositionModel>> Positions;
    int WinnerId = 0;  // 0 until the match is decided
    bool ShowsProgress = false;  // the winner hasn't moved on to the next match yet

    bool IsFinished() const { return WinnerId > 0; }
    Ref<TournamentPositionModel> PositionOf(int userId) const;  // the player's seat, or null
    void Update(const LexaroTournamentMatchDto& record, const Text& tournamentId);
};

// A page of the tournament: the matches of eight players, or those between the winners of such pages.
struct TournamentBracketModel : ModelBase, IViewTemplateModel {
    std::vector<Ref<TournamentMatchModel>> Matches;  // 7, 3 or 1, sorted by round
    Ref<TournamentPositionModel> BracketWinnerPosition = Make<TournamentPositionModel>();

    int ViewTemplateValue() const override { return int(Matches.size()); }
};

struct TournamentModel : ModelBase {
    static constexpr int PLAYERS_PER_BRACKET = 8;
    // The form suggests this name. All players see it in their own languages.
    static constexpr const char* DefaultName = "Special Tournament";

    Text Id;  // empty until the server has answered
    Text Name, ImageUrl;
    LexaroTournamentType Type{};
    LexaroTournamentStatus Status{};
    int MaxPlayers = 0;
    TimeSpan PlayerTime;  // for all of a player's turns in a match
    int UserId = 0;  // the player of this client
    Text GameId;  // the player's current match, or empty
    int PlayersLeft = 0;
    bool NotAvailable = false;  // the server doesn't know this tournament

    void Update(const LexaroTournamentDto& record);
    void Update(const std::vector<Ref<LexaroTournamentMatchDto>>& matches);  // other matches don't change

    // Sorted by round. The winners of two matches in a row meet in the next round.
    const std::vector<Ref<TournamentMatchModel>>& Matches() const { return _matches; }
    const std::vector<Ref<TournamentBracketModel>>& Brackets() const { return _brackets; }
    // The seats of the first round that belong to a bracket.
    std::vector<Ref<TournamentPositionModel>> EntrantsOf(int bracket) const;

    // The seat in the latest round that the player has reached, or null.
    Ref<TournamentPositionModel> LastPositionOf(int userId) const;
    bool HasJoined() const { return LastPositionOf(UserId) != nullptr; }
    bool CanJoin() const { return !Id.Empty() && Status == LexaroTournamentStatus::OPEN && !HasJoined(); }
    bool IsTournamentWinner() const;
    Text DisplayName() const;  // only special tournaments have names of their own
    static Text TranslateName(const Text& name);  // translates DefaultName
    int TotalPlayersInTournament() const;
    int BracketOf(int userId) const;  // the last bracket that shows this player, or −1

    // After a won match, ShowProgress lets the match look undecided until ShowResult is called, and the
    // player's next seat look free until EndProgress is called. So the screen can show how the player moves on.
    void ShowProgress();
    void ShowResult();
    void EndProgress();
    bool IsShowingProgress() const {
        return std::ranges::any_of(_matches, [](auto& match) { return match->ShowsProgress; });
    }

    int CompareTo(const TournamentModel& other) const;  // open ones come first, and special before standard

private:
    void CreateMatches();

    std::vector<Ref<TournamentMatchModel>> _matches;
    std::vector<Ref<TournamentBracketModel>> _brackets;
};

}
