// The classic game: racks of seven letters from one bag, words laid on a board, exchanges and passes, and how it ends.
#pragma once
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

class HxGameProgressManager;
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
    // Each of these throws CommonException for an action that the rules refuse; then nothing has changed.
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        Store(*_data, action, flags);
    }

    // What came of the last play, previews included.
    std::vector<TilePlacedEventArgs> LastSuccessfulWords;
    std::vector<TilePlacedEventArgs> LastFailedWords;
    BoardSubmitState LastSubmitState = BoardSubmitState::OK;

private:
    using Player = LexaroPlayerStateDataParcel;

    std::vector<Ref<Player>> LexaroPlayers() const;  // by seat

    void Start(const StartGameAction& start, GameModuleProcessFlags flags);
    void Play(PlayTilesAction& play, Player& player, bool isPreview);
    void Exchange(SwapTilesAction& swap, Player& player, bool isPreview);
    void Reshuffle(RackReshuffleAction& reshuffle, Player& player);
    void Leave(Player& player);
    void Close(GameOverAction& over);
    void RefillRacks(bool inTurn);

    // ---- The end ----

    Ref<GameOverAction> CheckEndConditions(CompleteTurnActionBase& turn);
    Ref<GameOverAction> CheckWhoIsLeft(PlayerLeaveAction& leave);
    bool IsScorelessRun(const CompleteTurnActionBase& turn) const;
    bool CanAnybodyMove() const;
    Ref<GameOverAction> EndGame(GameOverReason reason, CompleteTurnActionBase& lastTurn);
    void SettleRacks();  // sets what each player's tiles cost or bring
    OrderedMap<int, int> GetTotalScorePerUser() const;

    Ref<ClassicLexaroDataParcel> _data;
    Ref<GameHeaderDataParcel> _header;
    Ref<BoostsDataParcel> _boosts;  // null in a game without them
    bool _hasGoldenTiles = false;  // only these are worth something else than their letter
    Ref<::Lexaro::DictionaryManager> _dictionary;
    Ref<IRandom> _random;
    ::Lexaro::GameMode _gameMode{};
    Ref<BoardState> _board;  // the one whose tiles have letter and score
};

// Once, games of several stood still when somebody left on his turn, and their last player never won. Such a game goes on, or
// ends, now; false for any other.
bool GoOnWithoutThoseWhoLeft(HxGameProgressManager& manager);

}
