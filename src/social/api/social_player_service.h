// Gets lists of other players from the server, such as friends, recommended opponents or players who are
// online.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/paged_list.h"
#include "framework/mvvm/singleton_event.h"
#include "platform/foundation/errors.h"
#include "social/api/records/friends.h"

namespace Lexaro {

constexpr FriendFilters operator|(FriendFilters a, FriendFilters b) {
    return FriendFilters(int(a) | int(b));
}
constexpr FriendTraits operator|(FriendTraits a, FriendTraits b) {
    return FriendTraits(int(a) | int(b));
}

struct SocialLayoutConfig;

enum class ExpirationCacheType : int32_t { SHORT_EXPIRATION = 0, LONG_EXPIRATION = 1 };

struct FriendsQuery {
    Ref<FriendsModuleRequest> Request = Make<FriendsModuleRequest>();
    // How long the answer is cached. Searches, and all pages but the first, are never cached.
    ::Lexaro::ExpirationCacheType ExpirationCacheType{};

    FriendsQuery() = default;
    FriendsQuery(FriendSortOrder order, int take, FriendFilters filter, FriendTraits traits,
        ::Lexaro::ExpirationCacheType expiration)
        : ExpirationCacheType(expiration) {
        Request->Order = order;
        Request->Take = take;
        Request->Filter = filter;
        Request->Traits = traits;
    }
};

// Friends in the game, in the social network and in the address book.
inline constexpr FriendFilters AllFriends =
    FriendFilters::FB_FRIENDS | FriendFilters::FAVORITES | FriendFilters::ADDRESS_BOOK_FRIENDS;

// Friends and strangers with whom the player has no running game.
inline FriendsQuery RecommendedOpponentsQuery(int take = 20) {
    return {FriendSortOrder::CAROUSEL, take, AllFriends | FriendFilters::RECOMMENDED,
        FriendTraits::REMOVE_DUPLICATES | FriendTraits::NOT_ACTIVE_OPPONENT,
        ExpirationCacheType::LONG_EXPIRATION};
}

// The last row of a list of players has become visible.
struct OnListBottomReachedEvent : SingletonEvent<OnListBottomReachedEvent> {};
struct SocialPlayerCacheClearedEvent : SingletonEvent<SocialPlayerCacheClearedEvent> {};

class ISocialPlayerService : public virtual IBaseService {
public:
    using Friends = HarbixResponse<PagedList<Ref<FriendsModuleUser>>>;

    // Answers from the cache, or asks the server. All queries of a frame are sent in one request.
    virtual void Get(const FriendsQuery&, Answer<Friends> callback) = 0;
    virtual void SetDirty(const FriendsQuery&) = 0;
    virtual bool HasCache(const FriendsQuery&) const = 0;  // whether the query was made before
    virtual void SearchFriendsWithNoCache(Ref<FriendsModuleRequest>, Answer<Friends> callback) = 0;
    // Tells the server that the player has left the social network.
    virtual void Disconnect(Answer<bool> callback) = 0;

    // Suggests up to 20 opponents. The player has no running game with any of them.
    virtual void UpdateSuggestedOnlinePlayers(Answer<> callback = nullptr) = 0;
    virtual std::vector<Ref<FriendsModuleUser>> GetSuggestedOnlinePlayers() const = 0;

    virtual Ref<SocialLayoutConfig> Config() const = 0;  // from the server's rules, or the default
    virtual int GetFavoritesCount() const = 0;
    virtual Ref<FriendsModuleUser> ReengagedFriend() const = 0;
};

// Whether there is no answer because all lists were cleared in the meantime. The query can be repeated then.
inline bool WasCancelled(const ISocialPlayerService::Friends& answer) {
    return !answer.IsSuccess() && answer.ErrorCode == Errors::General::UserCancelledOperation.ErrorCode;
}

}
