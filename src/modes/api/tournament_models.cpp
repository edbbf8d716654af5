/*
 * Turns the server's records of a knock-out tournament into seats, matches and brackets that views
 * can stay bound to. CreateMatches builds the whole tree when the number of players changes, and
 * Update otherwise only fills in the objects that exist. Matches lie in one list, round after
 * round, so a match's index tells which seat its winner gets; the brackets refer to the same match
 * objects. ShowProgress, ShowResult and EndProgress only switch flags that delay what the screen
 * shows, and leave the server's data as it is.
 */
#include "modes/api/tournament_models.h"

#include "base/order.h"
#include "framework/assets/api/localizable_string.h"
#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/log.h"

namespace Lexaro {

using TournamentStatus = LexaroTournamentStatus;

static constexpr size_t PlayersPerMatch = 2;

// First-round seats have no previous match, so they are never held back.
bool TournamentPositionModel::IsHeldBack() const {
    return PreviousMatch && PreviousMatch->ShowsProgress;
}

// ---- One match ----

Ref<TournamentPositionModel> TournamentMatchModel::PositionOf(int userId) const {
    auto found = std::ranges::find(Positions, userId, [](auto& seat) { return seat->UserId; });
    // Free seats have UserId 0, so without the check of userId a search for 0 would return a free
    // seat.
    return userId && found != Positions.end() ? *found : nullptr;
}

void TournamentMatchModel::Update(const LexaroTournamentMatchDto& record, const Text& tournamentId) {
    // Surplus positions are logged and then ignored. If the record has fewer, the remaining seats
    // keep their player and score.
    if (record.Positions.size() > Positions.size()) {
        Log::Error("Tournament Match Dto with incorrect number of positions",
            {{"player_count", Positions.size()}, {"dto_positions_count", record.Positions.size()},
                {"tournament_id", tournamentId}});
    }
    // Must be set before the second loop, because IsFinished reads it.
    WinnerId = record.WinnerId;
    Ref<TournamentPositionModel> leader;
    for (size_t i = 0; i < std::min(Positions.size(), record.Positions.size()); ++i) {
        auto& seat = Positions[i];
        seat->UserId = record.Positions[i]->UserId;
        seat->Score = record.Positions[i]->Score;
        // A leader needs more than 0 points and more than the seats before it. At 0:0 nobody
        // leads, at 120:120 the first seat does.
        if (seat->Score > (leader ? leader->Score : 0)) leader = seat;
    }
    for (auto& seat : Positions) {
        seat->IsWinning = seat == leader;
        if (IsFinished() && seat->UserId == WinnerId) seat->IsMatchWinner = true;
        if (IsFinished() && seat->UserId != WinnerId) seat->IsEliminated = true;
        seat->RaiseChange();
    }
    RaiseChange();
}

// ---- The tournament ----

// Returns the index of the match that a bracket shows at `place`. The first brackets have seven matches each,
// for eight players. Their winners are the players of the brackets that follow, which work in the same way.
static int MatchInBracket(int bracket, int place, int players) {
    // Fewer than eight players make one smaller bracket: 4 players give a bracketSize of 4 and a
    // bracketCount of 1.
    const int bracketSize = std::min(players, TournamentModel::PLAYERS_PER_BRACKET);
    const int bracketCount = players / bracketSize;
    if (bracket >= bracketCount) {
        // The first brackets use up (bracketSize - 1) * bracketCount matches, and the rest is a
        // tournament of bracketCount players. With 16 players, bracket 2 starts at 7 * 2 = 14, the
        // final.
        return (bracketSize - 1) * bracketCount + MatchInBracket(bracket - bracketCount, place, bracketCount);
    }
    int earlierMatches = 0;  // of the same bracket, in earlier rounds
    // `place` must be less than bracketSize - 1. Otherwise `matches` would drop to 0 and the loop
    // wouldn't end.
    for (int matches = bracketSize / 2;; matches /= 2) {
        if (place < earlierMatches + matches) {
            // Skips the earlier rounds of all brackets, then this round's matches of the brackets
            // before this one. With 16 players, bracket 1 and place 5, that is 4 * 2 + 1 * 2 + 5 -
            // 4 = 11.
            return earlierMatches * bracketCount + bracket * matches + place - earlierMatches;
        }
        earlierMatches += matches;
    }
}

void TournamentModel::CreateMatches() {
    _matches.clear();
    _brackets.clear();
    // Only a power of two halves evenly down to one final. For other numbers, both lists stay
    // empty.
    if (MaxPlayers < 2 || !std::has_single_bit(unsigned(MaxPlayers))) {
        return Log::Error("Bracket configuration corrupted. Probably incorrect player quantity",
            {{"players", MaxPlayers}, {"tournament_id", Id}});
    }
    for (int i = 0; i < MaxPlayers - 1; ++i) {
        auto& match = *_matches.emplace_back(Make<TournamentMatchModel>());
        for (size_t seat = 0; seat < PlayersPerMatch; ++seat) {
            match.Positions.push_back(Make<TournamentPositionModel>());
        }
    }
    for (size_t i = 0; i + 1 < _matches.size(); ++i) {
        // With 16 players, matches 0 and 1 lead to the two seats of match 8, and matches 12 and 13
        // to those of match 14. The final leads nowhere, so the loop stops before it.
        _matches[size_t(MaxPlayers) / 2 + i / 2]->Positions[i % 2]->PreviousMatch = _matches[i];
    }

    constexpr int maxMatches = PLAYERS_PER_BRACKET - 1;
    for (int matchesLeft = int(_matches.size()); matchesLeft > 0; matchesLeft -= maxMatches) {
        auto& bracket = *_brackets.emplace_back(Make<TournamentBracketModel>());
        const int number = int(_brackets.size()) - 1;
        for (int place = 0; place < std::min(matchesLeft, maxMatches); ++place) {
            bracket.Matches.push_back(_matches[size_t(MatchInBracket(number, place, MaxPlayers))]);
        }
        auto& winner = *bracket.BracketWinnerPosition;
        winner.IsWinnerPosition = true;
        // The last match decides the bracket. This link also lets IsHeldBack work for the winner's
        // seat, which belongs to no match.
        winner.PreviousMatch = bracket.Matches.back();
        const bool isLast = matchesLeft <= maxMatches;
        winner.Frame = isLast ? TournamentPositionModel::FrameType::Winner
                              : TournamentPositionModel::FrameType::Finalist;
        if (!isLast) winner.Number = number;
    }
    if (_brackets.size() < 2) return;
    // The winners of the other brackets are the players of the last one.
    auto& last = _brackets.back()->Matches;
    // Takes only the first round of the last bracket: 4 of 7 matches, 2 of 3, or 1 of 1. With 32
    // players, its seats get the numbers 0 to 3, like the four brackets whose winners they
    // receive.
    for (int number = 0; auto& match : last | std::views::take((last.size() + 1) / 2)) {
        for (auto& seat : match->Positions) {
            seat->Frame = TournamentPositionModel::FrameType::Finalist;
            seat->Number = number++;
        }
    }
}

void TournamentModel::Update(const LexaroTournamentDto& record) {
    NotAvailable = false;
    Id = record.Id;
    Name = record.Name;
    ImageUrl = record.Image;
    Type = record.Type;
    Status = record.Status;
    PlayerTime = record.Config->PlayerTime;
    const int maxPlayersBefore = std::exchange(MaxPlayers, record.Config->MaxPlayers);
    // Rebuilding replaces every seat, so it happens only if the number of players differs.
    // CreateMatches reads Id and MaxPlayers, which must be set by now.
    if (maxPlayersBefore != MaxPlayers) CreateMatches();
    Update(record.Matches);
}

void TournamentModel::Update(const std::vector<Ref<LexaroTournamentMatchDto>>& matches) {
    for (auto& record : matches) {
        if (record->MatchIndex >= 0 && size_t(record->MatchIndex) < _matches.size()) {
            _matches[size_t(record->MatchIndex)]->Update(*record, Id);
        } else {
            Log::Warn("Received corrupted tournament data from server: Match out of bounds",
                {{"index", record->MatchIndex}, {"tournament_id", Id}});
        }
    }
    // In the last match of the first round, no seat is marked.
    const int markedMatches = MaxPlayers / int(PlayersPerMatch) - 1;
    Ref<TournamentPositionModel> next;
    PlayersLeft = 0;
    for (size_t i = 0; i < _matches.size(); ++i) {
        for (auto& seat : _matches[i]->Positions) {
            seat->IsNextToFill = false;
            // The first free seat in match order is next. With 16 players, markedMatches is 7, so
            // matches 0 to 6 qualify.
            if (seat->IsEmpty() && !next && int(i) < markedMatches) next = seat;
            // Skipping decided matches keeps players who have moved on from counting twice. With 4
            // players, one decided match and its winner already seated in the final, the result is
            // 2 + 1 = 3.
            if (!seat->IsEmpty() && !_matches[i]->IsFinished()) ++PlayersLeft;
        }
    }
    if (next) {
        next->IsNextToFill = true;
        next->RaiseChange();
    }
    for (auto& bracket : _brackets) {
        auto& winner = *bracket->BracketWinnerPosition;
        // The loops above don't reach this seat, so it takes its player from the bracket's last
        // match.
        const int winnerBefore = std::exchange(winner.UserId, bracket->Matches.back()->WinnerId);
        if (winnerBefore != winner.UserId) winner.RaiseChange();
    }
    RaiseChange();
}

std::vector<Ref<TournamentPositionModel>> TournamentModel::EntrantsOf(int bracket) const {
    std::vector<Ref<TournamentPositionModel>> seats;
    constexpr size_t matches = PLAYERS_PER_BRACKET / PlayersPerMatch;
    // The first `take` cuts off the later rounds, so later brackets have no entrants. With 16
    // players, bracket 1 gets matches 4 to 7. `bracket` mustn't be negative, so callers have to
    // catch the −1 of BracketOf.
    for (auto& match : _matches | std::views::take(size_t(MaxPlayers) / PlayersPerMatch) |
            std::views::drop(size_t(bracket) * matches) | std::views::take(matches)) {
        std::ranges::copy(match->Positions, std::back_inserter(seats));
    }
    return seats;
}

Ref<TournamentPositionModel> TournamentModel::LastPositionOf(int userId) const {
    for (auto& match : _matches | std::views::reverse) {
        if (auto seat = match->PositionOf(userId)) return seat;
    }
    return nullptr;
}

bool TournamentModel::IsTournamentWinner() const {
    // WinnerId is 0 until the final is decided, and would then equal an unset UserId.
    return UserId && !_matches.empty() && _matches.back()->WinnerId == UserId;
}

Text TournamentModel::TranslateName(const Text& name) {
    return name == DefaultName
        ? LocalizableString{"GAMEROOMS_TOURNAMENTS_HEADER_SPECIALTOURNAMENT", DefaultName}.Localize()
        : name;
}

Text TournamentModel::DisplayName() const {
    return Type == LexaroTournamentType::SPECIAL ? TranslateName(Name)
                                                 : "TOURNAMENT_STANDARD"_text.Localize();
}

int TournamentModel::TotalPlayersInTournament() const {
    if (Status == TournamentStatus::ACTIVE || Status == TournamentStatus::FINISHED) return MaxPlayers;
    // A set, because a player can have seats in several rounds. Free seats add a 0, which is
    // removed below.
    std::set<int> players;
    for (auto& match : _matches) {
        for (auto& seat : match->Positions) players.insert(seat->UserId);
    }
    players.erase(0);
    return int(players.size());
}

// Held-back seats don't count. If a player wins match 12 of a tournament for 16, the answer stays
// 0 until EndProgress, although the seat in match 14 would already give bracket 2.
int TournamentModel::BracketOf(int userId) const {
    auto hasPlayer = [=](auto& match) {
        const auto seat = match->PositionOf(userId);
        return seat && !seat->IsHeldBack();
    };
    for (int i = int(_brackets.size()) - 1; i >= 0; --i) {
        if (std::ranges::any_of(_brackets[size_t(i)]->Matches, hasPlayer)) return i;
    }
    return -1;
}

// ---- After a won match ----

void TournamentModel::ShowProgress() {
    // Goes backwards to find the player's latest decided match, so Update must have stored the
    // result before. Without such a match, nothing changes.
    for (auto& match : _matches | std::views::reverse) {
        if (match->IsFinished() && match->PositionOf(UserId)) {
            match->ShowsProgress = true;
            for (auto& seat : match->Positions) seat->HidesResult = true;
            return;
        }
    }
}

void TournamentModel::ShowResult() {
    for (auto& match : _matches) {
        for (auto& seat : match->Positions) {
            // Only seats that hid their result notify their views, so a second call has no effect.
            if (std::exchange(seat->HidesResult, false)) seat->RaiseChange();
        }
    }
}

// Also reveals the result, in case ShowResult hasn't been called. Seats depend on the flag of
// their previous match, so all of them are told once the flags are cleared.
void TournamentModel::EndProgress() {
    ShowResult();
    for (auto& match : _matches) match->ShowsProgress = false;
    for (auto& match : _matches) {
        for (auto& seat : match->Positions) seat->RaiseChange();
    }
    for (auto& bracket : _brackets) bracket->BracketWinnerPosition->RaiseChange();
}

int TournamentModel::CompareTo(const TournamentModel& other) const {
    // Type is swapped between the two sides, which sorts it in descending order, while Status and
    // Id ascend. Id gives tournaments that are otherwise equal a fixed order.
    return Sign(std::tuple(Status, other.Type, Id) <=> std::tuple(other.Status, Type, other.Id));
}

}
