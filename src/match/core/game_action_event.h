// What analytics are told of every action that a player makes: the game, what he laid and paid, and where he stands.
#pragma once
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

struct ActionBase;

struct GameActionDataEvent : Harbix::AnalyticsEvent {
    // What the game's record does not say.
    struct Circumstances {
        int PlayerLevel = 0;
        bool PhotoUploaded = false, FacebookConnected = false, IsLandscape = false;
        Text ActionPrefix = {};
    };
    // The action has been applied. Null for a record without header or rules.
    static Ref<GameActionDataEvent> Generate(
        const GameDetailDto& game, const Ref<ActionBase>& action, const Circumstances& around);

    Value::Map Values;  // under the collector's keys, always all of them

    Text GetAnalyticsEventName() const override { return "game_action"; }
    Value::Map ToEventSpec() const override { return Values; }
};

// A player has tried to play a word that is none.
struct GameInvalidWordSubmitted : Harbix::AnalyticsEvent {
    static Ref<GameInvalidWordSubmitted> Generate(
        const GameDetailDto& game, const ActionBase& action, const Text& invalidWord);

    Value::Map Values;

    Text GetAnalyticsEventName() const override { return "game_invalid_word_submitted"; }
    Value::Map ToEventSpec() const override { return Values; }
};

}
