// The panel with two sections: the turns of the game so far, and the tiles that the player hasn't seen yet.
#pragma once
#include "base/culture.h"
#include "match/hud/definitions.h"
#include "match/hud/letter_count.h"
#include "metagame/api/player_model.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/play/api/enums/game.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

struct LexaroPlayerData;
struct LexaroTurnData;

using DefinitionAction = Action<Ref<DefinitionWindowModel>>;

// ---- Turns ----

class GameLedgerItemModel : public ModelBase {
public:
    GameLedgerItemModel(const LexaroTurnData& turn, const Culture& culture);
    // A line for what the tiles left on the racks have changed in a player's score.
    explicit GameLedgerItemModel(const LexaroPlayerData& player);

    Text TurnId;
    int UserID = 0;
    Ref<LexaroPlayerModel> Player;
    bool isSelf = false, isPass = false, isSwap = false, isAutoPass = false, isBingo = false,
         isTilesLeft = false;
    int Score = 0, TilesSwapped = 0;
    std::vector<Ref<StatWord>> Words;            // the shortest first
    Ref<DefinitionWindowModel> DefinitionModel;  // defines Words; null for a turn without words
};

class GameLedgerModel : public ModelBase {
public:
    std::vector<Ref<GameLedgerItemModel>> GameLedgerItems;  // the oldest first
    LexaroRulesType Rules{};

    // `settledPlayers`: the players, once the scores include the tiles left on the racks; empty before that.
    void Refresh(const std::vector<Ref<LexaroTurnData>>& turns,
        const std::vector<Ref<LexaroPlayerData>>& settledPlayers, LexaroRulesType rules,
        const Culture& culture);
};

class GameLedgerVM final : public ViewModel<GameLedgerModel> {
public:
    void RegisterCallback(DefinitionAction callback) { _onGameLedgerItemPress = std::move(callback); }
    void DefineWords(const Ref<DefinitionWindowModel>& words);
    void HideDictionaryInfo() { _showInvalidDictionaries.Set(false, /*forceSet=*/true); }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    ObservableList<Ref<GameLedgerItemModel>> _gameLedgerItems;  // the newest first
    Observable<bool> _displayNoTurns, _hasDefinitions, _showInvalidDictionaries;
    Observable<LexaroRulesType> _rules;
    ObservableList<Ref<DictionaryInfoModel>> _ledgerDictionaries;
    Observable<Action<>> _toggleInvalidDictionaries;
    DefinitionAction _onGameLedgerItemPress;
};

class GameLedgerItemVM final : public ViewModel<GameLedgerItemModel> {
public:
    static void Describe(PartFields& f);
    float WholeWordsHeight(float height) const;  // how much of `height`, from the top, shows only whole words
    void ShowDefinitions(const StatWord& word);  // shows what the turn's words mean, beginning with this one

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void DefinitionClick();

    ObservableList<Ref<StatWord>> _words;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<int> _score, _userID;
    Observable<bool> _isSelf, _hasScore, _isPass, _isSwap, _isAutoPass, _isBingo, _isTilesLeft, _pluralForm;
    Observable<int> _bingoScore{BoardLayout::BINGO_SCORE};
    Observable<Text> _swappedTilesArgs;
    Observable<Action<>> _definitionClick;
    // The line's height with one word, and what each further word adds.
    float _baseSize = 64, _bingoBaseSize = 84, _sizePerWord = 64;
};

// Shows a word as small tiles. A long word is scaled down to fit.
class LedgerWordVM final : public ViewModel<StatWord> {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    ObservableList<Ref<StatWordLetter>> _letters;
    Observable<float> _scale{1};
    Observable<Action<>> _definitionClick;
    int _fullSizeLetters = 9;  // a longer word is scaled down
};

class LedgerLetterVM final : public ViewModel<StatWordLetter> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<Text> _letter, _score;
    Observable<TileModifier> _modifier;
};

// Hides the word that the list's lower edge would cut, until the player scrolls the list.
class LedgerEdge final : public Component {
public:
    static void Describe(PartFields&) {}

private:
    void OnLateTick() override;
};

// ---- Tiles ----

class TileBagModel : public ModelBase {
public:
    std::vector<Ref<CountModel>> Tiles;  // in the bag or on the opponents' racks
    int TileBagCount = 0;  // only those in the bag
    int Vowels = 0, Consonants = 0, Blanks = 0;
    ::Lexaro::GameMode GameMode{};

    void Refresh(std::vector<Ref<CountModel>> tiles, int tileBagCount, ::Lexaro::GameMode mode);
};

class GameTileBagVM final : public ViewModel<TileBagModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    ObservableList<Ref<CountModel>> _tiles;
    Observable<Text> _note;
    Observable<int> _unseen, _vowels, _consonants, _blanks;
    Observable<GameMode> _gameMode;
};

// Shows how many tiles a player has on the rack.
class LexaroPlayerTileBag final : public ObservableBehaviour {
public:
    void SetPlayerTilebagValues(int numTiles, Ref<LexaroPlayerModel> playerModel);

private:
    void Fields(ObservableBinder& binder) override;

    Observable<int> _numTiles;
    Observable<Ref<LexaroPlayerModel>> _playerModel;
};

// ---- The panel ----

enum class GameLedgerStates : int32_t { HIDDEN = 0, INTRO = 1, INTRO_COMPLETE = 2, OUTRO = 3 };
ENUM_NAMES(GameLedgerStates, HIDDEN, INTRO, INTRO_COMPLETE, OUTRO)

class GameLedgerAndTileBagVM final : public ObservableBehaviour {
public:
    enum class Section : int32_t { TILE_BAG = 0, LEDGER = 1 };

    static AssetConfig Asset() { return {"Lexaro_GameLedgerAndTileBag", "gamemodes/lexaro/prefabs.ab"}; }
    static void Describe(PartFields& f);

    void ShowGameLedgerAndTileBag(Ref<GameLedgerModel> ledger, Ref<TileBagModel> tileBag, GameMode mode,
        const std::vector<Ref<LexaroPlayerData>>& players);
    void ShowSection(Section section);
    void RegisterCallback(DefinitionAction defineWords, Action<> onClose);
    void ChangeState(GameLedgerStates state);  // from INTRO and OUTRO, the panel goes on by itself
    GameLedgerStates State() const { return _state; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnTweenComplete();

    Observable<GameLedgerStates> _state;
    Observable<Section> _showSection;
    Observable<Action<>> _tweenComplete, _closePress, _onToggleClick;
    Observable<bool> _showToggleHeader{true}, _showPlayersTileBag;
    Observable<GameMode> _gameMode;
    Observable<int> _numPlayers{2};

    Weak<GameLedgerVM> _gameLedgerModelVM;
    Weak<GameTileBagVM> _gameTileBagVM;
    std::vector<Weak<LexaroPlayerTileBag>> _playersTileBag;
    Action<> _onClose;
};
ENUM_NAMES(GameLedgerAndTileBagVM::Section, TILE_BAG, LEDGER)

}
