// The rows of lists of friends, and the settings for these lists.
#pragma once
#include "base/order.h"
#include "framework/mvvm/sameness.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/player_model.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// A player, or a heading above several players.
struct SocialPlayerModel : Object {
    enum class Templates : int32_t { FRIEND_HEADER, FRIEND, INVITE_HEADER, INVITE };

    Templates Template;
    Text RewardString;  // only for headings
    std::optional<int> SortIndex;
    Ref<LexaroPlayerModel> Player;  // null for headings

    SocialPlayerModel(Templates header, Text rewardString)
        : Template(header), RewardString(std::move(rewardString)) {}
    explicit SocialPlayerModel(const Ref<LexaroPlayerModel>& player)
        : Template(player->HasFlag(LexaroPlayerFlags::INVITE) ? Templates::INVITE : Templates::FRIEND),
          Player(player) {}

    // Not a strict weak order, so it can't be used with std::sort.
    int CompareTo(const SocialPlayerModel& other) const {
        if (SortIndex && other.SortIndex) return Sign(*SortIndex <=> *other.SortIndex);
        return Template == other.Template && Player && other.Player ? Player->CompareTo(*other.Player)
                                                                    : Sign(Template <=> other.Template);
    }
    bool Equals(const SocialPlayerModel& other) const {
        return Template == other.Template && Same(Player, other.Player);
    }
};

// The player has invited this person through the social network.
struct SocialPlayerEvent : SingletonEvent<SocialPlayerEvent> {
    Ref<LexaroPlayerModel> Model;
};

struct SocialInviteSentDataEvent : AnalyticsEvent {
    Text GetAnalyticsEventName() const override { return "social_invite_sent"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
};

// The server's rules can change these settings.
struct SocialLayoutConfig : DynamicConfigModel {
    bool enabledPastOpponents = false;
    int pastOpponentsLevelThreshold = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialLayoutConfigEvent : SingletonEvent<SocialLayoutConfigEvent> {};  // the settings may have changed

}
