/*
 * Numbers the fields of the records that describe games from the outside: a game with its details
 * or summary, lists of games, events about them, and the players. A number has a meaning only
 * within its own record.
 */
#include "rules/play/api/records/game.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/records/invites.h"
#include "wire/api/enums/small_modules.h"

namespace Lexaro {

RECORD(GameModuleConfig, Id = 1, MinClientVersion = 2, Modules = 3);
RECORD(BaseGameDto, GameId = 1, Version = 2, GameType = 3, GameMode = 4, Status = 5, CurrentPlayerId = 6, WinningPlayerId = 7,
    ResigningPlayerId = 8, GameOverReason = 9, Players = 10, StartDate = 11, NextNudgeDate = 12, LastTurnDate = 13, Config = 14,
    StartContext = 15, IsAutoForfeit = 16, GameCreateFunnel = 17, DisconnectedPlayerId = 18);
RECORD(ClientCreateGameUpdateDto, GameId = 101);
// Data here and SummaryData in GameSummaryDto both have the number 101, so a reader must know
// which of the two types it has before it can interpret the field.
RECORD(GameDetailDto, Data = 101, Expires = 102);
RECORD(GameSummaryDto, SummaryData = 101);
// Games and RemovedGameIds have the same numbers as in the response below, but LastRefresh exists
// only here.
RECORD(HarbixGameHistory, Games = 1, RemovedGameIds = 2, LastRefresh = 3);
RECORD(HarbixGamesListResponse, Games = 1, RemovedGameIds = 2);
RECORD(GameNudgeDomainEvent, SenderId = 1, GameId = 2);
RECORD(GameUpdateDomainEvent, SenderId = 1, GameId = 2, NextTurn = 3);
// The numbers run from 1 to 34 without a 12, so the highest number isn't the count of the fields,
// which is 33.
RECORD(BasePlayer, UserId = 1, Name = 2, DisplayName = 3, PictureUrl = 4, Level = 5, PlayerType = 6, Traits = 7, VanityItems = 8,
    LastSeen = 9, OnlineStatus = 10, FacebookId = 11, PrimaryLanguage = 13, PlayedLanguages = 14, Xp = 15, SpiritAnimal = 16,
    InviteToken = 17, IsBlocked = 18, HasBlockedMe = 19, Created = 20, IsFavorite = 21, ProfilePictureApproved = 22,
    PlayerAttributes = 23, LeagueTierId = 24, IsFbFriend = 25, LastRefresh = 26, IsAddressBookConnected = 27,
    IsAddressBookFriend = 28, DefaultGameMode = 29, IsPhoneNumberVerified = 30, HighestClientVersion = 31,
    IsAvailableToLexaroDotComInvite = 32, PictureSmallUrl = 33, WebUsername = 34);
RECORD(Prize, CommodityKey = 1, Quantity = 2);

}
