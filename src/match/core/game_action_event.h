// Analytics events about what players do in a match.
#pragma once
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

struct ActionBase;

struct GameActionDataEvent : Harbix::AnalyticsEvent {
    // What the game's record doesn't tell.
    struct Circumstances {
        int PlayerLevel = 0;
        bool PhotoUploaded = false, FacebookConnected = false, IsLandscape = false;
        Text ActionPrefix = {};
    };
    // `action` has already been applied to `game`. Null for a record without header or rules.
    static Ref<GameActionDataEvent> Generate(
        const GameDetailDto& game, const Ref<ActionBase>& action, const Circumstances& circumstances);

    Value::Map Values;  // by the names that analytics use; always all of them

    Text GetAnalyticsEventName() const override { return "game_action"; }
    Value::Map ToEventSpec() const override { return Values; }
};

// A player has tried to play a word that doesn't exist.
struct GameInvalidWordSubmitted : Harbix::AnalyticsEvent {
    static Ref<GameInvalidWordSubmitted> Generate(
        const GameDetailDto& game, const ActionBase& action, const Text& invalidWord);

    Value::Map Values;

    Text GetAnalyticsEventName() const override { return "game_invalid_word_submitted"; }
    Value::Map ToEventSpec() const override { return Values; }
};

}
