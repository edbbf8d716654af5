#pragma once
#include "framework/mvvm/action.h"
#include "metagame/api/player_model.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

struct FriendsModuleUser;

enum class SortType : int32_t {
    ALPHABETICALLY = 0,
    RECENTACTIVITY = 1,
    AVGWORDSCORE = 2,
    FAVORITES = 3,
    ONLINE_NOW = 4,
    CAROUSEL = 5,
    DEFAULT = 6
};
enum class SearchPlayerAvailability : int32_t { AVAILABLE = 0, OLD_VERSION = 1, CLASSIC_MODE = 2 };

// A row in a list of players, and the game that a tap on it would start.
struct SearchPlayerDataModel : ModelBase {
    Ref<LexaroPlayerModel> Player;
    ::Lexaro::MatchReason MatchReason{};
    Text MatchReasonRefValue;
    ::Kindrel::StartContext StartContext{};
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::SortType SortType = ::Lexaro::SortType::DEFAULT;  // of its list
    SearchPlayerAvailability PlayerAvailability{};
    Action<> OnSelected;                                        // instead of that game

    explicit SearchPlayerDataModel(Ref<LexaroPlayerModel> player, Action<> onSelected = nullptr)
        : Player(std::move(player)), GameMode(Player->DefaultGameMode), OnSelected(std::move(onSelected)) {}
    // The match of the day has a context of its own.
    SearchPlayerDataModel(
        const FriendsModuleUser& user, ::Kindrel::StartContext context, ::Lexaro::GameMode mode);

    bool Equals(const SearchPlayerDataModel& other) const { return Player->Equals(*other.Player); }
    // friends, then who was seen last, then by name; no strict order
    int CompareTo(const SearchPlayerDataModel& other) const;
};

Text DescribeOffer(const SearchPlayerDataModel& offer);  // why he is suggested, or else when he was seen last
// "Online now", "Last played 3 hours ago."; empty when he does not tell
Text DescribeLastSeen(const LexaroPlayerModel& player);

}
