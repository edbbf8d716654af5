#pragma once
#include "base/order.h"
#include "framework/mvvm/sameness.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/api/player_model.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// A row of a list of friends: a player, or the heading above some.
struct SocialPlayerModel : Object {
    enum class Templates : int32_t { FRIEND_HEADER, FRIEND, INVITE_HEADER, INVITE };

    Templates Template;
    Text RewardString;  // of a heading
    std::optional<int> SortIndex;
    Ref<LexaroPlayerModel> Player;  // none in a heading

    SocialPlayerModel(Templates header, Text rewardString)
        : Template(header), RewardString(std::move(rewardString)) {}
    explicit SocialPlayerModel(const Ref<LexaroPlayerModel>& player)
        : Template(player->HasFlag(LexaroPlayerFlags::INVITE) ? Templates::INVITE : Templates::FRIEND),
          Player(player) {}

    int CompareTo(const SocialPlayerModel& other) const {  // no strict order
        if (SortIndex && other.SortIndex) return Sign(*SortIndex <=> *other.SortIndex);
        return Template == other.Template && Player && other.Player ? Player->CompareTo(*other.Player)
                                                                    : Sign(Template <=> other.Template);
    }
    bool Equals(const SocialPlayerModel& other) const {
        return Template == other.Template && Same(Player, other.Player);
    }
};

// The player wants to play with him, or to invite him.
struct SocialPlayerEvent : SingletonEvent<SocialPlayerEvent> {
    Ref<LexaroPlayerModel> Model;
};

struct SocialInviteSentDataEvent : AnalyticsEvent {
    Text GetAnalyticsEventName() const override { return "social_invite_sent"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
};

// What live operations say of the lists of friends.
struct SocialLayoutConfig : DynamicConfigModel {
    bool enabledPastOpponents = false;
    int pastOpponentsLevelThreshold = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SocialLayoutConfigEvent : SingletonEvent<SocialLayoutConfigEvent> {};  // there is another now

}
