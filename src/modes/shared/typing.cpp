#include "modes/shared/typing.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "engine/node.h"
#include "framework/binders/key_tap.h"
#include "framework/mvvm/keystroke_event.h"
#include "rules/board/character_mappings.h"
#include "rules/board/spelling.h"

namespace Lexaro {

Connection SubscribeToKeystrokes(Node& node, Function<void(const Keystroke&)> onKey, Node* place) {
    return PriorityEvents<KeystrokeEvent>::RegisterHighestPriority(
        [view = Weak(&node), place = Weak(place ? place : &node), press = std::move(onKey)](
            KeystrokeEvent& event) {
            const bool isReachable =
                view && place && place->ActiveInHierarchy() && KeyReaches(event.Keystroke, *view, *place);
            if (!isReachable) return;
            // Tab moves the keyboard focus.
            if (event.Keystroke.key == Key::Tab) return;
            event.stopPropagation = true;
            Keystroke key = event.Keystroke;
            if (key.text.Empty()) return press(key);
            for (std::string_view rest = event.Keystroke.LatinText(); !rest.empty();
                rest.remove_prefix(key.text.View().size())) {
                key.text = FirstCharacter(rest);
                press(key);
            }
        });
}

void AwaitingKeys::Add(const Keystroke& key) {
    _keys.push_back(key);
    if (!_processing.IsRunning()) _processing = _routines.Start(ProcessKeys());
}

Routine AwaitingKeys::ProcessKeys() {
    const auto isFree = [this] { return !Input::IsPrimaryHeld() && _isFree(); };
    while (!_keys.empty()) {
        if (!isFree()) {
            co_await Until(isFree);
            continue;
        }
        const Keystroke key = std::move(_keys.front());
        _keys.pop_front();
        _processKey(key);
    }
}

namespace {

// Searches for the tiles that spell `typedLetters`, and are rated highest.
class Speller {
public:
    using Word = WordTyping::Word;
    Speller(const std::vector<Text>& letters, std::string_view typedLetters,
        const WordTyping::Neighbours& areNeighbours, const WordTyping::WordRating& rateWord, size_t maxLength,
        bool mayExceedTyped)
        : _letters(letters),
          _typedLetters(typedLetters),
          _areNeighbours(areNeighbours),
          _rateWord(rateWord),
          _maxLength(maxLength),
          _mayExceedTyped(mayExceedTyped) {}

    std::optional<Word> BestWord;  // among equally good words, the first

    // Searches for words that begin with these tiles.
    void SearchFrom(Word word) {
        size_t spelled = 0;
        for (int tile : word) {
            if (!ContinuesTypedText(tile, spelled)) return;
            spelled += _letters[size_t(tile)].Str().size();
        }
        _triedTiles = 0;
        ExtendWord(word, spelled);
    }

private:
    // How many tiles are tried. A grid in which many letters are equal has too many ways to try them all.
    static constexpr int MaxTriedTiles = 5000;

    bool ContinuesTypedText(int tile, size_t spelled) const {
        const std::string_view letter = _letters[size_t(tile)].View();
        const std::string_view rest = _typedLetters.substr(std::min(spelled, _typedLetters.size()));
        if (letter.empty() || rest.empty()) return false;
        return rest.starts_with(letter) || (_mayExceedTyped && letter.starts_with(rest));
    }

    void ExtendWord(Word& word, size_t spelled) {
        if (spelled >= _typedLetters.size()) {
            const int rating = _rateWord(word);
            if (!BestWord || rating > _bestRating) {
                BestWord = word;
                _bestRating = rating;
            }
            return;
        }
        if (word.size() >= _maxLength) return;
        for (int tile = 0; tile < std::ssize(_letters); ++tile) {
            if (!ContinuesTypedText(tile, spelled) || std::ranges::count(word, tile)) continue;
            if (!word.empty() && !_areNeighbours(word.back(), tile)) continue;
            ++_triedTiles;
            if (_triedTiles > MaxTriedTiles) return;
            word.push_back(tile);
            ExtendWord(word, spelled + _letters[size_t(tile)].Str().size());
            word.pop_back();
        }
    }

    const std::vector<Text>& _letters;
    const std::string_view _typedLetters;
    const WordTyping::Neighbours& _areNeighbours;
    const WordTyping::WordRating& _rateWord;
    const size_t _maxLength;
    const bool _mayExceedTyped;  // the last tile may have more letters than the player has typed
    int _triedTiles = 0, _bestRating = 0;
};

}

std::optional<WordTyping::Word> WordTyping::ApplyKey(const Keystroke& key, const Word& laid,
    const std::vector<Text>& letters, GameLocale locale, Neighbours areNeighbours, WordRating rateWord,
    size_t maxLength) {
    auto spell = [&](const Word& word) {
        std::string spelled;
        for (int tile : word) spelled += letters[size_t(tile)].View();
        return spelled;
    };
    if (laid != _lastWord) _isCutShort = false;
    // The player has changed the word by hand, or its tiles have other letters now.
    if (laid != _lastWord || !spell(laid).starts_with(_typedLetters)) {
        _lastWord = laid;
        _typedLetters = spell(laid);
        _handLaidCount = laid.size();
    }
    if (key.key == Key::Backspace) {
        _isCutShort = false;
        if (laid.empty()) return laid;
        _lastWord.pop_back();
        _typedLetters = spell(_lastWord);
        _handLaidCount = std::min(_handLaidCount, _lastWord.size());
        return _lastWord;
    }
    if (key.text.Empty() || !IsLetter(CodePoints(key.text)[0])) return laid;
    const std::string newTypedLetters =
        _typedLetters + Culture::Of(ToIsoString(locale)).ToUpper(SpellWithTiles(locale, key.text));
    const Word handLaidTiles(laid.begin(), laid.begin() + ptrdiff_t(_handLaidCount));
    // A tile with more letters than the player has typed is only used if there is no other way.
    for (bool mayExceedTyped : {false, true}) {
        Speller speller(letters, newTypedLetters, areNeighbours, rateWord, maxLength, mayExceedTyped);
        // The tiles of typed letters may change if this makes a better word. Tiles laid by hand only change
        // if there is no other way.
        speller.SearchFrom(laid);
        speller.SearchFrom(handLaidTiles);
        if (!speller.BestWord) speller.SearchFrom({});
        if (!speller.BestWord) continue;
        _typedLetters = newTypedLetters;
        _lastWord = *speller.BestWord;
        _handLaidCount = size_t(std::ranges::mismatch(handLaidTiles, _lastWord).in1 - handLaidTiles.begin());
        return _lastWord;
    }
    _isCutShort = true;
    return std::nullopt;
}

}
