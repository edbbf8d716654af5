// The game's own errors, in addition to the platform's, with code, HTTP status and message for logs. If a
// message contains {0}, the error is created with the value:
// LexaroErrors::Collections::CollectionsItemPackNotFound(id). A comment above the error names its values.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/error_row.h"

namespace Lexaro::LexaroErrors {

namespace HarbixGame {
// Has status 500, while the other rows of this group have 400, so it counts as a failure of the
// server and not of the request. One code covers both a state that is absent and one of another
// type.
inline constexpr ErrorRow MissingOrMistypedGameRulesPlayerState{
    -10003, 500, "BasePlayerStateDataParcel for player is missing or is mistyped"};
// Codes are written out and may leave gaps, as here from -10003 to -10006. A new row therefore
// doesn't move the codes of the others.
inline constexpr ErrorRow UnsupportedGameModuleRequested{
    -10006, 400, "Unsupported Game Module requested by Game Config"};
// Applies before the game has ended. RematchAlreadyCreated is the refusal for a game that already
// has its one rematch.
inline constexpr ErrorRow CantRematchOngoingGame{
    -10007, 400, "Can't create rematch for game that is still ongoing."};
inline constexpr ErrorRow RematchAlreadyCreated{
    -10008, 400, "Rematch already created for this game. Can only create one rematch per game."};
inline constexpr ErrorRow MissingAvailableBotsList{
    -10010, 400, "There were no available list of bots to start a game with"};
inline constexpr ErrorRow RequestedUserNotMatchOfDay{
    -10011, 400, "Requested User for Match of the Day is not Match of the Day"};
// Differs from UnsupportedGameModuleRequested: here no configuration matched the request, there
// the config named a module that isn't supported.
inline constexpr ErrorRow GameModuleConfigMissing{
    -10013, 400, "No valid game module configuration matching request was found"};
inline constexpr ErrorRow GameDataDesync{-10018, 400, "Game data desync"};
inline constexpr ErrorRow GameOver{-10021, 400, "Game is over."};
}

namespace LexaroGame {
// Concerns where the word lies. UnavailableTilesUsed concerns the tiles it is made of, so the two
// refusals of a move can be told apart by code.
inline constexpr ErrorRow InvalidWordPlacement{-11000, 400, "Invalid Word Placement"};
inline constexpr ErrorRow UnavailableTilesUsed{-11001, 400, "Unavailable Tiles Used"};
// The game is of the timed kind but has already started. A game without a timer gets
// NudgeOnNonTimedGame instead.
inline constexpr ErrorRow ActiveGameTimeNudge{
    -11004, 400, "Player trying to nudge the start time on a game that has already started"};
inline constexpr ErrorRow NudgeOnNonTimedGame{
    -11005, 400, "Player trying to nudge a game that is not a timed game"};
}

namespace Boosts {
inline constexpr ErrorRow BoostNotFound{-12002, 400, "The specified boost could not be found"};
// Says only that no free use is left. BoostNotAvailableThisTurn is about the limit of the turn,
// and BoostNotFound about a boost that isn't known at all.
inline constexpr ErrorRow FreeBoostNotAvailable{-12004, 400, "No free uses available for this boost"};
// The limit is counted for each rack, not for each turn or game.
inline constexpr ErrorRow MaxBlankTileBoostReached{-12005, 400, "Blank tiles limit per rack reached"};
inline constexpr ErrorRow BoostNotAvailableThisTurn{
    -12008, 400, "There are no more uses of this booster available this turn"};
}

namespace Collections {
// The text contains no {0}, so the log doesn't show which key was refused.
// CollectionsItemPackNotFound, by contrast, carries its id.
inline constexpr ErrorRow NonCollection{-13001, 400, "The specified commodity key is not a collection item"};
inline constexpr ErrorRow NotEnoughScrapToRedeem{
    -13005, 400, "The user does not have enough scrap to be able to convert"};
inline constexpr ErrorRow ScrapNotAssociatedToAlbum{-13006, 400, "The commodity is not a scrap on any Album"};
// itemPackId
inline constexpr ErrorRow CollectionsItemPackNotFound{-13008, 400, "The item pack {0} could not be found"};
// The message speaks only of a higher rarity, so a card with the same rarity as the wildcard
// doesn't fit this error.
inline constexpr ErrorRow PickedCardRarityHigherThanWildcard{
    -13009, 400, "The picked card rarity is higher than Wildcard rarity"};
inline constexpr ErrorRow CardsDoNotBelongToSameCollectionAlbum{
    -13010, 400, "Card do not belong to the same Collection Album"};
// One code stands for two causes: the wildcard isn't owned, or the picked card is already owned.
// Code that handles the error can't tell from it which one applied.
inline constexpr ErrorRow WildCardExchangeNotAllowed{-13011, 400,
    "The exchange can not be done because the user does not own the wildcard or already possesses the picked card"};
}

namespace Challenges {
inline constexpr ErrorRow NoChallengeFound{-15002, 400, "No valid challenge was found"};
inline constexpr ErrorRow NotReadyForDismissal{-15003, 400, "Requested challenges not ready for dismissal"};
// Concerns the order of purchase: if milestone 3 is the next one available, a request for
// milestone 4 fits this error. A milestone that is already earned has
// CannotPurchaseEarnedMilestone.
inline constexpr ErrorRow CannotSkipMilestones{-15005, 400, "Can only purchase next available milestone"};
inline constexpr ErrorRow MilestoneNotPurchaseable{
    -15006, 400, "Attempting to purchase a milestone that is not purchaseable"};
inline constexpr ErrorRow CannotPurchaseEarnedMilestone{
    -15007, 400, "Cannot purchase a milestone that has already been earned"};
}

namespace Commodities {
inline constexpr ErrorRow NoCommodityInUserInventory{
    -16001, 400, "The user does not have the specified commodity"};
}

namespace General {
// This group also describes states of the device, such as a full disk or a lost connection. Those
// rows have a status too, so a 400 here doesn't prove that a server answered.
inline constexpr ErrorRow FeatureNotEnabled{-18000, 400, "Feature is not enabled"};
inline constexpr ErrorRow NetworkDisconnected{-18002, 400, "Network disconnected"};
inline constexpr ErrorRow UnableToLoadScene{-18003, 400, "Unable to load scene"};
inline constexpr ErrorRow MultipleDevices{-18005, 400, "Multiple devices detected"};
inline constexpr ErrorRow DiskFull{-18006, 400, "Disk full"};
// 569 isn't a registered HTTP status, and no other row here uses it, so maintenance can be
// recognised by the status alone. A generic HTTP client treats an unknown 5xx status like 500.
inline constexpr ErrorRow Maintenance{-18008, 569, "Game under maintenance"};
}

namespace Store {
inline constexpr ErrorRow InvalidPurchaseState{-23000, 400, "Invalid purchase state document."};
inline constexpr ErrorRow InvalidClientTransactionId{-23001, 400, "Invalid ClientTransactionId."};
// Names no cause. Code that must react to a particular failure needs one of the more specific rows
// of this group.
inline constexpr ErrorRow GeneralPurchaseError{-23500, 400, "Something went wrong with the purchase."};
// 412 is Precondition Failed in HTTP. The other rows of this group have 400, so a check for 400
// alone misses a lack of currency.
inline constexpr ErrorRow CannotAffordTransaction{
    -23502, 412, "Not enough currency to complete the transaction."};
}

namespace Bots {
// gameId, botId, why
inline constexpr ErrorRow CannotPlayTurn{27001, 500, "Bot could not play turn. Game '{0}' bot '{1}': {2}."};
// gameId, botId, why
inline constexpr ErrorRow GameNotPlayable{
    27004, 400, "The game is not in a playable state. Game '{0}' bot '{1}': {2}."};
}

namespace Gauntlet {
// Name and message describe the same condition from two sides: the request asks for more boards
// than the level has to give.
inline constexpr ErrorRow NotEnoughExtraBoardsForLevel{
    -30003, 400, "The player requested too many boards for this level"};
inline constexpr ErrorRow NotInSafeZone{-30004, 400, "The player can not claim rewards outside a Safe Zone"};
inline constexpr ErrorRow PayLossAversionFailed{
    -30005, 400, "There was an error processing the LossAversion purchase for Gauntlet"};
}

namespace TreeClimb {
inline constexpr ErrorRow InvalidPayAheadAmount{
    -32000, 400, "Invalid Amount specified for bypass of TreeClimb Cooldown"};
}

namespace Arenas {
inline constexpr ErrorRow TierNotFound{-34000, 400, "TierNotFound."};
}

namespace Favorites {
inline constexpr ErrorRow UnqualifiedFavorite{
    -35000, 400, "Not enough turns played against the requested user to favorite"};
}

namespace User {
inline constexpr ErrorRow ImageUploadRejected{
    -37002, 400, "The uploaded image was rejected based on content"};
}

namespace Chat {
inline constexpr ErrorRow RecipientUserIsBlocked{
    -40000, 400, "The recipient does not allow to receive messages"};
}

namespace DailyPuzzle {
// calendarKey, index
inline constexpr ErrorRow RewardNotFound{-41001, 400, "The calendar '{0}' has no reward in the index '{1}'"};
// calendarKey, index
inline constexpr ErrorRow RewardCannotBePaid{
    -41005, 400, "Reward for calendar '{0}' at index '{1}' cannot be paid - user has not enough pieces"};
// calendarKey, index
inline constexpr ErrorRow RewardIsAlreadyClaimed{
    -41006, 400, "Reward for calendar '{0}' at index '{1}' has already been claimed"};
}

namespace Showdown {
// eventId, playerDataEventId
inline constexpr ErrorRow IncompatiblePlayerData{
    -42000, 400, "The player data id {1} is not compatible with the event data id {0}"};
// playerId, tournamentId
inline constexpr ErrorRow PlayerAlreadyAddedToShowdownEvent{
    -42002, 400, "Player {0} was already added to Showdown tournament {1}"};
// The request carries no Showdown data at all. If only the commodity for the entry is absent,
// MissingStartRequestCommodity fits.
inline constexpr ErrorRow MissingShowdownRequestData{-42003, 400, "Showdown request data is missing"};
// status
inline constexpr ErrorRow InvalidPlayerStateToContinue{
    -42004, 400, "User cannot continue event on state: {0}"};
inline constexpr ErrorRow NoFreeEntriesAvailable{-42005, 400, "There are no free entries available."};
// The counterpart of NoFreeEntriesAvailable: a paid entry is refused as long as a free one is
// left, and a free entry is refused once none is left.
inline constexpr ErrorRow UserShouldUseFreeEntry{
    -42006, 400, "There are free entries available. The player should use the free entry"};
inline constexpr ErrorRow MissingStartRequestCommodity{
    -42007, 400, "No expected cost entry commodity was specified"};
// The commodity was named, but the inventory holds too little of it. UnexpectedCommodityQuantity
// is about the amount in the request, not the amount owned.
inline constexpr ErrorRow UserCannotAffordEntry{
    -42008, 400, "The user has not enough commodity in the inventory"};
// commodityKey
inline constexpr ErrorRow UnexpectedCommodity{-42009, 400, "The commodity {0} is not a valid payment mode"};
// commodityKey, expectedQuantity, actualQuantity
inline constexpr ErrorRow UnexpectedCommodityQuantity{-42010, 400, "Expected {1} {0}, received {2}"};
inline constexpr ErrorRow PlayerIsNotInBuybackStatus{-42013, 400, "The player is not in the Buyback status"};
// eventId
inline constexpr ErrorRow NoPlayerDataFound{
    -42016, 400, "There are no showdown player data for the event {0}. Please, ack an event first"};
// Concerns a single round. FutureEvent and PastEvent concern the whole event, before its start and
// after its end.
inline constexpr ErrorRow InactiveRound{-42018, 400, "Round is not active"};
inline constexpr ErrorRow RewardsAlreadyGranted{-42019, 400, "Rewards have already been granted to the user"};
inline constexpr ErrorRow VideoAdLimitReached{
    -42021, 400, "The player has consumed all the available VideoAd entries"};
inline constexpr ErrorRow FutureEvent{-42022, 400, "The showdown event start date is in the future"};
inline constexpr ErrorRow PastEvent{-42023, 400, "The showdown event has expired"};
// status
inline constexpr ErrorRow InvalidPlayerStateToJoin{-42024, 400, "User cannot join event on state: {0}"};
// status
inline constexpr ErrorRow InvalidPlayerStateToPlay{-42025, 400, "User cannot send score on state: {0}"};
// playerRound, requestedRound
inline constexpr ErrorRow PlayerNotInRound{-42026, 400, "Tried to join round {1}, but player's round is {0}"};
// playerScore, playerNormalizedScore, expectedScore
inline constexpr ErrorRow NotWinningScore{-42027, 400,
    "The player tried to win with {1} normalized points ({0} round points) but {2} normalized points are needed"};
}

namespace RewardVideo {
inline constexpr ErrorRow RewardVideoNotLoaded{
    -43000, 400, "Reward Video cannot be loaded, Please try again"};
}

namespace Charms {
// Both conditions must hold: two Charms of one Group with Levels 1 and 2 fit this error, while the
// same Level or different Groups don't.
inline constexpr ErrorRow ActivateIncompatibleCharms{
    -44001, 400, "Tried to activate two incompatible Charms of the same Group and different Level"};
}

namespace GoldenTile {
inline constexpr ErrorRow UnavailableGoldenTile{-45000, 400, "Unavailable Golden Tile"};
// Concerns clearing a Golden Tile that isn't among the played tiles, whereas UnavailableGoldenTile
// says that the tile can't be had.
inline constexpr ErrorRow NotInPlayedTiles{
    -45001, 400, "Attempting to clear a Golden Tile that is not being played"};
}

namespace Adventures {
inline constexpr ErrorRow InvalidAdventuresLivesReset{-46000, 400, "Invalid Adventures lives reset request"};
}

namespace ChatRoom {
inline constexpr ErrorRow UnknownChatRoomMember{-47000, 400, "The user is not a member of the chatroom"};
// Has status 400 although something wasn't found. Only GameRoomNotFound uses 404 here, so other
// missing things must be recognised by their code.
inline constexpr ErrorRow MessageNotFound{-47006, 400, "The message was not found in the chatroom"};
}

namespace LexaroTournaments {
inline constexpr ErrorRow TournamentNotFound{-48000, 400, "Tournament not found"};
inline constexpr ErrorRow TournamentFull{-48001, 400, "Tournament is full"};
}

namespace GameRooms {
// The only row with status 404. Code that handles only 400 for the errors of game rooms misses it.
inline constexpr ErrorRow GameRoomNotFound{-49000, 404, "Room not found"};
inline constexpr ErrorRow InvalidGameRoomName{-49001, 400, "Room name is invalid due to policy"};
inline constexpr ErrorRow InvalidGameRoomDescription{
    -49002, 400, "Room description is invalid due to policy"};
// The opposite of NotARoomMember: this one refuses a user who is already in the room, the other a
// user who isn't.
inline constexpr ErrorRow UserIsInRoom{-49003, 400, "User is already in this game room"};
inline constexpr ErrorRow GameRoomIsFull{-49004, 400, "Room is at members capacity"};
inline constexpr ErrorRow LeaderCannotLeave{-49005, 400, "Room leader cannot leave a room"};
inline constexpr ErrorRow NotARoomMember{-49006, 400, "User is not a room member"};
// The limit is counted for each type of tournament, so a room that is full for one type may still
// accept another.
inline constexpr ErrorRow GameRoomTournamentsFull{
    -49007, 400, "Cannot create more Tournaments of the specified type"};
inline constexpr ErrorRow UserIsBanned{-49009, 400, "User is not allowed in this game room"};
}

namespace CardCollections {
inline constexpr ErrorRow OwnedCardPackAlreadyClaimed{-50000, 400, "Card Pack already claimed"};
}

namespace AdRewards {
inline constexpr ErrorRow RequestNotFound{-51001, 400, "Rewards not found"};
}

namespace TurnChallenge {
inline constexpr ErrorRow InvalidTurnChallenge{
    -52001, 400, "Challenge is allowed only for play tiles action"};
inline constexpr ErrorRow InvalidAction{-52002, 400, "Action unacceptable for the current state of the game"};
}

namespace LexaroDotCom {
// The message is nothing but the value, so the log shows the validation result without any
// context. With the value "too short", the whole message is "too short".
inline constexpr ErrorRow AnagramInvalidRequest{-53001, 400, "{0}"};  // validationResult
}

namespace MasterGacha {
// A draw waits to be claimed. NoDrawRegistered is the opposite case, in which there is no draw to
// work with.
inline constexpr ErrorRow PendingDrawRegistered{-54000, 400, "User has a pending draw to be claimed"};
inline constexpr ErrorRow NoDrawRegistered{-54001, 400, "No draw registered found"};
// Concerns a number that doesn't match, while ReRollNotAvailable means that no re-roll is left to
// make.
inline constexpr ErrorRow InvalidReRollNumber{-54002, 400, "Re-Roll number request mismatch"};
inline constexpr ErrorRow PickIsNotAnOption{-54003, 400, "The picked choice is not an option"};
inline constexpr ErrorRow GachaEventIdMismatch{-54004, 400, "Master Gacha Event Id mismatch"};
inline constexpr ErrorRow ReRollNotAvailable{-54005, 400, "No ReRoll is available"};
}

// Refusals of a phone number, and of the code that verifies it.
namespace PhoneNumbers {
// The codes of this group are positive, as in Bots, while the other groups use negative ones, so a
// test for code < 0 misses them. The leading 500 is part of the code; the status is 400.
inline constexpr ErrorRow WrongCode{500000, 400, "The code is wrong"};
inline constexpr ErrorRow WrongNumber{500001, 400, "This is no phone number"};
inline constexpr ErrorRow ExpiredCode{500002, 400, "The code is too old"};
inline constexpr ErrorRow TakenNumber{500003, 400, "Another account has this number"};
}

namespace SocialFeed {
// The groups aren't sorted by code: -31000 stands here after 500003 and before -55002. Look
// through the whole list before choosing a new code, since the neighbours don't show which numbers
// are taken.
inline constexpr ErrorRow ClaimedFlaggedStoresLimitReached{
    -31000, 400, "You have already claimed maximum number of flagged stories today."};
}

namespace Education {
inline constexpr ErrorRow TeacherNotAllowed{-55002, 400, "Opponent is not a valid teacher."};
inline constexpr ErrorRow PendingActiveGame{-55003, 400, "There is an active Education game already."};
// Covers a level that doesn't exist and one that belongs to another teacher. A request without a
// level has MissingCoachingLevel.
inline constexpr ErrorRow WrongCoachingLevel{
    -55004, 400, "Coaching level does not exist or does not match teacher."};
inline constexpr ErrorRow MissingCoachingLevel{-55005, 400, "Missing coaching level."};
inline constexpr ErrorRow NoSuggestedMovesAvailable{-55006, 400, "No suggested moves available."};
}

}
