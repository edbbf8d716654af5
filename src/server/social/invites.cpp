// Links with which players invite others to the game. A player who follows such a link becomes a friend of
// the inviter. If the player is new or has come back after some days, both are rewarded, and the player
// begins a game with the inviter.
#include "social/api/records/invites.h"

#include "base/guid.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/general.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/content.h"
#include "server/economy/quests.h"
#include "server/economy/trade.h"
#include "server/games/game_store.h"
#include "server/games/mode.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/social/blocks.h"
#include "server/social/inbox.h"
#include "social/api/records/friends.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

static const Content<LexaroRewardInboxEntryModel> invitationGift{"invitation_gift.json"};

static constexpr std::string_view InviteChannels[] = {"address_book", "whatsapp", "os_share", "fb"};
// A link has only the first digits of its code, because guests often type it. Older links have all 32.
static constexpr int DigitsInLink = 10;
// An invitation counts for players who have started, or come back, within so many days.
static constexpr double RecentDays = 7;

// The link for a channel is always the same, so it doesn't matter how often a player sends it.
static Ref<Response> MakeInviteLink(Call& call) {
    const Text channel = call.query.Get("channel").OrIfEmpty("os_share");
    if (!std::ranges::count(InviteChannels, channel.View())) {
        return Response::Failure(Errors::General::ParameterValidationFailed);
    }
    call.database.Run(
        "INSERT OR IGNORE INTO invitations VALUES (?, ?, ?)", {Guid::New().Digits(), call.userId, channel});
    const Text code =
        call.database
            .Run("SELECT code FROM invitations WHERE user = ? AND channel = ?", {call.userId, channel})[0][0]
            .To<Text>();
    auto link = Make<CreateSocialInviteLinkResponse>();
    link->Url = Concat("lexaroqz://HOME_LOBBY/invite/", code.View().substr(0, DigitsInLink));
    return Response::Success<CreateSocialInviteLinkResponse>(link);
}

static bool IsNewOrBack(Call& call) {
    const auto profile = FindProfile(call.database, call.userId);
    const auto created = profile->Created;
    const bool isNew = created && (Clock::Instance()->ServerTime() - *created).TotalDays() < RecentDays;
    const auto daysSinceReturn = DaysSinceReturn(call.database, *profile);
    return isNew || (daysSinceReturn && *daysSinceReturn < RecentDays);
}

static void StartGameWithInviter(Call& call, int inviter) {
    const GameStore games(call.database);
    auto isGameForTwo = [&](const Text& id) {
        const auto game = games.Find(id);
        return game && game->Players.size() == 2 && !game->IsGameOver();
    };
    const auto sharedGames = games.FindShared(call.userId, inviter, /*includeLeftGames=*/false);
    if (std::ranges::any_of(sharedGames, isGameForTwo)) return;
    auto playsOnlyClassic = [&](int id) {
        return ModeRules::IsStreamline(FindBriefProfile(call.database, id)->DefaultGameMode);
    };
    const bool isClassic = playsOnlyClassic(inviter) || playsOnlyClassic(call.userId);
    const Mode& mode = isClassic ? ClassicGames : ModernGames;
    LexaroGameCreateRequest request;
    request.GameMode = mode.GameMode;
    request.Locale = FindProfile(call.database, inviter)->PrimaryLanguage;
    request.GameCreationFunnel = Constants::SocialInvites::SocialInviteGameCreationFunnel;
    request.SetOpponentUserId(inviter);
    try {
        mode.Create(call, request);
    } catch (const CommonException& refusal) {
        // The players have still become friends.
        Log::Info("No game for who came by a link", {{"reason", refusal.what()}});
    }
}

static Ref<Response> AcceptInvitation(Call& call) {
    const auto invitations =
        call.database.Run("SELECT user FROM invitations WHERE substr(code, 1, ?2) = substr(?1, 1, ?2)",
            {call.pathArguments[0], DigitsInLink});
    if (invitations.empty() || HasBlocked(call.database, invitations[0][0].To<int>(), call.userId)) {
        return Response::Failure(Errors::General::EntityNotFound);
    }
    const int inviter = invitations[0][0].To<int>();
    if (inviter == call.userId) return Response::Failure(Errors::General::EntityConflict);

    auto answer = Make<FriendsModuleUser>();
    answer->Source = FriendSource::FAVORITE;
    for (auto [user, other] : {std::pair(inviter, call.userId), std::pair(call.userId, inviter)}) {
        call.database.Run("INSERT OR IGNORE INTO favorites VALUES (?, ?)", {user, other});
    }
    answer->User = PublicProfile(call, *FindProfile(call.database, inviter));

    const bool wasInvited = !call.database.Run("SELECT 1 FROM invited WHERE user = ?", {call.userId}).empty();
    if (wasInvited || !IsNewOrBack(call)) return Response::Success<FriendsModuleUser>(answer);
    call.database.Run("INSERT INTO invited VALUES (?, ?)", {call.userId, inviter});
    answer->Rewards.assign(invitationGift->Rewards.begin(), invitationGift->Rewards.end());
    PostToInbox(call.database, call.userId, *invitationGift);
    CountForQuests(call, inviter, "Friends.Invited");
    StartGameWithInviter(call, inviter);
    return Response::Success<FriendsModuleUser>(answer);
}

Routes InviteRoutes() {
    return {
        {Api::GetInviteLink, MakeInviteLink},
        {Api::AcceptInvite, AcceptInvitation},
    };
}

}
