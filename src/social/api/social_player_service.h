// Lists of other players that the server picks: favourites, recent and recommended opponents, who is online.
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
    // how long its answer holds; searches and later pages are never kept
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

// Whom the player knows, from wherever.
inline constexpr FriendFilters AllFriends =
    FriendFilters::FB_FRIENDS | FriendFilters::FAVORITES | FriendFilters::ADDRESS_BOOK_FRIENDS;

// Friends and strangers with whom no game is running.
inline FriendsQuery RecommendedOpponentsQuery(int take = 20) {
    return {FriendSortOrder::CAROUSEL, take, AllFriends | FriendFilters::RECOMMENDED,
        FriendTraits::REMOVE_DUPLICATES | FriendTraits::NOT_ACTIVE_OPPONENT,
        ExpirationCacheType::LONG_EXPIRATION};
}

// the last row of a list of players has come into sight
struct OnListBottomReachedEvent : SingletonEvent<OnListBottomReachedEvent> {};
struct SocialPlayerCacheClearedEvent : SingletonEvent<SocialPlayerCacheClearedEvent> {};

class ISocialPlayerService : public virtual IBaseService {
public:
    using Friends = HarbixResponse<PagedList<Ref<FriendsModuleUser>>>;

    // From what is kept, or else from the server: all that is asked within a frame, in one request.
    virtual void Get(const FriendsQuery&, Answer<Friends> callback) = 0;
    virtual void SetDirty(const FriendsQuery&) = 0;
    virtual bool HasCache(const FriendsQuery&) const = 0;  // it was asked before
    virtual void SearchFriendsWithNoCache(Ref<FriendsModuleRequest>, Answer<Friends> callback) = 0;
    virtual void Disconnect(Answer<bool> callback) = 0;  // the player has left the social network

    // Up to twenty with whom no game is running.
    virtual void UpdateSuggestedOnlinePlayers(Answer<> callback = nullptr) = 0;
    virtual std::vector<Ref<FriendsModuleUser>> GetSuggestedOnlinePlayers() const = 0;

    virtual Ref<SocialLayoutConfig> Config() const = 0;  // the first of the server's rules, or the usual one
    virtual int GetFavoritesCount() const = 0;
    virtual Ref<FriendsModuleUser> ReengagedFriend() const = 0;
};

// It has not failed: all lists were cleared while it was awaited, and it may be asked for again.
inline bool WasOvertaken(const ISocialPlayerService::Friends& answer) {
    return !answer.IsSuccess() && answer.ErrorCode == Errors::General::UserCancelledOperation.ErrorCode;
}

}
