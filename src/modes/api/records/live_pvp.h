// Records for live matches, which the code calls LivePVP.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/live_pvp.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/records/reactions.h"

namespace Lexaro {

struct LivePVPInviteAnswerEvent : Record {
    using ServerEventData = LivePVPInviteAnswerEvent;
    int InformedBy = 0;
    Guid GameId;
    bool IsAccepted = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPInviteAnswerRequest : Record {
    Guid GameId;
    bool IsAccepted = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPInviteDto : Record {
    int InformedBy = 0;
    Guid GameId;
    Guid RematchGameId;
    DateTime ExpirationTime;
    Guid SessionId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPInviteReceivedEvent : Record {
    using ServerEventData = LivePVPInviteReceivedEvent;
    Ref<LivePVPInviteDto> Invite;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPLeaveSessionRequest : Record {
    Guid SessionId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPMatchMeRequest : Record {
    GameLocale Locale{};
    Text GameCreationFunnel;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPOpenSessionRequest : Record {
    Guid GameId;
    Guid RematchGameId;
    std::vector<int> PushNotificationTargets;
    bool UseExtendedTime = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPOpenSessionResponse : Record {
    Guid GameId;
    Guid SessionId;
    LivePVPSessionStatus Status{};
    DateTime ExpirationTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPSessionClosedEvent : Record {
    using ServerEventData = LivePVPSessionClosedEvent;
    Guid SessionId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPStateRequest : Record {
    std::vector<Guid> CurrentGames;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPStateResponse : Record {
    std::vector<Ref<LivePVPInviteDto>> Invites;
    std::vector<Guid> OpenSessions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LivePVPTilesDto : PeerDataMessageDto {
    Text GameId;
    std::vector<int> TilesIndexes;
    std::vector<int> HighlightIndexes;
    DateTime UpdateTime;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
