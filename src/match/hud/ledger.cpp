/*
 * Fills the panel that shows a game's turns and its unseen tiles. GameLedgerModel::Refresh makes
 * an item of each turn worth showing and raises a change only if the list or the rules differ,
 * whereupon GameLedgerVM lists the items from the newest to the oldest. Clicks travel the other
 * way: a word looks for its line among its parents, the line looks for its ledger, and the ledger
 * hands the words to the registered callback. The panel binds both models whenever it is shown and
 * goes from INTRO through INTRO_COMPLETE and OUTRO to HIDDEN.
 */
#include "match/hud/ledger.h"

#include "engine/canvas.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/localizable_string.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/player_model.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ---- Turns ----

GameLedgerItemModel::GameLedgerItemModel(const LexaroTurnData& turn, const Culture& culture)
    : TurnId(turn.ActionId),
      isSelf(turn.CurrentPlayer() == CurrentPlayer::SELF),
      isPass(turn.TurnType == TurnType::PASS),
      isSwap(turn.TurnType == TurnType::SWAP),
      isAutoPass(turn.TurnType == TurnType::AUTOPASS),
      isBingo(turn.Bingo),
      Score(turn.TurnScore),
      TilesSwapped(turn.TilesSwapped) {
    // Without player data, UserID stays 0 and Player null.
    if (turn.PlayerData) {
        UserID = turn.PlayerData->UserId;
        Player = turn.PlayerData->LexaroPlayerModel;
    }
    // Passes and swaps end here, so their Words stay empty and DefinitionModel null.
    // DefinitionClick checks for that.
    if (turn.TurnType != TurnType::PLAY || turn.Words.empty()) return;
    for (auto& letters : turn.CalculateStatWordLetters(culture)) {
        Words.emplace_back(Make<StatWord>())->Letters = letters;
    }
    // Words and the definitions below are sorted by length in the same way, because
    // ShowDefinitions uses an index in one list for the other. The sorts are stable, so words of
    // equal length keep their order: lengths 5, 2, 2 become 2, 2, 5 with the two short words as
    // they were.
    std::ranges::stable_sort(Words, {}, [](auto& word) { return word->Letters.size(); });
    // A copy, since sorting must not reorder the words of the turn itself.
    auto playedWords = turn.Words;
    std::ranges::stable_sort(playedWords, {}, [](auto& word) { return word->Tiles.size(); });
    std::vector<Text> words;
    for (auto& word : playedWords) words.push_back(word->Word);
    DefinitionModel = Make<DefinitionWindowModel>(words);
}

// Such a line has no TurnId. Its score is the offset from the rack's tiles, and UserID tells the
// lines of two players apart.
GameLedgerItemModel::GameLedgerItemModel(const LexaroPlayerData& player)
    : UserID(player.UserId),
      Player(player.LexaroPlayerModel),
      isSelf(player.IsSelf),
      isTilesLeft(true),
      Score(player.LexaroPlayerStateDataParcel->RackTilesOffset) {}

void GameLedgerModel::Refresh(const std::vector<Ref<LexaroTurnData>>& turns,
    const std::vector<Ref<LexaroPlayerData>>& settledPlayers, LexaroRulesType rules, const Culture& culture) {
    using enum TurnType;
    std::vector<Ref<GameLedgerItemModel>> items;
    for (auto& turn : turns) {
        auto type = turn->TurnType;
        // Turns of other types get no line in the ledger.
        if (type == PLAY || type == SWAP || type == PASS || type == AUTOPASS) {
            items.push_back(Make<GameLedgerItemModel>(*turn, culture));
        }
    }
    for (auto& player : settledPlayers) {
        // An offset of 0 changes no score, so it needs no line.
        if (player->LexaroPlayerStateDataParcel->RackTilesOffset != 0) {
            items.push_back(Make<GameLedgerItemModel>(*player));
        }
    }
    // These three values decide whether two items count as the same. A difference in another field
    // alone doesn't rebuild the list.
    auto isSame = [](auto& one, auto& other) {
        return one->TurnId == other->TurnId && one->Score == other->Score && one->UserID == other->UserID;
    };
    // Without a change, the list isn't rebuilt, so that it stays where the player is reading.
    const auto oldRules = std::exchange(Rules, rules);
    // New rules raise a change even if the items are equal, because the view copies Rules in
    // OnModelUpdate. If nothing differs, the new items are dropped and the old objects stay bound.
    if (oldRules == rules && std::ranges::equal(items, GameLedgerItems, isSame)) return;
    GameLedgerItems = std::move(items);
    RaiseChange();
}

void GameLedgerVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _gameLedgerItems, _displayNoTurns, _hasDefinitions, _showInvalidDictionaries,
        _rules, _ledgerDictionaries, _toggleInvalidDictionaries);
    ViewModel::Fields(binder);
}

void GameLedgerVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _toggleInvalidDictionaries.Set([this] { _showInvalidDictionaries.Set(!_showInvalidDictionaries); });
    _rules.Set(Model()->Rules);
    auto& items = Model()->GameLedgerItems;
    _displayNoTurns.Set(items.empty());
    _gameLedgerItems.Clear(false);
    // The model keeps the oldest turn first, so the reversed range puts the newest on top.
    _gameLedgerItems.AddRange({items.rbegin(), items.rend()});
    // Without a game there is no locale to choose dictionaries by, so these fields keep their
    // earlier values.
    if (auto game = Service<ILexaroGameService>()->Game()) {
        _hasDefinitions.Set(!items.empty());
        ShowDictionaries(_ledgerDictionaries, game->GameLocale);
    }
}

void GameLedgerVM::DefineWords(const Ref<DefinitionWindowModel>& words) {
    if (_onGameLedgerItemPress) _onGameLedgerItemPress(words);
    // The dictionary info closes even if no callback is registered.
    HideDictionaryInfo();
}

void GameLedgerItemVM::Describe(PartFields& f) {
    PART_FIELDS(f, GameLedgerItemVM, _baseSize, _bingoBaseSize, _sizePerWord);
}

void GameLedgerItemVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _words, _player, _score, _userID, _isSelf, _hasScore, _isPass, _isSwap, _isAutoPass,
        _isBingo, _bingoScore, _isTilesLeft, _pluralForm, _swappedTilesArgs, _definitionClick);
    ViewModel::Fields(binder);
}

void GameLedgerItemVM::OnModelBind() {
    ViewModel::OnModelBind();
    auto& turn = *Model();
    _words.Clear();
    _words.AddRange(turn.Words);
    _player.Set(turn.Player);
    _userID.Set(turn.UserID);
    _isSelf.Set(turn.isSelf);
    _score.Set(turn.Score);
    // Plays have a score, and so do the lines for tiles left on the rack. The three kinds of turn
    // without points hide it.
    _hasScore.Set(!turn.isPass && !turn.isSwap && !turn.isAutoPass);
    _isPass.Set(turn.isPass);
    _isSwap.Set(turn.isSwap);
    _isAutoPass.Set(turn.isAutoPass);
    _isBingo.Set(turn.isBingo);
    _isTilesLeft.Set(turn.isTilesLeft);
    _swappedTilesArgs.Set(Concat(turn.TilesSwapped));
    _pluralForm.Set(turn.TilesSwapped > 1);
    _definitionClick.Set({this, &GameLedgerItemVM::DefinitionClick});
    // The first word sets the base height, and each further one adds _sizePerWord. With the
    // default sizes, a bingo with three words is 84 + 2 * 64 = 212 high. A pass has no words, and
    // max keeps its height at 64 instead of shrinking it.
    const float firstWordHeight = turn.isBingo ? _bingoBaseSize : _baseSize;
    const float height = firstWordHeight + _sizePerWord * float(std::max(_words.Count() - 1, 0));
    Rect()->sizeDelta = Vec2(Rect()->sizeDelta->x, height);
}

// Counts how many further words fit whole below the first, where the last one may lack the space
// beneath it. With the default sizes, a height of 150 gives floor(96 / 64) = 1, so two words fit
// and the result is 54 + 64 = 118. A height of 40 gives -1, so not even the first word fits and
// the result is 0.
float GameLedgerItemVM::WholeWordsHeight(float height) const {
    constexpr float spaceBelowLastWord = 10;  // free space below the last word
    const float wordCount = std::floor((height + spaceBelowLastWord - _baseSize) / _sizePerWord);
    return wordCount < 0 ? 0 : _baseSize - spaceBelowLastWord + wordCount * _sizePerWord;
}

void GameLedgerItemVM::DefinitionClick() {
    auto* ledger = node->GetInParents<GameLedgerVM>();
    // The line may stand outside a ledger, or its turn may have no words. In both cases the click
    // does nothing.
    if (ledger && Model() && Model()->DefinitionModel) ledger->DefineWords(Model()->DefinitionModel);
}

void GameLedgerItemVM::ShowDefinitions(const StatWord& word) {
    // Finds the word by its address, not its text, so `word` must be one of the objects in this
    // model's Words. A copy with the same letters wouldn't be found.
    const auto chosenWord = std::ranges::find(Model()->Words, &word, [](auto& one) { return one.Get(); });
    const size_t wordIndex = size_t(chosenWord - Model()->Words.begin());
    auto words = Model()->DefinitionModel->Words;
    // Moves the chosen word to the front and keeps the order of the others. Index 2 of "at, cat,
    // scat, scats" gives "scat, at, cat, scats". This works on a copy, so the turn's own list
    // stays sorted.
    std::rotate(words.begin(), words.begin() + wordIndex, words.begin() + wordIndex + 1);
    if (auto* ledger = node->GetInParents<GameLedgerVM>()) {
        ledger->DefineWords(Make<DefinitionWindowModel>(words));
    }
}

void LedgerWordVM::Describe(PartFields& f) {
    PART_FIELDS(f, LedgerWordVM, _fullSizeLetters);
}

void LedgerWordVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _letters, _scale, _definitionClick);
    ViewModel::Fields(binder);
}

void LedgerWordVM::OnModelBind() {
    ViewModel::OnModelBind();
    _letters.Clear();
    _letters.AddRange(Model()->Letters);
    // Up to _fullSizeLetters the scale is 1, so short words aren't enlarged, and an empty one
    // doesn't divide by 0. With the default of 9, a word of 12 letters gets 9 / 12 = 0.75.
    _scale.Set(float(_fullSizeLetters) / float(std::max(_letters.Count(), _fullSizeLetters)));
    _definitionClick.Set([this] {
        // Passes on the bound StatWord itself, because ShowDefinitions looks for that very object.
        if (auto* turn = node->GetInParents<GameLedgerItemVM>()) turn->ShowDefinitions(*Model());
    });
}

void LedgerLetterVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _letter, _score, _modifier);
    ViewModel::Fields(binder);
}

void LedgerLetterVM::OnModelBind() {
    ViewModel::OnModelBind();
    _letter.Set(Model()->Letter);
    // A score of 0 is shown as an empty text, not as a number.
    _score.Set(Model()->Score == 0 ? "" : Concat(Model()->Score));
    _modifier.Set(Model()->Modifier);
}

// Measures again on each late tick, so the mask follows when lines are added, resized or scrolled.
void LedgerEdge::OnLateTick() {
    auto& scroll = *node->Get<ScrollRect>();
    auto& view = scroll.View();
    // Gives the height of a line's corner above the lower edge of the view, in the view's own
    // coordinates. Negative values lie below the edge.
    auto heightAboveEdge = [&](const RectTransform& line, Vec2 corner) {
        return view.ToLocal(line.ToWorld(corner)).y - view.LocalRect().y;
    };
    float cutHeight = 0;
    bool isFirst = true;  // the newest turn is never hidden
    for (Node* turn : scroll.content->node.Children()) {
        if (!turn->ActiveSelf()) continue;  // an unused line, kept for a later turn
        auto& line = *turn->Rect();
        const float top = heightAboveEdge(line, line.LocalRect().Max());
        const float bottom = heightAboveEdge(line, line.LocalRect().Min());
        const bool isCut = top > 0 && bottom < 0;
        // Hides the strip between the last whole word and the edge. If 150 of the line is visible
        // and whole words fill 118, with the default sizes, the lowest 32 are masked.
        if (isCut && !isFirst) cutHeight = top - turn->Get<GameLedgerItemVM>()->WholeWordsHeight(top);
        isFirst = false;
    }
    // Once the list is scrolled away from the top, nothing is masked, so the player can read what
    // lies at the edge. The margin allows for rounding in the position.
    const bool isScrolled = scroll.NormalizedY() < 0.999f;  // 1 is the top
    node->Get<RectMask>()->padding = Edges{.bottom = isScrolled ? 0 : cutHeight};
}

// ---- Tiles ----

void TileBagModel::Refresh(std::vector<Ref<CountModel>> tiles, int tileBagCount, ::Lexaro::GameMode mode) {
    Tiles = std::move(tiles);
    TileBagCount = tileBagCount;
    GameMode = mode;
    // The loop adds to these sums, so they must start from 0 at each refresh.
    Vowels = Consonants = Blanks = 0;
    for (auto& letter : Tiles) {
        // Asked before isVowel, so that a blank counts only as a blank, whatever that flag says.
        if (letter->IsBlank()) {
            Blanks += letter->count;
        } else if (letter->isVowel) {
            Vowels += letter->count;
        } else {
            Consonants += letter->count;
        }
    }
}

void GameTileBagVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _tiles, _unseen, _note, _vowels, _consonants, _blanks, _gameMode);
    ViewModel::Fields(binder);
}

void GameTileBagVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _tiles.Clear(false);
    _tiles.AddRange(Model()->Tiles);
    const int unseen = Model()->Vowels + Model()->Consonants + Model()->Blanks;
    const int inBag = Model()->TileBagCount;
    _unseen.Set(unseen);
    // The note appears only if some unseen tiles are outside the bag. With 20 unseen and 13 in the
    // bag it names the 13; once both numbers are equal it is empty.
    _note.Set(unseen > inBag ? Text(Format("LEDGER_UNSEEN"_text.Localize(), inBag)) : Text(""));
    _vowels.Set(Model()->Vowels);
    _consonants.Set(Model()->Consonants);
    _blanks.Set(Model()->Blanks);
    _gameMode.Set(Model()->GameMode);
}

void LexaroPlayerTileBag::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _numTiles, _playerModel);
}

void LexaroPlayerTileBag::SetPlayerTilebagValues(int numTiles, Ref<LexaroPlayerModel> playerModel) {
    _numTiles.Set(numTiles);
    _playerModel.Set(std::move(playerModel));
}

// ---- The panel ----

void GameLedgerAndTileBagVM::Describe(PartFields& f) {
    PART_FIELDS(f, GameLedgerAndTileBagVM, _gameLedgerModelVM, _gameTileBagVM, _playersTileBag);
}

void GameLedgerAndTileBagVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _showSection, _tweenComplete, _closePress, _onToggleClick,
        _showToggleHeader, _showPlayersTileBag, _gameMode, _numPlayers);
}

void GameLedgerAndTileBagVM::OnCreated() {
    _tweenComplete.Set({this, &GameLedgerAndTileBagVM::OnTweenComplete});
    _onToggleClick.Set(
        [this] { ShowSection(_showSection == Section::LEDGER ? Section::TILE_BAG : Section::LEDGER); });
    _closePress.Set([this] {
        // A press counts only while the panel stands fully open. During INTRO it is ignored, and
        // during OUTRO it can't start the closing again.
        if (_state == GameLedgerStates::INTRO_COMPLETE) ChangeState(GameLedgerStates::OUTRO);
    });
}

void GameLedgerAndTileBagVM::ShowGameLedgerAndTileBag(Ref<GameLedgerModel> ledger, Ref<TileBagModel> tileBag,
    GameMode mode, const std::vector<Ref<LexaroPlayerData>>& players) {
    _gameLedgerModelVM->Bind(ledger);
    _gameTileBagVM->Bind(tileBag);
    _gameMode.Set(mode);
    _showToggleHeader.Set(GameModeExtensions::CanShowLedgeHeader(mode), true);
    _numPlayers.Set(int(players.size()));
    // Goes only as far as both lists reach, so surplus players or surplus views are left alone.
    for (size_t i = 0; i < std::min(players.size(), _playersTileBag.size()); ++i) {
        auto state = players[i]->LexaroPlayerStateDataParcel;
        // A player without state data is shown with 0 tiles.
        _playersTileBag[i]->SetPlayerTilebagValues(
            state ? int(state->Rack.size()) : 0, players[i]->LexaroPlayerModel);
    }
    // Keeps the section chosen last, but must run after the mode and the number of players are
    // set, because ShowSection reads both.
    ShowSection(_showSection);
}

void GameLedgerAndTileBagVM::ShowSection(Section section) {
    _showSection.Set(section, true);
    // The rack counts belong to the tile section, and only to games between at least two players.
    _showPlayersTileBag.Set(
        section == Section::TILE_BAG && _numPlayers >= 2 && GameModeExtensions::IsPvP(_gameMode));
}

void GameLedgerAndTileBagVM::RegisterCallback(DefinitionAction defineWords, Action<> onClose) {
    _gameLedgerModelVM->RegisterCallback(std::move(defineWords));
    _onClose = std::move(onClose);
}

void GameLedgerAndTileBagVM::ChangeState(GameLedgerStates state) {
    _state.Set(state);
    // Closes the dictionary info as the panel leaves, so that it isn't still open the next time.
    if (state == GameLedgerStates::OUTRO) _gameLedgerModelVM->HideDictionaryInfo();
}

// Moves the panel on when its animation ends. INTRO becomes INTRO_COMPLETE and stops at the second
// check, while OUTRO becomes HIDDEN. In the other two states the call changes nothing.
void GameLedgerAndTileBagVM::OnTweenComplete() {
    if (_state == GameLedgerStates::INTRO) ChangeState(GameLedgerStates::INTRO_COMPLETE);
    if (_state != GameLedgerStates::OUTRO) return;
    ChangeState(GameLedgerStates::HIDDEN);
    // Called last, so the callback already finds the panel HIDDEN.
    if (_onClose) _onClose();
}

}
