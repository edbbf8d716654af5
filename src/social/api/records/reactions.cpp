/*
 * Gives the messages between players and the reaction events their field tables, with
 * PeerDataMessageDto as the base through which two kinds of message are told apart.
 */
#include "social/api/records/reactions.h"

#include "modes/api/records/live_pvp.h"

namespace Lexaro {

// Has no fields of its own, just subtypes. A new kind of message needs a free number here, besides
// its own table.
const RecordType PeerDataMessageDto::record = RecordType::Of<PeerDataMessageDto>("PeerDataMessageDto", {}, {
    {100, &ValueContextMessageDto::record},
    {200, &LivePVPTilesDto::record},
});

RECORD(PeerDataRequest, TargetPlayers = 1, Channel = 2, RequiresFeedback = 3, Message = 4);
RECORD(PeerDataUpdaterEvent, InformedBy = 1, Channel = 2, RequiresFeedback = 3, Message = 4);
RECORD(ValueContextMessageDto, Value = 101, Context = 102);
RECORD(TimeEvent, ServerTime = 1);
RECORD(QuickReactionDomainEvent, SenderId = 1, GameId = 2, QuickReaction = 3);
RECORD(QuickReactionSeenDomainEvent, SenderId = 1, GameId = 2);

}
