/*
 * Prepares a move's words for display and fetches their definitions. Hydrate fills the model and
 * raises a change, on which the view shows the score at once and asks the dictionary. The answer
 * comes later through a callback and ends the loading state. A request number ties each answer to
 * the update that asked for it.
 */
#include "match/hud/boosts/scholar.h"

#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void LexaroScholarModel::Hydrate(const Ref<LexaroTurnData>& turn, bool noValidMoves, VisualState state) {
    // Sorts a copy, so the turn keeps its own order. Without a turn, the list is empty and the
    // score 0.
    auto words = turn ? turn->Words : LexaroTurnData::WordList();
    std::ranges::stable_sort(words, std::greater(), [](auto& word) { return word->Score; });
    Words.clear();
    for (auto& word : words) Words.push_back(word->Word);
    Score = turn ? turn->TurnScore : 0;
    NoValidMoves = noValidMoves;
    ChangeState(state);
}

void LexaroScholarModel::ChangeState(VisualState state) {
    State = state;
    RaiseChange();
}

void LexaroScholarVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _visualState, _score, _loading, _noMoves, _hasWords, _words, _close);
    ViewModel::Fields(binder);
}

void LexaroScholarVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& move = *Model();
    // Counted before the visibility check, so that hiding the view also makes pending answers
    // outdated.
    int request = ++_requestCount;
    _visualState.Set(move.State);
    if (!move.IsVisible()) return;  // the content stays as it is while the view fades out
    _score.Set(move.Score);
    _noMoves.Set(move.NoValidMoves);
    _loading.Set(!move.NoValidMoves);
    _hasWords.Set(move.Words.size() > 1);
    _words.Clear();
    // Loading stays on here unless there are no valid moves; a later Hydrate brings the words.
    if (move.Words.empty()) return;
    auto locale = Service<ILexaroGameService>()->Game()->GameLocale;
    Service<IDictionaryService>()->DefineWords(
        locale, move.Words, [self = Weak(this), request](const auto& response) {
            if (self && self->Model() && self->_requestCount == request) self->ShowDefinitions(response);
        });
}

// The player has paid for the move, so its words are shown even if there are no definitions.
void LexaroScholarVM::ShowDefinitions(const Ref<WordDefinitionResponse>& response) {
    // A missing response is treated like an empty one: each word gets an entry without a meaning.
    auto definitions = response ? response->Definitions : std::vector<Ref<WordDefinition>>();
    if (definitions.empty()) {
        Log::Error("Received no scholar booster definitions");
        for (auto& word : Model()->Words) {
            auto& definition = definitions.emplace_back(Make<WordDefinition>());
            definition->Word = word;
        }
    }
    _words.AddRange(definitions);
    _loading.Set(false);
}

}
