#include "social/api/search_player_model.h"

#include "base/culture.h"
#include "base/numbers.h"
#include "base/order.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/time_texts.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/records/friends.h"

namespace Lexaro {

SearchPlayerDataModel::SearchPlayerDataModel(const FriendsModuleUser& user, ::Kindrel::StartContext context, ::Lexaro::GameMode mode)
    : Player(Make<LexaroPlayerModel>(*user.User)), MatchReason(user.Reason),
      MatchReasonRefValue(user.ReasonSupportInfo.Empty() ? Text(nullptr) : Text(Trim(user.ReasonSupportInfo))),
      StartContext(user.Reason == MatchReason::MATCH_OF_THE_DAY ? StartContext::MatchOfTheDay : context), GameMode(mode) {}

int SearchPlayerDataModel::CompareTo(const SearchPlayerDataModel& other) const {
    auto &a = *Player, &b = *other.Player;
    auto closeness = [](const LexaroPlayerModel& p) { return std::tuple(p.IsFavorite(), p.IsFBFriend(), p.IsAddressBookFriend()); };
    if (closeness(a) != closeness(b)) return Sign(closeness(b) <=> closeness(a));
    if (a.LastSeen && b.LastSeen && a.LastSeen != b.LastSeen) return Sign(*b.LastSeen <=> *a.LastSeen);
    return Sign(Culture::Current().Compare(a.DisplayName(), b.DisplayName()));
}

Text DescribeOffer(const SearchPlayerDataModel& offer) {
    Service<ILocalizationService> texts;
    auto say = [&](const char* key, const char* usual) { return texts->GetLocalizedValue(key, usual); };
    if (offer.PlayerAvailability == SearchPlayerAvailability::OLD_VERSION) return say("PLAYER_NEEDS_UPDATE", "Has an older version of the game");
    if (offer.PlayerAvailability == SearchPlayerAvailability::CLASSIC_MODE) return say("PLAYER_IN_CLASSIC", "Plays the classic game");
    const int average = ParseNumber<int>(offer.Player->PlayerAttributes.Get("Words.AverageScore")).value_or(0);
    if (offer.SortType == SortType::AVGWORDSCORE && average > 0) return Replace(say("PLAYER_AVERAGE", "{0} points a word"), "{0}", Concat(average));
    using enum MatchReason;
    switch (offer.MatchReason) {
    case MATCH_OF_THE_DAY: return say("CARD_MOTD", "Match of the day");
    case TOUGH_OPPONENT: return say("PLAYER_TOUGH", "A tough opponent");
    case FRIEND_OF_FRIEND:
        if (auto mutualFriend = Service<ILexaroPlayerService>()->GetPlayer(ParseNumber<int>(offer.MatchReasonRefValue).value_or(0))) {
            return Replace(say("EVENT_CARD_REASON:FRIEND_OF_FRIEND", "A friend of {0}"), "{0}", mutualFriend->DisplayName());
        }
        break;
    default: break;
    }
    if (offer.Player->IsVisibleBot) return say("PLAYER_COMPUTER", "Always has time for you");
    return DescribeLastSeen(*offer.Player);
}

Text DescribeLastSeen(const LexaroPlayerModel& player) {
    if (!player.LastSeen) return "";
    Service<ILocalizationService> texts;
    const int mostDays = Service<IConfigSettingsService>()->GetSetting("player-social-card-max-days-inactive", 30);
    if ((player.CacheTime - *player.LastSeen).TotalDays() > mostDays) return texts->GetLocalizedValue("LAST_PLAYED_LONG_AGO", "Away for more than a month");
    // The list was true when the server made it.
    if ((player.CacheTime - *player.LastSeen).TotalMinutes() < 1) return texts->GetLocalizedValue("LAST_PLAYED_ONLINE_NOW", "Online now!");
    return Replace(texts->GetLocalizedValue("LAST_PLAYED_X_AGO", "Last played {0} ago."), "{0}", FormattedTimeSince(player.LastSeen));
}

}
