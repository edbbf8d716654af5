// The game's own failures, beside the platform's: code, HTTP status, message for logs. A message with a {0} is filled in by
// whoever reports the failure, with the values that stand behind it: LexaroErrors::Showdown::InvalidEventId(id).
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/error_row.h"

namespace Lexaro::LexaroErrors {

namespace HarbixGame {
inline constexpr ErrorRow GameModuleHasNoDataParcelGenerator{-10000, 500, "Game Module does not have a DataParcelGenerator registered"};
inline constexpr ErrorRow CreateGameRequestMissingGameType{-10001, 400, "GameType is required on a Create Game request"};
inline constexpr ErrorRow CreateGameRequestMissingGameMode{-10002, 400, "GameMode is required on a Create Game request"};
inline constexpr ErrorRow MissingOrMistypedGameRulesPlayerState{-10003, 500, "BasePlayerStateDataParcel for player is missing or is mistyped"};
inline constexpr ErrorRow MissingGameRulesDataParcel{-10004, 500, "GameRulesDataParcel is missing for game"};
inline constexpr ErrorRow MissingClassicLexaroDataParcel{-10005, 500, "ClassicLexaroDataParcel is missing for game"};
inline constexpr ErrorRow UnsupportedGameModuleRequested{-10006, 400, "Unsupported Game Module requested by Game Config"};
inline constexpr ErrorRow CantRematchOngoingGame{-10007, 400, "Can't create rematch for game that is still ongoing."};
inline constexpr ErrorRow RematchAlreadyCreated{-10008, 400, "Rematch already created for this game. Can only create one rematch per game."};
inline constexpr ErrorRow MissingGameHeaderDataParcel{-10009, 500, "GameHeaderDataParcel is missing for game"};
inline constexpr ErrorRow MissingAvailableBotsList{-10010, 400, "There were no available list of bots to start a game with"};
inline constexpr ErrorRow RequestedUserNotMatchOfDay{-10011, 400, "Requested User for Match of the Day is not Match of the Day"};
inline constexpr ErrorRow GameDocumentMissingActions{-10012, 400, "The game document does not contain the requested actions"};
inline constexpr ErrorRow GameModuleConfigMissing{-10013, 400, "No valid game module configuration matching request was found"};
inline constexpr ErrorRow RandomQualifierNotSupported{-10014, 400, "Random Qualifier not supported for this game create request"};
inline constexpr ErrorRow RematchMustBeSameTypeMode{-10015, 400, "Rematch must be for the same type and mode of play"};
inline constexpr ErrorRow DuplicateActionId{-10017, 400, "Action IDs cannot be duplicated"};
inline constexpr ErrorRow GameDataDesync{-10018, 400, "Game data desync"};
inline constexpr ErrorRow GameNotOver{-10019, 400, "Game is not over yet."};
inline constexpr ErrorRow DefaultGameModeNotSupported{-10020, 400, "Unsupported game mode preference."};
inline constexpr ErrorRow GameOver{-10021, 400, "Game is over."};
inline constexpr ErrorRow AlreadyPlaying{-10022, 400, "Player is already playing."};
}

namespace LexaroGame {
inline constexpr ErrorRow InvalidWordPlacement{-11000, 400, "Invalid Word Placement"};
inline constexpr ErrorRow UnavailableTilesUsed{-11001, 400, "Unavailable Tiles Used"};
inline constexpr ErrorRow MaxTurnCount{-11002, 400, "Player has reached the maximum allowed turns for this game type/mode"};
inline constexpr ErrorRow MaxTimeReached{-11003, 400, "Player has reached the max time allowed for this game type/mode"};
inline constexpr ErrorRow ActiveGameTimeNudge{-11004, 400, "Player trying to nudge the start time on a game that has already started"};
inline constexpr ErrorRow NudgeOnNonTimedGame{-11005, 400, "Player trying to nudge a game that is not a timed game"};
inline constexpr ErrorRow GameTimeout{-11006, 400, "The client took too long to start the timed game"};
inline constexpr ErrorRow ExtendingStaleGame{-11007, 400, "The client attempted to extend a game that is now stale"};
inline constexpr ErrorRow ExtendMaximum{-11008, 400, "The user can no longer extend this game"};
inline constexpr ErrorRow NoPlayersRemaining{-11009, 400, "There are not active players in the game."};
inline constexpr ErrorRow MandatoryOpponent{-11010, 400, "MODERN_PVE Opponent needs to be specified for MODERN_PVE mode."};
inline constexpr ErrorRow OpponentMandatoryIdOrName{-11011, 400, "MODERN_PVE Opponent needs to have either a name or a user id"};
inline constexpr ErrorRow ModernPveHumanPlayer{-11012, 400, "MODERN_PVE mode only supports bots as opponents"};
inline constexpr ErrorRow ModernPveHiddenBot{-11013, 400, "MODERN_PVE mode does not support hidden bots as opponents"};
}

namespace Boosts {
inline constexpr ErrorRow EmptyBag{-12001, 400, "There are no more tiles in the bag to be swapped for"};
inline constexpr ErrorRow BoostNotFound{-12002, 400, "The specified boost could not be found"};
inline constexpr ErrorRow InvlaidBoostUsed{-12003, 400, "The specified boost is not allowed to be used due to the state of the game"};
inline constexpr ErrorRow FreeBoostNotAvailable{-12004, 400, "No free uses available for this boost"};
inline constexpr ErrorRow MaxBlankTileBoostReached{-12005, 400, "Blank tiles limit per rack reached"};
inline constexpr ErrorRow BoostNotAvailableThisTurn{-12008, 400, "There are no more uses of this booster available this turn"};
}

namespace Collections {
inline constexpr ErrorRow NonCollection{-13001, 400, "The specified commodity key is not a collection item"};
inline constexpr ErrorRow NotEnoughToRedeem{-13002, 400, "The user does not have enough of this collection to redeem"};
inline constexpr ErrorRow AlreadyRedeemed{-13003, 400, "Already redeemed this collection"};
inline constexpr ErrorRow CardItemDoesNotBelongToAnyAlbum{-13004, 400, "The Collections CardItem {0} does not belong to an Album"};  // cardItemId
inline constexpr ErrorRow NotEnoughScrapToRedeem{-13005, 400, "The user does not have enough scrap to be able to convert"};
inline constexpr ErrorRow ScrapNotAssociatedToAlbum{-13006, 400, "The commodity is not a scrap on any Album"};
inline constexpr ErrorRow AlbumNoThemedCoinAssociated{-13007, 400, "The album does not have a themed coin associated"};
inline constexpr ErrorRow CollectionsItemPackNotFound{-13008, 400, "The item pack {0} could not be found"};  // itemPackId
inline constexpr ErrorRow PickedCardRarityHigherThanWildcard{-13009, 400, "The picked card rarity is higher than Wildcard rarity"};
inline constexpr ErrorRow CardsDoNotBelongToSameCollectionAlbum{-13010, 400, "Card do not belong to the same Collection Album"};
inline constexpr ErrorRow WildCardExchangeNotAllowed{-13011, 400, "The exchange can not be done because the user does not own the wildcard or already possesses the picked card"};
inline constexpr ErrorRow CardPackClaimedMissingExtraData{-13012, 400, "The response is missing the ExtraData information after claiming a CardPack"};
}

namespace Minigames {
inline constexpr ErrorRow InvalidBoardLayout{-14001, 400, "FATAL BOARD LAYOUT INVALID IMMEDIATE FIX REQUIRED"};
inline constexpr ErrorRow TooManyQuadrants{-14002, 400, "Currently the scatter logic doesn't support more than 4 activators due to unique quadrants"};
inline constexpr ErrorRow TooManyPicksRequested{-14003, 400, "An out-dated configuration has reqested too many picks which were more than the picks allowed"};
}

namespace Challenges {
inline constexpr ErrorRow UnexpectedChallengeAction{-15001, 400, "Tracker does not handle passed Challenge Action"};
inline constexpr ErrorRow NoChallengeFound{-15002, 400, "No valid challenge was found"};
inline constexpr ErrorRow NotReadyForDismissal{-15003, 400, "Requested challenges not ready for dismissal"};
inline constexpr ErrorRow InvalidChallengeConfig{-15004, 400, "Challenge config is invalid or incomplete"};
inline constexpr ErrorRow CannotSkipMilestones{-15005, 400, "Can only purchase next available milestone"};
inline constexpr ErrorRow MilestoneNotPurchaseable{-15006, 400, "Attempting to purchase a milestone that is not purchaseable"};
inline constexpr ErrorRow CannotPurchaseEarnedMilestone{-15007, 400, "Cannot purchase a milestone that has already been earned"};
inline constexpr ErrorRow MultipleTrackersForSameAction{-15008, 400, "Multiple trackers are registered for same Challenge Action"};
inline constexpr ErrorRow MultipleValidatorsForSameParamType{-15009, 400, "Attempting to register multiple validators for a tracker param type"};
inline constexpr ErrorRow ChallengeAlreadyRedeemed{-15010, 409, "Challenge has already been redeemed"};
}

namespace Commodities {
inline constexpr ErrorRow NoCommodityInUserInventory{-16001, 400, "The user does not have the specified commodity"};
inline constexpr ErrorRow RoundExtensionCommodityDoesNotExist{-16002, 400, "The specified round extension commodity does not exist"};
inline constexpr ErrorRow GameExpired{-16003, 400, "The game that is to be modified by this commodity has expired"};
inline constexpr ErrorRow InvalidCommodityKey{-16004, 400, "The specified commodity key is invalid"};
}

namespace HomeTurf {
inline constexpr ErrorRow PassiveItemsNotConsumable{-17000, 400, "This commodity is timed or not consumable."};
inline constexpr ErrorRow InsufficientRemainingCharge{-17001, 400, "The remaining charge on requested item is less than consume request."};
}

namespace General {
inline constexpr ErrorRow FeatureNotEnabled{-18000, 400, "Feature is not enabled"};
inline constexpr ErrorRow LanguageNotAllowed{-18001, 400, "The language provided is not allowed"};
inline constexpr ErrorRow NetworkDisconnected{-18002, 400, "Network disconnected"};
inline constexpr ErrorRow UnableToLoadScene{-18003, 400, "Unable to load scene"};
inline constexpr ErrorRow NoFriends{-18004, 400, "No friends"};
inline constexpr ErrorRow MultipleDevices{-18005, 400, "Multiple devices detected"};
inline constexpr ErrorRow DiskFull{-18006, 400, "Disk full"};
inline constexpr ErrorRow SlowNetworkDetected{-18007, 400, "Slow network connection detected"};
inline constexpr ErrorRow Maintenance{-18008, 569, "Game under maintenance"};
}

namespace QuickReactions {
inline constexpr ErrorRow MismatchedDismissed{-19000, 400, "Mismatched next quick reaction dismissed. Possible desync of Quick Reacions."};
inline constexpr ErrorRow CannotSendToSelf{-19001, 400, "Can't send Quick Reacion to self."};
inline constexpr ErrorRow NoReactionsToMarkSeen{-19002, 400, "This game has no Quick Reactions to mark seen."};
inline constexpr ErrorRow InvalidSenderForSeen{-19003, 400, "Specified Sender for Quick Reaction is not on this game."};
inline constexpr ErrorRow RecipientNotInGame{-19004, 400, "Specified Recipient for Quick Reaction is not in this game."};
}

namespace DailyRetention {
inline constexpr ErrorRow NoCalendarsConfigured{-21000, 400, "No calendars are configured."};
}

namespace MetagameObjectAdmin {
inline constexpr ErrorRow InvalidBoardCsvHeader{-22000, 400, "Invalid board CSV header row"};
inline constexpr ErrorRow InvalidCollectionRow{-22001, 400, "Invalid collection data row"};
inline constexpr ErrorRow DuplicateKeys{-22002, 400, "Duplicate keys"};
inline constexpr ErrorRow InvalidParentKey{-22003, 400, "Invalid ParentKey"};
inline constexpr ErrorRow InvalidCost{-22004, 400, "Invalid Cost"};
inline constexpr ErrorRow DbConnMismatch{-22005, 400, "Database connections do not match"};
inline constexpr ErrorRow TierNotFound{-22006, 400, "Board Tier not found"};
inline constexpr ErrorRow InvalidCSVCompletionRewards{-22007, 400, "Invalid completion rewards CSV column"};
inline constexpr ErrorRow InvalidCommodityAmount{-22008, 400, "Invalid commodity amount"};
inline constexpr ErrorRow InvalidLexaroMastersCurrencyRow{-22009, 400, "Invalid lexaro masters currency data row"};
inline constexpr ErrorRow InvalidUpgradeableCollectionRow{-22010, 400, "Invalid upgradeable collection data row"};
}

namespace Store {
inline constexpr ErrorRow InvalidPurchaseState{-23000, 400, "Invalid purchase state document."};
inline constexpr ErrorRow InvalidClientTransactionId{-23001, 400, "Invalid ClientTransactionId."};
inline constexpr ErrorRow InvalidReceipt{-23002, 400, "Invalid Receipt."};
inline constexpr ErrorRow GeneralPurchaseError{-23500, 400, "Something went wrong with the purchase."};
inline constexpr ErrorRow InvalidTransaction{-23501, 412, "Transaction in unexpected state."};
inline constexpr ErrorRow CannotAffordTransaction{-23502, 412, "Not enough currency to complete the transaction."};
}

namespace Ads {
inline constexpr ErrorRow InvalidTransaction{-24000, 400, "Invalid Transaction"};
}

namespace Incentivization {
inline constexpr ErrorRow IncentivizingUnrealUser{-25000, 500, "Attempting to Incentivize an invalid user"};
}

namespace DynamicContent {
inline constexpr ErrorRow UnknownFeatureIdentifier{-26000, 404, "Unknown feature identifier"};
inline constexpr ErrorRow ExceededConversionLimit{-26001, 403, "Exceeded maximum number of conversions"};
inline constexpr ErrorRow UserNotEligibleForFeature{-26002, 401, "User not eligible for feature"};
inline constexpr ErrorRow ActionConversionFailed{-26003, 409, "Action conversion could not happen"};
}

namespace Ftue {
inline constexpr ErrorRow CantStartWithFtueContext{-27000, 204, "The user is no longer in the ftue and can not pass that start context"};
inline constexpr ErrorRow CouldNotFindFtueMatchMeBot{-27001, 400, "The server could not find the user to setup the ftue matchme game"};
}

namespace Gifting {
inline constexpr ErrorRow ClaimedGiftsLimitReached{-28000, 400, "You have already claimed maximum number of gifts today."};
}

namespace Bots {
inline constexpr ErrorRow FailedToSelectBot{-29000, 400, "Could not locate the desired bot for the user"};
inline constexpr ErrorRow InvalidProfileGroupId{-29001, 400, "There were no bot profiles found for the provided group id {0}"};  // groupId
inline constexpr ErrorRow OutdatedBotTurnRequest{-29002, 400, "Outdated bot turn request. Game '{0}' bot '{1}': {2}."};  // gameId, botId, why
inline constexpr ErrorRow InvalidStrategyBundle{-29003, 400, "The specified strategy bundle could not be found"};
inline constexpr ErrorRow EmptyAiType{-29004, 400, "The specified ai type is empty"};
inline constexpr ErrorRow InvalidBehaviorProfile{-29005, 400, "The specified behavior profile could not be found"};
inline constexpr ErrorRow EmptyDisplayName{-29006, 400, "The specified display name is empty"};
inline constexpr ErrorRow CannotPlayTurn{27001, 500, "Bot could not play turn. Game '{0}' bot '{1}': {2}."};  // gameId, botId, why
inline constexpr ErrorRow GameNotPlayable{27004, 400, "The game is not in a playable state. Game '{0}' bot '{1}': {2}."};  // gameId, botId, why
}

namespace Duels {
inline constexpr ErrorRow IncorrectWagerRequested{-30000, 400, "Requested wager is not currently available"};
}

namespace Gauntlet {
inline constexpr ErrorRow GeneratedBoardsCountMissmatch{-30001, 400, "The configured board difficulty distribution count doesn't match with the generated boards count"};
inline constexpr ErrorRow UnexpectedLevelValue{-30002, 400, "The player's gauntlet level has an unexpected value"};
inline constexpr ErrorRow NotEnoughExtraBoardsForLevel{-30003, 400, "The player requested too many boards for this level"};
inline constexpr ErrorRow NotInSafeZone{-30004, 400, "The player can not claim rewards outside a Safe Zone"};
inline constexpr ErrorRow PayLossAversionFailed{-30005, 400, "There was an error processing the LossAversion purchase for Gauntlet"};
}

namespace SocialFeed {
inline constexpr ErrorRow ClaimedFlaggedStoresLimitReached{-31000, 400, "You have already claimed maximum number of flagged stories today."};
}

namespace TreeClimb {
inline constexpr ErrorRow InvalidPayAheadAmount{-32000, 400, "Invalid Amount specified for bypass of TreeClimb Cooldown"};
inline constexpr ErrorRow DuplicateWinningMatch{-32001, 400, "Duplicate match attempting to be added to Winning Matches list."};
}

namespace VersionStatus {
inline constexpr ErrorRow FailedToCheckVersion{-33000, 400, "Failed getting version information from HockeyApp"};
}

namespace Arenas {
inline constexpr ErrorRow TierNotFound{-34000, 400, "TierNotFound."};
inline constexpr ErrorRow InstanceNotInFuture{-34001, 400, "InstanceNotInFuture."};
}

namespace Favorites {
inline constexpr ErrorRow UnqualifiedFavorite{-35000, 400, "Not enough turns played against the requested user to favorite"};
inline constexpr ErrorRow YouHaveBlockedUser{-35001, 400, "You have blocked the user."};
}

namespace ClientLogging {
inline constexpr ErrorRow UnableToUploadToS3{-36000, 400, "Unable to upload client logs to s3"};
}

namespace User {
inline constexpr ErrorRow InvalidUserAccount{-37000, 400, "The supplied user account is invalid"};
inline constexpr ErrorRow InvalidUserEmail{-37001, 400, "The email address supplied by the player is in an invalid format"};
inline constexpr ErrorRow ImageUploadRejected{-37002, 400, "The uploaded image was rejected based on content"};
inline constexpr ErrorRow ImageUploadFailure{-37003, 400, "The image failed to upload"};
inline constexpr ErrorRow ImageUploadTimeout{-37004, 400, "The image validation service has timed out"};
inline constexpr ErrorRow ImageUploadUriFailed{-37005, 400, "The URI to the image validation endpoint failed to create"};
inline constexpr ErrorRow ImageUploadConfigEndpointMissing{-37006, 400, "The image validation endpoint is missing"};
inline constexpr ErrorRow ImageUploadConfigApiMissing{-37007, 400, "The image validation api key is missing"};
}

namespace ThirdParty {
inline constexpr ErrorRow TwoHatRejectInvalidUserId{-38000, 400, "Invalid user id supplied"};
}

namespace Chat {
inline constexpr ErrorRow RecipientUserIsBlocked{-40000, 400, "The recipient does not allow to receive messages"};
}

namespace DailyPuzzle {
inline constexpr ErrorRow CurrentCalendarNotFound{-41000, 400, "There's no active puzzle calendar for the current date"};
inline constexpr ErrorRow RewardNotFound{-41001, 400, "The calendar '{0}' has no reward in the index '{1}'"};  // calendarKey, index
inline constexpr ErrorRow PuzzleLanguageNotFound{-41002, 400, "The current calendar '{0}' has no puzzles for the language '{1}'"};  // calendarKey, locale
inline constexpr ErrorRow PuzzleNotFound{-41003, 400, "No puzzle found with the key '{0}'"};  // calendarKey
inline constexpr ErrorRow RewardNotClaimed{-41004, 400, "Reward for calendar '{0}' at index '{1}' could not be claimed"};  // calendarKey, index
inline constexpr ErrorRow RewardCannotBePaid{-41005, 400, "Reward for calendar '{0}' at index '{1}' cannot be paid - user has not enough pieces"};  // calendarKey, index
inline constexpr ErrorRow RewardIsAlreadyClaimed{-41006, 400, "Reward for calendar '{0}' at index '{1}' has already been claimed"};  // calendarKey, index
}

namespace Showdown {
inline constexpr ErrorRow IncompatiblePlayerData{-42000, 400, "The player data id {1} is not compatible with the event data id {0}"};  // eventId, playerDataEventId
inline constexpr ErrorRow MissingConfiguration{-42001, 400, "Couldn't find configuration value for id {1} compatible with type {0} "};  // configType, configId
inline constexpr ErrorRow PlayerAlreadyAddedToShowdownEvent{-42002, 400, "Player {0} was already added to Showdown tournament {1}"};  // playerId, tournamentId
inline constexpr ErrorRow MissingShowdownRequestData{-42003, 400, "Showdown request data is missing"};
inline constexpr ErrorRow InvalidPlayerStateToContinue{-42004, 400, "User cannot continue event on state: {0}"};  // status
inline constexpr ErrorRow NoFreeEntriesAvailable{-42005, 400, "There are no free entries available."};
inline constexpr ErrorRow UserShouldUseFreeEntry{-42006, 400, "There are free entries available. The player should use the free entry"};
inline constexpr ErrorRow MissingStartRequestCommodity{-42007, 400, "No expected cost entry commodity was specified"};
inline constexpr ErrorRow UserCannotAffordEntry{-42008, 400, "The user has not enough commodity in the inventory"};
inline constexpr ErrorRow UnexpectedCommodity{-42009, 400, "The commodity {0} is not a valid payment mode"};  // commodityKey
inline constexpr ErrorRow UnexpectedCommodityQuantity{-42010, 400, "Expected {1} {0}, received {2}"};  // commodityKey, expectedQuantity, actualQuantity
inline constexpr ErrorRow BuyBackNotAvailable{-42011, 400, "Buyback is not allowed for the round {0}"};  // roundIndex
inline constexpr ErrorRow ShowdownEntryNotApproved{-42012, 400, "Cannot enter Showdown event with selected start request"};
inline constexpr ErrorRow PlayerIsNotInBuybackStatus{-42013, 400, "The player is not in the Buyback status"};
inline constexpr ErrorRow ShowdownBuyBackCostNotConfigured{-42014, 400, "The Buyback cost is not configured for the round {0}"};  // roundIndex
inline constexpr ErrorRow InvalidEventId{-42015, 400, "The event {0} is not a valid Showdown event"};  // eventId
inline constexpr ErrorRow NoPlayerDataFound{-42016, 400, "There are no showdown player data for the event {0}. Please, ack an event first"};  // eventId
inline constexpr ErrorRow UnexpectedRound{-42017, 400, "Unexpected round info"};
inline constexpr ErrorRow InactiveRound{-42018, 400, "Round is not active"};
inline constexpr ErrorRow RewardsAlreadyGranted{-42019, 400, "Rewards have already been granted to the user"};
inline constexpr ErrorRow VideoAdNotValid{-42020, 400, "The VideAd listing id is not valid for Showdown Tickets"};
inline constexpr ErrorRow VideoAdLimitReached{-42021, 400, "The player has consumed all the available VideoAd entries"};
inline constexpr ErrorRow FutureEvent{-42022, 400, "The showdown event start date is in the future"};
inline constexpr ErrorRow PastEvent{-42023, 400, "The showdown event has expired"};
inline constexpr ErrorRow InvalidPlayerStateToJoin{-42024, 400, "User cannot join event on state: {0}"};  // status
inline constexpr ErrorRow InvalidPlayerStateToPlay{-42025, 400, "User cannot send score on state: {0}"};  // status
inline constexpr ErrorRow PlayerNotInRound{-42026, 400, "Tried to join round {1}, but player's round is {0}"};  // playerRound, requestedRound
inline constexpr ErrorRow NotWinningScore{-42027, 400, "The player tried to win with {1} normalized points ({0} round points) but {2} normalized points are needed"};  // playerScore, playerNormalizedScore, expectedScore
inline constexpr ErrorRow NotAvailableRound{-42028, 400, "The player requested round {2}, but the player is in the round {1} and current tournament round is {0}"};  // currentTournamentRound, playerRound, requestedRound
inline constexpr ErrorRow ResultsForDifferentRound{-42029, 400, "Received results for round {1}, but player's round is {0}"};  // playerRound, requestedRound
}

namespace RewardVideo {
inline constexpr ErrorRow RewardVideoNotLoaded{-43000, 400, "Reward Video cannot be loaded, Please try again"};
inline constexpr ErrorRow RewardVideoNotLoadedButRewarded{-43001, 400, "Reward Video cannot be loaded, but here is your reward"};
}

namespace Charms {
inline constexpr ErrorRow ActivateWrongRewardItemType{-44000, 400, "Tried to activate an inbox reward that was not a Charm Token. ItemType = {0}"};  // itemType
inline constexpr ErrorRow ActivateIncompatibleCharms{-44001, 400, "Tried to activate two incompatible Charms of the same Group and different Level"};
inline constexpr ErrorRow ActivateNonCharmBuff{-44002, 400, "Tried to activate a Buff that does not belong to the Charms Category"};
inline constexpr ErrorRow CharmTokensNotFoundInReward{-44003, 400, "No Charm tokens were found in the specified Inbox reward"};
inline constexpr ErrorRow InvalidCharmUsed{-44004, 400, "The Charm used is not valid for the current operation"};
inline constexpr ErrorRow InvalidCharmToken{-44005, 400, "The token is not a valid Charm token"};
}

namespace GoldenTile {
inline constexpr ErrorRow UnavailableGoldenTile{-45000, 400, "Unavailable Golden Tile"};
inline constexpr ErrorRow NotInPlayedTiles{-45001, 400, "Attempting to clear a Golden Tile that is not being played"};
}

namespace Adventures {
inline constexpr ErrorRow InvalidAdventuresLivesReset{-46000, 400, "Invalid Adventures lives reset request"};
}

namespace ChatRoom {
inline constexpr ErrorRow UnknownChatRoomMember{-47000, 400, "The user is not a member of the chatroom"};
inline constexpr ErrorRow InvalidAutomatedMessage{-47001, 400, "The messages is not a valid automated message"};
inline constexpr ErrorRow DuplicatedMessageType{-47002, 400, "The message type {0} already exists"};  // type
inline constexpr ErrorRow NotRegisteredMessageType{-47003, 400, "The message type {0} is not registered"};  // type
inline constexpr ErrorRow DuplicatedPushType{-47004, 400, "The push type {0} already exists"};  // type
inline constexpr ErrorRow NotRegisteredPushType{-47005, 400, "The push type {0} is not registered"};  // type
inline constexpr ErrorRow MessageNotFound{-47006, 400, "The message was not found in the chatroom"};
inline constexpr ErrorRow NotSupportedSerializationType{-47007, 400, "The serialization type is not supported"};
}

namespace LexaroTournaments {
inline constexpr ErrorRow TournamentNotFound{-48000, 400, "Tournament not found"};
inline constexpr ErrorRow TournamentFull{-48001, 400, "Tournament is full"};
inline constexpr ErrorRow TournamentMatchNotFound{-48010, 409, "Tournament match should exist but was not found"};
inline constexpr ErrorRow TournamentMatchFull{-48011, 409, "Tournament match should have a free position but was already full"};
inline constexpr ErrorRow TournamentMaxRetriesExceed{-48020, 500, "Tournament max retries policy exceed"};
inline constexpr ErrorRow TournamentMatchAlreadyMatched{-48021, 409, "Another user has already attached to this game"};
inline constexpr ErrorRow TournamentHasSecondPlayer{-48022, 409, "User is already attached to this tournament match"};
inline constexpr ErrorRow TournamentSecondPlayerInstance{-48023, 500, "Impossible to create second player instance"};
}

namespace GameRooms {
inline constexpr ErrorRow GameRoomNotFound{-49000, 404, "Room not found"};
inline constexpr ErrorRow InvalidGameRoomName{-49001, 400, "Room name is invalid due to policy"};
inline constexpr ErrorRow InvalidGameRoomDescription{-49002, 400, "Room description is invalid due to policy"};
inline constexpr ErrorRow UserIsInRoom{-49003, 400, "User is already in this game room"};
inline constexpr ErrorRow GameRoomIsFull{-49004, 400, "Room is at members capacity"};
inline constexpr ErrorRow LeaderCannotLeave{-49005, 400, "Room leader cannot leave a room"};
inline constexpr ErrorRow NotARoomMember{-49006, 400, "User is not a room member"};
inline constexpr ErrorRow GameRoomTournamentsFull{-49007, 400, "Cannot create more Tournaments of the specified type"};
inline constexpr ErrorRow InvalidParams{-49008, 400, "Invalid parameters supplied"};
inline constexpr ErrorRow UserIsBanned{-49009, 400, "User is not allowed in this game room"};
}

namespace CardCollections {
inline constexpr ErrorRow OwnedCardPackAlreadyClaimed{-50000, 400, "Card Pack already claimed"};
inline constexpr ErrorRow CardItemPackConfigNotDefined{-50001, 400, "Missing configuration for CardItemPack type {0}"};  // type
}

namespace AdRewards {
inline constexpr ErrorRow InvalidTransaction{-51000, 400, "Invalid Transaction"};
inline constexpr ErrorRow RequestNotFound{-51001, 400, "Rewards not found"};
inline constexpr ErrorRow InvalidUserRequest{-51002, 400, "User not allowed to request rewards"};
}

namespace TurnChallenge {
inline constexpr ErrorRow InvalidTurnChallenge{-52001, 400, "Challenge is allowed only for play tiles action"};
inline constexpr ErrorRow InvalidAction{-52002, 400, "Action unacceptable for the current state of the game"};
}

namespace LexaroDotCom {
inline constexpr ErrorRow OpponentNotDisconnected{-53000, 400, "The opponent is not disconnected"};
inline constexpr ErrorRow AnagramInvalidRequest{-53001, 400, "{0}"};  // validationResult
}

namespace MasterGacha {
inline constexpr ErrorRow PendingDrawRegistered{-54000, 400, "User has a pending draw to be claimed"};
inline constexpr ErrorRow NoDrawRegistered{-54001, 400, "No draw registered found"};
inline constexpr ErrorRow InvalidReRollNumber{-54002, 400, "Re-Roll number request mismatch"};
inline constexpr ErrorRow PickIsNotAnOption{-54003, 400, "The picked choice is not an option"};
inline constexpr ErrorRow GachaEventIdMismatch{-54004, 400, "Master Gacha Event Id mismatch"};
inline constexpr ErrorRow ReRollNotAvailable{-54005, 400, "No ReRoll is available"};
}

namespace Education {
inline constexpr ErrorRow MissingOpponent{-55000, 400, "Missing opponent."};
inline constexpr ErrorRow MultipleOpponents{-55001, 400, "Multiple opponents not allowed."};
inline constexpr ErrorRow TeacherNotAllowed{-55002, 400, "Opponent is not a valid teacher."};
inline constexpr ErrorRow PendingActiveGame{-55003, 400, "There is an active Education game already."};
inline constexpr ErrorRow WrongCoachingLevel{-55004, 400, "Coaching level does not exist or does not match teacher."};
inline constexpr ErrorRow MissingCoachingLevel{-55005, 400, "Missing coaching level."};
inline constexpr ErrorRow NoSuggestedMovesAvailable{-55006, 400, "No suggested moves available."};
}

namespace VureDuvid {
inline constexpr ErrorRow InvalidRewardedCardPack{-56000, 400, "Configured CardPack with Id <{0}> on VureDuvid event <{1}> does not exist"};  // id, eventId
}

namespace WebUsername {
inline constexpr ErrorRow InvalidWebUsername{-57000, 400, "Invalid WebUsername"};
inline constexpr ErrorRow WebUsernameAlreadyDefined{-57001, 400, "WebUsername Already Defined"};
inline constexpr ErrorRow WebUsernameAlreadyExists{-57002, 400, "WebUsername Already Exists"};
inline constexpr ErrorRow WebUsernameNotFound{-57003, 400, "WebUsername Not Found"};
}

namespace TermsOfService {
inline constexpr ErrorRow VersionNotSet{-58000, 400, "terms-of-service-version game config has not been set"};
}

namespace Lexarogram {
inline constexpr ErrorRow InvalidGameLocale{-59000, 400, "Invalid game locale"};
inline constexpr ErrorRow NoLexarogramToday{-59001, 404, "No lexarogram found for today"};
}

}
