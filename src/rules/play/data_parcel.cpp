/*
 * Derives facts about a game from its parcels by scanning the recorded actions or the seats on
 * each call. Nothing is cached, so an answer follows what Actions and Players hold at that moment.
 */
#include "rules/play/api/records/data_parcel.h"

#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

Text GameRulesDataParcel::GameId() const {
    for (auto& action : Actions) {
        if (auto start = action.As<StartGameAction>()) return start->GameId;
    }
    return nullptr;
}

int GameRulesDataParcel::TurnCount() const {
    return int(std::ranges::count_if(
        Actions, [](auto& action) { return action.template Is<CompleteTurnActionBase>(); }));
}

int GameRulesDataParcel::TotalScore(int userId) const {
    int total = 0;
    for (auto& action : Actions) {
        if (action->UserId == userId) total += action->Score();
    }
    return total;
}

bool GameRulesDataParcel::IsGameOver() const {
    // Extensions cancel ends: over, extended and over again counts 1 - 1 + 1 = 1, so the game is
    // over.
    int ends = 0;
    for (auto& action : Actions) {
        if (action.Is<GameOverAction>()) ++ends;
        if (action.Is<ExtendGameAction>()) --ends;
    }
    return ends > 0;
}

// Skips seats that have left or that hold another kind of parcel. If no other seat qualifies, the
// user's own id comes back.
int ClassicLexaroDataParcel::NextPlayingNeighbour(int userId, int step) const {
    auto own = std::ranges::find(Players, userId, [](auto& player) { return player->UserId; });
    if (own == Players.end()) throw InvalidArgument(Concat("User ", userId, " does not play this game"));
    const size_t count = Players.size();
    size_t seat = size_t(own - Players.begin());
    for (size_t i = 1; i < count; ++i) {
        // Adding `count` before the modulo makes a step of -1 wrap around: from seat 0 of 3 it
        // gives (0 + 3 - 1) % 3 = 2.
        seat = (seat + count + size_t(step)) % count;  // `step` may be -1
        auto player = Players[seat].As<LexaroPlayerStateDataParcel>();
        if (player && player->Status != LexaroPlayerStatus::Left) return player->UserId;
    }
    return userId;
}

Ref<DataParcel> ClassicLexaroDataParcel::Summarize() const {
    auto summary = Make<ClassicLexaroDataParcel>();
    summary->BoardLayout = BoardLayout;
    summary->BoardState = BoardState;
    return summary;
}

}
