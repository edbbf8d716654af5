// Registers the events that the server can push. All others are ignored when they arrive.
#include "app/startup/service_registration.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/live_tournaments.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/api/records/showdown.h"
#include "modes/api/records/tournaments.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/server_events.h"
#include "platform/network/api/records/banned_event.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_state.h"
#include "sdk/ads/api/records/ads.h"
#include "sdk/analytics/api/records/client_events.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/invites.h"
#include "social/api/records/reactions.h"

namespace Lexaro {

// Calls RegisterServerEvent once for each type, from left to right, by folding over the comma
// operator. An empty list would compile and register nothing.
template <class... Events>
static void Register() {
    (ServerEvents::RegisterServerEvent<Events>(), ...);
}

// The start calls this in REGISTER_EVENTS_ENTER, after the services have been registered and
// before INIT_KD_ENTER connects to the server. An event that is pushed right after the connection
// therefore already finds its type registered.
void RegisterServerEvents() {
    // To receive another event, add its type here and include the header of records that declares
    // it. The types are template arguments, so a misspelt name stops the build instead of being
    // ignored at run time. Each type stands here once.
    Register<GameUpdateDomainEvent, GameNudgeDomainEvent, TimeEvent, ChallengesAssignedDomainEvent,
        ChallengeUpdatedDomainEvent, ArenaLostPlacementDomainEvent, JackpotAmountIncreasedDomainEvent,
        ChatMessageDomainEvent, ChatRoomMessageDomainEvent, QuickReactionDomainEvent,
        QuickReactionSeenDomainEvent, LexaroTournamentEndEvent, LexaroSitAndGoEndEvent,
        RewardsGrantedDomainEvent, PushDynamicContentDomainEvent, IncentivizedAdRewardedEvent,
        ClearUserFeatureStatsCacheEvent, LevelUpEvent, FlushAssetManifestEvent, MultipleDevicesDetectedEvent,
        MatchOfTheDayIncentivizedDomainEvent, UserSwitchDomainEvent, UserNukeDomainEvent, BannedEvent,
        DailyPuzzleDPCRewardedEvent, CharmInboxTokenGrantedEvent, ShowdownPlayerJoinedEvent,
        ShowdownPlayerEliminatedEvent, ShowdownRoundWordHighScoresEvent, LiveTournamentPlayerAdvancedEvent,
        LexaroTournamentMatchDomainEvent, GameRoomTournamentDomainEvent, GameRoomTournamentsCountDomainEvent,
        GameRoomUserBanDomainEvent, GameRoomInvitationReceivedDomainEvent, PeerDataUpdaterEvent,
        ServerTestEvent>();
}

}
