/*
 * Replaces names in square brackets, such as [USER_XP], with values about the own player or about
 * the subjects that the caller passes. TokenizeAbout scans the text once from left to right and
 * looks each name up in TextTokens, and ValueOf calls the row's function and applies its fallback.
 * The functions read from one Subjects object per call, while balances, unlock levels and some
 * opponent names come from services.
 */
#include "metagame/progression/tokenization_service.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "framework/assets/api/localizable_string.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/inventory_service.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/profile.h"
#include "social/api/records/statistics.h"

namespace Harbix {

namespace {

using namespace Lexaro;

// Except for Self, the subjects may be null, so the token functions check them before use.
struct Subjects : TextSubjects {
    Ref<ProfileDTO> Self;  // never null
};

struct Token {
    std::string_view name;
    // A plain function pointer, so the lambdas in the table can't capture anything and must return
    // exactly Text. Rows whose expression might have another type therefore spell out the return
    // type.
    Text (*value)(const Subjects& subjects);
    // Replaces the value if that is empty or longer than MaxNameLength. Null: the value always stays.
    const char* fallback = nullptr;
};
constexpr size_t MaxNameLength = 20;  // in UTF-16 units

Text FormatNumber(int64_t number) {
    return Culture::Current().FormatNumber(number, "N0");
}
Text OwnedAmount(std::string_view commodity) {
    return FormatNumber(Service<InventoryService>()->GetBalance(commodity));
}

// Gives the word in lower case, or "0" if the statistics, the play or the word is missing. The
// getter is passed in because the two records read different words from their play.
Text RecordWord(
    const Subjects& subjects, const char* statistic, Ref<StatWord> (StatWordPlay::*pick)() const) {
    auto play = subjects.Self->Stats ? subjects.Self->Stats->WordStats.Get(statistic) : nullptr;
    const auto word = play ? (*play.*pick)() : nullptr;
    return word ? Text(ToLower(word->Word())) : "0";
}

Text GameScore(const Subjects& subjects, bool isSelf) {
    if (!subjects.Game) return "0";
    auto& players = subjects.Game->Players;
    // Comparing with isSelf lets one search serve both sides. If the own ID is 7 and the players
    // are 7 and 9, false skips 7 and finds 9. Among several others, the first one counts.
    auto player = std::ranges::find_if(
        players, [&](auto& p) { return (p->UserId == subjects.Self->UserId) == isSelf; });
    return player == players.end() ? "0" : FormatNumber((*player)->Score);
}

Text OpponentName(const Subjects& subjects) {
    if (!subjects.Game) return nullptr;
    if (subjects.Player) return subjects.Player->DisplayName;
    auto& players = subjects.Game->Players;
    auto other =
        std::ranges::find_if(players, [&](auto& player) { return player->UserId != subjects.Self->UserId; });
    // Only a game of two has an unambiguous opponent. With one or three players the name stays
    // null, and the token's fallback can step in.
    const bool hasOneOpponent = players.size() == 2 && other != players.end();
    if (!hasOneOpponent) return nullptr;
    auto opponent = Service<ILexaroPlayerService>()->GetPlayer((*other)->UserId);
    return opponent ? opponent->DisplayName() : nullptr;
}

// Each row has the token, its value and, if there is one, the fallback.
constexpr Token TextTokens[] = {
    {"USER_ID", [](auto& subjects) -> Text { return Concat(subjects.Self->UserId); }},
    {"USER_NAME", [](auto& subjects) { return subjects.Self->DisplayName; }, "Lexaror"},
    {"FULL_USER_NAME", [](auto& subjects) { return subjects.Self->DisplayName; }},
    {"USER_XP", [](auto& subjects) { return FormatNumber(subjects.Self->Xp); }},
    {"USER_LEVEL", [](auto& subjects) { return FormatNumber(std::max(subjects.Self->Level, 1)); }},
    {"USER_GEMS", [](auto&) { return OwnedAmount(CommodityKeys::Gems); }},
    {"USER_COINS", [](auto&) { return OwnedAmount(CommodityKeys::Coins); }},
    {"USER_LONGESTWORD",
        [](auto& subjects) { return RecordWord(subjects, "LongestWord", &StatWordPlay::LongestWord); }},
    {"USER_HIGHESTWORD",
        [](auto& subjects) { return RecordWord(subjects, "HighestScoringWord", &StatWordPlay::RootWord); }},
    {"BUDDY_ID",
        [](auto& subjects) -> Text { return subjects.Player ? Concat(subjects.Player->UserId) : "0"; }},
    {"BUDDY_NAME", [](auto& subjects) { return subjects.Player ? subjects.Player->DisplayName : Text(); },
        "Opponent"},
    {"GAME_USERSCORE", [](auto& subjects) { return GameScore(subjects, /*isSelf=*/true); }},
    {"GAME_OPPONENTNAME", [](auto& subjects) { return OpponentName(subjects); }, "Opponent"},
    {"LEVEL_UNLOCK_DUELS",
        [](auto&) -> Text {
            return Concat(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::DUELS));
        }},
    {"LEVEL_UNLOCK_ARENA",
        [](auto&) -> Text {
            return Concat(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::ARENAS));
        }},
    {"GAME_OPPONENTSCORE", [](auto& subjects) { return GameScore(subjects, /*isSelf=*/false); }},
    {"CHALLENGE_NAME", [](auto& subjects) { return subjects.Challenge ? subjects.Challenge->Label : Text(); },
        "Challenge"},
    {"CHALLENGE_DESCRIPTION",
        [](auto& subjects) { return subjects.Challenge ? subjects.Challenge->Description : Text(); }},
    {"ACHIEVEMENT_NAME",
        [](auto& subjects) { return subjects.Achievement ? subjects.Achievement->Title : Text(); },
        "Achievement"},
    {"ACHIEVEMENT_DESCRIPTION",
        [](auto& subjects) { return subjects.Achievement ? subjects.Achievement->Description : Text(); }},
};

Text ValueOf(const Token& token, const Subjects& subjects) {
    const Text value = token.value(subjects);
    // Exactly 20 units still fit, 21 don't. A character outside the basic plane counts as two, so
    // eleven such emoji are already too long.
    const bool isUsable = !value.Empty() && Utf16Length(value) <= MaxNameLength;
    // A name of 21 units thus becomes the fallback for USER_NAME but stays whole for
    // FULL_USER_NAME, which has none.
    if (isUsable || !token.fallback) return value;
    return LocalizableString{token.fallback, token.fallback}.Localize();
}

// An empty profile stands in while the service or its record is missing, which keeps Self non-null
// for the token functions.
Ref<ProfileDTO> OwnProfile() {
    auto profiles = CommonServiceFactory::GetServiceIfExists<ILexaroProfileService>();
    auto self = profiles ? profiles->Self()->Dto : nullptr;
    return self ? self : Make<ProfileDTO>();
}

}

Text TokenizationService::TokenizeAbout(const Text& text, const TextSubjects& subjects) {
    if (text.View().find('[') == std::string_view::npos) return text;
    // Built once, so all tokens of a text see the same profile object.
    const Subjects allSubjects{subjects, OwnProfile()};
    std::string result;
    std::string_view rest = text;
    for (;;) {
        const size_t open = rest.find('[');
        // If there is no "[", open is npos and this search fails too, so the one check below
        // covers both brackets.
        const size_t close = rest.find(']', open);
        if (close == rest.npos) break;
        const auto name = rest.substr(open + 1, close - open - 1);
        // The name must match exactly, including case and spaces.
        const auto* token = std::ranges::find(TextTokens, name, &Token::name);
        if (token != std::end(TextTokens)) {
            result += rest.substr(0, open);
            // The value goes into the result and not into the rest, so brackets inside a player's
            // name are never expanded.
            result += ValueOf(*token, allSubjects);
            rest.remove_prefix(close + 1);
        } else {
            // Only the bracket is copied, because a token may follow before the next "]".
            result += rest.substr(0, open + 1);
            // Each round shortens the rest, so the loop ends. In "[a [USER_XP]" the first name is
            // "a [USER_XP", which no row has. The next round starts at "a " and finds the token.
            rest.remove_prefix(open + 1);
        }
    }
    // What remains is the text after the last token, including a bracket that is never closed.
    return result += rest;
}

}
