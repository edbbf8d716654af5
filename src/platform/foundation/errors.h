// The platform's errors: code, HTTP status and message. error_row.h shows how to use them and how a {0} in a
// message is filled in. The codes aren't unique: a few of the game's own errors have the same.
#pragma once
#include "platform/foundation/error_row.h"

namespace Kindrel::Errors {

namespace General {
inline constexpr ErrorRow InternalServerError{-1, 500, "Internal server error"};
inline constexpr ErrorRow ParameterValidationFailed{-2, 400, "Parameter validation failed"};
inline constexpr ErrorRow EntityNotFound{-3, 404, "Requested entity not found"};
inline constexpr ErrorRow Unauthorized{-4, 403, "Unauthorized"};
inline constexpr ErrorRow UserNotFound{-5, 500, "Unable to find user."};
inline constexpr ErrorRow RequestMustBeSigned{-8, 400, "Request signature missing or invalid."};
inline constexpr ErrorRow Maintenance{
    -10, 503, "The service is currently under maintenance. Please try again later."};
inline constexpr ErrorRow EntityConflict{
    -12, 409, "The entity could not be modified because it has already been modified."};
inline constexpr ErrorRow TooManyRequests{
    -13, 429, "The request has been performed too many times. Try again later."};
inline constexpr ErrorRow SerializationError{-14, 400, "Error serializing data"};
inline constexpr ErrorRow NetworkingError{-15, 400, "Error connecting to the network"};
inline constexpr ErrorRow UserCancelledOperation{-17, 400, "User cancelled the current operation"};
inline constexpr ErrorRow NetworkRequestTimedOut{-19, 400, "Network request timed out."};
inline constexpr ErrorRow BatchSizeLimitExceeded{-25, 400, "Batch size limit exceeded."};
inline constexpr ErrorRow ServiceUnavailable{-27, 503, "Service Unavailable"};
inline constexpr ErrorRow InvalidResponse{-28, 400, "Response type is not expected"};
}

namespace Users {
inline constexpr ErrorRow UsernameInUse{2001, 400, "Username in use"};
inline constexpr ErrorRow EmailInUse{2002, 400, "Email in use"};
inline constexpr ErrorRow InvalidUsername{2003, 400, "Invalid username"};
inline constexpr ErrorRow InvalidEmailAddress{2008, 400, "Invalid email address."};
inline constexpr ErrorRow InvalidGameCenterIdentity{2010, 400, "Game Center identity is invalid"};
inline constexpr ErrorRow PasswordChangeFailure{2015, 400, "Password change failure"};
inline constexpr ErrorRow ExpiredAccountRecoveryLink{
    2017, 403, "The specified account recovery link is expired."};
inline constexpr ErrorRow InvalidSignInWithAppleIdentity{2022, 400, "Sign in with Apple identity is invalid"};
inline constexpr ErrorRow InvalidCorvaneIdentityAccessToken{2027, 400, "Invalid CorvaneId access token"};
}

namespace Sessions {
inline constexpr ErrorRow InvalidLogin{4001, 403, "Invalid username or password"};
inline constexpr ErrorRow SsoTokenInvalid{4002, 403, "The access token supplied is invalid."};
inline constexpr ErrorRow SsoTokenHasNoAccount{4003, 404, "The access token supplied has no account."};
inline constexpr ErrorRow GameCenterPlayerIdHasNoAccount{
    4010, 404, "The Game Center player ID supplied has no account."};
inline constexpr ErrorRow SignInWithAppleUserIdentifierHasNoAccount{
    4020, 404, "The Sign in with Apple UserIdentifier supplied has no account."};
inline constexpr ErrorRow SessionTokenRequired{4101, 403, "Session token required"};
inline constexpr ErrorRow SessionTokenInvalid{4102, 403, "SessionToken is invalid"};
inline constexpr ErrorRow UserIsPermanentlyBannedFromGame{
    4104, 403, "User is permanently banned from the game"};
inline constexpr ErrorRow UserIsTemporarilyBannedFromGame{
    4105, 403, "User is temporarily banned from the game"};
inline constexpr ErrorRow DeviceIsPermanentlyBannedFromGame{
    4106, 403, "Device is permanently banned from the game"};
inline constexpr ErrorRow DeviceIsTemporarilyBannedFromGame{
    4107, 403, "Device is temporarily banned from the game"};
}

namespace Games {
inline constexpr ErrorRow DoesntHaveGame{5006, 403, "Does not have game"};
inline constexpr ErrorRow OpponentNameNotFound{5101, 404, "Opponent name not found"};
inline constexpr ErrorRow CannotPlaySelf{5102, 400, "Cannot play self"};
inline constexpr ErrorRow UserHasBlockedYou{5103, 400, "That user has blocked you"};
}

namespace Turns {
inline constexpr ErrorRow NotYourTurn{6001, 409, "It's not your turn"};
inline constexpr ErrorRow GameNotPlayable{6003, 409, "The game is not in a playable state"};
inline constexpr ErrorRow InvalidStateTransition{6007, 400, "Invalid state transition"};
}

namespace Economy {
inline constexpr ErrorRow ExternalTransactionRequiredForThisPurchase{
    15000, 400, "External transaction required for this purchase"};
inline constexpr ErrorRow InsufficientFunds{15011, 400, "Insufficient funds."};
}

namespace Autologin {
inline constexpr ErrorRow NoDeviceMatch{19000, 200, "No Devices Matched"};
inline constexpr ErrorRow Aborted{19005, 200, "Autologin aborted because login or create started."};
}

namespace Bots {
inline constexpr ErrorRow CannotPlayTurn{27001, 500, "Cannot play turn"};
inline constexpr ErrorRow GameNotPlayable{27004, 400, "Game not playable"};
}

namespace Store {
inline constexpr ErrorRow StoreListingNotFound{57005, 404, "Store listing not found"};
inline constexpr ErrorRow DuplicatePurchaseTransaction{57007, 403, "Duplicate purchase transaction"};
inline constexpr ErrorRow PurchaseLimitExceeded{57012, 400, "Purchase limit exceeded"};
}

namespace Blocklist {
inline constexpr ErrorRow CannotBlockSelf{61001, 400, "Cannot block self"};
}

namespace TreeClimb {
inline constexpr ErrorRow NotEnoughPoints{72002, 400, "Not enough points"};
inline constexpr ErrorRow RewardNotFound{72005, 404, "Reward not found"};
inline constexpr ErrorRow CannotStartGame{72007, 403, "Cannot start game"};
inline constexpr ErrorRow TreeExpired{72010, 400, "Tree has expired"};
}

namespace Inbox {
inline constexpr ErrorRow InboxMessageNotFound{77001, 404, "Inbox message not found"};
inline constexpr ErrorRow InboxMessageRewardsAlreadyClaimed{
    77002, 400, "Inbox message rewards already claimed"};
}

namespace Gacha {
inline constexpr ErrorRow GachaNotFound{78001, 404, "Gacha not found"};
inline constexpr ErrorRow PrizeBoxHasNoLoot{78005, 400, "Prize box has no available loot."};
inline constexpr ErrorRow DrawConfigNotFound{78006, 404, "The specified draw config does not exist."};
}

namespace Leagues {
inline constexpr ErrorRow CannotRollover{83003, 400, "Cannot rollover"};
}

namespace DailyChests {
inline constexpr ErrorRow DailyChestNotClaimable{
    97002, 400, "The requested {2} daily chest with index {0} is not claimable for dateId {1}: {3}"};
}

namespace Collections {
inline constexpr ErrorRow AlbumNotFound{100001, 404, "Collection album with {0} was not found"};
inline constexpr ErrorRow AlbumRewardsAlreadyClaimed{
    100003, 400, "Rewards have already been claimed for album id {0}"};
inline constexpr ErrorRow SetRewardsAlreadyClaimed{
    100004, 400, "Rewards have already been claimed for set id {0}"};
inline constexpr ErrorRow SetNotFound{100005, 404, "Collection set not found with id {0}"};
inline constexpr ErrorRow NotEnoughItemCommodityClaimReward{
    100008, 400, "The user does not have enough items in album id {0}"};
}

}
