/*
 * Builds the cards for the player's running and finished games and keeps them up to date in the
 * list's shared cache. Init builds the cards of a provider's kind anew, while GamesUpdatedEvent
 * replaces just those of the games it names; chat and nudge events change a card in place. A game
 * goes through BelongsInList before MakeCard, and MakeCard relies on that: it reads the player's
 * own entry and the opponents without checking again. FillCard sets what the kinds share,
 * including the state from which later fields are derived.
 */
#include "app/games/cards/running_game_cards.h"

#include "app/games/game_records.h"
#include "app/startup/app_config.h"
#include "education/api/education_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/classic_parcels.h"
#include "social/api/chat_room_service.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

// ---- Reading a game's record ----

// The server has put the player into this game, and the player hasn't opened it yet.
static bool IsAutoInviteOffer(const Ref<GameDetailDto>& game) {
    return IsUnplayedAutoInvite(*game) && Service<ILexaroTurnService>()->CanShowMatchTransition(game);
}

// Null if the game has no rules data or the player isn't part of it, so callers must check.
static Ref<BasePlayerStateDataParcel> OwnParcel(const GameDetailDto& game) {
    auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    if (!rules) return nullptr;
    auto ownParcel =
        std::ranges::find(rules->Players, OwnUserId(), [](auto& player) { return player->UserId; });
    return ownParcel == rules->Players.end() ? nullptr : *ownParcel;
}

static bool HasNudgedSinceLastTurn(const GameDetailDto& game, const PlayerStateBase& player) {
    // A turn after the nudge makes this false again without a reset: a nudge at 10:05 after a turn
    // at 10:00 gives true, and a new turn at 10:06 ends it. Before the first turn it is false.
    return game.LastTurnDate && player.LastNudgeDate && *player.LastNudgeDate > *game.LastTurnDate;
}

// Allows one nudge per turn, and only to a real user. The player's own entry must exist, which
// BelongsInList ensures.
static bool CanNudge(const GameDetailDto& game) {
    return game.NextNudgeDate && *game.NextNudgeDate <= Clock::Instance()->ServerTime() &&
        Constants::UserConstants::IsRealUser(game.CurrentPlayerId) &&
        !HasNudgedSinceLastTurn(game, *game.Player(OwnUserId()));
}

static GameCardState StateOf(const Ref<GameDetailDto>& game, bool isChallenge) {
    using enum GameCardState;
    // The order matters: a finished game is settled before anyone's turn is looked at, and a
    // challenge comes before an auto-invite. A finished game without the player's own data counts
    // as RESULTS, not as seen.
    if (game->IsGameOver()) {
        auto ownParcel = OwnParcel(*game);
        return ownParcel && ownParcel->SeenGameResults ? EXPIRED : RESULTS;
    }
    if (game->CurrentPlayerId != OwnUserId()) return CanNudge(*game) ? NUDGE : WAITING;
    if (game->Status == GameStatus::Requested && isChallenge) return CHALLENGE;
    return IsAutoInviteOffer(game) ? AUTO_INVITE : PLAY;
}

static bool NeedsNewerClient(const GameDetailDto& game) {
    // A game without a config counts as too new. A minimum version that can't be read doesn't, and
    // a client of exactly the required version is enough.
    if (!game.Config) return true;
    auto requiredVersion = ClientVersion::TryCreate(game.Config->MinClientVersion);
    return requiredVersion && *requiredVersion > AppConfig::CurrentVersion();
}

static bool IsStartedByOther(const GameDetailDto& game) {
    // Takes the first player in the list as the one who started the game; the list mustn't be
    // empty.
    return game.Players.front()->UserId != OwnUserId();
}

// ---- All games ----

RunningGameCardProvider::RunningGameCardProvider(GameCardDataService& list, GameCardTemplates kind)
    : BaseGameCardData(list), _kind(kind) {
    _connections += DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](auto& updated) {
        if (!IsVisible()) return;
        // The request stays open until the cache has lost the old cards and got the new ones. A
        // game that no longer belongs in the list just isn't added again.
        auto finishRequest = _list.BeginRequest();
        std::erase_if(_list.Cache, [&](auto& card) {
            return card->Template == _kind &&
                std::ranges::count(updated.GameDtos, card->Id, [](Game game) { return game->GameId; });
        });
        AddCards(updated.GameDtos);
        finishRequest();
    });
    // GamesUpdatedEvent doesn't tell of a game that the player has just created.
    _connections += DomainEvents::RegisterDomainEventHandler<GameCacheUpdatedEvent>([this](auto&) {
        if (IsVisible()) Reload();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomPendingMessageEvent>([this](auto& chat) {
        if (auto card = FindCard(&RunningGameCard::ChatRoomId, chat.RoomId)) {
            card->HasChat = chat.UnreadCount > 0;
            card->RaiseChange();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<GameNudgeDomainEvent>([this](auto& nudge) {
        if (auto card = FindCard(&RunningGameCard::Id, nudge.GameId)) {
            // Only sets the flag; a card built later from the game's record works it out anew.
            card->HasNudge = true;
            _list.TryComplete();
        }
    });
}

void RunningGameCardProvider::Init() {
    // Runs even if the kind isn't visible, so its cards vanish when it is switched off.
    std::erase_if(_list.Cache, [this](auto& card) { return card->Template == _kind; });
    if (IsVisible()) AddCards(Service<IGameDataService>()->Games());
}

void RunningGameCardProvider::AddCards(const std::vector<Ref<GameDetailDto>>& games) {
    for (Game game : games) {
        if (BelongsInList(game)) _list.Cache.push_back(MakeCard(game));
    }
}

Ref<RunningGameCard> RunningGameCardProvider::FindCard(Text RunningGameCard::* key, const Text& value) const {
    for (auto& cachedCard : _list.Cache) {
        if (auto card = cachedCard.As<RunningGameCard>();
            card && card->Template == _kind && (*card).*key == value) {
            return card;
        }
    }
    return nullptr;
}

bool RunningGameCardProvider::BelongsInList(Game game) const {
    // The code that builds the card dereferences the player's own entry, so a game without one
    // must be turned away here. Without a connection, auto-invites that the player hasn't opened
    // are left out too.
    return game->GameType == GameType::LEXARO && GameModeExtensions::IsPersistentPvP(game->GameMode) &&
        game->Player(OwnUserId()) && IGameDataService::ShouldShowMatchSummary(*game) &&
        (_list.IsOnline() || !IsAutoInviteOffer(game));
}

void RunningGameCardProvider::FillCard(RunningGameCard& card, Game game, bool isChallenge) {
    card.Id = game->GameId;
    card.GameMode = game->GameMode;
    card.Locale = game->GameLocale().value_or(GameLocale::English_US);
    // Before the first turn the start date stands in, so that the card still has a time.
    card.UpdatedOn = game->LastTurnDate.value_or(game->StartDate);
    card.ExpireTime = game->Expires;
    card.NextNudge = game->NextNudgeDate.value_or(DateTime());
    card.ChatRoomId = game->ChatRoomId();
    card.HasChat = Service<IChatRoomLexaroService>()->PendingMessagesToRead(card.ChatRoomId) > 0;
    card.SetGameState(StateOf(game, isChallenge));
    if (NeedsNewerClient(*game)) card.Template = GameCardTemplates::UPDATE_NEEDED;
}

// ---- Games against one opponent ----

LivePvpGameCardData::LivePvpGameCardData(GameCardDataService& list, GameCardTemplates kind)
    : RunningGameCardProvider(list, kind) {
    // Coached games are left out until the education feature is active, so the list is loaded
    // again once its status is known.
    _connections += DomainEvents::RegisterDomainEventHandler<EducationFeatureStatusReadyEvent>(
        [this](auto&) { Reload(); });
}

bool LivePvpGameCardData::BelongsInList(Game game) const {
    // With fewer than two players there is no opponent whom FillPvpCard could read.
    if (!RunningGameCardProvider::BelongsInList(game) || ModeRules::HasPlayerClocks(game->GameMode) ||
        game->IsMultiplayer() || game->Players.size() < 2) {
        return false;
    }
    return !GameModeExtensions::IsCoached(game->GameMode) || Service<IEducationService>()->IsFeatureActive();
}

Ref<RunningGameCard> LivePvpGameCardData::MakeCard(Game game) const {
    auto card = Make<PvPGameCard>();
    FillPvpCard(card, game);
    return card;
}

void LivePvpGameCardData::FillPvpCard(const Ref<PvPGameCard>& card, Game game) {
    // A social invite counts as a challenge even if the player stands first in the list of
    // players.
    bool isSocialInvite = IsSocialInvite(*game);
    FillCard(*card, game, IsStartedByOther(*game) || isSocialInvite);
    card->SecondarySortIndex = card->UpdatedOn.Ticks();
    card->IsGameOver = game->IsGameOver();
    card->Turns = game->Version;
    card->IsNewSocialInviteGame = isSocialInvite && card->GameState() == GameCardState::CHALLENGE;
    if (Text room = GetGameRoomId(*game); !room.Empty()) {
        card->GameRoom = Service<IGameRoomsService>()->GetOrCreateGameRoom(room);
    }

    auto& opponent = GetPvpOpponent(*game, OwnUserId());
    card->OpponentId = opponent.UserId;
    card->OpponentScore = opponent.Score;
    card->SelfScore = game->Player(OwnUserId())->Score;
    // Here the opponent's nudge counts, and only while the game waits for the player.
    // WaitsForPlayer needs the state that FillCard has set.
    card->HasNudge = card->WaitsForPlayer() && HasNudgedSinceLastTurn(*game, opponent);

    Service<ILivePVPService> livePvp;
    card->IsLivePVP = livePvp->HasPendingInvite(game->GameId);
    card->IsOnline = Settings::LivePvpGameCardOnlineNowToggle() && livePvp->IsUserOnline(opponent.UserId);

    // The list doesn't wait for the opponent's profile, because without a connection it may never come.
    Service<ILexaroPlayerService>()->GetPlayer(
        opponent.UserId, [card = Weak<PvPGameCard>(card)](Ref<LexaroPlayerModel> player) {
            // The card may have been replaced by a newer one before the profile arrives.
            if (!card) return;
            card->Opponent = std::move(player);
            // The card may be on screen already without its opponent, so its view must be told.
            card->RaiseChange();
        });
}

// ---- Games against several opponents ----

MultiplayerGameCardData::MultiplayerGameCardData(GameCardDataService& list)
    : RunningGameCardProvider(list, GameCardTemplates::MULTIPLAYER) {
    _connections += DomainEvents::RegisterDomainEventHandler<MultiplayerFeatureStateChangeEvent>(
        [this](auto&) { Reload(); });
}

// The plain experience offers no such games. But the player may have some already, in which the others wait.
bool MultiplayerGameCardData::IsVisible() const {
    const bool isEnabled = Service<IMultiplayerService>()->IsMultiplayerEnabled() ||
        Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    return _list.Config().ShouldShowMultiplayer() && isEnabled;
}

bool MultiplayerGameCardData::BelongsInList(Game game) const {
    if (!game->IsMultiplayer() || !RunningGameCardProvider::BelongsInList(game)) return false;
    auto ownParcel = OwnParcel(*game).As<LexaroPlayerStateDataParcel>();
    // A player who has left gets no card, even if the others play on.
    return ownParcel && ownParcel->Status != LexaroPlayerStatus::Left;
}

Ref<RunningGameCard> MultiplayerGameCardData::MakeCard(Game game) const {
    auto card = Make<MultiplayerGameCard>();
    FillCard(*card, game, IsStartedByOther(*game));
    auto self = game->Player(OwnUserId());
    // In group games the server sets this date for the player who was reminded, too.
    card->HasNudge = card->WaitsForPlayer() && HasNudgedSinceLastTurn(*game, *self);
    // As long as all scores are 0 there is no ranking, and SelfPlayerRank keeps its default.
    const bool hasScores =
        std::ranges::any_of(game->Players, [](auto& player) { return player->Score != 0; });
    auto isAhead = [&](auto& player) { return player->Score > self->Score; };
    // Equal scores share a rank: with 50, 40, 40 and 30, both players with 40 get 1 + 1 = 2, and
    // the one with 30 gets 1 + 3 = 4.
    if (hasScores) card->SelfPlayerRank = 1 + int(std::ranges::count_if(game->Players, isAhead));

    auto seats = game->Players;
    // Puts the current player first and keeps the order around the table: A, B, C, D with C to
    // move becomes C, D, A, B. The list is a copy, so the game's own order stays.
    std::ranges::rotate(seats, std::ranges::find(seats, game->CurrentPlayer()));
    for (auto& seat : seats) {
        auto player = Service<ILexaroPlayerService>()->GetPlayer(
            seat->UserId, [card = Weak<MultiplayerGameCard>(card)](auto) {
                if (card) card->RaiseChange();
            });
        if (seat == self) {
            card->SelfPlayer = player;
        } else {
            card->OrganizedOpponents.emplace_back() = player;
        }
    }
    return card;
}

}
