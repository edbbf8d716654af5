// The base classes of a game's state, and functions to find its parts.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/data_event.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct ActionBase;

// A part of a game's state. Each concern of the rules has its own class, by which GetParcel finds the part.
struct DataParcel : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BasePlayerStateDataParcel : DataParcel {
    int UserId = 0;
    bool SeenGameResults = false;
    int AvgTurnScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct GameHeaderDataParcel : DataParcel {
    GameLocale Locale{};
    int RandomSeed = 0;  // never 0 in a running game
    int NudgeInterval = 0;
    int RandomState = 0;  // random draws made so far
    bool IsFtueGame = false;
    Text LastGameId;  // the game of which this one is a rematch
    Text NextGameId;  // the rematch of this game
    int RematchStreak = 0;
    ::Kindrel::StartContext StartContext{};
    OrderedMap<Text, Text> Metadata;
    std::optional<::Kindrel::StartContext> FirstGameContext;
    std::optional<::Lexaro::GameMode> GameMode;
    std::optional<::Lexaro::GameType> GameType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The main part of a game's state. Each kind of game has a class for it, and each game has one such parcel.
struct GameRulesDataParcel : DataParcel {
    GameLocale Locale{};
    int RandomSeed = 0;
    int NudgeInterval = 0;
    int RandomState = 0;
    bool IsFtueGame = false;
    Text LastGameId;
    Text NextGameId;
    int RematchStreak = 0;
    std::vector<Ref<ActionBase>> Actions;                 // the applied actions, in order
    std::vector<Ref<BasePlayerStateDataParcel>> Players;  // in the order of their seats
    // The events to publish after an action has been processed. They are neither stored nor sent.
    std::vector<Ref<IDataEvent>> Events;

    Text GameId() const;               // taken from the first StartGameAction
    int TurnCount() const;             // turns completed
    int TotalScore(int userId) const;  // the sum of the scores of the player's actions
    bool IsGameOver() const;           // false if the game was extended after its end

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

// ---- Finding a parcel ----

using DataParcels = std::vector<Ref<DataParcel>>;

// Returns the first parcel in the list that is a T, or null.
template <std::derived_from<DataParcel> T>
Ref<T> GetParcel(const DataParcels& parcels) {
    for (auto& parcel : parcels) {
        if (auto found = parcel.template As<T>()) return found;
    }
    return nullptr;
}

template <std::derived_from<DataParcel> T>
Ref<T> GetParcelOrFail(const DataParcels& parcels) {
    if (auto found = GetParcel<T>(parcels)) return found;
    throw InvalidOperation(Concat("Expected to get parcel ", T::record.Name(), ", but it is not present."));
}

}
