// Events that the server sends during a showdown.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Lexaro {

struct LiveTournamentPlayerScoreData;

struct LiveTournamentPlayerAdvancedEvent : Record {
    using ServerEventData = LiveTournamentPlayerAdvancedEvent;
    Text TournamentId;
    int UserId = 0;
    int NewRound = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundHighScoresEvent : Record {
    using ServerEventData = LiveTournamentRoundHighScoresEvent;
    Text TournamentId;
    int Round = 0;
    std::vector<Ref<LiveTournamentPlayerScoreData>> HighScores;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
