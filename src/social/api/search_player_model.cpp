/*
 * Fills rows for lists of players, puts them in order and chooses the one line of text that
 * describes each. DescribeOffer goes through its reasons from the most to the least pressing and
 * returns the first that applies. If none does, it falls back on DescribeLastSeen, which works
 * with the times stored in the player model.
 */
#include "social/api/search_player_model.h"

#include "base/culture.h"
#include "base/numbers.h"
#include "base/order.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/time_texts.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/friends.h"
#include "social/api/records/settings.h"

namespace Lexaro {

// Builds a player model of its own from the user's data, so user.User must not be null. A missing
// reason text becomes a null Text, while other text is trimmed.
SearchPlayerDataModel::SearchPlayerDataModel(
    const FriendsModuleUser& user, ::Kindrel::StartContext context, ::Lexaro::GameMode mode)
    : Player(Make<LexaroPlayerModel>(*user.User)),
      MatchReason(user.Reason),
      MatchReasonRefValue(
          user.ReasonSupportInfo.Empty() ? Text(nullptr) : Text(Trim(user.ReasonSupportInfo))),
      StartContext(user.Reason == MatchReason::MATCH_OF_THE_DAY ? StartContext::MatchOfTheDay : context),
      GameMode(mode) {}

int SearchPlayerDataModel::CompareTo(const SearchPlayerDataModel& other) const {
    auto& a = *Player;
    auto& b = *other.Player;
    auto closenessOf = [](const LexaroPlayerModel& player) {
        return std::tuple(player.IsFavorite(), player.IsFBFriend(), player.IsAddressBookFriend());
    };
    // The operands are swapped so that true comes first. The tuple compares from left to right, so
    // a favorite precedes a player who is both a Facebook and an address book friend.
    if (closenessOf(a) != closenessOf(b)) return Sign(closenessOf(b) <=> closenessOf(a));
    // If either time is missing, names decide instead, which allows cycles. Say Cy was seen today,
    // Ann yesterday, and Bob's time is unknown: Cy precedes Ann by time, Ann precedes Bob and Bob
    // precedes Cy by name.
    if (a.LastSeen && b.LastSeen && a.LastSeen != b.LastSeen) return Sign(*b.LastSeen <=> *a.LastSeen);
    return Sign(Culture::Current().Compare(a.DisplayName(), b.DisplayName()));
}

Text DescribeOffer(const SearchPlayerDataModel& offer) {
    if (offer.PlayerAvailability == SearchPlayerAvailability::OLD_VERSION) {
        return "PLAYER_NEEDS_UPDATE"_text.Localize();
    }
    if (offer.PlayerAvailability == SearchPlayerAvailability::CLASSIC_MODE) {
        return "PLAYER_IN_CLASSIC"_text.Localize();
    }
    // A missing or unreadable average becomes 0, which the next condition rejects, so the text
    // falls through to the match reason.
    const int average =
        ParseNumber<int>(offer.Player->PlayerAttributes.Get("Words.AverageScore")).value_or(0);
    if (offer.SortType == SortType::AVGWORDSCORE && average > 0) {
        return Replace("PLAYER_AVERAGE"_text.Localize(), "{0}", Concat(average));
    }
    using enum MatchReason;
    switch (offer.MatchReason) {
        case MATCH_OF_THE_DAY: return "CARD_MOTD"_text.Localize();
        case TOUGH_OPPONENT: return "PLAYER_TOUGH"_text.Localize();
        case FRIEND_OF_FRIEND: {
            const Text name = Service<ILexaroPlayerService>()
                                  ->GetPlayer(ParseNumber<int>(offer.MatchReasonRefValue).value_or(0))
                                  ->DisplayName();
            // The friend may have a default name until the server has answered.
            if (name != LexaroPlayerModel::DEFAULT_DISPLAY_NAME) {
                return Replace("EVENT_CARD_REASON:FRIEND_OF_FRIEND"_text.Localize(), "{0}", name);
            }
            // Leaves the switch rather than the function, so the checks for a bot and for the last
            // visit still apply.
            break;
        }
        default: break;
    }
    if (offer.Player->IsVisibleBot) return "PLAYER_COMPUTER"_text.Localize();
    return DescribeLastSeen(*offer.Player);
}

Text DescribeLastSeen(const LexaroPlayerModel& player) {
    if (!player.LastSeen) return "";
    const int maxDays = Settings::PlayerSocialCardMaxDaysInactive();
    // Measured against CacheTime, not the current time, so an old list doesn't make its players
    // look inactive.
    if ((player.CacheTime - *player.LastSeen).TotalDays() > maxDays) {
        return "LAST_PLAYED_LONG_AGO"_text.Localize();
    }
    // Whether the player was online when the server sent the list.
    if ((player.CacheTime - *player.LastSeen).TotalMinutes() < 1) {
        return "LAST_PLAYED_ONLINE_NOW"_text.Localize();
    }
    return Replace("LAST_PLAYED_X_AGO"_text.Localize(), "{0}", FormattedTimeSince(player.LastSeen));
}

}
