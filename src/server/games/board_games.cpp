#include "server/games/board_games.h"

#include "base/guid.h"
#include "match/core/api/records/settings.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/mode_rules.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/rack_rules.h"
#include "rules/words/anagram_finder.h"
#include "rules/words/bots/bot_move_helper.h"
#include "server/core/content.h"
#include "server/economy/prize_boxes.h"
#include "server/economy/quests.h"
#include "server/games/boosts.h"
#include "server/games/extensions.h"
#include "server/games/game_store.h"
#include "server/games/newcomers.h"
#include "server/games/opponents.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/levels.h"
#include "server/players/players.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"
#include "server/social/game_rooms.h"
#include "server/social/match_of_the_day.h"
#include "server/social/residents.h"

namespace Lexaro::Server {

// ---- The players of a new game ----

static constexpr int Anybody = -1;  // in place of a user id: the server picks the opponent

static bool CanBePickedAtRandom(const Opponent& opponent) {
    return opponent.Identity == BotIdentity::ONLINE_NOW || opponent.Identity == BotIdentity::SPECIAL_GUEST;
}

// Picks a computer player for a caller who hasn't named an opponent. The criteria, the most important first:
// - Opponents that the caller has blocked are picked only if there are no others.
// - Those with the fewest games in the caller's list come first. The last opponent counts as having one game
//   more, for variety. So does the opponent of the day, who has a card with a prize.
// - Those with a similar Elo rating come first: the nearest nine, then the next nine, and so on.
static int PickOpponent(Call& call, const std::vector<int>& playerIds) {
    static constexpr size_t GroupSize = 9;
    static constexpr int MaxGamesToSearch = 20;  // for the last opponent
    std::vector<int> free, blocked;
    for (auto& opponent : Opponents()) {
        if (!CanBePickedAtRandom(*opponent) || std::ranges::count(playerIds, opponent->UserId)) continue;
        auto& list = HasBlocked(call.database, call.userId, opponent->UserId) ? blocked : free;
        list.push_back(opponent->UserId);
    }
    const GameStore games(call.database);
    const auto last =
        games.FindLast(call.userId, MaxGamesToSearch, [](auto& game) { return game.Players.size() > 1; });
    std::map<std::pair<size_t, size_t>, std::vector<int>> groups;  // by number of games, then by Elo distance
    const int opponentOfTheDay = FindOpponentOfTheDay(call);
    const auto& candidates = free.empty() ? blocked : free;
    size_t rank = 0;
    for (int rival : NearestInElo(call.database, call.userId, candidates, Opponents().size())) {
        const bool comesLater = rival == opponentOfTheDay || (last && last->Player(rival));
        const auto sharedGames = games.FindShared(call.userId, rival, false);
        const size_t distance = rank++ / GroupSize;
        groups[{sharedGames.size() + comesLater, distance}].push_back(rival);
    }
    auto& nearest = groups.begin()->second;
    // Each group is sorted by Elo distance. The lower of two draws makes the nearest opponents more likely.
    const int firstDraw = ThreadSafeRandom::Random().Next(int(nearest.size()));
    const int secondDraw = ThreadSafeRandom::Random().Next(int(nearest.size()));
    return nearest[size_t(std::min(firstDraw, secondDraw))];
}

// The user id of the opponent that the request names: Anybody if it names none, 0 if there is no such player.
static int FindRequestedOpponent(Call& call, const LexaroGameCreateOpponent& request) {
    if (auto* computer = FindOpponent(request.OpponentUserId.value_or(0))) return computer->UserId;
    if (FindBriefProfile(call.database, request.OpponentUserId.value_or(0))) return *request.OpponentUserId;
    if (request.OpponentName.Empty()) return request.OpponentUserId.value_or(0) <= 0 ? Anybody : 0;
    for (int userId : FindUsersNamed(call.database, request.OpponentName)) {
        const auto profile = FindBriefProfile(call.database, userId);
        // Players who hide from searches can be found only by those who have them as a friend already.
        if (profile && (!profile->PrivacyHideFromSearches || IsFavorite(call, userId))) return userId;
    }
    return 0;
}

void LeaveGame(Call& call, const Text& id) {
    const GameStore games(call.database);
    if (const auto game = games.Find(id)) {
        PayTurnRewards(call.database, *game);
        games.Save(*game);
    }
    games.Leave(id, call.userId);
}

// A player has only one practice game at a time, so a new one ends the last. Games with more than two
// players don't count as practice.
static void EndPracticeGame(Call& call, int userId) {
    auto* opponent = FindOpponent(userId);
    if (!opponent || opponent->Identity != BotIdentity::PRACTICE) return;
    for (auto& partner : Opponents()) {
        if (partner->Identity != BotIdentity::PRACTICE) continue;
        for (auto& id : GameStore(call.database).FindShared(call.userId, partner->UserId, false)) {
            if (GameStore(call.database).PlayersOf(id).size() == 2) LeaveGame(call, id);
        }
    }
}

// The number of games with one other player that a person's list can hold. A finished game counts until the
// person has looked at its result.
static constexpr int MaxGamesWithOnePerson = 50;

std::vector<int> FindPlayers(Call& call, const LexaroGameCreateRequest& request, size_t maxPlayers) {
    auto requestedOpponents = request.Opponents();
    if (requestedOpponents.empty()) requestedOpponents.push_back(Make<LexaroGameCreateOpponent>());
    if (requestedOpponents.size() >= maxPlayers) {
        throw CommonException(LexaroErrors::HarbixGame::GameModuleConfigMissing);
    }
    std::vector<int> players{call.userId};
    for (auto& opponent : requestedOpponents) {
        const int userId =
            OpponentForDifficulty(FindRequestedOpponent(call, *opponent), request.DifficultyKey);
        if (!userId) throw CommonException(Errors::Games::OpponentNameNotFound);
        if (HasBlocked(call.database, userId, call.userId)) {
            throw CommonException(Errors::Games::UserHasBlockedYou);
        }
        if (userId != Anybody && std::ranges::count(players, userId)) {
            throw CommonException(Errors::Games::CannotPlaySelf);
        }
        if (IsPerson(userId) &&
            std::ssize(GameStore(call.database).FindShared(userId, call.userId, false)) >=
                MaxGamesWithOnePerson) {
            throw CommonException(Errors::General::TooManyRequests);
        }
        players.push_back(userId);
    }
    for (int& userId : players) {
        if (userId == Anybody) userId = PickOpponent(call, players);
        if (players.size() == 2) EndPracticeGame(call, userId);
    }
    return players;
}

// ---- The start of a game ----

Text NewGameId() {
    std::array<uint8_t, 16> bytes;
    ThreadSafeRandom::Random().NextBytes(bytes);
    return Guid(bytes).ToString();
}

Ref<GameDetailDto> NewBoardGame(
    const LexaroGameCreateRequest& request, const std::vector<int>& players, GameMode mode) {
    auto game = NewClassicGame(NewGameId(), players,
        ReadBoard(ContentFolder() / "rules/boards/classic.txt", request.Locale), request.Locale);
    game->GameMode = mode;
    CopyRequestDetails(*game, request);
    return game;
}

Ref<GameDetailDto> NewModernGame(const LexaroGameCreateRequest& request, const std::vector<int>& players) {
    auto game = NewBoardGame(request, players, GameMode::MODERN);
    AddBoosts(*game, FreeBoosts);
    AddPowerMeter(*game);
    return game;
}

// Easy racks for the first turns of a new player.
static Ref<RiggedRackConfig> EasyRacks() {
    auto racks = Make<RiggedRackConfig>();
    racks->Turns = 6;
    racks->Vowels = racks->Consonants = 3;
    racks->MaxRepeatLetters = 2;
    return racks;
}

void CopyRequestDetails(GameDetailDto& game, const LexaroGameCreateRequest& request) {
    game.StartContext = request.StartContext;
    game.GameCreateFunnel = request.GameCreationFunnel;
    game.LastTurnDate = game.StartDate;
    for (auto& player : game.Players) {
        player->PlayerType =
            FindOpponent(player->UserId) && !IsResident(player->UserId) ? PlayerType::Bot : PlayerType::Human;
    }

    auto header = GetParcelOrFail<GameHeaderDataParcel>(game.Data);
    header->NudgeInterval = MinutesBetweenNudges;
    header->LastGameId = request.GameIdToRematch;
    header->StartContext = request.StartContext;
    header->IsFtueGame = IsForNewcomer(request.StartContext);
    header->Metadata = request.Metadata;
    header->GameMode = game.GameMode;
    header->GameType = game.GameType;
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    classic->BotDifficultyKey = request.DifficultyKey;
    classic->BotDifficultyKeyEnum = request.BotDifficultyKey;
    if (header->IsFtueGame) classic->RiggedRack = EasyRacks();
}

// Lets the client show at once how each word fills the daily chests. It does so only in ordinary games, but
// the points of other matches count for the chests, too.
static void AddDailyPoints(GameDetailDto& game) {
    if (!ModeRules::IsOrdinary(game.GameMode)) return;
    auto points = Make<DailyPointsDataParcel>();
    points->ScoreScalar = 1;
    game.Data.push_back(points);
    game.Config->Modules.push_back("DailyPointsModule");
}

// Whether the caller has marked somebody in the game as a favourite, or has accepted an offer to play with
// friends, whose list also has other players. Practice partners don't count, because the player chooses how
// well they play.
static bool IsWithFriend(Call& call, const GameDetailDto& game) {
    const bool isOffered =
        game.StartContext == StartContext::PlayAFriend || game.GameCreateFunnel == "PlayWithFriendsPopup";
    return std::ranges::any_of(game.Players, [&](auto& player) {
        auto* opponent = FindOpponent(player->UserId);
        const bool isPartner = opponent && opponent->Identity == BotIdentity::PRACTICE;
        return player->UserId != call.userId && !isPartner && (isOffered || IsFavorite(call, player->UserId));
    });
}

void DealRacks(const Ref<GameDetailDto>& game, GameLocale locale) {
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(locale));
    manager.ProcessAction(MakeStartAction(*game));
}

// Whether the letters of the rack spell a common word of five letters or more. Blanks aren't used.
static bool HoldsFamiliarWord(GameLocale locale, std::span<const Text> rack) {
    static constexpr int MinLetters = 5;
    std::string letters;
    for (auto& letter : rack) {
        if (letter != Text(Tile::BLANK_LETTER)) {
            letters += CharacterMappings::ConvertAllMultiCharacters(locale, letter);
        }
    }
    const auto words =
        FindAnagrams(*DictionaryManager::ForLocale(locale, DawgType::Familiar)->Dawg(), {locale, letters});
    // The longest words come first.
    return !words.empty() && words.begin()->first >= MinLetters;
}

// Deals the racks in a copy of the game, and checks them. New players must get a familiar word, too.
static bool DealsPlayableRacks(const Ref<GameDetailDto>& game) {
    auto trial = DeepCopy(game);
    // The other modules aren't needed, and may charge the players.
    trial->Config->Modules = {"ClassicLexaroGameModule"};
    DealRacks(trial, *trial->GameLocale());
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(trial->Data);
    const bool isForNewcomer = GetParcelOrFail<GameHeaderDataParcel>(game->Data)->IsFtueGame;
    return std::ranges::all_of(classic->Players, [&](auto& player) {
        auto& rack = player.template As<LexaroPlayerStateDataParcel>()->Rack;
        return IsPlayable(classic->Locale, BotMoveHelper::CreateRack(classic->Locale, rack)) &&
            (!isForNewcomer || FindOpponent(player->UserId) || HoldsFamiliarWord(classic->Locale, rack));
    });
}

void ChooseRandomSeed(const Ref<GameDetailDto>& game) {
    const bool isForNewcomer = GetParcelOrFail<GameHeaderDataParcel>(game->Data)->IsFtueGame;
    const int maxTries = isForNewcomer ? 50 : 5;
    for (int tries = 1; tries <= maxTries && !DealsPlayableRacks(game); ++tries) {
        GetParcelOrFail<GameHeaderDataParcel>(game->Data)->RandomSeed =
            StringToSeed(Concat(game->GameId, '/', tries)) | 1;
    }
}

void BeginGame(Call& call, const Ref<GameDetailDto>& game) {
    ChooseRandomSeed(game);
    AddStarRewards(*game, IsWithFriend(call, *game));
    AddDailyPoints(*game);
    DealRacks(game, *game->GameLocale());
    PrepareBoosts(*game);
    UpdateStatistics(call.database, *game);
}

Ref<Response> SaveNewGame(Call& call, const Ref<GameDetailDto>& game) {
    const GameStore games(call.database);
    const auto header = GetParcelOrFail<GameHeaderDataParcel>(game->Data);
    const auto lastGame = header->LastGameId.Empty() ? nullptr : games.Find(header->LastGameId, call.userId);
    if (lastGame) {
        header->RematchStreak = GetParcelOrFail<GameHeaderDataParcel>(lastGame->Data)->RematchStreak + 1;
    }
    games.Save(*game);
    games.AddPlayers(*game);
    NotifyOthers(call, *game);
    return Response::Success<GameDetailDto>(game);
}

// ---- Turns ----

Ref<Error> AdmitBoardAction(
    Call& call, GameDetailDto& game, const Ref<ActionBase>& action, ActionFilter isPosted) {
    // The date comes from the client, whose clock may be ahead.
    action->TurnDate = std::min(action->TurnDate, Now());
    auto extension = action.As<ExtendGameAction>();
    if (extension && isPosted(*action)) {
        if (auto refusal = SpendExtension(call, game, *extension)) return refusal;
    }
    if (auto refusal = WhyRefused(game, *action, call.userId, isPosted)) return refusal;
    auto boost = action.As<BoostUsageAction>();
    return boost ? CheckBoostUse(game, *boost) : nullptr;
}

Ref<Error> AdmitTimedAction(
    Call& call, GameDetailDto& game, const Ref<ActionBase>& action, ActionFilter isPosted) {
    action->TurnDate = Now();
    return AdmitBoardAction(call, game, action, isPosted);
}

void DoNothing(Call&, GameDetailDto&) {}
void IgnoreTimeout(HxGameProgressManager&) {}

void PayForTurns(Call& call, GameDetailDto& game) {
    const auto counted = UpdateStatistics(call.database, game);
    RecordRoomGame(call.database, game);
    RecordMatchOfTheDay(call, game);
    AdvanceQuests(call, game, counted);
    // Whoever leaves a group match is paid at once, because the others may never finish it.
    const bool othersWait = Settings::MatchPrizesAtItsEnd() && !game.IsGameOver();
    PayTurnRewards(call.database, game, /*onlyThoseWhoLeft=*/othersWait);
}

void PayForTurnsAndWin(Call& call, GameDetailDto& game) {
    PayForTurns(call, game);
    AwardPrizeBox(call, game);
}

// There are no invitations in modes where leaving counts as a loss from the first turn on.
void UpdateInvitationStatus(GameDetailDto& game) {
    if (game.IsGameOver() || game.Players.size() != 2 || ModeRules::IsForfeitLoss(game.GameMode)) return;
    const int invited = game.Players.back()->UserId;  // the first player has started the game
    const bool hasAnswered =
        std::ranges::any_of(GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions, [&](auto& action) {
            return action->UserId == invited &&
                (action.template Is<CompleteTurnActionBase>() || action.template Is<AcceptGameAction>());
        });
    game.Status = hasAnswered ? GameStatus::Playing : GameStatus::Requested;
}

void NotifyOthers(Call& call, const GameDetailDto& game) {
    GameUpdateDomainEvent update;
    update.SenderId = call.userId;
    update.GameId = game.GameId;
    for (auto& player : game.Players) {
        update.NextTurn = player->UserId == game.CurrentPlayerId;
        if (player->UserId != call.userId && !GameStore(call.database).HasLeft(game.GameId, player->UserId)) {
            call.push.Send(player->UserId, update);
        }
    }
    PlanResidentTurn(call, game);
}

}
