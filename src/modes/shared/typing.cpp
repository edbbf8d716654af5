#include "modes/shared/typing.h"

#include "engine/camera.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "framework/mvvm/keystroke_event.h"

namespace Lexaro {

Connection OnTyped(Node& node, Function<void(const Keystroke&)> press) {
    return PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([view = Weak(&node), press = std::move(press)](KeystrokeEvent& event) {
        if (!view || !view->ActiveInHierarchy() || Input::PrimaryHeld()) return;
        auto& rect = *view->Rect();
        const auto hits = EventSystem::RaycastAll(Camera::Of(*view).WorldToScreen(rect.ToWorld(rect.LocalRect().Center())).Flat());
        if (hits.empty() || !hits[0].component->node->IsBelow(*view)) return;
        event.stopPropagation = true;
        press(event.Keystroke);
    });
}

namespace {

// A word that begins as `word` does, and spells `typed`; its last tile may have more letters than were typed of it.
class Speller {
public:
    Speller(const std::vector<Text>& letters, std::string_view typed, const WordTyping::Neighbours& areNeighbours)
        : _letters(letters), _typed(typed), _areNeighbours(areNeighbours) {}

    bool Continue(WordTyping::Word& word) {
        size_t spelled = 0;
        for (int tile : word) {
            if (!Fits(tile, spelled)) return false;
            spelled += _letters[size_t(tile)].Str().size();
        }
        return GoOn(word, spelled);
    }

private:
    static constexpr int Patience = 5000;  // tiles tried: a grid of equal letters has ways without number

    bool Fits(int tile, size_t spelled) const {
        const std::string_view letter = _letters[size_t(tile)].View(), rest = _typed.substr(std::min(spelled, _typed.size()));
        return !letter.empty() && !rest.empty() && (rest.starts_with(letter) || letter.starts_with(rest));
    }

    bool GoOn(WordTyping::Word& word, size_t spelled) {
        if (spelled >= _typed.size()) return true;
        for (int tile = 0; tile < std::ssize(_letters); ++tile) {
            if (!Fits(tile, spelled) || std::ranges::count(word, tile) || (!word.empty() && !_areNeighbours(word.back(), tile))) continue;
            if (++_tried > Patience) return false;
            word.push_back(tile);
            if (GoOn(word, spelled + _letters[size_t(tile)].Str().size())) return true;
            word.pop_back();
        }
        return false;
    }

    const std::vector<Text>& _letters;
    const std::string_view _typed;
    const WordTyping::Neighbours& _areNeighbours;
    int _tried = 0;
};

}

std::optional<WordTyping::Word> WordTyping::Press(const Keystroke& key, const Word& laid, const std::vector<Text>& letters, const Text& typed, Neighbours areNeighbours) {
    auto spell = [&](const Word& word) {
        std::string spelled;
        for (int tile : word) spelled += letters[size_t(tile)].View();
        return spelled;
    };
    if (laid.empty() || laid != _word) _isCutShort = false;
    if (key.key == Key::Backspace && !laid.empty()) {
        _isCutShort = false;
        _word.assign(laid.begin(), laid.end() - 1);
        _typed = spell(_word);
        return _word;
    }
    if (typed.Empty() || Trim(typed.Str()).empty()) return std::nullopt;
    const std::string longer = (laid == _word ? _typed : spell(laid)) + typed.Str();
    Word word = laid;
    if (!Speller(letters, longer, areNeighbours).Continue(word)) {  // the tiles laid so far lead nowhere, but others may
        word.clear();
        if (!Speller(letters, longer, areNeighbours).Continue(word)) {
            if (laid != _word) _word = laid, _typed = spell(laid);
            _isCutShort = !laid.empty();
            return std::nullopt;
        }
    }
    _typed = longer;
    return _word = word;
}

}
