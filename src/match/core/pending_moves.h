// The player's moves that the server's records don't contain yet. Each move is saved to disk, and stays there
// until the record contains it, so that the network can't lose it. If a move arrives twice, the server
// recognises it by its id.
//
// Another thread writes to the disk, so that the picture doesn't stop. This takes some milliseconds. If the
// program is killed meanwhile, before the move is sent, the player has to make the move again.
#pragma once
#include "platform/foundation/clock.h"
#include "platform/games/api/game_events.h"
#include "platform/games/api/records/pending_games.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

class PendingMoves : public Tracked {
public:
    using Response = Ref<ResponseOf<GameDetailDto>>;
    // Called when no moves of the game are left. `fate` tells what has become of them.
    using SettledCallback =
        Function<void(const Text& gameId, const Response& answer, bool wasDisconnected, MovesFate fate)>;
    explicit PendingMoves(SettledCallback settled) : _onSettled(std::move(settled)) {}

    void Load(int userId);  // when that player signs in
    void Unload();  // they stay on the disk

    // `game` already contains the actions. It is packed before this returns, so it may change afterwards.
    void Add(Ref<GameDetailDto> game, const std::vector<Ref<ActionBase>>& actions);
    void WhenSettled(const Text& gameId, Answer<Response> callback);
    void Post(const Text& gameId);
    void PostAll();

    bool HasMoves(const Text& gameId) const { return _games.contains(gameId); }
    bool IsPosting(const Text& gameId) const { return HasMoves(gameId) && _games.at(gameId).IsPosting; }
    bool Any() const { return !_games.empty(); }
    std::vector<Ref<GameDetailDto>> Games() const;  // with the pending moves

private:
    struct Game {
        Ref<PendingGame> StoredGame = Make<PendingGame>();  // never without actions
        std::vector<Answer<Response>> Callbacks;
        bool IsPosting = false;
        bool WasDisconnected = false;  // some moves had to wait for the network
        int FailedAttempts = 0;  // since the server last accepted a move
        int Breakdowns = 0;  // internal errors of the server, in a row
        int Rejections = 0;  // attempts in which the server saw the moves, but accepted none
        // After too many breakdowns, the server could still send the game itself.
        bool WasServerWorking = false;
        MovesFate Fate = MovesFate::TAKEN;
        TickerTimeout RetryTimer;
    };
    void OnAnswer(const Text& gameId, const std::vector<Ref<ActionBase>>& sent, const Response& answer);
    void TryAgainLater(const Text& gameId);
    void FindCauseOfBreakdowns(const Text& gameId, const Response& breakdown);
    void OnNothingAccepted(const Text& gameId, Game& game, const Ref<Error>& error);
    void Settle(const Text& gameId, const Response& answer);
    void Save();
    void ShowDamageDialog();

    std::map<Text, Game> _games;
    std::filesystem::path _file;
    SettledCallback _onSettled;
    Connection _startupStateChanged;
    Service<INetworkRequestService> _requests;
    Service<NetworkService> _network;
    Service<LocalStorage> _storage;
};

}
