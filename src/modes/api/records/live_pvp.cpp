#include "modes/api/records/live_pvp.h"

#include "modes/api/enums/live_pvp.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

const RecordType LivePVPInviteAnswerEvent::record = RecordType::Of<LivePVPInviteAnswerEvent>("LivePVPInviteAnswerEvent", nullptr, {
    {1, "InformedBy", &LivePVPInviteAnswerEvent::InformedBy},
    {2, "GameId", &LivePVPInviteAnswerEvent::GameId},
    {3, "IsAccepted", &LivePVPInviteAnswerEvent::IsAccepted},
});

const RecordType LivePVPInviteAnswerRequest::record = RecordType::Of<LivePVPInviteAnswerRequest>("LivePVPInviteAnswerRequest", nullptr, {
    {1, "GameId", &LivePVPInviteAnswerRequest::GameId},
    {2, "IsAccepted", &LivePVPInviteAnswerRequest::IsAccepted},
});

const RecordType LivePVPInviteDto::record = RecordType::Of<LivePVPInviteDto>("LivePVPInviteDto", nullptr, {
    {1, "InformedBy", &LivePVPInviteDto::InformedBy},
    {2, "GameId", &LivePVPInviteDto::GameId},
    {3, "RematchGameId", &LivePVPInviteDto::RematchGameId},
    {4, "ExpirationTime", &LivePVPInviteDto::ExpirationTime},
    {5, "SessionId", &LivePVPInviteDto::SessionId},
});

const RecordType LivePVPInviteReceivedEvent::record = RecordType::Of<LivePVPInviteReceivedEvent>("LivePVPInviteReceivedEvent", nullptr, {
    {1, "Invite", &LivePVPInviteReceivedEvent::Invite},
});

const RecordType LivePVPLeaveSessionRequest::record = RecordType::Of<LivePVPLeaveSessionRequest>("LivePVPLeaveSessionRequest", nullptr, {
    {1, "SessionId", &LivePVPLeaveSessionRequest::SessionId},
});

const RecordType LivePVPMatchMeRequest::record = RecordType::Of<LivePVPMatchMeRequest>("LivePVPMatchMeRequest", nullptr, {
    {1, "Locale", &LivePVPMatchMeRequest::Locale},
    {2, "GameCreationFunnel", &LivePVPMatchMeRequest::GameCreationFunnel},
});

const RecordType LivePVPOpenSessionRequest::record = RecordType::Of<LivePVPOpenSessionRequest>("LivePVPOpenSessionRequest", nullptr, {
    {1, "GameId", &LivePVPOpenSessionRequest::GameId},
    {2, "RematchGameId", &LivePVPOpenSessionRequest::RematchGameId},
    {3, "PushNotificationTargets", &LivePVPOpenSessionRequest::PushNotificationTargets},
    {4, "UseExtendedTime", &LivePVPOpenSessionRequest::UseExtendedTime},
});

const RecordType LivePVPOpenSessionResponse::record = RecordType::Of<LivePVPOpenSessionResponse>("LivePVPOpenSessionResponse", nullptr, {
    {1, "GameId", &LivePVPOpenSessionResponse::GameId},
    {2, "SessionId", &LivePVPOpenSessionResponse::SessionId},
    {3, "Status", &LivePVPOpenSessionResponse::Status},
    {4, "ExpirationTime", &LivePVPOpenSessionResponse::ExpirationTime},
});

const RecordType LivePVPSessionClosedEvent::record = RecordType::Of<LivePVPSessionClosedEvent>("LivePVPSessionClosedEvent", nullptr, {
    {1, "SessionId", &LivePVPSessionClosedEvent::SessionId},
});

const RecordType LivePVPStateRequest::record = RecordType::Of<LivePVPStateRequest>("LivePVPStateRequest", nullptr, {
    {1, "CurrentGames", &LivePVPStateRequest::CurrentGames},
});

const RecordType LivePVPStateResponse::record = RecordType::Of<LivePVPStateResponse>("LivePVPStateResponse", nullptr, {
    {1, "Invites", &LivePVPStateResponse::Invites},
    {2, "OpenSessions", &LivePVPStateResponse::OpenSessions},
});

const RecordType LivePVPTilesDto::record = RecordType::Of<LivePVPTilesDto>("LivePVPTilesDto", &PeerDataMessageDto::record, {
    {101, "GameId", &LivePVPTilesDto::GameId},
    {102, "TilesIndexes", &LivePVPTilesDto::TilesIndexes},
    {103, "HighlightIndexes", &LivePVPTilesDto::HighlightIndexes},
    {104, "UpdateTime", &LivePVPTilesDto::UpdateTime},
});

}
