#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/data_event.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct ActionBase;

// A block of a game's state. Each concern of the rules has its own; they are found by class.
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
    int RandomSeed = 0;  // never 0 in a game that runs
    int NudgeInterval = 0;
    int RandomState = 0;  // random draws made so far
    bool IsFtueGame = false;
    Text LastGameId;  // the game that this one is a rematch of
    Text NextGameId;  // and the rematch of this one
    int RematchStreak = 0;
    ::Kindrel::StartContext StartContext{};
    OrderedMap<Text, Text> Metadata;
    std::optional<::Kindrel::StartContext> FirstGameContext;
    std::optional<::Lexaro::GameMode> GameMode;
    std::optional<::Lexaro::GameType> GameType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// What the game itself is about; one a game, of its kind.
struct GameRulesDataParcel : DataParcel {
    GameLocale Locale{};
    int RandomSeed = 0;
    int NudgeInterval = 0;
    int RandomState = 0;
    bool IsFtueGame = false;
    Text LastGameId;
    Text NextGameId;
    int RematchStreak = 0;
    std::vector<Ref<ActionBase>> Actions;                   // applied, in order
    std::vector<Ref<BasePlayerStateDataParcel>> Players;    // in the order of their seats
    // to be published after processing; they do not travel
    std::vector<Ref<IDataEvent>> Events;

    Text GameId() const;    // of the first start
    int TurnCount() const;  // turns completed
    int TotalScore(int userId) const;  // of all that a player has done
    bool IsGameOver() const;           // ended more often than extended

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

// ---- Finding a parcel: the first in the list that is a T ----

using DataParcels = std::vector<Ref<DataParcel>>;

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
