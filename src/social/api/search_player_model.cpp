#include "social/api/search_player_model.h"

#include "base/order.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/time_texts.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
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
    return Sign(ToLower(a.DisplayName()) <=> ToLower(b.DisplayName()));
}

Text DescribeLastSeen(const LexaroPlayerModel& player) {
    if (!player.LastSeen) return "";
    Service<ILocalizationService> texts;
    // The list was true when the server made it.
    if ((player.CacheTime - *player.LastSeen).TotalMinutes() < 1) return texts->GetLocalizedValue("LAST_PLAYED_ONLINE_NOW", "Online now!");
    return Replace(texts->GetLocalizedValue("LAST_PLAYED_X_AGO", "Last played {0} ago."), "{0}", FormattedTimeSince(player.LastSeen));
}

}
