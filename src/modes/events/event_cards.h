// The kinds of cards in the home lobby's carousel, and their order.
#pragma once
#include "app/games/api/start_match.h"
#include "framework/mvvm/action.h"
#include "metagame/api/dynamic_configs.h"
#include "modes/api/event_card.h"
#include "social/api/records/friends.h"

namespace Lexaro {

class ILobbyEvent;
struct DynamicEventPromoModel;
struct HarbixRewardModel;
struct LexaroArenaModel;
struct LexaroPlayerModel;
struct QuestModel;
struct RewardedInvitesModel;

// Each number is the SortIndex of one kind of card. The smallest comes first. Negative ones hide the cards.
struct EventCardSortConfig : DynamicConfigModel {
    int RECOMMENDED = 0, MATCH_OF_THE_DAY = 0, ARENAS = 0;
    int RECOMMENDED_COUNT = 0;  // the number of opponents to request
    int MATCH_ME = 0, INVITE_SHARE = 0, CHALLENGE = 0, ADDRESS_BOOK = 0, LEXARO_MASTER = 0, GAUNTLET = 0,
        SHOWDOWN_EVENT = 0;
    int ADVENTURES = 0, MULTIPLAYER = 0, REENGAGED = 0, MATCH_ME_LIVE = 0, LIVEPVP_ONLINE_NOW = 0;

    static Ref<EventCardSortConfig> Default(bool isStreamline);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A card that shows one model of a feature.
template <class M>
struct EventCardOf : EventCardBase {
    const Ref<M> Subject;

    EventCardOf(Ref<M> subject, Text id, ViewTemplate view, int sort,
        ::Lexaro::GameType type = ::Lexaro::GameType::UNDEFINED)
        : EventCardBase(std::move(id), GameMode::MODERN, type, sort, view), Subject(std::move(subject)) {}
};
using DynamicEventCard = EventCardOf<DynamicEventPromoModel>;
using InviteEventCard = EventCardOf<RewardedInvitesModel>;

struct QuestEventCard : EventCardOf<QuestModel> {
    QuestEventCard(const Ref<QuestModel>& quest, int sort);
};

struct ArenaEventCard : EventCardOf<LexaroArenaModel> {
    ArenaEventCard(const Ref<LexaroArenaModel>& room, int sort);
    // The arena that ends last comes first.
    int CompareTo(const EventCardBase& other) const override;
};

// A card for the gauntlet, adventures or masters. It shows the same as the event's tile in the events lobby.
struct LobbyEventCard : EventCardBase {
    ILobbyEvent& Event;
    const Action<> Open;

    LobbyEventCard(ILobbyEvent& event, Text id, GameMode mode, ::Lexaro::GameType type, ViewTemplate view,
        int sort, Action<> open)
        : EventCardBase(std::move(id), mode, type, sort, view), Event(event), Open(std::move(open)) {}
};

// A card that offers a match: against the opponent of the day, a recommended player, a friend who has come
// back, a player who is online, or a random opponent.
struct MatchEventCard : EventCardBase, Tracked {
    const Ref<LexaroPlayerModel> Player;  // null for a random opponent
    const Ref<StartMatchData> StartData;
    Text MatchReasonSupportInfo;
    std::vector<Ref<HarbixRewardModel>> Rewards;

    MatchEventCard(Text id, ViewTemplate view, int sort, Ref<LexaroPlayerModel> player, StartMatchData data)
        : EventCardBase(std::move(id), data.GameMode, ::Lexaro::GameType::LEXARO, sort, view),
          Player(std::move(player)),
          StartData(Make<StartMatchData>(std::move(data))) {
        StartData->GameCreationFunnel = StartData->GameCreationFunnel.OrIfEmpty("HomeLobbyCarousel");
    }
};

// Reorders recommended players so that neighbours rarely have the same reason.
std::vector<Ref<FriendsModuleUser>> SpreadByReason(std::vector<Ref<FriendsModuleUser>> users);

}
