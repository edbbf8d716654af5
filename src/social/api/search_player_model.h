// Players in lists of friends and search results.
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
ENUM_NAMES(SortType, ALPHABETICALLY, RECENTACTIVITY, AVGWORDSCORE, FAVORITES, ONLINE_NOW, CAROUSEL, DEFAULT)
enum class SearchPlayerAvailability : int32_t { AVAILABLE = 0, OLD_VERSION = 1, CLASSIC_MODE = 2 };
ENUM_NAMES(SearchPlayerAvailability, AVAILABLE, OLD_VERSION, CLASSIC_MODE)

// A row in such a list, and the game that starts when it is tapped.
struct SearchPlayerDataModel : ModelBase {
    Ref<LexaroPlayerModel> Player;
    ::Lexaro::MatchReason MatchReason{};
    Text MatchReasonRefValue;
    ::Kindrel::StartContext StartContext{};
    ::Lexaro::GameMode GameMode{};
    ::Lexaro::SortType SortType = ::Lexaro::SortType::DEFAULT;  // how the list is sorted
    SearchPlayerAvailability PlayerAvailability{};
    Action<> OnSelected;  // called instead of starting a game, if it is set

    explicit SearchPlayerDataModel(Ref<LexaroPlayerModel> player, Action<> onSelected = nullptr)
        : Player(std::move(player)), GameMode(Player->DefaultGameMode), OnSelected(std::move(onSelected)) {}
    // `context` isn't used for the match of the day, which has its own.
    SearchPlayerDataModel(
        const FriendsModuleUser& user, ::Kindrel::StartContext context, ::Lexaro::GameMode mode);

    bool Equals(const SearchPlayerDataModel& other) const { return Player->Equals(*other.Player); }
    // Friends come first, then players who were seen recently, then by name. Not a strict weak order, so it
    // can't be used with std::sort.
    int CompareTo(const SearchPlayerDataModel& other) const;
};

// Why the player is suggested, or can't be chosen, or otherwise when the player was last seen.
Text DescribeOffer(const SearchPlayerDataModel& offer);
// Such as "Online now" or "Last played 3 hours ago". Empty if the server doesn't tell.
Text DescribeLastSeen(const LexaroPlayerModel& player);

}
