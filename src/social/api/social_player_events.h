// Reports about players who are suggested as opponents.
#pragma once
#include "metagame/api/player_model.h"
#include "sdk/analytics/api/records/client_events.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

// The map is filled once, in the constructor, so the friend flags tell what was true when the
// event was made, even if the player becomes a favourite later. The structs derived from it add no
// fields of their own, just a name.
struct SocialPlayerAnalyticsEvent : AnalyticsEvent {
    SocialPlayerAnalyticsEvent(const LexaroPlayerModel& player, MatchReason reason, const Text& refValue)
        : _spec{{"social_player_id", player.UserId}, {"match_reason", EnumName(reason)},
              {"ref_value", refValue}, {"is_opponent_fb_friend", player.IsFBFriend()},
              {"is_opponent_favourite", player.IsFavorite()},
              {"is_opponent_abc", player.IsAddressBookFriend()}} {}
    int GetPriority() const override { return PRIORITY_LOW; }
    Value::Map ToEventSpec() const override { return _spec; }

private:
    Value::Map _spec;
};

// Inherits the constructor, so an impression carries the same fields as a game start and can be
// compared with it.
struct SocialPlayerImpressionEvent : SocialPlayerAnalyticsEvent {
    using SocialPlayerAnalyticsEvent::SocialPlayerAnalyticsEvent;
    Text GetAnalyticsEventName() const override { return "social_player_impression"; }
};

struct SocialPlayerGameStartEvent : SocialPlayerAnalyticsEvent {
    using SocialPlayerAnalyticsEvent::SocialPlayerAnalyticsEvent;
    Text GetAnalyticsEventName() const override { return "social_player_game_start"; }
};

}
