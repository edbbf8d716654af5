// Moves that the server's records do not show yet. They are on the disk before they leave and until they are seen there, so
// that neither a crash nor the network loses one; a move that arrives twice counts once, by its id.
#pragma once
#include "platform/foundation/clock.h"
#include "platform/games/api/game_events.h"
#include "platform/games/api/records/pending_games.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

class PendingMoves : public Tracked {
public:
    using Response = Ref<ResponseOf<GameDetailDto>>;
    // The server has answered, and nothing of the game's is left here: all was taken, or refused for good.
    using Settled =
        Function<void(const Text& gameId, const Response& answer, bool wasDisconnected, MovesFate fate)>;
    explicit PendingMoves(Settled settled) : _settled(std::move(settled)) {}

    void Load(int userId);  // those of the player who signs in
    void Forget();  // they stay on the disk

    // `game` has them already. On the disk when it returns.
    void Add(Ref<GameDetailDto> game, const std::vector<Ref<ActionBase>>& actions);
    void WhenSettled(const Text& gameId, Answer<Response> callback);
    void Post(const Text& gameId);
    void PostAll();

    bool Has(const Text& gameId) const { return _games.contains(gameId); }
    bool IsPosting(const Text& gameId) const { return Has(gameId) && _games.at(gameId).IsPosting; }
    bool Any() const { return !_games.empty(); }
    std::vector<Ref<GameDetailDto>> Games() const;  // as the player sees them

private:
    struct Game {
        Ref<PendingGame> Stored = Make<PendingGame>();  // never without actions
        std::vector<Answer<Response>> Callbacks;
        bool IsPosting = false;
        bool WasDisconnected = false;  // some had to wait for the network
        int Attempts = 0;  // since the server last took one
        int Breakdowns = 0;  // of the server, in a row
        int Rejections = 0;  // of those, the ones in which it looked at the moves
        bool WasWell = false;  // after too many breakdowns, it could still tell of the game
        MovesFate Fate = MovesFate::TAKEN;
        TickerTimeout Retry;
    };
    void OnAnswer(const Text& gameId, const std::vector<Ref<ActionBase>>& sent, const Response& answer);
    void TryAgainLater(const Text& gameId);
    void FindWhatIsBroken(const Text& gameId, const Response& breakdown);
    void OnNothingTaken(const Text& gameId, Game& game, const Ref<Error>& error);
    void Settle(const Text& gameId, const Response& answer);
    void Save();
    void TellOfLoss();

    std::map<Text, Game> _games;
    std::filesystem::path _file;
    Settled _settled;
    Connection _started;
    Service<INetworkRequestService> _requests;
    Service<NetworkService> _network;
    Service<LocalStorage> _storage;
};

}
