// The platform's and the game's errors that neither this client nor its server returns. The others are in
// platform/foundation/errors.h and rules/board/api/lexaro_errors.h, and error_row.h shows how to use them. A
// comment at an error names the values for the {0}, {1} … in its message.
#pragma once
#include "platform/foundation/error_row.h"

namespace Kindrel::Errors::General {
// The values are positional: the error code, an HTTP status, then the message text. Being inline
// constexpr, a row can sit in this header, be included by many source files and still name one
// object with a value known at compile time. Codes in this namespace are negative, and so are
// those of the Lexaro namespaces further down, which start at -10000, so a negative code alone
// does not show which of the two groups it belongs to.
inline constexpr ErrorRow MissingPostData{-6, 400, "Required post data missing."};
inline constexpr ErrorRow UpgradeRequired{-7, 400, "You must upgrade the app to continue playing."};
inline constexpr ErrorRow RequestMustBeSignedAndClientIsUnable{
    -9, 400, "Request signature is required and current client does not have this capability."};
inline constexpr ErrorRow ApplicationNotSupported{
    -11, 403, "This endpoint does not support your application."};
// 417 is HTTP's Expectation Failed. The row uses it for a failed response that this request
// depended on, so a handler that groups errors by status class finds it among the 4xx rows and not
// among the 5xx ones.
inline constexpr ErrorRow DependentRequestFailed{-16, 417, "Dependee response failed"};
// Reports that the same call is still running and that this one was given up. It says nothing
// about how the first call will end, so a caller should wait for that result and not take this row
// as its failure.
inline constexpr ErrorRow ServerCallAlreadyExecuting{
    -18, 400, "Server call already in progress. Aborting redundant call."};
// One row covers both an absent and a wrong signature, so a handler cannot tell the two apart by
// the code. Halcyra, further down, splits these cases into 80001 and 80002.
inline constexpr ErrorRow ResponseSignatureValidationFailed{
    -20, 400, "The response signature is either missing or invalid."};
inline constexpr ErrorRow NoDebugPermission{-21, 403, "User does not have debug permissions."};
inline constexpr ErrorRow RequestMustBeEncrypted{-22, 400, "Request must be encrypted."};
// 410 is HTTP's Gone. Unlike a 404 it says that the thing asked for was there and has been
// withdrawn, so repeating the same call is not expected to help.
inline constexpr ErrorRow ApiDeprecated{-23, 410, "Api has been deprecated."};
inline constexpr ErrorRow SecretKeyMissing{-26, 400, "Secret key header is missing"};
inline constexpr ErrorRow FileNotFound{-29, 400, "File not found"};
// This is the one 500 in the namespace: what failed is the writing of the response, so a caller
// cannot mend it by changing what it sends, as it might with the 400 rows around it.
inline constexpr ErrorRow ResponseSerializationFailed{-30, 500, "Response serialization failed"};
inline constexpr ErrorRow ItemAlreadyExists{-31, 400, "Item already exists"};
// 429 is HTTP's Too Many Requests, which asks the client to wait before it tries again. The row
// stands out of numeric order, after -31, so to find a free code search the whole namespace and do
// not just count on from the last row.
inline constexpr ErrorRow RateLimitExceeded{-24, 429, "Slow down."};
}

namespace Kindrel::Errors::Parameters {
// The rows up to 1005 answer 404, which treats a bad id or type in the request as something not
// found; from 1101 on they answer 400. InvalidUserId is also a name in ExternalAnalytics, with
// code 16009 and status 400. Qualify such names, since using-directives for both namespaces would
// make the bare name ambiguous.
inline constexpr ErrorRow InvalidGameId{1001, 404, "Invalid game id"};
inline constexpr ErrorRow InvalidPlayerId{1002, 404, "Invalid player id"};
inline constexpr ErrorRow InvalidGameType{1003, 404, "Invalid game type"};
inline constexpr ErrorRow InvalidUserId{1004, 404, "Invalid user id"};
inline constexpr ErrorRow InvalidRecipientId{1005, 404, "Invalid recipient id"};
inline constexpr ErrorRow InvalidGamesEnum{1101, 400, "Invalid games enum"};
inline constexpr ErrorRow InvalidMediumEnum{1102, 400, "Invalid medium enum"};
inline constexpr ErrorRow InvalidClientVersion{1201, 400, "Invalid client version"};
}

namespace Kindrel::Errors::Users {
// Facebook, further down, has a row of the same name with code 8001 and status 403. This one is
// 2004 with 400, so a test for a bad token has to say which of the two it means.
inline constexpr ErrorRow InvalidAccessToken{2004, 400, "Invalid access token"};
inline constexpr ErrorRow FacebookAccessTokenRequired{2005, 400, "Facebook access token required"};
inline constexpr ErrorRow InvalidFacebookId{2006, 400, "Invalid Facebook id"};
inline constexpr ErrorRow NoSsoEmail{2007, 404, "No SSO email"};
inline constexpr ErrorRow UnableToVerifyGameCenterIdentity{
    2009, 400, "Unable to verify Game Center identity"};
// The same condition is 2014 for Google Play and 2024 for Sign in with Apple. A handler for
// platform identifiers that are in use has to list these three codes, because other errors lie
// between them and a range check would catch those too.
inline constexpr ErrorRow GameCenterPlayerIdInUse{2011, 400, "Game Center player id in use"};
inline constexpr ErrorRow InvalidAmazonAccessToken{2012, 400, "Invalid Amazon access token"};
inline constexpr ErrorRow InvalidGooglePlayGameAccessToken{
    2013, 400, "Invalid Google Play game access token"};
inline constexpr ErrorRow GooglePlayGamePlayerIdInUse{2014, 400, "Google Play game player id in use"};
inline constexpr ErrorRow InvalidAccountRecoveryLink{2016, 403, "Invalid account recovery link"};
inline constexpr ErrorRow GameCenterAlreadyAssociatedKindrel{
    2018, 400, "Game Center already associated Kindrel"};
// The text is an instruction to the player, unlike the short labels of 2018 and 2020 beside it. It
// says that the Google Play account is linked to another account, so the remedy is to log out of
// that one first; repeating the attach alone changes nothing.
inline constexpr ErrorRow GooglePlayAlreadyAssociatedKindrel{2019, 400,
    "This Google Play account is already linked to another account.  Please log out of that account first before trying to attach to this one."};
inline constexpr ErrorRow FacebookAlreadyAssociatedKindrel{2020, 400, "Facebook already associated Kindrel"};
inline constexpr ErrorRow GooglePlayOAuthFailure{2021, 400, "Google Play OAuth failure"};
inline constexpr ErrorRow SignInWithAppleUserIdentifierInvalid{
    2023, 400, "Sign in with Apple user identifier invalid"};
inline constexpr ErrorRow SignInWithAppleUserIdentifierInUse{
    2024, 400, "Sign in with Apple user identifier in use"};
// A 500 for missing set-up, in contrast with 2026 just below, which is a 400 for a sign-in that
// failed. This one calls for configuration, while the other may go away with a new attempt or
// other credentials.
inline constexpr ErrorRow FirebaseAdminMissingConfig{2025, 500, "Firebase admin missing config"};
inline constexpr ErrorRow FirebaseSignInFailed{2026, 400, "Firebase sign in failed"};
inline constexpr ErrorRow UserAlreadyAssociatedWithCorvaneIdentity{
    2028, 400, "User already associated with Corvane identity"};
// This is about an image stream that is null. A refused image domain is 22001 in Pictures, and
// failures of upload and image validation are -37003 to -37007 in LexaroErrors::User.
inline constexpr ErrorRow NullImageStream{2029, 400, "Null image stream"};
}

namespace Kindrel::Errors::Messages {
// All the rows from 3001 to 3008 carry 400, even those about a relation between users such as a
// block or a ban. The status therefore cannot decide what the player is shown; the code has to be
// looked at.
inline constexpr ErrorRow EmptyMessage{3001, 400, "Empty message"};
inline constexpr ErrorRow EmptyUnreadCount{3002, 400, "Empty unread count"};
// The block is the other user's against the sender. The opposite case, where the player has
// blocked the other user, is YouHaveBlockedUser, -35001, in LexaroErrors::Favorites.
inline constexpr ErrorRow UserHasBlockedYou{3003, 400, "User has blocked you"};
inline constexpr ErrorRow UnknownRecipient{3004, 400, "Unknown recipient"};
inline constexpr ErrorRow UnsupportedMimeType{3005, 400, "Unsupported mime type"};
inline constexpr ErrorRow InvalidMessageAttachment{3006, 400, "Invalid message attachment"};
inline constexpr ErrorRow CannotMessageSelf{3007, 400, "Cannot message self"};
inline constexpr ErrorRow UserIsBanned{3008, 400, "User is banned"};
}

namespace Kindrel::Errors::Sessions {
// Game Center trouble comes in two forms: 4011 when the identity could not be verified and 4012
// when it is invalid. Both are 403, so code that treats them differently has to go by the code.
// Users has a row with a similar text, 2009, but with status 400.
inline constexpr ErrorRow GameCenterUnableToVerifyIdentity{
    4011, 403, "Game Center unable to verify identity"};
inline constexpr ErrorRow GameCenterIdentityInvalid{4012, 403, "Game Center identity invalid"};
inline constexpr ErrorRow SignInWithAppleUnableToVerifyAppleIdCredential{
    4021, 403, "Sign in with Apple unable to verify Apple id credential"};
inline constexpr ErrorRow SignInWithAppleInvalidUserToken{4022, 403, "Sign in with Apple invalid user token"};
// A token can be well formed and still belong to another user id than the one sent with it. This
// row is about that disagreement, not about a token that is absent.
inline constexpr ErrorRow SessionTokenDoesNotMatchUserId{4103, 403, "Session token does not match user id"};
// What is not found is the account behind a supplied player ID, hence the 404. The clash in the
// other direction, a user who already has such an identity, is 2028 in Users.
inline constexpr ErrorRow CorvaneIdentityPlayerIdHasNoAccount{
    4108, 404, "The Corvane Identity player ID supplied has no account."};
inline constexpr ErrorRow NoUniqueAccountMatch{4109, 400, "No unique account match"};
// {0} is the authentication header as given. The expected header is not part of the text, so it
// has to be looked up elsewhere when a mismatch is traced.
inline constexpr ErrorRow AuthenticationHeaderMismatch{
    4110, 400, "The given authentication header '{0}' does not match with the expected header"};
}

namespace Kindrel::Errors::Sessions::V2 {
// V2 is nested in Sessions, so code inside it can use the rows of Sessions unqualified, while code
// in Sessions has to write V2:: to reach this one. Code 4300 lies beyond those of the outer
// namespace, which run from 4011 to 4110.
inline constexpr ErrorRow UnableToSaveTokens{4300, 500, "Unable to save tokens"};
}

namespace Kindrel::Errors::Games {
inline constexpr ErrorRow NotYourGame{5001, 403, "Not your game"};
// 409 is HTTP's Conflict: the request is well formed but clashes with a game that the two users
// already have. No other row in Games uses this status, so here the status is enough to recognise
// the case.
inline constexpr ErrorRow AlreadyHaveAnActiveGameWithUser{5104, 409, "Already have an active game with user"};
inline constexpr ErrorRow YouAreNotAllowedToCreateRandomGames{
    5105, 403, "You are not allowed to create random games"};
// Parameters has a row of the same name with code 1001 and status 404, against 5106 and 400 here.
// Code that handles a bad game id from either source must check both.
inline constexpr ErrorRow InvalidGameId{5106, 400, "Invalid game id"};
inline constexpr ErrorRow InsufficientGiftCommodity{5107, 400, "Insufficient gift commodity"};
// The name recurs in RollixMasterCollections (76011) and in GoalClimb (96005), where the message
// also has four placeholders to fill. The three are separate rows and cannot stand in for each
// other.
inline constexpr ErrorRow RewardsAlreadyClaimed{5108, 400, "Rewards already claimed"};
}

namespace Kindrel::Errors::Turns {
inline constexpr ErrorRow AttemptToUseBonusRollWhenThereIsNone{
    6002, 400, "Attempt to use bonus roll when there is none"};
// 6004, 6005, 6016 and 6017 are the 409s of this namespace: what the request was built on does not
// agree with what it meets. For a version out of sync, sending the identical request again repeats
// the stale version, so the current state has to be fetched first.
inline constexpr ErrorRow StateVersionOutOfSync{6004, 409, "State version out of sync"};
inline constexpr ErrorRow ConcurrentUpdateFailed{6005, 409, "Concurrent update failed"};
inline constexpr ErrorRow CannotNudgeBecauseItIsYourTurn{6010, 400, "Cannot nudge because it is your turn"};
// 6011 and 6012 are both limits in time, one for a wait that has not passed and one for a
// specified interval. A client that shows a countdown for one needs a branch for the other as
// well. The four refusals to nudge lie together from 6010 to 6013.
inline constexpr ErrorRow CannotNudgeBecauseWaitTimeHasNotPassed{
    6011, 400, "Cannot nudge because wait time has not passed"};
inline constexpr ErrorRow CannotNudgeBecauseOfSpecifiedIntervalTime{
    6012, 400, "Cannot nudge because of specified interval time"};
inline constexpr ErrorRow CannotNudgeBecauseGameIsOver{6013, 400, "Cannot nudge because game is over"};
inline constexpr ErrorRow GameExpired{6014, 400, "Game expired"};
inline constexpr ErrorRow RollixMismatch{6015, 400, "Rollix mismatch"};
inline constexpr ErrorRow GameMismatch{6016, 409, "Game mismatch"};
inline constexpr ErrorRow TurnMismatch{6017, 409, "Turn mismatch"};
}

namespace Kindrel::Errors::Notifications {
inline constexpr ErrorRow EmptyNotification{7001, 400, "Empty notification"};
inline constexpr ErrorRow InvalidChannel{7002, 404, "Invalid channel"};
inline constexpr ErrorRow GameNotSupported{7004, 400, "Game not supported"};
// Three rows split the failures of GCM into delivery, transport and the request itself. All three
// carry 400, so the code is what shows where it failed.
inline constexpr ErrorRow GcmDeliveryFailure{7005, 400, "GCM delivery failure"};
inline constexpr ErrorRow GcmTransportFailure{7006, 400, "GCM transport failure"};
inline constexpr ErrorRow GcmBadRequest{7007, 400, "GCM bad request"};
inline constexpr ErrorRow InvalidDevice{7008, 400, "Invalid device"};
}

namespace Kindrel::Errors::Facebook {
// The general row for Facebook trouble: its text says that the error is unknown. Where the cause
// is known, 8001 to 8003 say more and let a handler react to it.
inline constexpr ErrorRow FacebookError{8000, 400, "Unknown Facebook Error"};
inline constexpr ErrorRow InvalidAccessToken{8001, 403, "Invalid access token"};
inline constexpr ErrorRow DoesNotHaveAccessToken{8002, 400, "Does not have access token"};
// 503 is HTTP's Service Unavailable, a status for a condition that is expected to pass, unlike the
// token errors above it. AdjustUnavailable (91002) and the row in Pictorr (104000) use it too.
inline constexpr ErrorRow FacebookUnavailable{8003, 503, "Facebook unavailable"};
// {0} is the whole message, so the text is whatever is supplied for the OAuth exception and cannot
// be relied on in a comparison. Code and status equal those of InvalidAccessToken above, 8001 and
// 403: a handler that checks the code treats both alike, and the text is what differs.
inline constexpr ErrorRow FromFacebookOAuthException{8001, 403, "{0}"};
}

namespace Kindrel::Errors::Invitations {
inline constexpr ErrorRow AlreadyUploadedAddressBook{9001, 400, "Already uploaded address book"};
inline constexpr ErrorRow AlreadyReedemed{9002, 400, "Already redeemed"};
}

namespace Kindrel::Errors::ABTests {
inline constexpr ErrorRow TestDoesNotExist{10000, 404, "Test does not exist"};
inline constexpr ErrorRow VariantDoesNotExist{10001, 404, "Variant does not exist"};
inline constexpr ErrorRow TestNameInUse{10010, 400, "Test name in use"};
inline constexpr ErrorRow VariantNameInUse{10020, 400, "Variant name in use"};
inline constexpr ErrorRow VariantOverridePercentageMustBeNonNegative{
    10021, 400, "Variant override percentage must be non negative"};
// Two rules on totals exist side by side. By this text the total must be exactly 100; by 10033 it
// must just not go over 100. Shares of 60 and 30 make 90, which breaks this rule and keeps the
// other, while 60 and 50 make 110 and break both. A single negative share is 10021.
inline constexpr ErrorRow VariantOverrideTotalMustBe100{10022, 400, "Variant override total must be 100"};
// Failed changes are split by status: 10024 is a 400 for an update that did not pass validation,
// while this row and the failed deactivations, 10025 and 10026, are 500s that do not blame the
// request.
inline constexpr ErrorRow VariantDidNotUpdate{10023, 500, "Variant did not update"};
inline constexpr ErrorRow VariantUpdateValidationFailed{10024, 400, "Variant update validation failed"};
inline constexpr ErrorRow VariantDeactivationFailed{10025, 500, "Variant deactivation failed"};
inline constexpr ErrorRow TestDeactivationFailed{10026, 500, "Test deactivation failed"};
// By this text deactivation goes one way: a variant that has been deactivated cannot be brought
// back. 10028 refuses to deactivate a variant that is inactive already, and 10029 refuses to do
// both things at once. The first two are 500s and the last a 400, so the status does not group
// them.
inline constexpr ErrorRow DeactivatedVariantCannotBeActivated{
    10027, 500, "Deactivated variant cannot be activated"};
inline constexpr ErrorRow InactiveVariantCannotBeDeactivated{
    10028, 500, "Inactive variant cannot be deactivated"};
inline constexpr ErrorRow VariantCannotBeActivatedAndDeactivated{
    10029, 400, "Variant cannot be activated and deactivated"};
inline constexpr ErrorRow DeactivatedTestCannotBeDectivated{
    10030, 400, "Deactivated test cannot be deactivated"};
inline constexpr ErrorRow TestIsInactive{10032, 400, "Test is inactive"};
inline constexpr ErrorRow VariantOverrideTotalMustNotBeOver100{
    10033, 400, "Variant override total must not be over 100"};
inline constexpr ErrorRow VariantActivationFailed{10034, 500, "Variant activation failed"};
// The rows on assignment, 10035 to 10038, are 500s, even the two that report an existing
// assignment. A client that repeats calls on any 5xx status would therefore repeat these too,
// although an assignment that exists will not go away by itself.
inline constexpr ErrorRow AbVariantAlreadyAssigned{10035, 500, "A/B variant already assigned"};
inline constexpr ErrorRow AssignmentVariantDoesNotExist{10036, 500, "Assignment variant does not exist"};
inline constexpr ErrorRow UserAlreadyAssigned{10037, 500, "User already assigned"};
inline constexpr ErrorRow VariantDefaultNotDefined{10038, 500, "Variant default not defined"};
}

namespace Kindrel::Errors::Offers {
inline constexpr ErrorRow InvalidRedemptionCode{11001, 400, "Invalid redemption code"};
inline constexpr ErrorRow OfferAlreadyRedeemed{11002, 400, "Offer already redeemed"};
// An offer that cannot be found is the one 404 in this namespace; an offer that cannot be had is
// 11004 with 400. A client that drops offers from its list on a 404 will keep the unavailable
// ones.
inline constexpr ErrorRow OfferNotFound{11003, 404, "Offer not found"};
inline constexpr ErrorRow OfferNotAvailable{11004, 400, "Offer not available"};
inline constexpr ErrorRow OfferTypeNotSupported{11005, 400, "Offer type not supported"};
inline constexpr ErrorRow InvalidRedemptionAmount{11006, 400, "Invalid redemption amount"};
inline constexpr ErrorRow OfferIncentiveNotCompleted{11007, 400, "Offer incentive not completed"};
}

namespace Kindrel::Errors::Purchases {
inline constexpr ErrorRow CannotVerifyReceipt{12000, 400, "Cannot verify receipt"};
inline constexpr ErrorRow CannotFindSku{12001, 400, "Cannot find SKU"};
// The one 409 among the purchase errors. It puts rolls that cannot be credited down to a conflict
// with the present state, whereas a receipt that cannot be verified (12000) or does not match
// (12004) is a bad request.
inline constexpr ErrorRow CannotCreditRolls{12002, 409, "Cannot credit rolls"};
inline constexpr ErrorRow CannotFindStoreUserId{12003, 400, "Cannot find store user id"};
inline constexpr ErrorRow ReceiptMismatch{12004, 400, "Receipt mismatch"};
inline constexpr ErrorRow EmptyPurchaseList{12005, 400, "Empty purchase list"};
// One row stands for two causes: a store listing that is missing, and a debit of zero. The code
// does not tell them apart, so look into both when it turns up.
inline constexpr ErrorRow CannotFindStoreListingOrDebitIsZero{
    12007, 400, "Cannot find store listing or debit is zero"};
inline constexpr ErrorRow CannotDebitUsingRewardInbox{12008, 400, "Cannot debit using reward inbox"};
}

namespace Kindrel::Errors::Geo {
inline constexpr ErrorRow InvalidLocation{13000, 400, "Invalid location"};
inline constexpr ErrorRow InternalFailure{13001, 500, "Internal failure"};
// This is about where the address came from, not about the address itself or the place it leads
// to. An unusable location is 13000.
inline constexpr ErrorRow UntrustedIpAddressSource{13002, 400, "Untrusted IP address source"};
}

namespace Kindrel::Errors::AppRequests {
// FacebookRequests has a RequestNotFound as well, 41001, which answers 400 where this one answers
// 404. A handler that finds missing requests by their status catches just this one.
inline constexpr ErrorRow RequestNotFound{14000, 404, "Request not found"};
inline constexpr ErrorRow RequestAlreadyAccepted{14001, 400, "Request already accepted"};
}

namespace Kindrel::Errors::Economy {
// An external transaction counts once, and this row reports one that was processed before. A
// caller that repeats a transaction because the first reply was lost can read it as a sign that
// the first attempt took effect.
inline constexpr ErrorRow ExternalTransactionAlreadyProcessed{
    15001, 400, "External transaction already processed"};
inline constexpr ErrorRow CannotCreditQuantity{15010, 400, "Cannot credit quantity"};
// Zero is what is refused: by the wording 5 and -5 pass this rule and 0 does not. A debit beyond
// the balance is the next row, 15021: with a balance of 10, taking 10 is within the rule and
// taking 11 is not.
inline constexpr ErrorRow QuantityMustBeNonZero{15020, 400, "Quantity must be non zero"};
inline constexpr ErrorRow CannotDebitMoreThanCurrentBalance{
    15021, 400, "Cannot debit more than current balance."};
inline constexpr ErrorRow TransactionRejectedByPolicy{15030, 400, "Transaction rejected by policy"};
inline constexpr ErrorRow InvalidCommodityPrice{15050, 400, "Invalid commodity price"};
inline constexpr ErrorRow NoRedeemableCommoditiesAvailable{15061, 400, "No redeemable commodities available"};
// RotatingShops (95004) and TownBuilding (99006) have rows with the same name, text and status.
// The message in a log therefore does not show which feature refused the cost; the code does.
inline constexpr ErrorRow CostMismatch{15062, 400, "Cost mismatch"};
// {0} is the commodity price that was refused. In spite of the verb in its name this is a constant
// row like the others, not a function. It has the code and status of InvalidCommodityPrice, 15050
// and 400, so a check by code covers both, and they differ in whether the text names the price.
inline constexpr ErrorRow MakeInvalidCommodityPriceError{15050, 400, "Invalid commodity price {0}"};
// {0} is the whole text, so the reason must come from whoever fills it in; with an empty value the
// code is all that is left to go by.
inline constexpr ErrorRow InvalidRedeemableCommodity{15060, 400, "{0}"};
}

namespace Kindrel::Errors::AdOps {
// Codes 16000 to 16002 are used in ExternalAnalytics too. 16000 has the same text there, but 16002
// means that tracking is not enabled here and that analytics are not enabled there. With one of
// these codes, the call that failed has to be known before the meaning is.
inline constexpr ErrorRow BundleNotSupported{16000, 400, "Bundle not supported"};
inline constexpr ErrorRow BadInstallTrackingResponse{16001, 400, "Bad install tracking response"};
inline constexpr ErrorRow TrackingNotEnabled{16002, 400, "Tracking not enabled"};
inline constexpr ErrorRow MissingSiteId{16003, 400, "Missing site id"};
}

namespace Kindrel::Errors::Email {
inline constexpr ErrorRow ErrorDuringEmailVerification{17000, 500, "Error during email verification"};
inline constexpr ErrorRow UnableToSend{17001, 400, "Unable to send"};
}

namespace Kindrel::Errors::ClientState {
inline constexpr ErrorRow StateNotFound{18000, 404, "State not found"};
}

namespace Kindrel::Errors::Autologin {
// The Autologin rows carry 200, HTTP's OK, so a client that looks for a 4xx or 5xx status sees no
// error at all. The code is what shows that the login did not come about.
inline constexpr ErrorRow NoUniqueDeviceMatch{19002, 200, "No Unique Device Found for User"};
inline constexpr ErrorRow InvalidDeviceInfo{19003, 200, "Invalid MAC or UDID"};
inline constexpr ErrorRow UserIsGuest{19004, 200, "User is a guest."};
}

namespace Kindrel::Errors::Fingerprinting {
// Both rows carry 200, as in Autologin, so they have to be recognised by their codes. They are
// different outcomes: 20000 means that nothing matched, 20001 that the fingerprint was matched
// before.
inline constexpr ErrorRow NoFingerprintMatch{20000, 200, "No fingerprint match"};
inline constexpr ErrorRow FingerprintAlreadyMatched{20001, 200, "Fingerprint already matched"};
}

namespace Kindrel::Errors::Campaign {
// Campaign and Campaigns are two namespaces. This one, 21001 to 21003, is about codes, enrolment
// and expiry; Campaigns, from 87001, is about nodes and attempts. One letter separates them, so
// check the code range when adding or using a row.
inline constexpr ErrorRow InvalidCampaignCode{21001, 400, "Invalid campaign code"};
inline constexpr ErrorRow AlreadyEnrolledInCampaignGroup{21002, 400, "Already enrolled in campaign group"};
inline constexpr ErrorRow CampaignExpired{21003, 400, "Campaign expired"};
}

namespace Kindrel::Errors::Pictures {
inline constexpr ErrorRow InvalidImageDomain{22001, 400, "Invalid image domain"};
}

namespace Kindrel::Errors::Offerwall {
inline constexpr ErrorRow InvalidRewardAmount{23001, 400, "Invalid reward amount"};
inline constexpr ErrorRow ErrorCreditingUser{23002, 400, "Error crediting user"};
// 23004 and 23005 are the 403s of this namespace and concern whether the request can be accepted
// as genuine; the 400s concern the reward, its crediting and its limit. BlobStore has an
// InvalidSignature too, 88001, with the same status and text.
inline constexpr ErrorRow InvalidSignature{23004, 403, "Invalid signature"};
inline constexpr ErrorRow UnableToValidateRequest{23005, 403, "Unable to validate request"};
inline constexpr ErrorRow ReachedAllowedLimit{23006, 400, "Reached allowed limit"};
}

namespace Kindrel::Errors::PromoLaunch {
inline constexpr ErrorRow InvalidFilterFileUrl{24001, 400, "Invalid filter file URL"};
// A promo may be deleted until it is launched, and not after. ReleaseManagement has a similar rule
// for packages: once released, a package takes no removals (43008) and no additions (43009).
inline constexpr ErrorRow OnlyAbleToDeleteNotLaunchedPromos{
    24002, 400, "Only able to delete not launched promos"};
}

namespace Kindrel::Errors::Tournaments {
// Three things can be missing here, each with its own 404: the tournament, the player in it
// (25008) and the game (25010). The status does not tell which lookup failed.
inline constexpr ErrorRow TournamentNotFound{25001, 404, "Tournament not found"};
inline constexpr ErrorRow TournamentNotAvailable{25002, 400, "Tournament not available"};
inline constexpr ErrorRow InvalidTournament{25003, 400, "Invalid tournament"};
inline constexpr ErrorRow NotTournamentGame{25004, 400, "Not tournament game"};
// The price that the caller expected is not the one that applies, so what it shows the player
// needs to be refreshed before another try. RankedPlay has a row of the same name at 54002.
inline constexpr ErrorRow ExpectedPriceMismatch{25005, 400, "Expected price mismatch"};
inline constexpr ErrorRow ExceededEntryLimit{25006, 400, "Exceeded entry limit"};
inline constexpr ErrorRow PastCutoff{25007, 400, "Past cutoff"};
inline constexpr ErrorRow TournamentPlayerNotFound{25008, 404, "Tournament player not found"};
inline constexpr ErrorRow TournamentGameNotPlayable{25009, 409, "Tournament game not playable"};
inline constexpr ErrorRow TournamentGameNotFound{25010, 404, "Tournament game not found"};
inline constexpr ErrorRow TournamentsNotSupported{25011, 400, "Tournaments not supported"};
inline constexpr ErrorRow InvalidEntryCommodity{25012, 400, "Invalid entry commodity"};
// 25013 and 25014 are the upper and lower bounds on the number of tags, while 25015 is about the
// tags themselves. The bounds are not in the texts, so a client cannot learn from them how many
// tags would do.
inline constexpr ErrorRow TooManyTags{25013, 400, "Too many tags"};
inline constexpr ErrorRow TooFewTags{25014, 400, "Too few tags"};
inline constexpr ErrorRow IllegalTags{25015, 400, "Illegal tags"};
// A missing rank config is a 500, but a missing tiered score config, 25018, is a 400. Code that
// looks for gaps in the set-up has to go by the codes.
inline constexpr ErrorRow NoLeaderboardRankConfig{25016, 500, "No leaderboard rank config"};
inline constexpr ErrorRow DidNotPayAnte{25017, 400, "Did not pay ante"};
inline constexpr ErrorRow NoTieredScoreConfig{25018, 400, "No tiered score config"};
inline constexpr ErrorRow UnableToRetrieveStandings{25019, 400, "Unable to retrieve standings"};
// 501 is HTTP's Not Implemented. GameModes::NotSupported, 92001, is the other row with this
// status. In both the thing asked for is not on offer, so the same request will not succeed later
// by itself.
inline constexpr ErrorRow InvalidShowOperation{25020, 501, "Invalid show operation"};
}

namespace Kindrel::Errors::Achievements {
inline constexpr ErrorRow NoProgressSupplied{26001, 400, "No progress supplied"};
inline constexpr ErrorRow InvalidAchievement{26002, 400, "Invalid achievement"};
inline constexpr ErrorRow AchievementDoesNotHavePrice{26003, 400, "Achievement does not have price"};
inline constexpr ErrorRow AchievementAlreadyComplete{26004, 400, "Achievement already complete"};
// Paying for an achievement can fail at two points: it has no price at all, 26003, or it has one
// and the cost cannot be debited, which is this row.
inline constexpr ErrorRow UnableToDebitCost{26005, 400, "Unable to debit cost"};
inline constexpr ErrorRow DailyAchievementNotActiveToday{26006, 400, "Daily achievement not active today"};
}

namespace Kindrel::Errors::Bots {
// A bot request depends on its start context: without the right one this row applies. Phantom sets
// a similar rule for games at 34000. LexaroErrors::Bots is another namespace, with codes from
// -29000 down.
inline constexpr ErrorRow BotRequestMustHaveBotRequestStartContext{
    27002, 400, "Bot request must have bot request start context"};
inline constexpr ErrorRow BotsAreDisabledForGame{27003, 400, "Bots are disabled for game"};
}

namespace Kindrel::Errors::ExternalAnalytics {
// 16000 to 16002 overlap with AdOps; from 16004 on the codes belong to this namespace, and 16003
// belongs to AdOps. A new analytics row therefore goes after 16009 to keep its code distinct.
inline constexpr ErrorRow BundleNotSupported{16000, 400, "Bundle not supported"};
inline constexpr ErrorRow BadResponse{16001, 400, "Bad response"};
inline constexpr ErrorRow AnalyticsNotEnabled{16002, 400, "Analytics not enabled"};
inline constexpr ErrorRow InvalidAnalyticsConfig{16004, 400, "Invalid analytics config"};
inline constexpr ErrorRow InvalidHasOffersAnalyticsConfig{16005, 400, "Invalid HasOffers analytics config"};
inline constexpr ErrorRow AnalyticEventNotSupported{16006, 400, "Analytic event not supported"};
inline constexpr ErrorRow AnalyticEventCountNotTriggered{16007, 400, "Analytic event count not triggered"};
inline constexpr ErrorRow InvalidEventMessage{16008, 400, "Invalid event message"};
inline constexpr ErrorRow InvalidUserId{16009, 400, "Invalid user id"};
}

namespace Kindrel::Errors::Questions {
inline constexpr ErrorRow InvalidUgcQuestionData{29000, 400, "Invalid UGC question data"};
}

namespace Kindrel::Errors::CMS {
// Content that is not found answers 400 here, as the whole of CMS does, so a missing item cannot
// be recognised by a 404. Support::NoContentFound, 33000, is the same in this respect.
inline constexpr ErrorRow ContentNotFound{30000, 400, "Content not found"};
inline constexpr ErrorRow InvalidGameSelection{30001, 400, "Invalid game selection"};
inline constexpr ErrorRow InvalidChannelSelection{30002, 400, "Invalid channel selection"};
inline constexpr ErrorRow InvalidCopyAllBadParam{30003, 400, "Invalid copy all bad param"};
inline constexpr ErrorRow IncompleteChannelSearchParams{30004, 400, "Incomplete channel search params"};
inline constexpr ErrorRow UnableToRenderMessage{30005, 400, "Unable to render message"};
inline constexpr ErrorRow ChannelAlreadyExists{30006, 400, "Channel already exists"};
inline constexpr ErrorRow ChannelVariablesNotValid{30007, 400, "Channel variables not valid"};
inline constexpr ErrorRow ChannelNotValid{30008, 400, "Channel not valid"};
inline constexpr ErrorRow ContentMessageIsEmpty{30009, 400, "Content message is empty"};
inline constexpr ErrorRow ContentMessageHasInvalidCharacter{
    30010, 400, "Content message has invalid character"};
inline constexpr ErrorRow ContentVariantNameIsEmpty{30010, 400, "Content variant name is empty"};
inline constexpr ErrorRow ContentVariantNameHasInvalidCharacter{
    30011, 400, "Content variant name has invalid character"};
inline constexpr ErrorRow UnableToSaveContent{30012, 400, "Unable to save content"};
inline constexpr ErrorRow ContentMessageHasInvalidTemplateVariables{
    30013, 400, "Content message has invalid template variables"};
}

namespace Kindrel::Errors::Device {
// The three rows differ in what was being deleted: the geo, the device, or both together. The text
// of 31003 does not say which of the two parts failed, so look at both after it.
inline constexpr ErrorRow ErrorDeletingDeviceGeo{31001, 400, "Error deleting device geo"};
inline constexpr ErrorRow ErrorDeletingDevice{31002, 400, "Error deleting device"};
inline constexpr ErrorRow ErrorDeletingDeviceAndGeos{31003, 400, "Error deleting device and geos"};
}

namespace Kindrel::Errors::SinglePlayer {
inline constexpr ErrorRow UnableToCreateMap{32000, 400, "Unable to create map"};
inline constexpr ErrorRow UnableToCreateLevel{32001, 400, "Unable to create level"};
inline constexpr ErrorRow UnableToQuery{32002, 400, "Unable to query"};
inline constexpr ErrorRow MapDoesNotExist{32003, 400, "Map does not exist"};
// A map or level that does not exist, 32003 and 32004, answers 400. Further down LevelNotFound,
// 32101, answers 404 for much the same condition, so a handler for missing levels has to know both
// codes.
inline constexpr ErrorRow LevelDoesNotExist{32004, 400, "Level does not exist"};
inline constexpr ErrorRow UnableToCreateUnlockReq{32005, 400, "Unable to create unlock req"};
inline constexpr ErrorRow UnableToCreateMapAward{32006, 400, "Unable to create map award"};
inline constexpr ErrorRow UnableToCreateLevelEntryCost{32007, 400, "Unable to create level entry cost"};
inline constexpr ErrorRow UnableToCreateLevelAward{32008, 400, "Unable to create level award"};
inline constexpr ErrorRow CannotInsertTypeOfAwardTableBase{
    32009, 400, "Cannot insert type of award table base"};
inline constexpr ErrorRow UnableToCreateEntryCost{32010, 400, "Unable to create entry cost"};
// Says that validation failed but not which rule was broken. ReleaseManagement has a row with the
// same name, text and status at 43006, so quote the code when tracing a message.
inline constexpr ErrorRow ValidationFailed{32011, 400, "Validation failed"};
inline constexpr ErrorRow ParentMapDoesNotExist{32012, 400, "Parent map does not exist"};
inline constexpr ErrorRow ToCompleteMapDoesNotExist{32013, 400, "To complete map does not exist"};
inline constexpr ErrorRow ToCompleteLevelDoesNotExist{32013, 400, "To complete level does not exist"};
inline constexpr ErrorRow UnableToCreateCommodityForMap{32015, 400, "Unable to create commodity for map"};
inline constexpr ErrorRow EntryCostDoesNotExist{32016, 400, "Entry cost does not exist"};
inline constexpr ErrorRow UnableToDeleteEntryCost{32017, 400, "Unable to delete entry cost"};
inline constexpr ErrorRow AwardDoesNotExist{32018, 400, "Award does not exist"};
inline constexpr ErrorRow UnableToDeleteAward{32019, 400, "Unable to delete award"};
inline constexpr ErrorRow UnlockRequirementeDoesNotExist{32020, 400, "Unlock requirement does not exist"};
inline constexpr ErrorRow UnableToDeleteUnlockRequirement{32021, 400, "Unable to delete unlock requirement"};
inline constexpr ErrorRow CannotInsertTypeOfUnlockRequirementTable{
    32022, 400, "Cannot insert type of unlock requirement table"};
inline constexpr ErrorRow UnlockCommodityDoesNotExist{32023, 400, "Unlock commodity does not exist"};
inline constexpr ErrorRow UnlockRequirementOptionalTypeMismatch{
    32024, 400, "Unlock requirement optional type mismatch"};
inline constexpr ErrorRow EntryCostCommodityDoesNotExist{32025, 400, "Entry cost commodity does not exist"};
inline constexpr ErrorRow AwardCommodityDoesNotExist{32026, 400, "Award commodity does not exist"};
// A pay requirement for an unlock is not to be added when there is one already, so code that
// changes the price has to update or remove the existing requirement and not add another.
inline constexpr ErrorRow UnlockRequirementTypePayAlreadyExists{
    32027, 400, "Unlock requirement type pay already exists"};
inline constexpr ErrorRow ReleaseRequired{32028, 400, "Release required"};
// The one 404 in SinglePlayer. LevelNotFound is also a name in Progression (81005, status 400) and
// in PlayerXp (94003, status 404), so the name alone fixes neither the code nor the status.
inline constexpr ErrorRow LevelNotFound{32101, 404, "Level not found"};
inline constexpr ErrorRow InvalidTransition{32102, 400, "Invalid transition"};
// 32103 and 32104 are two separate hurdles: an entry cost has to be chosen, and the player has to
// own the fee. A player with plenty of currency who has chosen nothing still gets this row.
inline constexpr ErrorRow YouMustChooseAnEntryCost{32103, 400, "You must choose an entry cost"};
inline constexpr ErrorRow YouDoNotHaveTheEntryFee{32104, 400, "You do not have the entry fee"};
inline constexpr ErrorRow UnlockExpressionInvalidUnlocks{32105, 400, "Unlock expression invalid unlocks"};
}

namespace Kindrel::Errors::Support {
inline constexpr ErrorRow NoContentFound{33000, 400, "No content found"};
// Content that has children cannot be deleted, so a tree has to be taken down from the leaves up:
// with a parent and two children, both children go first and the parent last.
inline constexpr ErrorRow CannotDeleteContentHasChildren{33001, 400, "Cannot delete content has children"};
}

namespace Kindrel::Errors::Phantom {
inline constexpr ErrorRow GamesMustStartWithPhantomContext{
    34000, 400, "Games must start with phantom context"};
}

namespace Kindrel::Errors::Portal {
inline constexpr ErrorRow UserAccountDoesNotExist{35000, 400, "User account does not exist"};
inline constexpr ErrorRow EmailCodeIsNotValid{35001, 400, "Email code is not valid"};
inline constexpr ErrorRow IncorrectUserAccount{35002, 400, "Incorrect user account"};
inline constexpr ErrorRow UserAlreadyExistsWithEmail{35003, 400, "User already exists with email"};
inline constexpr ErrorRow EmailMustBeValid{35004, 400, "Email must be valid"};
inline constexpr ErrorRow IncorrectCredentials{35005, 400, "Incorrect credentials"};
inline constexpr ErrorRow InvalidPermissionForAction{35006, 400, "Invalid permission for action"};
inline constexpr ErrorRow AppDoesNotExist{35007, 400, "App does not exist"};
inline constexpr ErrorRow UserAccountIsNotActive{35008, 400, "User account is not active"};
// This row is a 400 and SdkConfigNotFound just below is a 404, while their texts say nearly the
// same. Pick the one whose code the caller tests for.
inline constexpr ErrorRow SdkConfigDoesNotExist{35009, 400, "SDK config does not exist"};
inline constexpr ErrorRow SdkConfigNotFound{35010, 404, "SDK config not found"};
inline constexpr ErrorRow WorldSaveValidationFailed{35011, 400, "World save validation failed"};
// 35012 to 35015 split the ways in which an unlock requirement can be refused: nested parentheses,
// a bad argument, a mismatched operator and malformed parentheses. Nesting has a code apart from
// malformed ones, so an expression such as ((a)), whose parentheses balance, falls under this row.
inline constexpr ErrorRow UnlockReqNestedParens{35012, 400, "Unlock req nested parens"};
inline constexpr ErrorRow UnlockReqInvalidArgument{35013, 400, "Unlock req invalid argument"};
inline constexpr ErrorRow UnlockReqMismatchedOperator{35014, 400, "Unlock req mismatched operator"};
inline constexpr ErrorRow UnlockReqMalformedParens{35015, 400, "Unlock req malformed parens"};
inline constexpr ErrorRow UnlockReqMalformedExpression{35016, 400, "Unlock req malformed expression"};
inline constexpr ErrorRow BatchUnlockReqsUpdateFailed{35016, 400, "Batch unlock reqs update failed"};
inline constexpr ErrorRow BatchUnlockReqsAddFailed{35017, 400, "Batch unlock reqs add failed"};
// This rule on the e-mail domain holds outside production, so the same address can pass in
// production and be refused in a test environment.
inline constexpr ErrorRow EmailDomainNotValidOnNonProduction{
    35018, 400, "Email domain not valid on non production"};
}

namespace Kindrel::Errors::FacebookChatService {
// 36001 to 36003 concern what the user has, 36004 what the application has, and 36005 and 36006
// the chat itself. Going through them in that order narrows down why chat does not work for a
// user.
inline constexpr ErrorRow UserDoesNotHaveGame{36001, 400, "User does not have game"};
inline constexpr ErrorRow UserDoesNotHaveFbat{36002, 400, "User does not have FBAT"};
inline constexpr ErrorRow UserDoesNotHaveXmppPermission{36003, 400, "User does not have XMPP permission"};
inline constexpr ErrorRow ApplicationDoesNotHaveConfig{36004, 400, "Application does not have config"};
inline constexpr ErrorRow UnableToLoginToChat{36005, 400, "Unable to login to chat"};
inline constexpr ErrorRow UnableToGetFriends{36006, 400, "Unable to get friends"};
}

namespace Kindrel::Errors::BlobService {
inline constexpr ErrorRow BlobPutRequiresBody{38001, 400, "Blob put requires body"};
}

namespace Kindrel::Errors::PhoneNumberService {
inline constexpr ErrorRow InvalidPhoneNumber{39001, 400, "Invalid phone number"};
}

namespace Kindrel::Errors::DataCapture {
inline constexpr ErrorRow InvalidTransactionId{40001, 400, "Invalid transaction id"};
inline constexpr ErrorRow TransactionDoesNotBelongToUser{40002, 400, "Transaction does not belong to user"};
inline constexpr ErrorRow InvalidDataCaptureType{40003, 400, "Invalid data capture type"};
// A transaction stops taking data once it is done, so data that arrives late is refused. 40002 is
// a different refusal: the transaction may still be open, but it belongs to another user.
inline constexpr ErrorRow TransactionIsDoneCapturingData{40004, 400, "Transaction is done capturing data"};
}

namespace Kindrel::Errors::FacebookRequests {
inline constexpr ErrorRow RequestNotFound{41001, 400, "Request not found"};
// Two limits hold back acceptance. This one is per friend, over a cooldown period; 41003 counts
// acceptances over the last day. A request from a friend not seen before clears the first and can
// still run into the second.
inline constexpr ErrorRow CannotAcceptRequestBecauseYouHaveAlreadyAcceptedARequestFromThisFriendInTheCooldownPeriod{
    41002, 400,
    "Cannot accept request because you have already accepted a request from this friend in the cooldown period"};
inline constexpr ErrorRow AcceptedTooManyInTheLastDay{41003, 400, "Accepted too many in the last day"};
// The update names the status that it expects to replace, and this row says that another one was
// found. Read the present status again before a second try, since the same expectation would fail
// in the same way.
inline constexpr ErrorRow CannotUpdateStatusBecauseExpectedStatusWasNotThere{
    41004, 400, "Cannot update status because expected status was not there"};
inline constexpr ErrorRow CannotAcceptInactiveRequest{41005, 400, "Cannot accept inactive request"};
}

namespace Kindrel::Errors::SocialAid {
inline constexpr ErrorRow UserMustHaveFacebookAccount{42001, 400, "User must have Facebook account"};
inline constexpr ErrorRow InvalidFacebookRequestType{42002, 400, "Invalid Facebook request type"};
inline constexpr ErrorRow SocialAidCommodityAlreadyExists{42003, 400, "Social aid commodity already exists"};
inline constexpr ErrorRow NoSocialAidAvailable{42004, 400, "No social aid available"};
}

namespace Kindrel::Errors::ReleaseManagement {
inline constexpr ErrorRow ReleasePackageNotFound{43001, 400, "Release package not found"};
inline constexpr ErrorRow AlreadyReleased{43002, 400, "Already released"};
// 43003 and 43005 differ in the role of the user who is missing: here the one who created the
// package, there the one who released it.
inline constexpr ErrorRow NoUserCreatedBy{43003, 400, "No user created by"};
inline constexpr ErrorRow InvalidName{43004, 400, "Invalid name"};
inline constexpr ErrorRow NoUserReleasedBy{43005, 400, "No user released by"};
inline constexpr ErrorRow ValidationFailed{43006, 400, "Validation failed"};
inline constexpr ErrorRow NotReleased{43007, 400, "Not released"};
inline constexpr ErrorRow CannotRemoveFromReleasedReleasePackage{
    43008, 400, "Cannot remove from released release package"};
inline constexpr ErrorRow CannotAddToReleasedReleasePackage{
    43009, 400, "Cannot add to released release package"};
}

namespace Kindrel::Errors::RetentionBonus {
inline constexpr ErrorRow NoRetentionBonusSchedule{44001, 404, "No retention bonus schedule"};
inline constexpr ErrorRow RetentionBonusAlreadyClaimed{44002, 400, "Retention bonus already claimed"};
inline constexpr ErrorRow BonusCreditTransactionFailed{44003, 400, "Bonus credit transaction failed"};
inline constexpr ErrorRow TemplateUpdateFailed{44004, 400, "Template update failed"};
}

namespace Kindrel::Errors::Vanity {
inline constexpr ErrorRow CannotEquipItemOwnership{50001, 400, "Cannot equip item ownership"};
// Failing to equip an item is a 500, while failing to remove one, 50003, is a 400. The two halves
// of one feature thus fall into different status classes, which matters to code that repeats calls
// on a 5xx.
inline constexpr ErrorRow EquipItemFailed{50002, 500, "Equip item failed"};
inline constexpr ErrorRow RemoveEquippedItemFailed{50003, 400, "Remove equipped item failed"};
inline constexpr ErrorRow InvalidVanityItem{50004, 400, "Invalid vanity item"};
inline constexpr ErrorRow VanityRollixKeyNotFound{50005, 404, "Vanity Rollix key not found"};
}

namespace Kindrel::Errors::MatchMaking {
inline constexpr ErrorRow UserAlreadyInQueue{51001, 400, "User already in queue"};
// An unsuccessful search is a 400 here and not a 404, so a client that reads 404 as an empty
// result has to check for this code as well.
inline constexpr ErrorRow NoMatchFound{51002, 400, "No match found"};
}

namespace Kindrel::Errors::MasterShowdown {
// Three rows report that something has expired: the challenge (52001) and the resurrect (52005)
// with 409, and the tower (52006) with 400. A handler that groups them must go by the codes.
inline constexpr ErrorRow ChallengeExpired{52001, 409, "Challenge expired"};
inline constexpr ErrorRow ChallengeNotYetAvailable{52002, 409, "Challenge not yet available"};
inline constexpr ErrorRow RewindNotAllowed{52003, 409, "Rewind not allowed"};
inline constexpr ErrorRow ResurrectNotAllowed{52004, 409, "Resurrect not allowed"};
inline constexpr ErrorRow ResurrectExpired{52005, 409, "Resurrect expired"};
inline constexpr ErrorRow TowerExpired{52006, 400, "Tower expired"};
inline constexpr ErrorRow PayAheadNotAllowed{52007, 409, "Pay ahead not allowed"};
inline constexpr ErrorRow AutoPlayNotAllowed{52008, 409, "Auto play not allowed"};
}

namespace Kindrel::Errors::SitAndGo {
inline constexpr ErrorRow TierNotFound{53001, 404, "Tier not found"};
inline constexpr ErrorRow PlayerNotFound{53002, 404, "Player not found"};
// A full room and a room closed to entries, 53005, both keep the player out with a 409, yet they
// are different conditions: a room can be closed while it still has places.
inline constexpr ErrorRow RoomFull{53003, 409, "Room full"};
inline constexpr ErrorRow RoomRetryNotAllowed{53004, 409, "Room retry not allowed"};
inline constexpr ErrorRow RoomClosedToEntries{53005, 409, "Room closed to entries"};
inline constexpr ErrorRow TierNotActive{53006, 409, "Tier not active"};
// A retry presupposes an earlier entry, and a player who has not entered gets this row. 53004 is
// the refusal of a retry for the room as such.
inline constexpr ErrorRow RetryNotAvailablePlayerNotEntered{
    53007, 409, "Retry not available player not entered"};
inline constexpr ErrorRow PastMaxUpcomingSchedule{53008, 400, "Past max upcoming schedule"};
}

namespace Kindrel::Errors::RankedPlay {
inline constexpr ErrorRow NoActiveSeason{54001, 404, "No active season"};
inline constexpr ErrorRow ExpectedPriceMismatch{54002, 400, "Expected price mismatch"};
inline constexpr ErrorRow InvalidTierConfiguration{54003, 400, "Invalid tier configuration"};
inline constexpr ErrorRow NoFreeAnte{54004, 400, "No free ante"};
inline constexpr ErrorRow OpenGamesExceeded{54005, 400, "Open games exceeded"};
// 54006 to 54008 are 409s. Between the moment a game is shown and the moment a player joins it, it
// can be matched or run out of slots, so a list of open games is a hint and not a promise.
inline constexpr ErrorRow GameIsAlreadyMatched{54006, 409, "Game is already matched"};
inline constexpr ErrorRow UserAlreadyInGame{54007, 409, "User already in game"};
inline constexpr ErrorRow NotEnoughSlotsAvailable{54008, 409, "Not enough slots available"};
}

namespace Kindrel::Errors::PvPWagering {
inline constexpr ErrorRow WageringTierNotFound{54100, 404, "Wagering tier not found"};
// The wager that the caller expected is not the one that applies, which is treated as a conflict,
// 409. The nearest Lexaro row is IncorrectWagerRequested in Duels, -30000, which is a 400.
inline constexpr ErrorRow ExpectedWagerMismatch{54101, 409, "Expected wager mismatch"};
inline constexpr ErrorRow SpecifiedOpponentNotFound{54102, 404, "Specified opponent not found"};
inline constexpr ErrorRow NoFreeEntryAvailable{54103, 400, "No free entry available"};
inline constexpr ErrorRow FeatureDisabled{54104, 403, "Feature disabled"};
inline constexpr ErrorRow SpecifiedOpponentNotAcceptingPvPWageringInvites{
    54105, 403, "Specified opponent not accepting PvP wagering invites"};
// A free entry can be refused because of the opponent, here, or because of a higher tier, 54107.
// Having none to use is 54103, with status 400 where these two have 403.
inline constexpr ErrorRow FreeEntryCannotBeUsedAgainstOpponent{
    54106, 403, "Free entry cannot be used against opponent"};
inline constexpr ErrorRow FreeEntryCannotBeUsedForHigherTier{
    54107, 403, "Free entry cannot be used for higher tier"};
inline constexpr ErrorRow MaxInvitesPerDayExceeded{54108, 403, "Max invites per day exceeded"};
inline constexpr ErrorRow CannotAcceptNonPvPWageringGame{54109, 403, "Cannot accept non PvP wagering game"};
inline constexpr ErrorRow GameAlreadyAccepted{54110, 403, "Game already accepted"};
inline constexpr ErrorRow CannotAcceptGame{54111, 403, "Cannot accept game"};
inline constexpr ErrorRow UnusualActivityDetected{54112, 403, "Unusual activity detected"};
inline constexpr ErrorRow BannedPlayer{54113, 403, "Banned player"};
inline constexpr ErrorRow CheaterPlayer{54114, 403, "Cheater player"};
// From here rows mirror the player's own side: 54115 to 54118 correspond to 54104, 54112, 54113
// and 54114, in that order. The code thus tells whose account stopped the wager; a new check on
// the player that also applies to the opponent needs a row for each.
inline constexpr ErrorRow OpponentFeatureDisabled{54115, 403, "Opponent feature disabled"};
inline constexpr ErrorRow OpponentUnusualActivityDetected{54116, 403, "Opponent unusual activity detected"};
inline constexpr ErrorRow OpponentBanned{54117, 403, "Opponent banned"};
inline constexpr ErrorRow OpponentCheater{54118, 403, "Opponent cheater"};
inline constexpr ErrorRow LiveOpsTierComplete{54119, 403, "Live ops tier complete"};
inline constexpr ErrorRow TierNotAvailableToBothPlayers{54120, 403, "Tier not available to both players"};
// The tier rows are paired in the same manner, though their numbers are not in step: level lock is
// 54121 and 54122, a completed live ops tier 54119 and 54123, one in progress 54125 and 54126. In
// each pair the second is the opponent's.
inline constexpr ErrorRow TierLevelLocked{54121, 403, "Tier level locked"};
inline constexpr ErrorRow OpponentTierLevelLocked{54122, 403, "Opponent tier level locked"};
inline constexpr ErrorRow OpponentLiveOpsTierComplete{54123, 403, "Opponent live ops tier complete"};
inline constexpr ErrorRow TierHasExpired{54124, 403, "Tier has expired"};
inline constexpr ErrorRow LiveOpsTierInProgress{54125, 403, "Live ops tier in progress"};
inline constexpr ErrorRow OpponentLiveOpsTierInProgress{54126, 403, "Opponent live ops tier in progress"};
}

namespace Kindrel::Errors::DoOvers {
// The limits for a game and for a turn are separate codes, 55001 and 55002. A message to the
// player can thus say whether the next turn might still allow what this one does not.
inline constexpr ErrorRow GameLimitReached{55001, 400, "Game limit reached"};
inline constexpr ErrorRow TurnLimitReached{55002, 400, "Turn limit reached"};
inline constexpr ErrorRow GameNotEligible{55003, 400, "Game not eligible"};
inline constexpr ErrorRow CostNotConfigured{55004, 400, "Cost not configured"};
}

namespace Kindrel::Errors::Store {
inline constexpr ErrorRow NoMatchingStore{57001, 404, "No matching store"};
inline constexpr ErrorRow PricePointNotFound{57002, 404, "Price point not found"};
inline constexpr ErrorRow PricePointSkuNotFound{57003, 404, "Price point SKU not found"};
inline constexpr ErrorRow StoreFrontNotFound{57004, 404, "Store front not found"};
inline constexpr ErrorRow StoreNotSupported{57006, 403, "Store not supported"};
inline constexpr ErrorRow ConsumableItemCanNotRestored{57008, 403, "Consumable item can not restored"};
// The one 500 in Store: the duplicate lies in the price point SKU records themselves, so it is the
// data that must be put right and not the request.
inline constexpr ErrorRow DuplicateSkuInPricePointSkuRecords{
    57009, 500, "Duplicate SKU in price point SKU records"};
// The environment decides here: a debug purchase that is refused in production may be accepted
// elsewhere. DebugTime has a similar limit, 98001, which allows its operation in dev alone.
inline constexpr ErrorRow NoDebugPurchaseInProduction{57010, 403, "No debug purchase in production"};
inline constexpr ErrorRow InvalidPurchaseSku{57011, 403, "Invalid purchase SKU"};
inline constexpr ErrorRow BulkPurchaseUnavailable{57013, 400, "Bulk purchase unavailable"};
inline constexpr ErrorRow PrerequisitesNotMet{57014, 400, "Prerequisites not met"};
inline constexpr ErrorRow ExpirationAlreadySet{57015, 400, "Expiration already set"};
inline constexpr ErrorRow CannotTriggerListing{57016, 400, "Cannot trigger listing"};
inline constexpr ErrorRow ListingExpired{57017, 400, "Listing expired"};
// {0} is the name of the price point. Code and status equal those of PricePointNotFound above,
// 57002 and 404, so code that checks for a missing price point needs no second branch; this row
// adds the name to the text.
inline constexpr ErrorRow CreatePricePointNotFound{
    57002, 404, "The referenced PricePointName {0} does not exist"};
// {0} is the price point SKU, {1} the store and {2} the bundle. The match is on all three
// together, so a SKU that exists for one store still leads here when asked for with another. Code
// and status are those of PricePointSkuNotFound.
inline constexpr ErrorRow CreatePricePointSkuNotFound{
    57003, 404, "No matching PricePointSku {0} for store {1} and bundle {2}"};
}

namespace Kindrel::Errors::Security {
inline constexpr ErrorRow ReplayRequest{58001, 400, "Replay request"};
}

namespace Kindrel::Errors::GameConfiguration {
// Both rows in this pair are 404s, so the code is what shows whether it was the default
// configuration that was missing or, with 59002, a game configuration.
inline constexpr ErrorRow DefaultGameConfigurationNotFound{
    59001, 404, "Default game configuration not found"};
inline constexpr ErrorRow GameConfigurationNotFound{59002, 404, "Game configuration not found"};
inline constexpr ErrorRow ValueCannotBeAddedToSealedKey{59003, 400, "Value cannot be added to sealed key"};
// 59004 and 59005 are opposites: a user dependent key was required and not given, or was used
// where it should not be. Both are 500s, which puts the choice of key down to the server and not
// to the player's request.
inline constexpr ErrorRow UserDependentKeyRequired{59004, 500, "User dependent key required"};
inline constexpr ErrorRow UserDependentKeyShouldNotUsed{59005, 500, "User dependent key should not used"};
// A key that still has a value is not to be deleted, so the value has to go before the key.
inline constexpr ErrorRow KeyWithValueShouldNotDelete{59006, 500, "Key with value should not delete"};
}

namespace Kindrel::Errors::Scratchers {
inline constexpr ErrorRow NoMatchingCommodityPrice{60001, 404, "No matching commodity price"};
}

namespace Kindrel::Errors::Blocklist {
inline constexpr ErrorRow CannotUnblockSelf{61002, 400, "Cannot unblock self"};
}

namespace Kindrel::Errors::BossChallenge {
inline constexpr ErrorRow BossChallengeNotFound{70001, 404, "Boss challenge not found"};
inline constexpr ErrorRow BossChallengeNotAvailable{70002, 400, "Boss challenge not available"};
inline constexpr ErrorRow BossChallengeGameAlreadyActive{70003, 400, "Boss challenge game already active"};
}

namespace Kindrel::Errors::TreeClimb {
inline constexpr ErrorRow TreeNotFound{72001, 404, "Tree not found"};
inline constexpr ErrorRow RewardExpired{72003, 400, "Reward expired"};
inline constexpr ErrorRow RewardAlreadyClaimed{72004, 400, "Reward already claimed"};
inline constexpr ErrorRow TreeClimbNotSupported{72006, 403, "Tree climb not supported"};
inline constexpr ErrorRow PayAheadNotAvailable{72008, 400, "Pay ahead not available"};
inline constexpr ErrorRow AlreadyCompleted{72009, 400, "Already completed"};
// A null key is a bad request, whereas a key that is given but matches no tree is 72001 with 404.
// The variant has a null row of its own, 72012.
inline constexpr ErrorRow NullTreeKey{72011, 400, "Null tree key"};
inline constexpr ErrorRow NullTreeVariant{72012, 400, "Null tree variant"};
}

namespace Kindrel::Errors::Maze {
// Three rows are easily mixed up: the maze does not exist (73001), the user has no such maze
// (73003), and no maze is active (73006). The first two are 404s and the last a 400.
inline constexpr ErrorRow MazeNotFound{73001, 404, "Maze not found"};
inline constexpr ErrorRow MazeRewardNotFound{73002, 404, "Maze reward not found"};
inline constexpr ErrorRow UserMazeNotFound{73003, 404, "User maze not found"};
inline constexpr ErrorRow InvalidCoordinates{73004, 400, "Invalid coordinates"};
inline constexpr ErrorRow InsufficientMazeCurrency{73005, 400, "Insufficient maze currency"};
inline constexpr ErrorRow NoActiveMaze{73006, 400, "No active maze"};
inline constexpr ErrorRow InvalidMazeCommodity{73007, 400, "Invalid maze commodity"};
inline constexpr ErrorRow MazeExpired{73008, 400, "Maze expired"};
// The one 409 in Maze. A cell is explored once, so repeating a call whose reply was lost can end
// here although the first attempt worked.
inline constexpr ErrorRow CellAlreadyExplored{73009, 409, "Cell already explored"};
}

namespace Kindrel::Errors::Clubs {
inline constexpr ErrorRow MaximumCoLeadersReached{74001, 400, "Maximum co leaders reached"};
inline constexpr ErrorRow NotAClubMember{74002, 400, "Not a club member"};
inline constexpr ErrorRow InvalidClubName{74003, 400, "Invalid club name"};
// Close in name and text to UserIsClubMember, 74008, but with a code of its own. A handler for
// users who are already in a club has to check both.
inline constexpr ErrorRow UserIsAClubMember{74004, 400, "User is a club member"};
// 401 is HTTP's Unauthorized, and this is the one row in the Kindrel namespaces that carries it; a
// lack of permission is a 403 in General, with -21. A client that answers every 401 by logging in
// again would do so for this club error too.
inline constexpr ErrorRow UserNotAuthorized{74005, 401, "User not authorized"};
inline constexpr ErrorRow ClubIsFull{74006, 400, "Club is full"};
inline constexpr ErrorRow UserHasPendingJoin{74007, 400, "User has pending join"};
inline constexpr ErrorRow UserIsClubMember{74008, 400, "User is club member"};
inline constexpr ErrorRow ClubHasPendingInvite{74009, 400, "Club has pending invite"};
inline constexpr ErrorRow NewLeaderNeeded{74010, 400, "New leader needed"};
inline constexpr ErrorRow LeaderShouldntBeInList{74011, 400, "Leader shouldnt be in list"};
// 74007 and 74009 refuse because a join or an invite is pending; 74012 and 74013 refuse because
// none is. A client whose list of pending entries is out of date can meet either side, so both
// call for a reload of that list.
inline constexpr ErrorRow UserHasNoPendingJoin{74012, 400, "User has no pending join"};
inline constexpr ErrorRow ClubHasNoPendingInvite{74013, 400, "Club has no pending invite"};
inline constexpr ErrorRow NotValidatedToJoin{74014, 400, "Not validated to join"};
inline constexpr ErrorRow InvalidClubDescription{74015, 400, "Invalid club description"};
// Deleting a club needs a confirmation along with the request. The row says that it was not
// provided, so asking the player again without sending the answer on leads back here.
inline constexpr ErrorRow ClubDeletionConfirmationNotProvided{
    74017, 400, "Club deletion confirmation not provided"};
inline constexpr ErrorRow InvalidAnnouncementMessage{74018, 400, "Invalid announcement message"};
inline constexpr ErrorRow NoBotsAvailableToJoinClub{74019, 400, "No bots available to join club"};
inline constexpr ErrorRow CannotAddUserToClub{74020, 400, "Cannot add user to club"};
inline constexpr ErrorRow UserNotInAnyClub{74021, 400, "User not in any club"};
inline constexpr ErrorRow UserAlreadyHasOpenChallenge{74023, 400, "User already has open challenge"};
inline constexpr ErrorRow OpenChallengeDoesNotExist{74024, 404, "Open challenge does not exist"};
inline constexpr ErrorRow ClubAlreadyExists{74025, 400, "Club already exists"};
// {0} is the role that the request was for and {1} the role that the promotion would give. The
// text prints {1} first: with A and B it reads "to B, but request was for A", so fill the values
// by number and not by reading order.
inline constexpr ErrorRow InvalidPromotion{
    74016, 400, "Attempting to promote club user to {1}, but request was for {0}"};
// {0} is the current role and {1} the role that the demotion would give. {0} does not mean the
// same as in InvalidPromotion, where it is the requested role, so the arguments of one row cannot
// be passed on to the other.
inline constexpr ErrorRow InvalidDemotion{
    74022, 400, "Attempting to demote club user to {1}, but current role is {0}"};
}

namespace Kindrel::Errors::Rivalries {
// None of the texts in Rivalries gives the value received or the range allowed, so the offending
// number has to be taken from the request itself.
inline constexpr ErrorRow InvalidTrackLength{75001, 400, "Invalid track length"};
inline constexpr ErrorRow InvalidTrackValue{75002, 400, "Invalid track value"};
inline constexpr ErrorRow InvalidTrackLevel{75003, 400, "Invalid track level"};
inline constexpr ErrorRow InvalidWins{75004, 400, "Invalid wins"};
inline constexpr ErrorRow InvalidWinStreak{75005, 400, "Invalid win streak"};
inline constexpr ErrorRow InvalidBadgeLevel{75006, 400, "Invalid badge level"};
}

namespace Kindrel::Errors::RollixMasterCollections {
inline constexpr ErrorRow AlbumIsLocked{76001, 400, "Album is locked"};
inline constexpr ErrorRow CompletionRewardNotFound{76005, 400, "Completion reward not found"};
inline constexpr ErrorRow CardBelongsToAnotherSet{76006, 400, "Card belongs to another set"};
// An album has to be free of cards before it can be locked. The opposite case, an operation
// refused because the album is locked, is 76001.
inline constexpr ErrorRow CannotLockAlbumWithCards{76007, 400, "Cannot lock album with cards"};
inline constexpr ErrorRow UserPointsCannotBeNull{76008, 400, "User points cannot be null"};
inline constexpr ErrorRow SetAlreadyContainsThisCard{76009, 400, "Set already contains this card"};
// A card and a set can disagree in three ways: the card belongs to another set (76006), it is in
// this set already (76009), or the configuration of the set does not list it, which is this row.
inline constexpr ErrorRow SetConfigurationDoesNotContainThisCard{
    76010, 400, "Set configuration does not contain this card"};
inline constexpr ErrorRow RewardsAlreadyClaimed{76011, 400, "Rewards already claimed"};
inline constexpr ErrorRow AlbumNotComplete{76012, 400, "Album not complete"};
inline constexpr ErrorRow SetNotComplete{76013, 400, "Set not complete"};
inline constexpr ErrorRow UnableToDeletePreviouslyPublishedCard{
    76014, 400, "Unable to delete previously published card"};
// {0} identifies the album. It is printed in square brackets, so an empty value still shows, as
// []. The three rows for a missing album, set and card, 76002 to 76004, carry 400 and not 404.
inline constexpr ErrorRow AlbumNotFound{76002, 400, "Album [{0}] does not exist"};
// {0} identifies the card set, not the album that it is part of.
inline constexpr ErrorRow CardSetNotFound{76003, 400, "Card set [{0}] does not exist"};
// {0} identifies the card. This row means that there is no such card; one that exists but is not
// configured for a set is 76010.
inline constexpr ErrorRow CardNotFound{76004, 400, "Card [{0}] does not exist"};
}

namespace Kindrel::Errors::Inbox {
// The complaint is that the rewards have not been claimed yet, the reverse of the already-claimed
// rows elsewhere. The operation expects a message whose rewards were taken before.
inline constexpr ErrorRow InboxMessageRewardsNotAlreadyClaimed{
    77003, 400, "Inbox message rewards not already claimed"};
inline constexpr ErrorRow InvalidResetStatusProvided{77004, 400, "Invalid reset status provided"};
}

namespace Kindrel::Errors::Gacha {
// 78002 and 78003 are 500s because the configuration of the gacha is what is invalid. The
// remaining rows of this namespace are 400s about the draw that was asked for or the state of the
// event.
inline constexpr ErrorRow InvalidPrizeConfiguration{78002, 500, "Gacha prize configuration is invalid"};
inline constexpr ErrorRow InvalidExchangeCostConfiguration{
    78003, 500, "Gacha exchange cost configuration is invalid"};
inline constexpr ErrorRow PrizeBoxAlreadyClaimed{78004, 400, "Prize box has already been claimed."};
inline constexpr ErrorRow EventNotActive{78007, 400, "The gacha event is not currently active."};
// This row limits one request, and 78009 limits the draws altogether. If 10 were allowed at once
// and 30 in all, a request for 11 would end here, and a fourth request for 10 would end at 78009.
inline constexpr ErrorRow TooManyDraws{78008, 400, "This gacha cannot be drawn that many times at once."};
inline constexpr ErrorRow DrawLimitExceeded{78009, 400, "You cannot draw from this gacha any more times."};
inline constexpr ErrorRow NotEnoughFreeDraws{78010, 400, "You do not have enough free draws available."};
inline constexpr ErrorRow FreeDrawTokensNotSupported{78011, 400, "This draw does not support tokens."};
inline constexpr ErrorRow CooldownActive{78012, 400, "Not possible to draw while cooldown is active."};
}

namespace Kindrel::Errors::DailyTeamGoal {
// The goal named by the caller is not the current one, as can happen when a client holds on to a
// goal after it has changed. Load the current goal before another try.
inline constexpr ErrorRow NotTheCurrentGoal{79001, 400, "Not the current goal"};
inline constexpr ErrorRow ChallengeNotFound{79002, 400, "Challenge not found"};
inline constexpr ErrorRow NotEnabledForUser{79003, 400, "Not enabled for user"};
}

namespace Kindrel::Errors::Halcyra {
inline constexpr ErrorRow SignatureMissing{80001, 400, "Signature missing"};
inline constexpr ErrorRow BadSignature{80002, 400, "Bad signature"};
// A 500, where the two signature rows above are 400s: without the public key a signature cannot be
// checked, so even a correct one fails, and the remedy lies in the server's set-up.
inline constexpr ErrorRow PublicKeyMissing{80003, 500, "Public key missing"};
}

namespace Kindrel::Errors::Progression {
inline constexpr ErrorRow NotEnoughPoints{81001, 400, "Not enough points"};
// Levels are taken one after the other: from level 3 the next is 4, and going straight to 5 ends
// here even with enough points for it. A lack of points is 81001.
inline constexpr ErrorRow MustLevelInSequence{81002, 400, "Must level in sequence"};
inline constexpr ErrorRow AlreadyClaimed{81003, 400, "Already claimed"};
inline constexpr ErrorRow AlreadyRolledOver{81004, 400, "Already rolled over"};
inline constexpr ErrorRow LevelNotFound{81005, 400, "Level not found"};
}

namespace Kindrel::Errors::Gifting {
inline constexpr ErrorRow GiftKeyNotFound{82001, 404, "Gift key not found"};
}

namespace Kindrel::Errors::Leagues {
inline constexpr ErrorRow NoActiveShard{83001, 400, "No active shard"};
// Here a rollover is still due and has to happen first. Progression has the opposite row,
// AlreadyRolledOver, 81004, for one that was done before.
inline constexpr ErrorRow NeedsRollover{83002, 400, "Needs rollover"};
}

namespace Kindrel::Errors::ClientActions {
// 409 puts the failure down to a conflict over the batch, so the same request may succeed later.
// 84002 is different: it lasts until the client's clock is put right. Only a clock that is ahead
// has a row here, not one that is behind.
inline constexpr ErrorRow CouldntAcquireBatch{84001, 409, "Couldnt acquire batch"};
inline constexpr ErrorRow ClientClockTooFarAhead{84002, 400, "Client clock too far ahead"};
}

namespace Kindrel::Errors::Roster {
inline constexpr ErrorRow InvalidItemType{85001, 400, "Invalid item type"};
inline constexpr ErrorRow ItemDoesNotExist{85002, 404, "Item does not exist"};
inline constexpr ErrorRow CannotChangeId{85003, 400, "Cannot change id"};
inline constexpr ErrorRow InvalidUniqueTypeChange{85004, 400, "Invalid unique type change"};
// The target item cannot be among the items that are consumed, so a list of items to use up has to
// leave it out. 85006 covers an entry in such a list that does not exist.
inline constexpr ErrorRow CannotConsumeTargetItem{85005, 400, "Cannot consume target item"};
inline constexpr ErrorRow CannotConsumeNonExistentItem{85006, 400, "Cannot consume non existent item"};
inline constexpr ErrorRow UniqueRostersOnly{85007, 400, "Unique rosters only"};
}

namespace Kindrel::Errors::Quests {
inline constexpr ErrorRow QuestNotFound{86001, 404, "Quest not found"};
inline constexpr ErrorRow ObjectiveNotFound{86002, 404, "Objective not found"};
inline constexpr ErrorRow TriggerNotFound{86003, 404, "Trigger not found"};
// Two different conditions can hold up a quest: its objectives are not complete, as here, or its
// triggers are not satisfied, 86005. Progress on one does nothing for the other.
inline constexpr ErrorRow IncompleteObjectives{86004, 400, "Incomplete objectives"};
inline constexpr ErrorRow TriggersNotSatisfied{86005, 400, "Triggers not satisfied"};
inline constexpr ErrorRow CannotLockVolatileRecurringTrigger{
    86006, 400, "Cannot lock volatile recurring trigger"};
inline constexpr ErrorRow QuestNotEnabled{86007, 400, "Quest not enabled"};
inline constexpr ErrorRow RepeatableQuestUncompletable{86008, 400, "Repeatable quest uncompletable"};
// 86009, 86010 and 86018 are the 409s in Quests: the quest or milestone is no longer, or not yet,
// in the state that the request needs. Reload the quest before trying again.
inline constexpr ErrorRow AlreadyComplete{86009, 409, "Already complete"};
inline constexpr ErrorRow QuestNotActive{86010, 409, "Quest not active"};
// Some refusals go by the kind of quest and not by its progress: recurring and assignable quests
// cannot be activated (86011 and 86012), and assignable ones cannot be locked (86014). No change
// in the player's state makes these go away.
inline constexpr ErrorRow CannotActivateRecurringQuests{86011, 400, "Cannot activate recurring quests"};
inline constexpr ErrorRow CannotActivateAssignableQuests{86012, 400, "Cannot activate assignable quests"};
inline constexpr ErrorRow QuestNotAssignable{86013, 400, "Quest not assignable"};
inline constexpr ErrorRow CannotLockAssignableQuests{86014, 400, "Cannot lock assignable quests"};
inline constexpr ErrorRow InvalidStateTransition{86015, 400, "Invalid state transition"};
inline constexpr ErrorRow MilestoneUnattained{86016, 400, "Milestone unattained"};
// Four rows cover a milestone claim: the milestone does not exist (86019), is not reached (86016),
// was claimed before (86018), or sits on a quest with passive objectives, which rules out the
// claim and is this row.
inline constexpr ErrorRow CannotClaimMilestoneOnQuestWithPassiveObjectives{
    86017, 400, "Cannot claim milestone on quest with passive objectives"};
inline constexpr ErrorRow MilestoneAlreadyClaimed{86018, 409, "Milestone already claimed"};
inline constexpr ErrorRow MilestoneNotFound{86019, 404, "Milestone not found"};
}

namespace Kindrel::Errors::Campaigns {
inline constexpr ErrorRow NodeNotFound{87001, 404, "Node not found"};
inline constexpr ErrorRow NodeInaccessible{87002, 400, "Node inaccessible"};
// 87003 and 87008 mark the two ends of the attempts: too few of them left, or already as many as
// there can be.
inline constexpr ErrorRow NotEnoughAttempts{87003, 400, "Not enough attempts"};
inline constexpr ErrorRow NodeNotStarted{87004, 400, "Node not started"};
inline constexpr ErrorRow NodeNotComplete{87005, 400, "Node not complete"};
inline constexpr ErrorRow AutoCompleteNotAllowed{87006, 400, "Auto complete not allowed"};
inline constexpr ErrorRow ResetNotAllowed{87007, 400, "Reset not allowed"};
inline constexpr ErrorRow AttemptsAlreadyFull{87008, 400, "Attempts already full"};
inline constexpr ErrorRow NotEnabled{87009, 400, "Not enabled"};
// Store has a row with the same name, text and status, 57014. Neither text says which prerequisite
// is missing, so the code shows the feature and the rest has to be looked up.
inline constexpr ErrorRow PrerequisitesNotMet{87010, 400, "Prerequisites not met"};
}

namespace Kindrel::Errors::BlobStore {
// Both rows of BlobStore are 403s. A correct signature does not help once the time of the request
// has run out, so after this row a fresh request is needed, not the same one again.
inline constexpr ErrorRow RequestTimeExpired{88000, 403, "Request time expired"};
inline constexpr ErrorRow InvalidSignature{88001, 403, "Invalid signature"};
}

namespace Kindrel::Errors::LiveTournament {
inline constexpr ErrorRow LiveTournamentNotFound{89000, 404, "Live tournament not found"};
inline constexpr ErrorRow LiveTournamentRoundNotFound{89001, 404, "Live tournament round not found"};
inline constexpr ErrorRow LiveTournamentMaxPlayersReached{89002, 403, "Live tournament max players reached"};
inline constexpr ErrorRow LiveTournamentAlreadyStarted{89003, 403, "Live tournament already started"};
inline constexpr ErrorRow LiveTournamentRoundInvalidStartTime{
    89004, 403, "Live tournament round invalid start time"};
inline constexpr ErrorRow LiveTournamentRoundConfigNotDynamic{
    89005, 403, "Live tournament round config not dynamic"};
inline constexpr ErrorRow PlayerNotInLiveTournament{89006, 403, "Player not in live tournament"};
// The operation needs a player who has been eliminated; one who is still in the tournament gets
// this row. 89008 is a separate refusal, of re-entry itself.
inline constexpr ErrorRow LiveTournamentPlayerNotEliminated{
    89007, 403, "Live tournament player not eliminated"};
inline constexpr ErrorRow LiveTournamentReEntryNotAllowed{89008, 403, "Live tournament re entry not allowed"};
// 89003 is about the tournament as a whole and this row about one round: a tournament can be under
// way while a later round has yet to start.
inline constexpr ErrorRow RoundAlreadyStarted{89011, 403, "Round already started"};
// {0} is the round that was expected and {1} the round received: values 2 and 3 give "Expected 2,
// received 3".
inline constexpr ErrorRow LiveTournamentWrongRoundStartScheduled{
    89009, 403, "Trying to start the wrong round. Expected {0}, received {1}."};
// {0} is the expected round and {1} the one received, in the same order as for the start of a
// round, 89009. The code tells whether it was the start or the end that went wrong.
inline constexpr ErrorRow LiveTournamentWrongRoundEndScheduled{
    89010, 403, "Trying to end the wrong round. Expected {0}, received {1}."};
}

namespace Kindrel::Errors::AccountRecovery {
// The codes go on in Adjust, which has 91001 and 91002, so two namespaces share this block and a
// range check from 91000 to 91999 would take in both.
inline constexpr ErrorRow UnknownUserByEmail{91000, 404, "Unknown user by email"};
}

namespace Kindrel::Errors::Adjust {
inline constexpr ErrorRow UserDataNotFound{91001, 404, "User data not found"};
inline constexpr ErrorRow AdjustUnavailable{91002, 503, "Adjust unavailable"};
}

namespace Kindrel::Errors::GameModes {
// {0} is the game mode that was asked for. For an unsupported mode preference there is
// DefaultGameModeNotSupported, -10020, in LexaroErrors::HarbixGame, which has no placeholder and
// answers 400.
inline constexpr ErrorRow NotSupported{92001, 501, "Game mode {0} is not supported."};
}

namespace Kindrel::Errors::ClubGiftPool {
inline constexpr ErrorRow AlreadyClaimedReward{93001, 400, "User has already claimed a reward"};
// This row is about the pool, which has nothing left for anyone. 93001 and 93003 are about the
// user, who has claimed before or is not allowed to claim, and other members may still succeed
// there.
inline constexpr ErrorRow NoRewardsAvailable{93002, 400, "There are no rewards left in the Gift Pool"};
inline constexpr ErrorRow NoAccessToGift{93003, 400, "The user is not allowed to claim this gift."};
}

namespace Kindrel::Errors::PlayerXp {
// At the highest level more xp changes nothing, so this row is final, while 94002 goes away once
// enough xp has been gained.
inline constexpr ErrorRow AlreadyMaxLevel{94001, 400, "Already max level"};
inline constexpr ErrorRow NotEnoughXp{94002, 400, "Not enough xp"};
inline constexpr ErrorRow LevelNotFound{94003, 404, "Level not found"};
}

namespace Kindrel::Errors::RotatingShops {
// Tests the code against an open range, so it needs no list of the rows below. 95001 and 95999
// give true; 95000 and 96000 give false, and so does 96001, the first code of GoalClimb. A code
// inside the range counts even if no row here has it. Keep new shop rows between 95001 and 95999,
// or this test will miss them. It is inline because a function defined in a header would otherwise
// be defined once per source file that includes it.
inline bool IsRotatingShopsError(const Error& error) {
    return error.ErrorCode > 95000 && error.ErrorCode < 96000;
}
inline constexpr ErrorRow ShopNotInitialized{95001, 400, "Shop not initialized"};
inline constexpr ErrorRow TutorialUnavailable{95002, 400, "Tutorial unavailable"};
inline constexpr ErrorRow CannotRefreshGlobalStock{95003, 400, "Cannot refresh global stock"};
inline constexpr ErrorRow CostMismatch{95004, 400, "Cost mismatch"};
inline constexpr ErrorRow RefreshPending{95005, 400, "Refresh pending"};
inline constexpr ErrorRow FreeRefreshUnavailable{95006, 400, "Free refresh unavailable"};
inline constexpr ErrorRow ItemNotFound{95007, 400, "Item not found"};
inline constexpr ErrorRow ShopNotAvailable{95008, 400, "Shop not available"};
inline constexpr ErrorRow OfflineNotSupported{95009, 400, "Offline not supported"};
// The request was made with a config version that is out of date, so repeating it unchanged brings
// the same answer. Fetch the config first.
inline constexpr ErrorRow ConfigVersionOutOfDate{95010, 400, "Config version out of date"};
// This refusal is a matter of waiting. A refresh can be refused for other reasons too, each with
// its own code: global stock (95003), a pending refresh (95005), no free refresh (95006),
// unpurchased stock (95014) and no refresh available (95015).
inline constexpr ErrorRow RefreshedTooSoon{95011, 400, "Refreshed too soon"};
inline constexpr ErrorRow ItemAlreadyPurchased{95012, 400, "Item already purchased"};
inline constexpr ErrorRow OfflineStockNotAvailable{95013, 400, "Offline stock not available"};
inline constexpr ErrorRow CannotRefreshUnpurchasedStock{95014, 400, "Cannot refresh unpurchased stock"};
inline constexpr ErrorRow RefreshNotAvailable{95015, 400, "Refresh not available"};
inline constexpr ErrorRow RequirementsNotMet{95016, 400, "Requirements not met"};
}

namespace Kindrel::Errors::GoalClimb {
inline constexpr ErrorRow InvalidGoalSwapRequest{96009, 400, "Invalid goal swap request"};
// {0} identifies the event: the value 42 gives "Event with 42 was not found".
inline constexpr ErrorRow EventNotFound{96001, 400, "Event with {0} was not found"};
// {0} is the user id and {1} the event id. In the rows below that take both, the event id has the
// lower number instead, so the order of arguments cannot be carried over from this one.
inline constexpr ErrorRow PlayerDocumentNotFound{
    96002, 400, "Unable to find player document with user id {0} and event id {1}"};
// {0} is the milestone id, {1} the event id and {2} the user id.
inline constexpr ErrorRow PlayerMilestoneNotFound{
    96003, 400, "Unable to find player milestone id {0} for event id {1} and user id {2}"};
// {0} is the milestone id, {1} the event id, {2} the tier key and {3} the user id, though the tier
// key is printed first. In 96003, 96005, 96006 and 96008 the user id is {2}, so a list of
// arguments copied from those would swap the user and the tier.
inline constexpr ErrorRow PlayerMilestoneRewardTierNotFound{96004, 400,
    "Unable to find player reward tier key {2} for milestone id {0} for event id {1} and user id {3}"};
// {0} is the milestone id, {1} the event id, {2} the user id and {3} the requested tier. One
// milestone can have several tiers, so the tier is needed to see which claim was the repeated one.
inline constexpr ErrorRow RewardsAlreadyClaimed{96005, 400,
    "Rewards have already been claimed for milestone id {0} for event id {1} and user id {2}. Requested tier: {3}"};
// {0} is the milestone id, {1} the event id and {2} the user id. The points are not in the text: a
// milestone at 100 points is above a player who has 80, and this refusal ends once the player gets
// there.
inline constexpr ErrorRow RewardsNotAvailable{96006, 400,
    "Milestone id {0} is above player target points and cannot be unlocked yet. Event id {1} and user id {2}"};
// {0} is the requested tier key. Here the key itself is not valid; when the reward tier for a key
// cannot be found for the player, the row is 96004.
inline constexpr ErrorRow TierKeyNotValid{96007, 400, "Requested tierKey {0} is not valid"};
// {0} is the milestone id, {1} the event id, {2} the user id and {3} the requested tier, in the
// order of 96005. The text gives no reason, whereas 96005 and 96006 do, so those say more where
// they apply.
inline constexpr ErrorRow RewardsCannotBeClaimed{96008, 400,
    "Rewards cannot be claimed for milestone id {0} for event id {1} and user id {2}. Requested tier: {3}"};
// {0} is the swap count and {1} the event. The cost is looked up by the count: if costs were
// configured for counts 1 to 3, the count 4 would end here.
inline constexpr ErrorRow InvalidSwapCountConfig{
    96010, 400, "Swap cost not found for swap count {0} for event {1}"};
// {0} is the slot id, {1} the event and {2} the user, who is printed first. It is the supply of
// new eligible goals that has run out, not the player's right to swap.
inline constexpr ErrorRow GoalNotAvailableToSwap{
    96011, 400, "Unable to pick new eligible goals for user {2} in slotId: {0} in event {1}"};
}

namespace Kindrel::Errors::DailyChests {
inline constexpr ErrorRow DailyChestConfigNotFound{97001, 404, "Daily chest config not found"};
// The level needed is a minimum: if it were 10, a player at level 9 would be refused and one at
// level 10 would not. Neither the player's level nor the required one is in the text.
inline constexpr ErrorRow DailyChestLocked{
    97003, 400, "User level is below the required level to access daily chest"};
}

namespace Kindrel::Errors::DebugTime {
inline constexpr ErrorRow OnlyAllowedInDev{98001, 400, "Only allowed in dev"};
// Time can be moved forward and not back. A new time equal to the present one does not advance
// either, so by the wording it is refused too.
inline constexpr ErrorRow TimeMustAdvance{98002, 400, "Time must advance"};
}

namespace Kindrel::Errors::TownBuilding {
inline constexpr ErrorRow AreaNotFound{99001, 404, "Area not found"};
inline constexpr ErrorRow BuildingNotFound{99002, 404, "Building not found"};
inline constexpr ErrorRow ActiveBuildingNotFound{99003, 404, "Active building not found"};
inline constexpr ErrorRow AreaNotUnlocked{99004, 400, "Area not unlocked"};
inline constexpr ErrorRow CannotPlaceInArea{99005, 400, "Cannot place in area"};
inline constexpr ErrorRow CostMismatch{99006, 400, "Cost mismatch"};
// The upgrade rows come in opposite pairs: 99007 refuses because an upgrade is running and 99008
// because none is; 99009 refuses because it is not complete and 99010 because it is. Which one
// appears shows which state the operation needed.
inline constexpr ErrorRow UpgradeInProgress{99007, 400, "Upgrade in progress"};
inline constexpr ErrorRow UpgradeNotInProgress{99008, 400, "Upgrade not in progress"};
inline constexpr ErrorRow UpgradeNotComplete{99009, 400, "Upgrade not complete"};
inline constexpr ErrorRow UpgradeAlreadyComplete{99010, 400, "Upgrade already complete"};
inline constexpr ErrorRow CannotUpgradeBuilding{99011, 400, "Cannot upgrade building"};
inline constexpr ErrorRow InstantUpgradeUnavailable{99012, 400, "Instant upgrade unavailable"};
inline constexpr ErrorRow NoResourcesAvailable{99013, 400, "No resources available"};
inline constexpr ErrorRow NoBuildersAvailable{99014, 400, "No builders available"};
inline constexpr ErrorRow InvalidUpgradeLevel{99015, 400, "Invalid upgrade level"};
inline constexpr ErrorRow NoResourceGenerator{99016, 400, "No resource generator"};
}

namespace Kindrel::Errors::Collections {
// {0} is the user id and {1} the album id. GoalClimb has a row of the same name, 96002, whose {1}
// is an event id and whose status is 400, where this one is a 404.
inline constexpr ErrorRow PlayerDocumentNotFound{
    100002, 404, "Unable to find player document with user id {0} and album id {1}"};
// {0} is the set id. 100007 has the same shape but takes an album id, and since both have a single
// placeholder, an id of the wrong kind would produce a message that looks right.
inline constexpr ErrorRow ItemsInSetNotFound{100006, 404, "Items not found in set id {0}"};
inline constexpr ErrorRow ItemsInAlbumNotFound{100007, 404, "Items not found in album id {0}"};
// {0} is the album id.
inline constexpr ErrorRow NoAlbumRewardsAvailable{100009, 400, "No album rewards available in album id {0}"};
// {0} is the set id. It is the counterpart of 100009, which speaks of the rewards of a whole
// album, so no rewards for a set does not mean none for its album.
inline constexpr ErrorRow NoSetRewardsAvailable{100010, 400, "No rewards available in set id {0}"};
// {0} is the album id and {1} the set id, though the set is printed first: the values 5 and 12
// give "Set with id 12 not found in album id 5".
inline constexpr ErrorRow SetInAlbumNotFound{100011, 404, "Set with id {1} not found in album id {0}"};
// {0} is the set id. The text does not say how many duplicates are needed or how many the user
// has.
inline constexpr ErrorRow NotEnoughDuplicateItemCommodityClaimReward{
    100012, 400, "The user does not have enough duplicate items in set id {0}"};
// {0} is the set. Here the exchange rewards themselves are not found, so collecting more
// duplicates does not help, unlike with 100012.
inline constexpr ErrorRow DuplicateExchangeRewardsInSetNotFound{
    100013, 404, "Duplicate Exchange Rewards not found in set {0}"};
// {0} is the user and {1} the packs that are missing, several in one placeholder. The packs may
// well exist; it is the user who does not own them. Packs that were not found at all are 100015.
inline constexpr ErrorRow OwnedItemPacksNotFound{
    100014, 404, "User {0} is missing the following owned item packs {1}"};
// {0} stands for the packs that were not found, several in one placeholder, whoever the user is.
inline constexpr ErrorRow ItemPackNotFound{100015, 404, "The following item packs were not found {0}"};
// {0} is a single owned item pack. The user does own it, unlike in 100014, but its rewards are
// gone.
inline constexpr ErrorRow OwnedItemPackAlreadyClaimed{
    100016, 400, "Rewards have already been claimed for owned item pack {0}"};
// {0} is the set whose configuration holds the invalid target value. The status is 400, yet by the
// text it is the configuration that needs to change and not the request.
inline constexpr ErrorRow InvalidDuplicatesExchangeTarget{
    100017, 400, "Invalid Duplicates Exchange Target configuration value in set {0}"};
// {0} is the set id, {1} the duplicate that was claimed and {2} the maximum number of duplicates
// rewards. Having the claimed one and the maximum side by side shows how far the exchange had
// gone.
inline constexpr ErrorRow DuplicateExchangeRewardsAlreadyClaimed{100018, 400,
    "Duplicate Exchange Rewards have already been claimed for set id {0}. Claimed duplicate: {1}. Maximum duplicates rewards: {2}."};
// {0} is the id of the collection item. RotatingShops has an ItemNotFound too, 95007, with status
// 400 and no placeholder.
inline constexpr ErrorRow ItemNotFound{100019, 404, "Collection item with id {0} was not found"};
// {0} is the set id and {1} the duplicate that was claimed, as in 100018, but {2} is here the
// index of the duplicate in the player's document and not the maximum. The two rows look alike and
// need different third values.
inline constexpr ErrorRow DuplicateExchangeRewardsAlreadyClaimedInDoc{100020, 400,
    "Duplicate Exchange Rewards have already been claimed in player's doc for set id {0}. Claimed duplicate: {1}. Duplicate index in doc: {2}."};
// Both values describe the album: {1} is printed first and {0} follows in square brackets. With 7
// and Spring the text reads "The album Spring [7] has expired."
inline constexpr ErrorRow AlbumHasExpired{100021, 400, "The album {1} [{0}] has expired."};
// {0} and {1} are the same two values in the same order as for 100021. The end of claiming has its
// own code, apart from the expiry of the album, so a handler has to cover both.
inline constexpr ErrorRow AlbumUnclaimable{100022, 400, "The album {1} [{0}] is no longer claimable."};
}

namespace Kindrel::Errors::Arenas {
// Three steps can be missing here: there is no active season (this row), the player has not joined
// it (101002), or no match is active (101003). The first and last are 404s and the middle one a
// 400. RankedPlay has a NoActiveSeason of its own, 54001.
inline constexpr ErrorRow NoActiveSeason{101000, 404, "No active season"};
inline constexpr ErrorRow MatchAlreadyActive{101001, 400, "Match already active"};
inline constexpr ErrorRow SeasonNotJoined{101002, 400, "Season not joined"};
inline constexpr ErrorRow NoActiveMatch{101003, 404, "No active match"};
inline constexpr ErrorRow WrongMatch{101004, 400, "Wrong match"};
inline constexpr ErrorRow OpponentNotActive{101005, 400, "Opponent not active"};
inline constexpr ErrorRow InvalidTier{101006, 404, "Invalid tier"};
inline constexpr ErrorRow TierAlreadyClaimed{101007, 400, "Tier already claimed"};
// Points and engagement points are separate counts with separate rows, this one and 101010. Having
// enough of one says nothing about the other, so a message to the player should name the right
// kind.
inline constexpr ErrorRow NotEnoughPoints{101008, 400, "Not enough points"};
inline constexpr ErrorRow EngagementRewardsNotConfigured{101009, 400, "Engagement rewards not configured"};
inline constexpr ErrorRow NotEnoughEngagementPoints{101010, 400, "Not enough engagement points"};
// Here no refresh of the entry cost has been configured. With 101012 there is one, but its limit
// has been exceeded.
inline constexpr ErrorRow EntryCostRefreshNotConfigured{101011, 400, "Entry cost refresh not configured"};
inline constexpr ErrorRow EntryCostRefreshLimitExceeded{101012, 400, "Entry cost refresh limit exceeded"};
}

namespace Kindrel::Errors::AutoConfigBranching {
// Campaigns has a NotEnabled with the same text and status, 87009, so a log that keeps just the
// message does not show which feature was off.
inline constexpr ErrorRow NotEnabled{102000, 400, "Not enabled"};
inline constexpr ErrorRow InvalidBranch{102001, 404, "Invalid branch"};
}

namespace Kindrel::Errors::Multiplayer {
inline constexpr ErrorRow MultipleOpponentsButRequiredSingle{
    103000, 400, "Multiple opponents but required single"};
inline constexpr ErrorRow MotDNotSupported{103001, 400, "MotD not supported"};
}

namespace Kindrel::Errors::Pictorr {
inline constexpr ErrorRow CannotGetAssetCollections{104000, 503, "Cannot get asset collections"};
}

namespace Kindrel::Errors::PiggyBank {
inline constexpr ErrorRow StoreListingDontMatchActiveUserRecord{
    105000, 400, "Store listing dont match active user record"};
}

namespace Kindrel::Errors::RewardInbox {
// {0} is the user, {1} the reward and {2} the time of expiry. The reward is printed before the
// user: with 7 and Coins the text begins "Reward Coins for user 7 expired on".
inline constexpr ErrorRow Expired{106000, 400, "Reward {1} for user {0} expired on {2}"};
}

namespace Kindrel::Errors::ZinteraPayments {
// {0} is the active user and {1} the user whom the payment was for. Swapping them still gives a
// sensible sentence but points to the wrong account, so the order matters.
inline constexpr ErrorRow MismatchingUsers{107000, 400, "Active user {0} received a payment for {1}"};
// {0} is the sku of the store item. The status is 400, whereas a missing price point SKU in Store,
// 57003, is a 404.
inline constexpr ErrorRow SkuNotFound{107001, 400, "Store item with sku {0} could not be found"};
}

namespace Lexaro::LexaroErrors::HarbixGame {
// From here on the codes are negative with five digits, so they cannot meet the positive Kindrel
// codes or the small negative ones of General. Several namespaces, among them Store, Bots,
// Gifting, TreeClimb, Arenas and Collections, exist under both outer names, so write the outer one
// too where both are in reach.
inline constexpr ErrorRow GameModuleHasNoDataParcelGenerator{
    -10000, 500, "Game Module does not have a DataParcelGenerator registered"};
inline constexpr ErrorRow CreateGameRequestMissingGameType{
    -10001, 400, "GameType is required on a Create Game request"};
inline constexpr ErrorRow CreateGameRequestMissingGameMode{
    -10002, 400, "GameMode is required on a Create Game request"};
// The missing parcels, -10004, -10005 and -10009, are 500s because the game lacks a part of its
// own data. The missing type and mode above are 400s because the request left them out.
inline constexpr ErrorRow MissingGameRulesDataParcel{-10004, 500, "GameRulesDataParcel is missing for game"};
inline constexpr ErrorRow MissingClassicLexaroDataParcel{
    -10005, 500, "ClassicLexaroDataParcel is missing for game"};
inline constexpr ErrorRow MissingGameHeaderDataParcel{
    -10009, 500, "GameHeaderDataParcel is missing for game"};
inline constexpr ErrorRow GameDocumentMissingActions{
    -10012, 400, "The game document does not contain the requested actions"};
inline constexpr ErrorRow RandomQualifierNotSupported{
    -10014, 400, "Random Qualifier not supported for this game create request"};
// Type and mode must both agree: a rematch of the same type in another mode is refused just as one
// of another type is.
inline constexpr ErrorRow RematchMustBeSameTypeMode{
    -10015, 400, "Rematch must be for the same type and mode of play"};
inline constexpr ErrorRow DuplicateActionId{-10017, 400, "Action IDs cannot be duplicated"};
inline constexpr ErrorRow GameNotOver{-10019, 400, "Game is not over yet."};
inline constexpr ErrorRow DefaultGameModeNotSupported{-10020, 400, "Unsupported game mode preference."};
inline constexpr ErrorRow AlreadyPlaying{-10022, 400, "Player is already playing."};
}

namespace Lexaro::LexaroErrors::LexaroGame {
// -11002 limits the number of turns and -11003 the time. Both depend on the type and mode of the
// game, so a number of turns that is refused in one mode may be allowed in another.
inline constexpr ErrorRow MaxTurnCount{
    -11002, 400, "Player has reached the maximum allowed turns for this game type/mode"};
inline constexpr ErrorRow MaxTimeReached{
    -11003, 400, "Player has reached the max time allowed for this game type/mode"};
// This is about the delay before a timed game starts, not about how long it is played; the limit
// on playing time is -11003.
inline constexpr ErrorRow GameTimeout{-11006, 400, "The client took too long to start the timed game"};
// Extending a game fails in two ways: the game has gone stale, as here, or the user has no more
// extensions for it, -11008. The first can happen even with the first extension.
inline constexpr ErrorRow ExtendingStaleGame{
    -11007, 400, "The client attempted to extend a game that is now stale"};
inline constexpr ErrorRow ExtendMaximum{-11008, 400, "The user can no longer extend this game"};
inline constexpr ErrorRow NoPlayersRemaining{-11009, 400, "There are not active players in the game."};
// The opponent in this mode has to meet a chain of conditions: one is specified (-11010), it has a
// name or a user id, either being enough (-11011), it is a bot (-11012), and it is not a hidden
// bot (-11013).
inline constexpr ErrorRow MandatoryOpponent{
    -11010, 400, "MODERN_PVE Opponent needs to be specified for MODERN_PVE mode."};
inline constexpr ErrorRow OpponentMandatoryIdOrName{
    -11011, 400, "MODERN_PVE Opponent needs to have either a name or a user id"};
inline constexpr ErrorRow ModernPveHumanPlayer{
    -11012, 400, "MODERN_PVE mode only supports bots as opponents"};
inline constexpr ErrorRow ModernPveHiddenBot{
    -11013, 400, "MODERN_PVE mode does not support hidden bots as opponents"};
}

namespace Lexaro::LexaroErrors::Boosts {
inline constexpr ErrorRow EmptyBag{-12001, 400, "There are no more tiles in the bag to be swapped for"};
inline constexpr ErrorRow InvlaidBoostUsed{
    -12003, 400, "The specified boost is not allowed to be used due to the state of the game"};
}

namespace Lexaro::LexaroErrors::Collections {
inline constexpr ErrorRow NotEnoughToRedeem{
    -13002, 400, "The user does not have enough of this collection to redeem"};
inline constexpr ErrorRow AlreadyRedeemed{-13003, 400, "Already redeemed this collection"};
// cardItemId
inline constexpr ErrorRow CardItemDoesNotBelongToAnyAlbum{
    -13004, 400, "The Collections CardItem {0} does not belong to an Album"};
inline constexpr ErrorRow AlbumNoThemedCoinAssociated{
    -13007, 400, "The album does not have a themed coin associated"};
// By the text the pack has been claimed already and it is the response that lacks its ExtraData,
// so claiming once more is not the remedy.
inline constexpr ErrorRow CardPackClaimedMissingExtraData{
    -13012, 400, "The response is missing the ExtraData information after claiming a CardPack"};
}

namespace Lexaro::LexaroErrors::Minigames {
inline constexpr ErrorRow InvalidBoardLayout{
    -14001, 400, "FATAL BOARD LAYOUT INVALID IMMEDIATE FIX REQUIRED"};
// The limit follows from the quadrants: each activator needs one of its own and there are four, so
// a fifth has none left.
inline constexpr ErrorRow TooManyQuadrants{-14002, 400,
    "Currently the scatter logic doesn't support more than 4 activators due to unique quadrants"};
inline constexpr ErrorRow TooManyPicksRequested{-14003, 400,
    "An out-dated configuration has reqested too many picks which were more than the picks allowed"};
}

namespace Lexaro::LexaroErrors::Challenges {
inline constexpr ErrorRow UnexpectedChallengeAction{
    -15001, 400, "Tracker does not handle passed Challenge Action"};
inline constexpr ErrorRow InvalidChallengeConfig{-15004, 400, "Challenge config is invalid or incomplete"};
// One Challenge Action has one tracker, and one tracker param type has one validator (-15009);
// with two, a lookup would have two answers. -15001 is the opposite gap, an action that the
// tracker does not handle.
inline constexpr ErrorRow MultipleTrackersForSameAction{
    -15008, 400, "Multiple trackers are registered for same Challenge Action"};
inline constexpr ErrorRow MultipleValidatorsForSameParamType{
    -15009, 400, "Attempting to register multiple validators for a tracker param type"};
// The one 409 in Challenges. The similar AlreadyRedeemed in LexaroErrors::Collections, -13003,
// carries 400, so repeated redemptions cannot be found by status.
inline constexpr ErrorRow ChallengeAlreadyRedeemed{-15010, 409, "Challenge has already been redeemed"};
}

namespace Lexaro::LexaroErrors::Commodities {
inline constexpr ErrorRow RoundExtensionCommodityDoesNotExist{
    -16002, 400, "The specified round extension commodity does not exist"};
// The game that a commodity was to change has expired. Kindrel's Turns has a GameExpired as well,
// 6014, so the bare name depends on the namespace in force.
inline constexpr ErrorRow GameExpired{
    -16003, 400, "The game that is to be modified by this commodity has expired"};
inline constexpr ErrorRow InvalidCommodityKey{-16004, 400, "The specified commodity key is invalid"};
}

namespace Lexaro::LexaroErrors::HomeTurf {
inline constexpr ErrorRow PassiveItemsNotConsumable{
    -17000, 400, "This commodity is timed or not consumable."};
// With a remaining charge of 3, a request to consume 5 ends here, while one for 3 uses it up and
// is within the rule, since the text speaks of less than the request.
inline constexpr ErrorRow InsufficientRemainingCharge{
    -17001, 400, "The remaining charge on requested item is less than consume request."};
}

namespace Lexaro::LexaroErrors::General {
inline constexpr ErrorRow LanguageNotAllowed{-18001, 400, "The language provided is not allowed"};
inline constexpr ErrorRow NoFriends{-18004, 400, "No friends"};
inline constexpr ErrorRow SlowNetworkDetected{-18007, 400, "Slow network connection detected"};
}

namespace Lexaro::LexaroErrors::QuickReactions {
// Reactions are dismissed in turn: the one dismissed has to be the next. If client and server
// disagree about which that is, they are out of step, and the client has to reload the reactions.
inline constexpr ErrorRow MismatchedDismissed{
    -19000, 400, "Mismatched next quick reaction dismissed. Possible desync of Quick Reacions."};
inline constexpr ErrorRow CannotSendToSelf{-19001, 400, "Can't send Quick Reacion to self."};
inline constexpr ErrorRow NoReactionsToMarkSeen{
    -19002, 400, "This game has no Quick Reactions to mark seen."};
// Sender and recipient must both belong to the game, this row and -19004, and must not be the same
// player, -19001.
inline constexpr ErrorRow InvalidSenderForSeen{
    -19003, 400, "Specified Sender for Quick Reaction is not on this game."};
inline constexpr ErrorRow RecipientNotInGame{
    -19004, 400, "Specified Recipient for Quick Reaction is not in this game."};
}

namespace Lexaro::LexaroErrors::DailyRetention {
inline constexpr ErrorRow NoCalendarsConfigured{-21000, 400, "No calendars are configured."};
}

namespace Lexaro::LexaroErrors::MetagameObjectAdmin {
// These rows report on data in several layers: the header (-22000), whole rows (-22001, -22009 and
// -22010) and single values such as a key, a cost or an amount. None of the texts gives a row
// number, so the place has to be found in the input itself.
inline constexpr ErrorRow InvalidBoardCsvHeader{-22000, 400, "Invalid board CSV header row"};
inline constexpr ErrorRow InvalidCollectionRow{-22001, 400, "Invalid collection data row"};
inline constexpr ErrorRow DuplicateKeys{-22002, 400, "Duplicate keys"};
inline constexpr ErrorRow InvalidParentKey{-22003, 400, "Invalid ParentKey"};
inline constexpr ErrorRow InvalidCost{-22004, 400, "Invalid Cost"};
inline constexpr ErrorRow DbConnMismatch{-22005, 400, "Database connections do not match"};
inline constexpr ErrorRow TierNotFound{-22006, 400, "Board Tier not found"};
inline constexpr ErrorRow InvalidCSVCompletionRewards{-22007, 400, "Invalid completion rewards CSV column"};
inline constexpr ErrorRow InvalidCommodityAmount{-22008, 400, "Invalid commodity amount"};
inline constexpr ErrorRow InvalidLexaroMastersCurrencyRow{
    -22009, 400, "Invalid lexaro masters currency data row"};
inline constexpr ErrorRow InvalidUpgradeableCollectionRow{
    -22010, 400, "Invalid upgradeable collection data row"};
}

namespace Lexaro::LexaroErrors::Store {
inline constexpr ErrorRow InvalidReceipt{-23002, 400, "Invalid Receipt."};
// 412 is HTTP's Precondition Failed, and no other row here has it: the transaction has to be in a
// certain state first. Ads (-24000) and AdRewards (-51000) have rows of the same name, but with
// 400.
inline constexpr ErrorRow InvalidTransaction{-23501, 412, "Transaction in unexpected state."};
}

namespace Lexaro::LexaroErrors::Ads {
inline constexpr ErrorRow InvalidTransaction{-24000, 400, "Invalid Transaction"};
}

namespace Lexaro::LexaroErrors::Incentivization {
inline constexpr ErrorRow IncentivizingUnrealUser{-25000, 500, "Attempting to Incentivize an invalid user"};
}

namespace Lexaro::LexaroErrors::DynamicContent {
// The four rows here have four different statuses, 404, 403, 401 and 409, so within this namespace
// the status is enough to tell them apart.
inline constexpr ErrorRow UnknownFeatureIdentifier{-26000, 404, "Unknown feature identifier"};
inline constexpr ErrorRow ExceededConversionLimit{-26001, 403, "Exceeded maximum number of conversions"};
inline constexpr ErrorRow UserNotEligibleForFeature{-26002, 401, "User not eligible for feature"};
inline constexpr ErrorRow ActionConversionFailed{-26003, 409, "Action conversion could not happen"};
}

namespace Lexaro::LexaroErrors::Ftue {
// 204 is HTTP's No Content, a success status whose response has no body. A client that looks for a
// status of 400 or more passes this row by, and one that reads the error from the body finds none.
inline constexpr ErrorRow CantStartWithFtueContext{
    -27000, 204, "The user is no longer in the ftue and can not pass that start context"};
inline constexpr ErrorRow CouldNotFindFtueMatchMeBot{
    -27001, 400, "The server could not find the user to setup the ftue matchme game"};
}

namespace Lexaro::LexaroErrors::Gifting {
inline constexpr ErrorRow ClaimedGiftsLimitReached{
    -28000, 400, "You have already claimed maximum number of gifts today."};
}

namespace Lexaro::LexaroErrors::Bots {
inline constexpr ErrorRow FailedToSelectBot{-29000, 400, "Could not locate the desired bot for the user"};
// groupId
inline constexpr ErrorRow InvalidProfileGroupId{
    -29001, 400, "There were no bot profiles found for the provided group id {0}"};
// gameId, botId, why
inline constexpr ErrorRow OutdatedBotTurnRequest{
    -29002, 400, "Outdated bot turn request. Game '{0}' bot '{1}': {2}."};
inline constexpr ErrorRow InvalidStrategyBundle{
    -29003, 400, "The specified strategy bundle could not be found"};
// Empty values and values without a match are kept apart: the ai type (-29004) and display name
// (-29006) are empty, while the strategy bundle (-29003) and behavior profile (-29005) were given
// but could not be found.
inline constexpr ErrorRow EmptyAiType{-29004, 400, "The specified ai type is empty"};
inline constexpr ErrorRow InvalidBehaviorProfile{
    -29005, 400, "The specified behavior profile could not be found"};
inline constexpr ErrorRow EmptyDisplayName{-29006, 400, "The specified display name is empty"};
}

namespace Lexaro::LexaroErrors::Duels {
inline constexpr ErrorRow IncorrectWagerRequested{-30000, 400, "Requested wager is not currently available"};
}

namespace Lexaro::LexaroErrors::Gauntlet {
// The difficulty distribution adds up to a number of boards, and as many have to be generated: 3
// of one difficulty and 2 of another call for 5, so 4 boards would end here. Code -30000, just
// before it, belongs to Duels.
inline constexpr ErrorRow GeneratedBoardsCountMissmatch{-30001, 400,
    "The configured board difficulty distribution count doesn't match with the generated boards count"};
inline constexpr ErrorRow UnexpectedLevelValue{
    -30002, 400, "The player's gauntlet level has an unexpected value"};
}

namespace Lexaro::LexaroErrors::TreeClimb {
// A match counts once in the list of winning matches, so adding it again, for example after a lost
// reply, is refused and the list keeps its one entry.
inline constexpr ErrorRow DuplicateWinningMatch{
    -32001, 400, "Duplicate match attempting to be added to Winning Matches list."};
}

namespace Lexaro::LexaroErrors::VersionStatus {
inline constexpr ErrorRow FailedToCheckVersion{
    -33000, 400, "Failed getting version information from HockeyApp"};
}

namespace Lexaro::LexaroErrors::Arenas {
inline constexpr ErrorRow InstanceNotInFuture{-34001, 400, "InstanceNotInFuture."};
}

namespace Lexaro::LexaroErrors::Favorites {
inline constexpr ErrorRow YouHaveBlockedUser{-35001, 400, "You have blocked the user."};
}

namespace Lexaro::LexaroErrors::ClientLogging {
inline constexpr ErrorRow UnableToUploadToS3{-36000, 400, "Unable to upload client logs to s3"};
}

namespace Lexaro::LexaroErrors::User {
inline constexpr ErrorRow InvalidUserAccount{-37000, 400, "The supplied user account is invalid"};
inline constexpr ErrorRow InvalidUserEmail{
    -37001, 400, "The email address supplied by the player is in an invalid format"};
// Read from the bottom up, the image rows follow the way of an upload: the api key (-37007) and
// endpoint (-37006) are configured, the URI is formed (-37005), the validation service answers in
// time (-37004), and the image is uploaded (this row). The first three point to the set-up and not
// to the player's image.
inline constexpr ErrorRow ImageUploadFailure{-37003, 400, "The image failed to upload"};
inline constexpr ErrorRow ImageUploadTimeout{-37004, 400, "The image validation service has timed out"};
inline constexpr ErrorRow ImageUploadUriFailed{
    -37005, 400, "The URI to the image validation endpoint failed to create"};
inline constexpr ErrorRow ImageUploadConfigEndpointMissing{
    -37006, 400, "The image validation endpoint is missing"};
inline constexpr ErrorRow ImageUploadConfigApiMissing{-37007, 400, "The image validation api key is missing"};
}

namespace Lexaro::LexaroErrors::ThirdParty {
inline constexpr ErrorRow TwoHatRejectInvalidUserId{-38000, 400, "Invalid user id supplied"};
}

namespace Lexaro::LexaroErrors::DailyPuzzle {
// Here no calendar is active for the date at all. With -41002 there is a calendar, but it has no
// puzzles in the language asked for, so another language might work.
inline constexpr ErrorRow CurrentCalendarNotFound{
    -41000, 400, "There's no active puzzle calendar for the current date"};
// calendarKey, locale
inline constexpr ErrorRow PuzzleLanguageNotFound{
    -41002, 400, "The current calendar '{0}' has no puzzles for the language '{1}'"};
inline constexpr ErrorRow PuzzleNotFound{-41003, 400, "No puzzle found with the key '{0}'"};  // calendarKey
// calendarKey, index
inline constexpr ErrorRow RewardNotClaimed{
    -41004, 400, "Reward for calendar '{0}' at index '{1}' could not be claimed"};
}

namespace Lexaro::LexaroErrors::Showdown {
// configType, configId
inline constexpr ErrorRow MissingConfiguration{
    -42001, 400, "Couldn't find configuration value for id {1} compatible with type {0} "};
// roundIndex
inline constexpr ErrorRow BuyBackNotAvailable{-42011, 400, "Buyback is not allowed for the round {0}"};
inline constexpr ErrorRow ShowdownEntryNotApproved{
    -42012, 400, "Cannot enter Showdown event with selected start request"};
// roundIndex
inline constexpr ErrorRow ShowdownBuyBackCostNotConfigured{
    -42014, 400, "The Buyback cost is not configured for the round {0}"};
// eventId
inline constexpr ErrorRow InvalidEventId{-42015, 400, "The event {0} is not a valid Showdown event"};
inline constexpr ErrorRow UnexpectedRound{-42017, 400, "Unexpected round info"};
inline constexpr ErrorRow VideoAdNotValid{
    -42020, 400, "The VideAd listing id is not valid for Showdown Tickets"};
// currentTournamentRound, playerRound, requestedRound
inline constexpr ErrorRow NotAvailableRound{-42028, 400,
    "The player requested round {2}, but the player is in the round {1} and current tournament round is {0}"};
// playerRound, requestedRound
inline constexpr ErrorRow ResultsForDifferentRound{
    -42029, 400, "Received results for round {1}, but player's round is {0}"};
}

namespace Lexaro::LexaroErrors::RewardVideo {
// The player is rewarded even though the video could not be loaded. The status is 400, so a client
// that treats it as a plain failure would hide a reward that was given.
inline constexpr ErrorRow RewardVideoNotLoadedButRewarded{
    -43001, 400, "Reward Video cannot be loaded, but here is your reward"};
}

namespace Lexaro::LexaroErrors::Charms {
// itemType
inline constexpr ErrorRow ActivateWrongRewardItemType{
    -44000, 400, "Tried to activate an inbox reward that was not a Charm Token. ItemType = {0}"};
// The Charms rows narrow down one after another: an inbox reward of another item type (-44000), a
// buff from another category (this row), a reward without Charm tokens (-44003) and a token that
// is not valid (-44005).
inline constexpr ErrorRow ActivateNonCharmBuff{
    -44002, 400, "Tried to activate a Buff that does not belong to the Charms Category"};
inline constexpr ErrorRow CharmTokensNotFoundInReward{
    -44003, 400, "No Charm tokens were found in the specified Inbox reward"};
inline constexpr ErrorRow InvalidCharmUsed{
    -44004, 400, "The Charm used is not valid for the current operation"};
inline constexpr ErrorRow InvalidCharmToken{-44005, 400, "The token is not a valid Charm token"};
}

namespace Lexaro::LexaroErrors::ChatRoom {
inline constexpr ErrorRow InvalidAutomatedMessage{
    -47001, 400, "The messages is not a valid automated message"};
inline constexpr ErrorRow DuplicatedMessageType{-47002, 400, "The message type {0} already exists"};  // type
// type
inline constexpr ErrorRow NotRegisteredMessageType{-47003, 400, "The message type {0} is not registered"};
// Push types follow the rule of the message types above: registering one twice is refused here,
// and using one that was not registered is -47005. Each type thus has to be registered exactly
// once before it is used.
inline constexpr ErrorRow DuplicatedPushType{-47004, 400, "The push type {0} already exists"};  // type
inline constexpr ErrorRow NotRegisteredPushType{-47005, 400, "The push type {0} is not registered"};  // type
inline constexpr ErrorRow NotSupportedSerializationType{
    -47007, 400, "The serialization type is not supported"};
}

namespace Lexaro::LexaroErrors::LexaroTournaments {
// This row and -48011 both report a broken expectation: the match should exist, or should have a
// free position. Both are 409s, so the state has changed and another match has to be looked for.
inline constexpr ErrorRow TournamentMatchNotFound{
    -48010, 409, "Tournament match should exist but was not found"};
inline constexpr ErrorRow TournamentMatchFull{
    -48011, 409, "Tournament match should have a free position but was already full"};
// The retries that the policy allows have been used up. The text does not tell what made them
// fail, so the cause has to be sought in the attempts before it.
inline constexpr ErrorRow TournamentMaxRetriesExceed{-48020, 500, "Tournament max retries policy exceed"};
inline constexpr ErrorRow TournamentMatchAlreadyMatched{
    -48021, 409, "Another user has already attached to this game"};
// Here it is the same user who is attached to the match already, whereas with -48021 another user
// has taken the place. After a lost reply this row can mean that the first attempt worked.
inline constexpr ErrorRow TournamentHasSecondPlayer{
    -48022, 409, "User is already attached to this tournament match"};
inline constexpr ErrorRow TournamentSecondPlayerInstance{
    -48023, 500, "Impossible to create second player instance"};
}

namespace Lexaro::LexaroErrors::GameRooms {
inline constexpr ErrorRow InvalidParams{-49008, 400, "Invalid parameters supplied"};
}

namespace Lexaro::LexaroErrors::CardCollections {
// type
inline constexpr ErrorRow CardItemPackConfigNotDefined{
    -50001, 400, "Missing configuration for CardItemPack type {0}"};
}

namespace Lexaro::LexaroErrors::AdRewards {
inline constexpr ErrorRow InvalidTransaction{-51000, 400, "Invalid Transaction"};
inline constexpr ErrorRow InvalidUserRequest{-51002, 400, "User not allowed to request rewards"};
}

namespace Lexaro::LexaroErrors::LexaroDotCom {
inline constexpr ErrorRow OpponentNotDisconnected{-53000, 400, "The opponent is not disconnected"};
}

namespace Lexaro::LexaroErrors::Education {
// Exactly one opponent is expected: none ends here, and two or more end at -55001. In Kindrel's
// Multiplayer a similar limit to a single opponent is 103000.
inline constexpr ErrorRow MissingOpponent{-55000, 400, "Missing opponent."};
inline constexpr ErrorRow MultipleOpponents{-55001, 400, "Multiple opponents not allowed."};
}

namespace Lexaro::LexaroErrors::VureDuvid {
// id, eventId
inline constexpr ErrorRow InvalidRewardedCardPack{
    -56000, 400, "Configured CardPack with Id <{0}> on VureDuvid event <{1}> does not exist"};
}

namespace Lexaro::LexaroErrors::WebUsername {
inline constexpr ErrorRow InvalidWebUsername{-57000, 400, "Invalid WebUsername"};
// Defined and exists are separate codes, -57001 and -57002, next to one for a name that is not
// found, -57003. All carry 400, so a missing name cannot be recognised by a 404 here.
inline constexpr ErrorRow WebUsernameAlreadyDefined{-57001, 400, "WebUsername Already Defined"};
inline constexpr ErrorRow WebUsernameAlreadyExists{-57002, 400, "WebUsername Already Exists"};
inline constexpr ErrorRow WebUsernameNotFound{-57003, 400, "WebUsername Not Found"};
}

namespace Lexaro::LexaroErrors::TermsOfService {
// The text names the game config to set, terms-of-service-version. Until it has a value the row
// comes back whatever the player does.
inline constexpr ErrorRow VersionNotSet{-58000, 400, "terms-of-service-version game config has not been set"};
}

namespace Lexaro::LexaroErrors::Lexarogram {
inline constexpr ErrorRow InvalidGameLocale{-59000, 400, "Invalid game locale"};
// A 404 for a day that has no lexarogram, so the same request can succeed on another day. A locale
// that is not valid is -59000 with 400, and waiting does not help there.
inline constexpr ErrorRow NoLexarogramToday{-59001, 404, "No lexarogram found for today"};
}
