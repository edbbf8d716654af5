// Console commands for developers. They show how a bracket moves, and change only this device's copy of it.
#include "framework/mvvm/game_console.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/tournaments/tournament_lobby.h"
#include "platform/foundation/log.h"

namespace Lexaro {
namespace {

// Stands for match MaxPlayers / 2, whose index depends on the size of the tournament: 4 with 8
// players, 16 with 32.
constexpr int NextRoundMatch = -1;

// One change of one score. The score replaces the seat's former total and isn't added to it.
struct ScoreStep {
    double secondsUntilNext;
    int match, seat, score;
    int winner = -1;  // the seat that wins the match with this step; -1: none
};

// The scores of the first two matches, and of the match in which their winners meet.
constexpr ScoreStep ScoreSteps[] = {
    // seconds, match, seat, score, winner
    {0, 0, 0, 350},
    {1, 1, 1, 347},
    {0, 0, 1, 402},
    {5, 1, 0, 356},
    {1, 0, 0, 435},
    {5, 1, 1, 395},
    {5, 0, 1, 450, 1},
    {2, NextRoundMatch, 0, 30},
    {0, 1, 0, 385, 1},
};

// Copies the match as the model has it now, so that a step can change one value and leave the
// others as they are. The index isn't checked and must be that of an existing match.
Ref<LexaroTournamentMatchDto> RecordOf(const TournamentModel& tournament, int index) {
    auto record = Make<LexaroTournamentMatchDto>();
    record->MatchIndex = index;
    record->WinnerId = tournament.Matches()[size_t(index)]->WinnerId;
    for (auto& seat : tournament.Matches()[size_t(index)]->Positions) {
        auto& copy = *record->Positions.emplace_back(Make<LexaroTournamentPositionDto>());
        copy.UserId = seat->UserId;
        copy.Score = seat->Score;
    }
    return record;
}

Routine PlayScores(Ref<TournamentModel> tournament) {
    const int nextRoundMatch = tournament->MaxPlayers / 2;
    for (auto& step : ScoreSteps) {
        auto match = RecordOf(*tournament, step.match == NextRoundMatch ? nextRoundMatch : step.match);
        match->Positions[size_t(step.seat)]->Score = step.score;
        std::vector changed{match};
        // The number of the match is also the winner's seat in the next round. With 8 players, the
        // step {5, 0, 1, 450, 1} moves the player from seat 1 of match 0 to seat 0 of match 4.
        // This holds just for matches 0 and 1, so the table must not name a winner for another
        // match.
        if (step.winner >= 0) {
            match->WinnerId = match->Positions[size_t(step.winner)]->UserId;
            changed.push_back(RecordOf(*tournament, nextRoundMatch));
            changed.back()->Positions[size_t(step.match)]->UserId = match->WinnerId;
        }
        tournament->Update(changed);
        co_await Seconds(step.secondsUntilNext);
    }
}

void ShowAsWinner(TournamentModel& tournament) {
    // With 8 players there are 4 + 2 + 1 = 7 matches, so the final has index 6.
    const int finalMatch = tournament.MaxPlayers - 2;
    auto match = RecordOf(tournament, finalMatch);
    // The player takes seat 0 whoever sat there before. This comes first, because the winner is
    // read from the seat.
    match->Positions[0]->UserId = tournament.UserId;
    match->WinnerId = match->Positions[0]->UserId;
    match->Positions[0]->Score = 900;
    tournament.Update({match});
}

}

// The score command holds a plain reference to the lobby, so the commands must not outlive it. The
// lobby keeps the returned connections in a field of its own.
Connections AddTournamentCommands(TournamentLobbyPopup& lobby, const Ref<TournamentModel>& tournament) {
    Connections commands;
    commands += GameConsole::AddOverride(
        "tournamentid", [tournament] { return tournament->Id; }, "Id of the tournament on the screen");
    commands += GameConsole::AddCallback(
        "tournament-win-animation", [tournament] { ShowAsWinner(*tournament); },
        "Shows the player as the winner of the open tournament");
    commands += GameConsole::AddCallback(
        "tournament-score-animation",
        [&lobby, tournament] {
            // The steps give scores to both seats of matches 0 and 1, which takes four players.
            if (tournament->TotalPlayersInTournament() < 4) {
                return Log::Info("Register at least 4 players to test score animations");
            }
            lobby.Start(PlayScores(tournament));
        },
        "Lets the first two matches of the open tournament go on");
    return commands;
}

}
