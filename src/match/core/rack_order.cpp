/*
 * Keeps rack orders and laid letters as JSON in the player prefs, with one key of each kind per
 * game id. The letters passed in decide what is on the rack, and the stored order only decides
 * where each one stands. Laid letters come back as they were saved, and ForgetTiles removes both
 * entries.
 */
#include "match/core/rack_order.h"

#include "base/json.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Lexaro {

namespace {

using Saved = OrderedMap<Text, std::vector<Text>>;

Text KeyOf(const Text& gameId) {
    return "TILERACK-" + gameId;
}
Text LaidKeyOf(const Text& gameId) {
    return "TILESLAID-" + gameId;
}

}

void SaveRackOrder(const Text& gameId, const std::vector<Text>& letters) {
    Saved saved;
    saved.Set("tiles", letters);
    PlayerPrefsProxy::PutString(KeyOf(gameId), ToJson(saved));
}

std::vector<Text> InRackOrder(const Text& gameId, const std::vector<Text>& letters) {
    Text stored = PlayerPrefsProxy::GetString(KeyOf(gameId));
    if (stored.Empty()) return letters;
    auto order = FromJson<Saved>(stored).Get("tiles");
    order.resize(letters.size());
    std::vector<Text> sorted(letters.size());
    std::vector<Text> others;
    for (auto& letter : letters) {
        // A match empties its entry in the order, so a second equal letter finds the next place.
        // With the order a, b, c and the letters c, d, a, the c goes to place 2 and the a to 0,
        // while d waits and gets place 1.
        auto place = std::ranges::find(order, letter);
        if (place == order.end()) {
            others.push_back(letter);
            continue;
        }
        sorted[size_t(place - order.begin())] = letter;
        *place = nullptr;
    }
    // New letters take the free places.
    for (auto& letter : others) *std::ranges::find(sorted, Text()) = letter;
    return sorted;
}

void SaveLaidLetters(const Text& gameId, const LaidLetters& letters) {
    if (letters.Empty()) {
        PlayerPrefsProxy::DeleteKey(LaidKeyOf(gameId));
    } else {
        PlayerPrefsProxy::PutString(LaidKeyOf(gameId), ToJson(letters));
    }
}

LaidLetters GetLaidLetters(const Text& gameId) {
    Text stored = PlayerPrefsProxy::GetString(LaidKeyOf(gameId));
    return stored.Empty() ? LaidLetters() : FromJson<LaidLetters>(stored);
}

void ForgetTiles(const Text& gameId) {
    PlayerPrefsProxy::DeleteKey(KeyOf(gameId));
    PlayerPrefsProxy::DeleteKey(LaidKeyOf(gameId));
}

}
