#include "social/api/records/reactions.h"

#include "modes/api/records/live_pvp.h"

namespace Lexaro {

const RecordType PeerDataMessageDto::record = RecordType::Of<PeerDataMessageDto>("PeerDataMessageDto", nullptr, {}, {
    {100, &ValueContextMessageDto::record},
    {200, &LivePVPTilesDto::record},
});

const RecordType PeerDataRequest::record = RecordType::Of<PeerDataRequest>("PeerDataRequest", nullptr, {
    {1, "TargetPlayers", &PeerDataRequest::TargetPlayers},
    {2, "Channel", &PeerDataRequest::Channel},
    {3, "RequiresFeedback", &PeerDataRequest::RequiresFeedback},
    {4, "Message", &PeerDataRequest::Message},
});

const RecordType PeerDataUpdaterEvent::record = RecordType::Of<PeerDataUpdaterEvent>("PeerDataUpdaterEvent", nullptr, {
    {1, "InformedBy", &PeerDataUpdaterEvent::InformedBy},
    {2, "Channel", &PeerDataUpdaterEvent::Channel},
    {3, "RequiresFeedback", &PeerDataUpdaterEvent::RequiresFeedback},
    {4, "Message", &PeerDataUpdaterEvent::Message},
});

const RecordType ValueContextMessageDto::record = RecordType::Of<ValueContextMessageDto>("ValueContextMessageDto", &PeerDataMessageDto::record, {
    {101, "Value", &ValueContextMessageDto::Value},
    {102, "Context", &ValueContextMessageDto::Context},
});

const RecordType TimeEvent::record = RecordType::Of<TimeEvent>("TimeEvent", nullptr, {
    {1, "ServerTime", &TimeEvent::ServerTime},
});

const RecordType QuickReactionDomainEvent::record = RecordType::Of<QuickReactionDomainEvent>("QuickReactionDomainEvent", nullptr, {
    {1, "SenderId", &QuickReactionDomainEvent::SenderId},
    {2, "GameId", &QuickReactionDomainEvent::GameId},
    {3, "QuickReaction", &QuickReactionDomainEvent::QuickReaction},
});

const RecordType QuickReactionSeenDomainEvent::record = RecordType::Of<QuickReactionSeenDomainEvent>("QuickReactionSeenDomainEvent", nullptr, {
    {1, "SenderId", &QuickReactionSeenDomainEvent::SenderId},
    {2, "GameId", &QuickReactionSeenDomainEvent::GameId},
});

}
