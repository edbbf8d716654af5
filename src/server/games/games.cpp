// The games that people play here, and every turn that is taken in them.
#include "base/guid.h"
#include "metagame/api/records/progression.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/algorithms.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/game_summary.h"
#include "rules/play/posted_actions.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/prize_boxes.h"
#include "server/economy/quests.h"
#include "server/games/boosts.h"
#include "server/games/extensions.h"
#include "server/games/opponents.h"
#include "server/modes/adventures.h"
#include "server/modes/arenas.h"
#include "server/modes/blitz.h"
#include "server/modes/coaching.h"
#include "server/modes/daily_puzzle.h"
#include "server/modes/express.h"
#include "server/modes/ladders.h"
#include "server/modes/minigames.h"
#include "server/modes/showdown.h"
#include "server/players/accounts.h"
#include "server/players/levels.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"
#include "server/social/chat.h"
#include "server/social/game_rooms.h"
#include "social/api/records/reactions.h"

namespace Lexaro::Server {

static constexpr int FreeBoosts = 1;  // of each kind, for each player of a modern game
static constexpr int MinutesBetweenNudges = 60;
static constexpr size_t MostPlayers = 4;

// ---- Kept games ----

static Ref<GameDetailDto> ReadGame(const Value& bytes) { return Unpack<GameDetailDto>(bytes.As<Bytes>()); }

static void EndOverdueGames(Call& call);

// The one that the route names, if the player sits in it.
static Ref<GameDetailDto> FindGame(Call& call) {
    EndOverdueGames(call);
    auto rows = call.database.Run("SELECT game FROM games JOIN seats ON seats.game_id = games.id WHERE id = ? AND user = ?", {call.names[0], call.userId});
    return rows.empty() ? nullptr : ReadGame(rows[0][0]);
}

static void SaveGame(Database& database, const GameDetailDto& game) {
    database.Run("INSERT OR REPLACE INTO games (id, version, game) VALUES (?, ?, ?)", {game.GameId, game.Version, Pack(game)});
    NoteDeadline(database, game);
}

static Ref<Response> Unknown() { return Response::Failure(Errors::Games::DoesntHaveGame); }

// The client chooses the next game among its own.
static Ref<Response> ConfigureNextGame(Call&) {
    auto config = Make<EottNextGameResponse>();
    config->IsEndOfTurnTrayVisible = true;
    config->MaxActiveGamesCount = 12;
    config->BotsTimeOut = 60;
    return Response::Success<EottNextGameResponse>(config);
}

static Ref<Response> ListGames(Call& call) {
    EndOverdueGames(call);
    auto known = call.Body<LexaroGameListRequest>()->ExistingGames;
    auto list = Make<HarbixGamesListResponse>();
    for (auto& row : call.database.Run("SELECT id, version, game FROM games JOIN seats ON game_id = id WHERE user = ? AND NOT done", {call.userId})) {
        auto id = row[0].As<Text>();
        if (known.Get(id, -1) != row[1].To<int>()) list->Games.push_back(ReadGame(row[2]));
        known.Remove(id);
    }
    if (auto puzzle = TodaysPuzzle(call); puzzle && !puzzle->IsGameOver()) {
        if (known.Get(puzzle->GameId, -1) != puzzle->Version) list->Games.push_back(puzzle);
        known.Remove(puzzle->GameId);
    }
    list->RemovedGameIds = known.Keys();
    return Response::Success<HarbixGamesListResponse>(list);
}

// The finished games that the client does not have yet.
static Ref<Response> ListHistory(Call& call) {
    auto known = call.Body<LexaroGameListRequest>()->ExistingGames;
    auto history = Make<HarbixGameHistory>();
    history->LastRefresh = Clock::Instance()->ServerTime();
    for (auto& row : call.database.Run("SELECT id, version, game FROM games JOIN seats ON game_id = id WHERE user = ?", {call.userId})) {
        auto id = row[0].As<Text>();
        auto game = known.Get(id, -1) == row[1].To<int>() ? nullptr : ReadGame(row[2]);
        if (game && game->IsGameOver()) history->Games.push_back(Summarize(*game));
        known.Remove(id);
    }
    history->RemovedGameIds = known.Keys();
    return Response::Success<HarbixGameHistory>(history);
}

static Ref<Response> GetGame(Call& call) {
    auto game = FindGame(call);
    return game ? Response::Success<GameDetailDto>(game) : GetPuzzle(call);
}

// From now on the game is out of the player's list: an answer without one says so.
static Ref<Response> ShowResults(Call& call) {
    ShowPuzzleResults(call);
    call.database.Run("UPDATE seats SET done = 1 WHERE game_id = ? AND user = ?", {call.names[0], call.userId});
    return Response::Success<GameDetailDto>(nullptr);
}

static void AllowNudgeLater(GameDetailDto& game) {
    game.NextNudgeDate = game.IsGameOver() ? std::nullopt : std::optional(Clock::Instance()->ServerTime().AddMinutes(MinutesBetweenNudges));
}

static Ref<Response> Nudge(Call& call) {
    auto game = FindGame(call);
    if (!game) return Unknown();
    const DateTime now = Clock::Instance()->ServerTime();
    if (game->CurrentPlayerId == call.userId || !game->NextNudgeDate || now < *game->NextNudgeDate) return Response::Success();  // too soon
    game->Player(call.userId)->LastNudgeDate = now;
    AllowNudgeLater(*game);
    SaveGame(call.database, *game);
    GameNudgeDomainEvent nudge;
    nudge.SenderId = call.userId;
    nudge.GameId = game->GameId;
    call.push.Send(game->CurrentPlayerId, nudge);
    return Response::Success();
}

// Only to those with whom the sender sits in a game.
static Ref<Response> TellPeers(Call& call) {
    auto request = call.Body<PeerDataRequest>();
    PeerDataUpdaterEvent message;
    message.InformedBy = call.userId;
    message.Channel = request->Channel;
    message.RequiresFeedback = request->RequiresFeedback;
    message.Message = request->Message;
    auto peers = "SELECT DISTINCT b.user FROM seats a JOIN seats b USING (game_id) WHERE a.user = ? AND b.user != a.user AND NOT b.done";
    for (auto& row : call.database.Run(peers, {call.userId})) {
        if (std::ranges::count(request->TargetPlayers, row[0].To<int>())) call.push.Send(row[0].To<int>(), message);
    }
    return Response::Success();
}

// To the clients of everybody else who sits in the game.
static void TellOthers(Call& call, const GameDetailDto& game) {
    GameUpdateDomainEvent update;
    update.SenderId = call.userId;
    update.GameId = game.GameId;
    for (auto& player : game.Players) {
        update.NextTurn = player->UserId == game.CurrentPlayerId;
        if (player->UserId != call.userId) call.push.Send(player->UserId, update);
    }
}

// ---- New games ----

// One of those with whom the player has the fewest games.
static int PickOpponent(Call& call, const std::vector<int>& seated) {
    std::map<size_t, std::vector<int>> byGames;
    for (auto& opponent : Opponents()) {
        if (opponent->Identity != BotIdentity::ONLINE_NOW || std::ranges::count(seated, opponent->UserId)) continue;
        auto games = call.database.Run("SELECT 1 FROM seats a JOIN seats b USING (game_id) WHERE a.user = ? AND b.user = ? AND NOT a.done", {call.userId, opponent->UserId});
        byGames[games.size()].push_back(opponent->UserId);
    }
    return PickRandom(byGames.begin()->second);
}

static constexpr int Anybody = -1;

// Whom the request names; 0 for somebody unknown.
static int FindOpponent(Call& call, const LexaroGameCreateOpponent& wanted) {
    if (auto* computer = Server::FindOpponent(wanted.OpponentUserId.value_or(0))) return computer->UserId;
    for (auto& profile : AllProfiles(call.database)) {
        if (profile->UserId == wanted.OpponentUserId || (!wanted.OpponentName.Empty() && profile->DisplayName == wanted.OpponentName)) return profile->UserId;
    }
    return wanted.OpponentName.Empty() && wanted.OpponentUserId.value_or(0) <= 0 ? Anybody : 0;
}

static bool IsPractice(int userId) {
    auto* opponent = Server::FindOpponent(userId);
    return opponent && opponent->Identity == BotIdentity::PRACTICE;
}

// There is one game of practice at a time: a new one takes the place of the last.
static void EndPractice(Call& call, int opponent) {
    call.database.Run("UPDATE seats SET done = 1 WHERE user = ? AND game_id IN (SELECT game_id FROM seats WHERE user = ?)", {call.userId, opponent});
}

static Ref<Response> CreateAdventure(Call& call, const LexaroGameCreateRequest& request, const Text& gameId) {
    auto answer = BeginAdventureLevel(call, request, gameId);
    if (!answer->IsSuccess) return answer;
    SaveGame(call.database, *answer->Data);
    call.database.Run("INSERT INTO seats (user, game_id) VALUES (?, ?)", {call.userId, answer->Data->GameId});
    return answer;
}

static Text NewGameId() {
    std::array<uint8_t, 16> bytes;
    ThreadSafeRandom::Random().NextBytes(bytes);
    return Guid(bytes).ToString();
}

// Of a game that has its board and its players.
static Ref<GameDetailDto> Start(Call& call, Ref<GameDetailDto> game, const LexaroGameCreateRequest& request) {
    game->StartContext = request.StartContext;
    game->GameCreateFunnel = request.GameCreationFunnel;
    game->LastTurnDate = game->StartDate;
    for (auto& player : game->Players) player->PlayerType = Server::FindOpponent(player->UserId) ? PlayerType::Bot : PlayerType::Human;

    auto header = GetParcelOrFail<GameHeaderDataParcel>(game->Data);
    header->NudgeInterval = MinutesBetweenNudges;
    header->LastGameId = request.GameIdToRematch;
    header->StartContext = request.StartContext;
    header->Metadata = request.Metadata;
    header->GameMode = game->GameMode;
    header->GameType = game->GameType;
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game->Data);
    classic->BotDifficultyKey = request.DifficultyKey;
    classic->BotDifficultyKeyEnum = request.BotDifficultyKey;
    const bool isBlitz = game->GameMode == GameMode::BLITZ;
    if (game->GameMode == GameMode::MODERN || isBlitz) {
        OfferBoosts(*game, FreeBoosts);
        OfferPowerMeter(*game);
    }
    if (game->GameMode == GameMode::EDUCATION) OfferCoach(call.database, *game);
    if (isBlitz) AddClocks(*game);
    OfferStars(*game);

    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(request.Locale));
    manager.ProcessAction(StartOf(*game));  // deals the racks
    if (isBlitz) StartClocks(manager);
    PrepareBoosts(*game);
    PrepareCoach(*game);
    return game;
}

static Ref<Response> CreateArenaGame(Call& call, const LexaroGameCreateRequest& request) {
    auto game = EnterArena(call, request, NewGameId());
    PrepareBoosts(*game);
    SaveGame(call.database, *game);
    call.database.Run("INSERT INTO seats (user, game_id) VALUES (?, ?)", {call.userId, game->GameId});
    return Response::Success<GameDetailDto>(game);
}

static Ref<GameDetailDto> NewGame(Call& call, const LexaroGameCreateRequest& request, const std::vector<int>& players) {
    auto game = request.GameMode == GameMode::EXPRESS
        ? NewExpressGame(NewGameId(), players, request.Locale, request.ExpressKey)
        : NewClassicGame(NewGameId(), players, ReadBoard(ContentFolder() / "rules/boards/classic.txt", request.Locale), request.Locale);
    game->GameMode = request.GameMode.value_or(GameMode::CLASSIC);
    return Start(call, game, request);
}

static Ref<Response> Seat(Call& call, const Ref<GameDetailDto>& game) {
    CountStatistics(call.database, *game);
    SaveGame(call.database, *game);
    for (auto& player : game->Players) call.database.Run("INSERT INTO seats (user, game_id) VALUES (?, ?)", {player->UserId, game->GameId});
    TellOthers(call, *game);
    return Response::Success<GameDetailDto>(game);
}

static Ref<Response> CreateGame(Call& call) {
    auto request = call.Body<LexaroGameCreateRequest>();
    if (request->Locale == GameLocale::Unknown) request->Locale = GameLocale::English_US;
    auto mode = request->GameMode.value_or(GameMode::CLASSIC);
    if (mode == GameMode::DUEL) return Seat(call, Start(call, NewDuel(call, *request, NewGameId()), *request));
    if (mode == GameMode::GAUNTLET) return Seat(call, Start(call, NewGauntletGame(call, *request, NewGameId()), *request));
    if (mode == GameMode::DAILY_PUZZLE) return CreatePuzzle(call);
    if (mode == GameMode::SIT_N_GO) return CreateArenaGame(call, *request);
    if (auto* refusal = PrepareRoomGame(call, *request)) return Response::Failure(*refusal);
    if (mode == GameMode::ADVENTURE) return CreateAdventure(call, *request, NewGameId());
    auto wanted = request->Opponents();
    if (wanted.empty()) wanted.push_back(Make<LexaroGameCreateOpponent>());
    const size_t seats = mode == GameMode::CLASSIC || mode == GameMode::MODERN ? MostPlayers
                       : mode == GameMode::EXPRESS || mode == GameMode::BLITZ || mode == GameMode::EDUCATION ? 2 : 0;
    if (wanted.size() >= seats) return Response::Failure(LexaroErrors::HarbixGame::GameModuleConfigMissing);

    std::vector<int> players{call.userId};
    for (auto& opponent : wanted) {
        int userId = FindOpponent(call, *opponent);
        if (!userId) return Response::Failure(Errors::Games::OpponentNameNotFound);
        if (HasBlocked(call.database, userId, call.userId)) return Response::Failure(Errors::Games::UserHasBlockedYou);
        if (userId != Anybody && std::ranges::count(players, userId)) return Response::Failure(Errors::Games::CannotPlaySelf);
        if (auto refusal = mode == GameMode::EDUCATION ? WhyCoachingRefused(call, *request, userId) : nullptr) return Response::Failure(refusal);
        players.push_back(userId);
    }
    for (int& userId : players) {
        if (userId == Anybody) userId = PickOpponent(call, players);
        if (IsPractice(userId)) EndPractice(call, userId);
    }

    return Seat(call, NewGame(call, *request, players));
}

// ---- Turns ----

static void LetOpponentsPlay(HxGameProgressManager& manager) {
    auto& game = *manager.CurrentGame;
    while (!game.IsGameOver() && Server::FindOpponent(game.CurrentPlayerId)) {
        try {
            if (manager.ProcessAction(ChooseAction(game))) continue;
        } catch (const CommonException& refused) {
            Log::Error(refused, {{"game_id", game.GameId}});
        }
        auto pass = Make<PassTurnAction>();  // no fault of an opponent may cost a player the turn
        pass->UserId = game.CurrentPlayerId;
        manager.ProcessAction(pass);
    }
}

// After something has happened in a game.
static void Conclude(Call& call, HxGameProgressManager& manager) {
    auto& game = manager.CurrentGame;
    LetOpponentsPlay(manager);
    FollowDuel(call, *game);
    FollowGauntletGame(call, *game);
    PrepareBoosts(*game);
    PrepareCoach(*game);
    ++game->Version;
    game->LastTurnDate = Clock::Instance()->ServerTime();
    AllowNudgeLater(*game);
    if (game->GameMode == GameMode::SIT_N_GO) {
        CountArenaGame(call, *game);
        if (!IsMinigame(game->GameType)) PayTurnRewards(call.database, *game);
    } else {
        CountStatistics(call.database, *game);
        NoteResultInChat(call.database, *game);
        CountRoomGame(call.database, *game);
        AdvanceQuests(call, *game);
        SettleAdventure(call.database, *game);
        PayTurnRewards(call.database, *game);
        AwardPrizeBox(call, *game);
    }
    SaveGame(call.database, *game);
    TellOthers(call, *game);
}

static void EndOverdueGames(Call& call) {
    for (auto& game : OverdueGames(call)) {
        HxGameProgressManager manager(game);
        manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));
        RunOutOfTime(manager);
        Conclude(call, manager);
    }
}

static Ref<Response> TakeTurn(Call& call) {
    if (IsShowdownGame(call.names[0])) return TakeShowdownTurn(call);
    auto game = FindGame(call);
    if (!game) return TakePuzzleTurn(call);
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(*game->GameLocale()));

    auto posted = call.Body<ProcessEventsRequest>()->Actions;
    auto& taken = GetParcelOrFail<GameRulesDataParcel>(game->Data)->Actions;
    bool changed = false;
    for (auto& action : posted) {
        // Clients send again what they had no answer to.
        if (std::ranges::any_of(taken, [&](auto& known) { return known->Id == action->Id; })) continue;
        if (auto refusal = TimeOnArrival(*game, *action)) return Response::Failure(refusal);
        auto extension = action.As<ExtendGameAction>();
        if (auto refusal = extension ? SpendExtension(call, *game, *extension) : nullptr) return Response::Failure(refusal);
        const bool isMinigame = IsMinigame(game->GameType);
        const auto whyRefused = game->GameMode == GameMode::ADVENTURE ? WhyRefusedInAdventure : WhyRefused;
        if (auto refusal = isMinigame ? AdmitToMinigame(call, *game, action) : whyRefused(*game, *action, call.userId)) return Response::Failure(refusal);
        auto boost = isMinigame ? nullptr : action.As<BoostUsageAction>();
        if (auto refusal = boost ? WhyBoostRefused(*game, *boost) : nullptr) return Response::Failure(refusal);
        if (!manager.ProcessAction(action)) return Response::Failure(LexaroErrors::HarbixGame::GameDataDesync);
        changed = true;
    }
    if (changed) Conclude(call, manager);
    return Response::Success<GameDetailDto>(game);
}

static Ref<Response> ListBots(Call&) {
    auto answer = Make<BotGetResponse>();
    for (auto& opponent : Opponents()) {
        auto bot = answer->Bots.emplace_back(Make<TransportBot>());
        bot->UserId = opponent->UserId;
        bot->Identity = opponent->Identity;
    }
    return Response::Success<BotGetResponse>(answer);
}

static Ref<Response> Refund(Call&) { return Response::Success<RefundResponse>(Make<RefundResponse>()); }

Routes GameRoutes() {
    return {
        {HttpMethod::Get, "bots", ListBots},
        {HttpMethod::Get, "express", ListExpressEvents},
        {HttpMethod::Post, "hxgame", CreateGame},
        {HttpMethod::Post, "game_room/{}/match", CreateGame},
        {HttpMethod::Post, "hxgame/list", ListGames},
        {HttpMethod::Get, "eott-next-game", ConfigureNextGame},
        {HttpMethod::Post, "hxgame/history", ListHistory},
        {HttpMethod::Post, "hxgame/refund", Refund},
        {HttpMethod::Get, "hxgame/{}", GetGame},
        {HttpMethod::Post, "hxgame/{}", TakeTurn},
        {HttpMethod::Get, "hxgame/{}/showgameresults", ShowResults},
        {HttpMethod::Get, "hxgame/{}/nudge", Nudge},
        {HttpMethod::Post, "player/peer-data-update", TellPeers},
    };
}

}
