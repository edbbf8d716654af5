/*
 * Stores two entries per game in the player prefs, both as JSON: the rack order and the letters
 * laid on squares. Reading the order back is a merge with the current letters, since the rack can
 * have changed in the meantime. Without an entry, the letters keep the order in which they were
 * passed.
 */
#include "match/core/saved_tiles.h"

#include "base/json.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Lexaro {

namespace {

using SavedRackOrder = OrderedMap<Text, std::vector<Text>>;

Text RackOrderKey(const Text& gameId) {
    return "TILERACK-" + gameId;
}
Text LaidLettersKey(const Text& gameId) {
    return "TILESLAID-" + gameId;
}

}

void SaveRackOrder(const Text& gameId, const std::vector<Text>& letters) {
    SavedRackOrder saved;
    saved.Set("tiles", letters);
    PlayerPrefsProxy::PutString(RackOrderKey(gameId), ToJson(saved));
}

std::vector<Text> InSavedRackOrder(const Text& gameId, const std::vector<Text>& letters) {
    Text stored = PlayerPrefsProxy::GetString(RackOrderKey(gameId));
    if (stored.Empty()) return letters;
    auto order = FromJson<SavedRackOrder>(stored).Get("tiles");
    // A short order gets empty entries and a long one loses its end, so each place found below is
    // also a valid index into the result.
    order.resize(letters.size());
    std::vector<Text> sorted(letters.size());
    std::vector<Text> newLetters;
    for (auto& letter : letters) {
        // Found entries are emptied to keep equal letters apart. With the order e, t, e and the
        // letters e, e, s, the two e go to 0 and 2, and s fills 1.
        auto place = std::ranges::find(order, letter);
        if (place == order.end()) {
            newLetters.push_back(letter);
            continue;
        }
        sorted[size_t(place - order.begin())] = letter;
        *place = nullptr;
    }
    // New letters take the free places.
    for (auto& letter : newLetters) *std::ranges::find(sorted, Text()) = letter;
    return sorted;
}

void SaveLaidLetters(const Text& gameId, const LaidLetters& letters) {
    // An empty map is stored as no entry, which GetLaidLetters turns into an empty map again.
    if (letters.Empty()) {
        PlayerPrefsProxy::DeleteKey(LaidLettersKey(gameId));
    } else {
        PlayerPrefsProxy::PutString(LaidLettersKey(gameId), ToJson(letters));
    }
}

LaidLetters GetLaidLetters(const Text& gameId) {
    Text stored = PlayerPrefsProxy::GetString(LaidLettersKey(gameId));
    return stored.Empty() ? LaidLetters() : FromJson<LaidLetters>(stored);
}

void DeleteSavedTiles(const Text& gameId) {
    PlayerPrefsProxy::DeleteKey(RackOrderKey(gameId));
    PlayerPrefsProxy::DeleteKey(LaidLettersKey(gameId));
}

}
