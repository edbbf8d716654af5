#include "modes/api/records/live_pvp.h"

#include "modes/api/enums/live_pvp.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

RECORD(LivePVPInviteAnswerEvent, InformedBy = 1, GameId = 2, IsAccepted = 3);
RECORD(LivePVPInviteAnswerRequest, GameId = 1, IsAccepted = 2);
RECORD(LivePVPInviteDto, InformedBy = 1, GameId = 2, RematchGameId = 3, ExpirationTime = 4, SessionId = 5);
RECORD(LivePVPInviteReceivedEvent, Invite = 1);
RECORD(LivePVPLeaveSessionRequest, SessionId = 1);
RECORD(LivePVPMatchMeRequest, Locale = 1, GameCreationFunnel = 2);
RECORD(LivePVPOpenSessionRequest, GameId = 1, RematchGameId = 2, PushNotificationTargets = 3, UseExtendedTime = 4);
RECORD(LivePVPOpenSessionResponse, GameId = 1, SessionId = 2, Status = 3, ExpirationTime = 4);
RECORD(LivePVPSessionClosedEvent, SessionId = 1);
RECORD(LivePVPStateRequest, CurrentGames = 1);
RECORD(LivePVPStateResponse, Invites = 1, OpenSessions = 2);
RECORD(LivePVPTilesDto, GameId = 101, TilesIndexes = 102, HighlightIndexes = 103, UpdateTime = 104);

}
