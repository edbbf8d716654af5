// The rules of the classic game: racks of seven tiles from one bag, words on a board, exchanges, passes, and
// the end.
#pragma once
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

struct BoostsDataParcel;
struct CompleteTurnActionBase;
struct PlayTilesAction;
struct PlayerLeaveAction;
struct RackReshuffleAction;
struct StartGameAction;
struct SwapTilesAction;

class ClassicLexaroGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // These throw CommonException for an action that the rules refuse. The game doesn't change then.
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        StoreAction(*_game, action, flags);
    }

    // The result of the last word that was played or previewed.
    std::vector<TilePlacedEventArgs> LastSuccessfulWords;
    std::vector<TilePlacedEventArgs> LastFailedWords;
    BoardSubmitState LastSubmitState = BoardSubmitState::OK;

private:
    using Player = LexaroPlayerStateDataParcel;

    std::vector<Ref<Player>> LexaroPlayers() const;  // by seat

    void StartGame(const StartGameAction& start, GameModuleProcessFlags flags);
    void Play(PlayTilesAction& play, Player& player, GameModuleProcessFlags flags);
    void SwapTiles(SwapTilesAction& swap, Player& player, bool isPreview);
    void ReshuffleRack(RackReshuffleAction& reshuffle, Player& player);
    void RemovePlayer(Player& player);
    void FinishGame(GameOverAction& gameOver);
    void RefillRacks(bool inTurn);

    // ---- The end of the game ----

    Ref<GameOverAction> CheckEndConditions(CompleteTurnActionBase& turn);
    Ref<GameOverAction> CheckLastPlayer(PlayerLeaveAction& leave);
    bool IsScorelessRun(const CompleteTurnActionBase& turn) const;
    bool CanAnybodyMove() const;
    Ref<GameOverAction> EndGame(GameOverReason reason, CompleteTurnActionBase& lastTurn);
    void SettleRacks();  // sets RackTilesOffset of all players
    OrderedMap<int, int> GetTotalScorePerUser() const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<GameHeaderDataParcel> _header;
    Ref<BoostsDataParcel> _boosts;  // null in a game without boosts
    bool _hasGoldenTiles = false;   // only golden tiles may have a score of their own
    Ref<::Lexaro::DictionaryManager> _dictionary;
    Ref<IRandom> _random;
    ::Lexaro::GameMode _gameMode{};
    Ref<BoardState> _preparedBoard;  // the board whose tiles have got their letters and scores
};

}
