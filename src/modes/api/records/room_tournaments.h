// Records for the tournaments of game rooms.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/room_tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

// Only the name is needed here, because the request below holds a Ref to the image and not the
// image itself. The declaration has to stand in Kindrel: one inside Lexaro would make a second,
// unrelated type of the same name.
struct ImageUpload;

}

namespace Lexaro {

struct CreateTournamentRequest : Record {
    Text Name;
    int MaxPlayers = 0;
    int PlayersPerMatch = 0;
    TimeSpan PlayerTime;
    GameLocale Locale{};
    // The picture is sent as an ImageUpload, while LexaroTournamentDto describes it as Text, so
    // neither field can be copied into the other.
    Ref<ImageUpload> Image;

    // This is a declaration only. recordType() returns a reference to it, so the program needs one
    // definition outside the class, or it won't link.
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct JoinTournamentRequest : Record {
    Text TournamentId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Repeats three fields of CreateTournamentRequest under the same names. PlayerTime is a TimeSpan
// in both, not a count of seconds as in the settings.
struct LexaroTournamentConfigDto : Record {
    int MaxPlayers = 0;
    TimeSpan PlayerTime;
    int PlayersPerMatch = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentPositionDto : Record {
    int UserId = 0;
    int Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// MatchIndex travels with the match, so a match can still be recognised in a list that holds only
// some of them. WinnerId is 0 until it is set; ask IsFinished whether the match is over.
struct LexaroTournamentMatchDto : Record {
    std::vector<Ref<LexaroTournamentPositionDto>> Positions;
    bool IsFinished = false;
    int MatchIndex = 0;
    int WinnerId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentDto : Record {
    Text Id;
    Text Name;
    LexaroTournamentStatus Status{};
    Ref<LexaroTournamentConfigDto> Config;
    std::vector<Ref<LexaroTournamentMatchDto>> Matches;
    LexaroTournamentType Type{};
    Text Image;
    // Empty when no end is given, which a plain DateTime couldn't tell from a real moment.
    std::optional<DateTime> EndedAt;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentMatchDeltaDto : Record {
    DateTime TimeStamp;
    std::vector<Ref<LexaroTournamentMatchDto>> Matches;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentMatchDomainEvent : Record {
    Text TournamentId;
    Ref<LexaroTournamentMatchDeltaDto> Delta;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroTournamentUserDto : Record {
    int UserId = 0;
    Ref<LexaroTournamentDto> Tournament;
    Text CurrentGameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentJoinResponse : Record {
    Ref<LexaroTournamentDto> Tournament;
    Text GameId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentsResponse : Record {
    std::vector<Ref<LexaroTournamentDto>> Tournaments;
    // An empty total means that no total was given, not that there are 0 tournaments. Don't
    // replace it with the size of the list without checking.
    std::optional<int> TotalTournaments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TournamentUserResponse : Record {
    Ref<LexaroTournamentUserDto> TournamentUser;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
