// The part of GameDataService that sends requests: for new games, moves, nudges, and results that were seen.
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/client_events.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/game_data_service.h"
#include "match/core/open_match.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_events.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/games/game_queries.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/classic_parcels.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

// ---- New games ----

static void ReportStartFailure(const Ref<Error>& error) {
    // An answer can fail without an error object. The code then falls back to 0 and the logged
    // text to "none".
    int code = error ? error->ErrorCode : 0;
    if (code == LexaroErrors::HarbixGame::RequestedUserNotMatchOfDay.ErrorCode) {
        ClearSocialPlayerCacheEvent::Raise();
    }
    // These errors are caused by what other players do.
    bool isExpected = code == Errors::Games::UserHasBlockedYou.ErrorCode ||
        code == LexaroErrors::HarbixGame::CantRematchOngoingGame.ErrorCode ||
        code == LexaroErrors::HarbixGame::RematchAlreadyCreated.ErrorCode ||
        code == Errors::TreeClimb::TreeExpired.ErrorCode;
    auto log = Log::WithDimension("error", error ? error->ToString() : "none");
    if (isExpected) {
        log.Warn("No game was started");
    } else {
        log.Error("No game was started");
    }
}

// Fills in a missing language. A game room has its own.
static void FixForInvalidLocale(LexaroGameCreateRequest& request, GameLocale ownLocale) {
    // Only Unknown is replaced, so a language that the caller has chosen stays. The request is
    // changed in place, which is why this must run before the network request is built from it.
    if (request.StartContext == StartContext::GameRoom || request.Locale != GameLocale::Unknown) return;
    // The player's own language comes first. The app's locale is used only if that is Unknown too.
    request.Locale = ownLocale == GameLocale::Unknown ? Service<ILocalizationService>()->Locale() : ownLocale;
}

// If the player looks for any opponent from within a game room, only the people in that room are asked.
static TypedRequest<GameDetailDto> CreationRequestFor(const Ref<LexaroGameCreateRequest>& request) {
    constexpr int anyOpponent = -1;
    // Both conditions must hold for a room request. From a room, a request for user 42 still goes
    // to CreateGame, while one for -1 goes to CreateRoomGame.
    if (request->StartContext != StartContext::GameRoom || request->OpponentUserId() != anyOpponent) {
        return Api::CreateGame(request);
    }
    return Api::CreateRoomGame(request, request->Metadata.Get("GameRoomId", "-1"));
}

namespace {

// Keeps plain references to the request and the game, so an event must not be used after either of
// them is gone. AnnounceNewGame builds it as a temporary while its caller holds both.
struct GameStartEvent : AnalyticsEvent {
    const LexaroGameCreateRequest& Request;
    const GameDetailDto& Game;

    GameStartEvent(const LexaroGameCreateRequest& request, const GameDetailDto& game)
        : Request(request), Game(game) {
        IncrementValue = true;
    }
    bool FromProfile() const { return Request.StartContext == StartContext::PlayerProfile; }
    Text GetAnalyticsEventName() const override { return "game_start"; }
    Value GetDefaultValue() const override { return Game.GameType; }
    // The number of entries varies, so a position alone doesn't tell what an entry means. A game
    // started from a profile with tier 3 gives six: the event name, "profile", type, mode, start
    // context and 3. Without a profile and with tier 0, only four remain and the type moves up to
    // second place.
    std::vector<Text> GetEventIndices() const override {
        std::vector<Text> indices{GetAnalyticsEventName()};
        if (FromProfile()) indices.push_back("profile");
        for (Text part : {EnumName(Game.GameType), EnumName(Game.GameMode), EnumName(Request.StartContext)}) {
            indices.push_back(part);
        }
        if (Request.SitAndGoTierId > 0) indices.push_back(Concat(Request.SitAndGoTierId));
        return indices;
    }
    Value::Map ToEventSpec() const override {
        // The first player with another id counts as the opponent, even if there are several.
        // While nobody else is in the game, the id is sent as 0.
        auto opponent =
            std::ranges::find_if(Game.Players, [](auto& player) { return player->UserId != OwnUserId(); });
        return {{"game_type", Game.GameType}, {"game_mode", Game.GameMode}, {"from_profile", FromProfile()},
            {"opponent_user_id", opponent == Game.Players.end() ? 0 : (*opponent)->UserId},
            {"start_context", EnumName(Request.StartContext)},
            {"sit_and_go_tier_id", Request.SitAndGoTierId}};
    }
};

// Dereferences the game, so callers must check first that the answer contains one.
void AnnounceNewGame(const Ref<LexaroGameCreateRequest>& request, const Ref<GameDetailDto>& game) {
    Service<IDataEventService>()->Publish(GameStartEvent(*request, *game));
    GameCreateEvent::Raise(request, game);
}

}

// A new game is announced as soon as the answer is there, before OnGameStarted looks up its
// players and lists it. Listeners of GameCreateEvent therefore can't rely on finding it in the
// list.
void GameDataService::CreateGame(Ref<LexaroGameCreateRequest> request, GameAnswer callback) {
    FixForInvalidLocale(*request, _profile->PrimaryLanguage());
    _requests->SendNetworkRequest(CreationRequestFor(request),
        [self = Weak(this), request, callback = std::move(callback)](const Response& answer) mutable {
            // If the service is gone when the answer arrives, the callback is dropped without a
            // call.
            if (!self) return;
            if (answer->IsSuccess && answer->Data) AnnounceNewGame(request, answer->Data);
            self->OnGameStarted(answer, std::move(callback));
        });
}

// Works like CreateGame, but the server may answer with a game that already exists. Such a game is
// passed on to OnGameStarted without being announced, so it isn't counted as a start again.
void GameDataService::GetOrCreateGame(
    const Endpoint<LexaroGameCreateRequest, GetOrCreateGameResponse>& endpoint,
    Ref<LexaroGameCreateRequest> request, GameAnswer callback) {
    FixForInvalidLocale(*request, _profile->PrimaryLanguage());
    _requests->SendNetworkRequest(endpoint(request),
        [self = Weak(this), request, callback = std::move(callback)](const auto& answer) mutable {
            if (!self) return;
            auto game = answer->Data ? answer->Data->Game : nullptr;
            if (answer->IsSuccess && game && answer->Data->IsNew) AnnounceNewGame(request, game);
            auto gameAnswer = answer->template Cast<GameDetailDto>();
            // The data must be set by hand, because the server's answer wraps the game together
            // with IsNew. If there was no data, the game is null here and OnGameStarted passes the
            // answer straight on.
            gameAnswer->Data = game;
            self->OnGameStarted(gameAnswer, std::move(callback));
        });
}

// Takes a finished request, so no language is filled in, and a game that is found isn't announced
// as new. From the answer on, it shares the path of the other two.
void GameDataService::FindGame(TypedRequest<GameDetailDto> request, GameAnswer callback) {
    _requests->SendNetworkRequest(std::move(request),
        [self = Weak(this), callback = std::move(callback)](const Response& answer) mutable {
            if (self) self->OnGameStarted(answer, std::move(callback));
        });
}

// Lists the game only when its players are known, so that its card never lacks a name.
void GameDataService::OnGameStarted(const Response& answer, GameAnswer callback) {
    if (!answer->IsSuccess) ReportStartFailure(answer->Error);
    // A successful answer without a game also goes straight to the callback. Callbacks must
    // therefore check Data and not only IsSuccess.
    if (!answer->IsSuccess || !answer->Data) return callback(answer);
    std::vector<int> players;
    for (auto& player : answer->Data->Players) players.push_back(player->UserId);
    _players->GetPlayers(players, [self = Weak(this), answer, callback = std::move(callback)](const auto&) {
        if (!self) return;
        if (self->IsNewerRecord(*answer->Data)) {
            self->AddOrUpdateGame(answer->Data);
        } else {
            // A computer player has moved meanwhile, and the list already has that record.
            answer->Data = self->GetGameById(answer->Data->GameId);
        }
        self->SaveGames();
        callback(answer);
    });
}

// ---- Moves ----

void GameDataService::StoreTurn(Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn) {
    // Must come before the next line, which moves localGame away.
    _pendingMoves.Add(localGame, turn->Actions);
    AddUnconfirmedGame(std::move(localGame));
}

// Stores the turn and lists the changed game before anything is sent, so the player sees the move
// without waiting for the server. Sending is left to _pendingMoves.
void GameDataService::PlayTurn(
    Ref<GameDetailDto> localGame, Ref<ProcessEventsRequest> turn, GameAnswer callback) {
    // Copied first, because StoreTurn takes over localGame and the id is still needed twice.
    Text gameId = localGame->GameId;
    StoreTurn(std::move(localGame), std::move(turn));
    // The callback is registered before the moves are posted, so that it can't miss their answer.
    _pendingMoves.WhenSettled(gameId, std::move(callback));
    _pendingMoves.Post(gameId);
}

void GameDataService::OnMovesSettled(
    const Text& gameId, const Response& answer, bool wasDisconnected, MovesFate fate) {
    // Done for refused moves as well as for accepted ones, before the outcome is looked at.
    _profile->SetDirty(OwnUserId());
    GamePostedEvent::Raise(gameId, wasDisconnected, fate);
    // Success alone isn't enough: without a record in the answer there is nothing to list, so the
    // game is fetched as after a failure.
    if (answer->IsSuccess && answer->Data) {
        OnGameReceived(gameId, answer);
    } else {
        FetchGame(gameId, false);  // the board shows moves that will never count
    }
}

// Called when a move in real time has failed: the board starts again from the server's record.
static void RestartOpenMatch(const Text& gameId, const Ref<ResponseOf<GameDetailDto>>& answer) {
    auto match = Service<ILexaroGameService>()->Match();
    // By the time the record arrives, the player may have left the match or opened another one. A
    // match with a different id must not be restarted from this record.
    const bool isOpen = match && match->Data->GameId() == gameId;
    if (isOpen && answer && answer->Data) match->RestartFrom(answer->Data);
}

// Sends the turn directly instead of through _pendingMoves, so nothing is stored here for another
// attempt. After a failure the local game is corrected from the server's record.
void GameDataService::PlayTurnNow(
    Ref<GameDetailDto> game, Ref<ProcessEventsRequest> turn, GameAnswer callback) {
    Text gameId = game->GameId;
    _requests->SendNetworkRequest(Api::TakeTurn(turn, gameId),
        [self = Weak(this), gameId, callback = std::move(callback)](const Response& answer) {
            if (!self) return;
            if (answer->IsSuccess && answer->Data) {
                self->OnGameReceived(gameId, answer);
            } else {
                // The listed record contains a move that the server doesn't have.
                self->_callbacksByGame[gameId].push_back(
                    [gameId](const Response& newer) { RestartOpenMatch(gameId, newer); });
                self->FetchGame(gameId, false);
            }
            // The caller gets the answer to the turn itself, even when a newer record is fetched
            // after a failure.
            callback(answer);
        });
}

// ---- Nudges, results and refunds ----

void GameDataService::NudgeGame(const Text& gameId) {
    auto game = GetGameById(gameId);
    auto header = game ? GetParcel<GameHeaderDataParcel>(game->Data) : nullptr;
    // Covers both an unknown game and a record without the header parcel: nothing is changed or
    // sent.
    if (!header) return;
    // Set and saved before the server has answered. With an interval of 90, a nudge at 12:00
    // server time moves the next one to 13:30.
    game->NextNudgeDate = Clock::Instance()->ServerTime().AddMinutes(header->NudgeInterval);
    SaveGames();
    if (_pendingNudges.Add(gameId)) SendNudge(gameId);
}

// Nudges that have no answer yet are sent again after the next start.
static const CacheKey NudgesKey("HxGamesService_PendingNudges", 2);

void GameDataService::SaveNudges() {
    // Stored as a vector of ids, the same type that ResendNudges reads back. Both must change
    // together, along with the version in the key.
    _cache->Set(NudgesKey, std::vector<Text>(_pendingNudges.begin(), _pendingNudges.end()));
}

void GameDataService::ResendNudges() {
    for (auto& gameId : _cache->Get<std::vector<Text>>(NudgesKey)) {
        if (_pendingNudges.Add(gameId)) SendNudge(gameId);
    }
}

void GameDataService::SendNudge(const Text& gameId) {
    // Saved before the request goes out, so that the nudge is still known if the app ends before
    // the answer.
    SaveNudges();
    _requests->SendNetworkRequest(Api::NudgeOpponent(gameId), [self = Weak(this), gameId](const auto&) {
        if (!self) return;
        // The result isn't looked at: a refused nudge is removed like an accepted one, and the
        // game is fetched in both cases.
        self->_pendingNudges.Remove(gameId);
        self->SaveNudges();
        self->GetGameFromServer(gameId, /*callback=*/nullptr, /*fromGameUpdate=*/false);
    });
}

// Marks the results as seen in the local record first, then waits for pending moves, and only then
// tells the server. It may run again for the same game after that wait. This does no harm, since
// marking only sets flags to true.
void GameDataService::OnGameResultsShown(const Text& gameId, GameAnswer callback) {
    auto game = GetGameById(gameId);
    if (game && !GameModeExtensions::IsRealTime(game->GameMode)) {
        if (auto classic = GetParcel<ClassicLexaroDataParcel>(game->Data)) {
            // Sets the flag on every seat of the local record, not just on the player's own.
            for (auto& player : classic->Players) player->SeenGameResults = true;
            SaveGames();
        }
    }
    // Wait for moves that are on their way. Their answer would list the game again, and if the server refuses
    // them, the game isn't over.
    if (_pendingMoves.HasMoves(gameId)) {
        // Starts over instead of sending at once, so that moves added during the wait are waited
        // for too.
        return _pendingMoves.WhenSettled(gameId,
            [self = Weak(this), gameId, callback = std::move(callback)](const Response& answer) mutable {
                if (!self) return;
                if (answer->IsSuccess) {
                    self->OnGameResultsShown(gameId, std::move(callback));
                } else {
                    // The moves have failed, so the server isn't told that the results were seen.
                    // The caller gets the failed answer of the moves instead.
                    callback(answer);
                }
            });
    }
    _requests->SendNetworkRequest(Api::ShowGameResults(gameId),
        [self = Weak(this), gameId, callback = std::move(callback)](const Response& answer) {
            if (!self) return;
            if (answer->IsSuccess) {
                // A returned record replaces the listed one, while success without a record takes
                // the game off the list. After a failure the list stays as it is.
                if (answer->Data) {
                    self->AddOrUpdateGame(answer->Data);
                } else {
                    self->RemoveGame(gameId);
                }
                self->SaveGames();
            }
            callback(answer);
        });
}

void GameDataService::ProcessRefunds(Answer<Ref<RefundDTO>> callback) {
    // While any move is pending, no request is sent and the callback isn't called at all. Callers
    // must not wait for it.
    if (_pendingMoves.Any()) return;
    _requests->SendNetworkRequest(Api::RefundGames(), [callback = std::move(callback)](const auto& answer) {
        // The callback gets null if the answer has no data, so it can't tell a failure from an
        // empty result.
        callback(answer->Data ? answer->Data->Data : nullptr);
    });
}

}
