#include "modes/shared/typing.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "engine/node.h"
#include "framework/binders/key_tap.h"
#include "framework/mvvm/keystroke_event.h"
#include "rules/board/character_mappings.h"
#include "rules/board/spelling.h"

namespace Lexaro {

Connection OnTyped(Node& node, Function<void(const Keystroke&)> press, Node* place) {
    return PriorityEvents<KeystrokeEvent>::RegisterHighestPriority(
        [view = Weak(&node), place = Weak(place ? place : &node), press = std::move(press)](
            KeystrokeEvent& event) {
            const bool isReachable =
                view && place && place->ActiveInHierarchy() && KeyReaches(event.Keystroke, *view, *place);
            if (!isReachable) return;
            // Tab moves the keyboard focus.
            if (event.Keystroke.key == Key::Tab) return;
            event.stopPropagation = true;
            Keystroke key = event.Keystroke;
            if (key.text.Empty()) return press(key);
            for (std::string_view rest = event.Keystroke.text; !rest.empty();
                rest.remove_prefix(key.text.View().size())) {
                key.text = FirstCharacter(rest);
                press(key);
            }
        });
}

void AwaitingKeys::Press(const Keystroke& key) {
    _keys.push_back(key);
    if (!_taking.Running()) _taking = _routines.Start(Take());
}

Routine AwaitingKeys::Take() {
    const auto isFree = [this] { return !Input::PrimaryHeld() && _isFree(); };
    while (!_keys.empty()) {
        if (!isFree()) {
            co_await Until(isFree);
            continue;
        }
        const Keystroke key = std::move(_keys.front());
        _keys.pop_front();
        _take(key);
    }
}

namespace {

// Searches for the tiles that spell `typedLetters`, and are rated highest.
class Speller {
public:
    using Word = WordTyping::Word;
    Speller(const std::vector<Text>& letters, std::string_view typed,
        const WordTyping::Neighbours& areNeighbours, const WordTyping::Worth& worth, size_t room,
        bool mayEndLonger)
        : _letters(letters),
          _typed(typed),
          _areNeighbours(areNeighbours),
          _worth(worth),
          _room(room),
          _mayEndLonger(mayEndLonger) {}

    std::optional<Word> Dearest;  // among equally good words, the first

    // Searches for words that begin with these tiles.
    void LookOnFrom(Word word) {
        size_t spelled = 0;
        for (int tile : word) {
            if (!Fits(tile, spelled)) return;
            spelled += _letters[size_t(tile)].Str().size();
        }
        _tried = 0;
        GoOn(word, spelled);
    }

private:
    // How many tiles are tried. A grid in which many letters are equal has too many ways to try them all.
    static constexpr int Patience = 5000;

    bool Fits(int tile, size_t spelled) const {
        const std::string_view letter = _letters[size_t(tile)].View();
        const std::string_view rest = _typed.substr(std::min(spelled, _typed.size()));
        if (letter.empty() || rest.empty()) return false;
        return rest.starts_with(letter) || (_mayEndLonger && letter.starts_with(rest));
    }

    void GoOn(Word& word, size_t spelled) {
        if (spelled >= _typed.size()) {
            const int worth = _worth(word);
            if (!Dearest || worth > _most) {
                Dearest = word;
                _most = worth;
            }
            return;
        }
        if (word.size() >= _room) return;
        for (int tile = 0; tile < std::ssize(_letters); ++tile) {
            if (!Fits(tile, spelled) || std::ranges::count(word, tile)) continue;
            if (!word.empty() && !_areNeighbours(word.back(), tile)) continue;
            ++_tried;
            if (_tried > Patience) return;
            word.push_back(tile);
            GoOn(word, spelled + _letters[size_t(tile)].Str().size());
            word.pop_back();
        }
    }

    const std::vector<Text>& _letters;
    const std::string_view _typed;
    const WordTyping::Neighbours& _areNeighbours;
    const WordTyping::Worth& _worth;
    const size_t _room;
    const bool _mayEndLonger;  // the last tile may have more letters than the player has typed
    int _tried = 0, _most = 0;
};

}

std::optional<WordTyping::Word> WordTyping::Press(const Keystroke& key, const Word& laid,
    const std::vector<Text>& letters, GameLocale locale, Neighbours areNeighbours, Worth worth, size_t room) {
    auto spell = [&](const Word& word) {
        std::string spelled;
        for (int tile : word) spelled += letters[size_t(tile)].View();
        return spelled;
    };
    if (laid != _word) _isCutShort = false;
    // The player has changed the word by hand, or its tiles have other letters now.
    if (laid != _word || !spell(laid).starts_with(_typed)) {
        _word = laid;
        _typed = spell(laid);
        _byHand = laid.size();
    }
    if (key.key == Key::Backspace) {
        _isCutShort = false;
        if (laid.empty()) return laid;
        _word.pop_back();
        _typed = spell(_word);
        _byHand = std::min(_byHand, _word.size());
        return _word;
    }
    if (key.text.Empty() || !IsLetter(CodePoints(key.text)[0])) return laid;
    const std::string longer =
        _typed + Culture::Of(ToIsoString(locale)).ToUpper(SpellWithTiles(locale, key.text));
    const Word byHand(laid.begin(), laid.begin() + ptrdiff_t(_byHand));
    // A tile with more letters than the player has typed is only used if there is no other way.
    for (bool mayEndLonger : {false, true}) {
        Speller speller(letters, longer, areNeighbours, worth, room, mayEndLonger);
        // The tiles of typed letters may change if this makes a better word. Tiles laid by hand only change
        // if there is no other way.
        speller.LookOnFrom(laid);
        speller.LookOnFrom(byHand);
        if (!speller.Dearest) speller.LookOnFrom({});
        if (!speller.Dearest) continue;
        _typed = longer;
        _word = *speller.Dearest;
        _byHand = size_t(std::ranges::mismatch(byHand, _word).in1 - byHand.begin());
        return _word;
    }
    _isCutShort = true;
    return std::nullopt;
}

}
