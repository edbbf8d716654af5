// The rules that the word puzzles for one player share. The tiles are dealt once, and the player selects some
// of them to spell a word. When no word is left, all tiles are replaced. At the end, different words bring
// bonus points. Derived classes know how the tiles of their puzzle are arranged.
#pragma once
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

template <std::derived_from<GameRulesDataParcel> Parcel, std::derived_from<BasePlayerStateDataParcel> Player>
class WordPuzzleGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override {
        BaseGameModule::Init(parcels, parameters);
        Data = GetParcelOrFail<Parcel>(parcels);
        Header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
        Dictionary = parameters.DictionaryManager;
        Random = parameters.Random;
    }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        const bool isPreview = HasFlag(flags, GameModuleProcessFlags::Simulate);
        if (auto submit = action.template As<WordSubmitAction>()) {
            Submit(*submit, isPreview);
        } else if (isPreview) {
            return nullptr;
        } else if (auto start = action.template As<StartGameAction>()) {
            StartGame(*start);
        } else if (action.template Is<BoardResetAction>()) {
            if (!HasSolutions()) ReplaceTiles();
        } else if (auto over = action.template As<GameOverAction>()) {
            AddBonuses(*over);
        }
        return nullptr;
    }
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        StoreAction(*Data, action, flags);
    }

    Ref<Player> PlayerState() const {
        return Data->Players.empty() ? nullptr : Data->Players[0].template As<Player>();
    }
    virtual bool HasSolutions() const = 0;  // whether there are words that the player hasn't submitted

    // The result of the latest submission or preview. Its score is 0 if it was no valid word.
    Ref<WordSubmissionResult> LastResult;

protected:
    virtual void DealTiles(Player& player) = 0;  // called when the game starts
    virtual std::unique_ptr<IPremiumTileCollection> Tiles() const = 0;
    virtual void ReplaceTiles() = 0;  // called when the player resets the board and no word is left

    int ScoreOf(const IPremiumTileCollection& tiles, std::span<const int> selection) const {
        return CalculateWordScore(tiles, selection) + LengthBonus(selection.size());
    }

    Ref<Parcel> Data;
    Ref<GameHeaderDataParcel> Header;
    Ref<DictionaryManager> Dictionary;
    Ref<IRandom> Random;

private:
    int LengthBonus(size_t length) const {
        return Data->BonusesSettings ? Data->BonusesSettings->WordLength.Get(int(length)) : 0;
    }

    void StartGame(const StartGameAction& start) {
        auto player = Make<Player>();
        player->UserId = start.Players.at(0);
        player->Bonuses = Make<ScoreBonuses>();
        DealTiles(*player);
        Data->Players = {player};
    }

    void Submit(WordSubmitAction& action, bool isPreview) {
        LastResult = Make<WordSubmissionResult>();
        auto tiles = Tiles();
        auto& selection = action.SelectedIndices;
        if (tiles->ValidateSelection(selection)) {
            LastResult->Word = CreateWordFromSelectedIndices(*tiles, selection);
            if (Dictionary->IsWordValid(LastResult->Word)) LastResult->Score = ScoreOf(*tiles, selection);
        }
        if (LastResult->Score == 0) {
            action.StopPropagation = true;
            return;
        }
        for (int index : selection) {
            LastResult->Tiles.push_back(DeepCopy(tiles->GetSelectableTileByIndex(index)));
        }
        action.PlayedWord = LastResult;
        if (isPreview) return;

        auto player = PlayerState();
        if (LengthBonus(selection.size()) > 0) {
            ++player->Bonuses->WordLengthBonusesCounts[int(selection.size())];
        }
        if (std::ranges::count(player->SubmittedWords, LastResult->Word) == 0) {
            ++player->Bonuses->UniqueWordBonusesCount;
        }
        player->SubmittedWords.push_back(LastResult->Word);
        player->TotalScore += LastResult->Score;
        tiles->MoveSelectedTiles(selection);
    }

    // An extended game ends more than once. Each end brings only the bonus points that earlier ones have not.
    void AddBonuses(GameOverAction& over) {
        auto player = PlayerState();
        if (!player) return;
        auto& bonuses = *player->Bonuses;
        for (auto& [length, count] : bonuses.WordLengthBonusesCounts) {
            bonuses.WordLengthBonusesPointsTotal.Set(length, count * LengthBonus(size_t(length)));
        }
        bonuses.UniqueWordBonusesPointsTotal =
            bonuses.UniqueWordBonusesCount * (Data->BonusesSettings ? Data->BonusesSettings->UniqueWord : 0);
        bonuses.BonusPointsDeferredTotal = bonuses.UniqueWordBonusesPointsTotal;
        over.BonusScore = bonuses.BonusPointsDeferredTotal;
        for (auto& earlier : Data->Actions) {
            if (earlier.template Is<GameOverAction>()) over.BonusScore -= earlier->Score();
        }
    }
};

// Applies boosts and counts their uses, free ones first. Players pay for the others elsewhere.
template <std::derived_from<GameRulesDataParcel> Parcel, std::derived_from<BasePlayerStateDataParcel> Player>
class WordPuzzleBoostModule : public BaseBoostModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override {
        BaseBoostModule::Init(parcels, parameters);
        Data = GetParcelOrFail<Parcel>(parcels);
        Locale = GetParcelOrFail<GameHeaderDataParcel>(parcels)->Locale;
        Random = parameters.Random;
    }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        if (HasFlag(flags, GameModuleProcessFlags::Simulate)) return nullptr;
        BaseBoostModule::ProcessAction(action, flags);
        if (action.template Is<StartGameAction>()) ResolvePreGameBoosts();
        if (auto use = action.template As<BoostUsageAction>()) {
            ApplyBoost(use, *Data->Players.at(0).template As<Player>());
            Boosts->IncrementBoostUsage(use->UserId, use->BoostType());
            if (Boosts->HasFreebieLeft(use->UserId, use->BoostType())) {
                Boosts->DecrementFreeBoostLeft(use->UserId, use->BoostType());
            }
        }
        return nullptr;
    }

protected:
    virtual void ApplyBoost(const Ref<BoostUsageAction>& boost, Player& player) = 0;

    Ref<Parcel> Data;
    GameLocale Locale{};
    Ref<IRandom> Random;
};

}
