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

struct LiveTournamentPlayerEliminatedEvent : Record {
    using ServerEventData = LiveTournamentPlayerEliminatedEvent;
    Text TournamentId;
    int UserId = 0;
    int Version = 0;
    int Round = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentPlayerJoinedEvent : Record {
    using ServerEventData = LiveTournamentPlayerJoinedEvent;
    Text TournamentId;
    int UserId = 0;
    bool IsReEntry = false;
    int Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundEndedEvent : Record {
    using ServerEventData = LiveTournamentRoundEndedEvent;
    Text TournamentId;
    int Round = 0;
    DateTime EndTime;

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

struct LiveTournamentRoundStartedEvent : Record {
    using ServerEventData = LiveTournamentRoundStartedEvent;
    Text TournamentId;
    int Round = 0;
    DateTime RoundEndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundTimeData : Record {
    int Round = 0;
    std::optional<DateTime> StartTime;
    std::optional<DateTime> EndTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentRoundTimesUpdatedEvent : Record {
    using ServerEventData = LiveTournamentRoundTimesUpdatedEvent;
    Text TournamentId;
    std::vector<Ref<LiveTournamentRoundTimeData>> RoundTimes;
    int Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentServerEvent : Record {
    Text TournamentId;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LiveTournamentStartedEvent : Record {
    using ServerEventData = LiveTournamentStartedEvent;
    Text TournamentId;
    DateTime FirstRoundStartTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
