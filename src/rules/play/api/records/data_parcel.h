#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct DataParcel : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BasePlayerStateDataParcel : DataParcel {
    int UserId = 0;
    bool SeenGameResults = false;
    int AvgTurnScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameHeaderDataParcel : DataParcel {
    GameLocale Locale{};
    int RandomSeed = 0;
    int NudgeInterval = 0;
    int RandomState = 0;
    bool IsFtueGame = false;
    Text LastGameId;
    Text NextGameId;
    int RematchStreak = 0;
    ::Kindrel::StartContext StartContext{};
    OrderedMap<Text, Text> Metadata;
    std::optional<::Kindrel::StartContext> FirstGameContext;
    std::optional<::Lexaro::GameMode> GameMode;
    std::optional<::Lexaro::GameType> GameType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRulesDataParcel : DataParcel {
    GameLocale Locale{};
    int RandomSeed = 0;
    int NudgeInterval = 0;
    int RandomState = 0;
    bool IsFtueGame = false;
    Text LastGameId;
    Text NextGameId;
    int RematchStreak = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
