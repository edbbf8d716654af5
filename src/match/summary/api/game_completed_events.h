// The events that are reported when the player leaves a finished game.
#pragma once
#include "match/summary/api/match_summary_enums.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

// What both events below know about the finished game. They keep their own copy of it.
struct GameResult {
    ::Lexaro::GameType GameType{};
    ::Lexaro::GameMode GameMode{};
    MatchSummaryWinStates WinState{};
    int OpponentUserId = 0;
    bool IsBot = false;  // a practice bot

    bool IsWon() const { return WinState == MatchSummaryWinStates::WIN; }
    // Builds the properties that both events share. The caller chooses key and value of the
    // outcome: "win_state" with one of three states, or "player_won" with a bool.
    Value::Map ToEventSpec(const Text& resultKey, Value result) const {
        return {{"game_type", GameType}, {"game_mode", GameMode}, {resultKey, std::move(result)},
            {"is_bot", IsBot}, {"opponent_user_id", OpponentUserId}};
    }
};

// The values serve as positions in the array in GetEventIndices, so both must keep the same order:
// LOST is 1 and picks "lost".
enum class GameCompletedWinStates : int32_t { WIN = 0, LOST = 1, TIED = 2 };
ENUM_NAMES(GameCompletedWinStates, WIN, LOST, TIED)

struct GameCompletedEvent : MarketingEvent {
    using WinStates = GameCompletedWinStates;
    GameResult Result;

    explicit GameCompletedEvent(GameResult result) : Result(result) {}
    WinStates WinState() const {
        if (Result.IsWon()) return WinStates::WIN;
        // DRAW and UNKNOWN both end up as TIED, since only WIN and LOSE are tested.
        return Result.WinState == MatchSummaryWinStates::LOSE ? WinStates::LOST : WinStates::TIED;
    }
    Text GetAnalyticsEventName() const override { return "game_completed"; }
    Value::Map ToEventSpec() const override { return Result.ToEventSpec("win_state", WinState()); }
    std::vector<Text> GetEventIndices() const override {
        return {GetAnalyticsEventName(), EnumName(Result.GameType), EnumName(Result.GameMode),
            std::array{"won", "lost", "tied"}[size_t(WinState())]};
    }
    Value GetDefaultValue() const override { return Result.GameType; }
};

// Knows only won and not won, and puts the outcome into the event's name. A draw is therefore
// named "game_lost", with "player_won" false, while GameCompletedEvent keeps one name and reports
// it as TIED.
struct GameCompletedEventOld : MarketingEvent {
    GameResult Result;

    explicit GameCompletedEventOld(GameResult result) : Result(result) {}
    Text GetAnalyticsEventName() const override { return Result.IsWon() ? "game_won" : "game_lost"; }
    Value::Map ToEventSpec() const override { return Result.ToEventSpec("player_won", Result.IsWon()); }
    std::vector<Text> GetEventIndices() const override {
        return {GetAnalyticsEventName(), EnumName(Result.GameType), EnumName(Result.GameMode)};
    }
    Value GetDefaultValue() const override { return Result.GameType; }
};

}
