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

struct Subjects : TextSubjects {
    Ref<ProfileDTO> Self;  // never null
};

struct Token {
    std::string_view name;
    Text (*value)(const Subjects& about);
    // Replaces the value if that is empty or longer than longestName. Null: the value always stays.
    const char* otherwise = nullptr;
};
constexpr size_t longestName = 20;

Text Number(int64_t number) {
    return Culture::Current().Number(number, "N0");
}
Text Owned(std::string_view commodity) {
    return Number(Service<InventoryService>()->GetBalance(commodity));
}

Text Word(const Subjects& about, const char* statistic, Ref<StatWord> (StatWordPlay::*pick)() const) {
    auto play = about.Self->Stats ? about.Self->Stats->WordStats.Get(statistic) : nullptr;
    const auto picked = play ? (*play.*pick)() : nullptr;
    return picked ? Text(ToLower(picked->Word())) : "0";
}

Text Score(const Subjects& about, bool own) {
    if (!about.Game) return "0";
    auto& players = about.Game->Players;
    auto player =
        std::ranges::find_if(players, [&](auto& p) { return (p->UserId == about.Self->UserId) == own; });
    return player == players.end() ? "0" : Number((*player)->Score);
}

Text OpponentName(const Subjects& about) {
    if (!about.Game) return nullptr;
    if (about.Player) return about.Player->DisplayName;
    auto& players = about.Game->Players;
    auto other =
        std::ranges::find_if(players, [&](auto& player) { return player->UserId != about.Self->UserId; });
    const bool hasOneOpponent = players.size() == 2 && other != players.end();
    auto known = hasOneOpponent ? Service<ILexaroPlayerService>()->GetPlayer((*other)->UserId) : nullptr;
    return known ? known->DisplayName() : nullptr;
}

constexpr Token tokens[] = {
    {"USER_ID", [](auto& about) -> Text { return Concat(about.Self->UserId); }},
    {"USER_NAME", [](auto& about) { return about.Self->DisplayName; }, "Lexaror"},
    {"FULL_USER_NAME", [](auto& about) { return about.Self->DisplayName; }},
    {"USER_XP", [](auto& about) { return Number(about.Self->Xp); }},
    {"USER_LEVEL", [](auto& about) { return Number(std::max(about.Self->Level, 1)); }},
    {"USER_GEMS", [](auto&) { return Owned(CommodityKeys::Gems); }},
    {"USER_COINS", [](auto&) { return Owned(CommodityKeys::Coins); }},
    {"USER_LONGESTWORD", [](auto& about) { return Word(about, "LongestWord", &StatWordPlay::LongestWord); }},
    {"USER_HIGHESTWORD",
        [](auto& about) { return Word(about, "HighestScoringWord", &StatWordPlay::RootWord); }},
    {"BUDDY_ID", [](auto& about) -> Text { return about.Player ? Concat(about.Player->UserId) : "0"; }},
    {"BUDDY_NAME", [](auto& about) { return about.Player ? about.Player->DisplayName : Text(); }, "Opponent"},
    {"GAME_USERSCORE", [](auto& about) { return Score(about, true); }},
    {"GAME_OPPONENTNAME", [](auto& about) { return OpponentName(about); }, "Opponent"},
    {"LEVEL_UNLOCK_DUELS",
        [](auto&) -> Text {
            return Concat(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::DUELS));
        }},
    {"LEVEL_UNLOCK_ARENA",
        [](auto&) -> Text {
            return Concat(Service<ILevelUpService>()->GetLevelToUnlock(FeatureLocks::ARENAS));
        }},
    {"GAME_OPPONENTSCORE", [](auto& about) { return Score(about, false); }},
    {"CHALLENGE_NAME", [](auto& about) { return about.Challenge ? about.Challenge->Label : Text(); },
        "Challenge"},
    {"CHALLENGE_DESCRIPTION",
        [](auto& about) { return about.Challenge ? about.Challenge->Description : Text(); }},
    {"ACHIEVEMENT_NAME", [](auto& about) { return about.Achievement ? about.Achievement->Title : Text(); },
        "Achievement"},
    {"ACHIEVEMENT_DESCRIPTION",
        [](auto& about) { return about.Achievement ? about.Achievement->Description : Text(); }},
};

Text ValueOf(const Token& token, const Subjects& about) {
    Text value = token.value(about);
    bool fits = !value.Empty() && Utf16Length(value) <= longestName;
    return token.otherwise && !fits ? LocalizableString{token.otherwise, token.otherwise}.Localize() : value;
}

Ref<ProfileDTO> Self() {
    auto profiles = CommonServiceFactory::GetServiceIfExists<ILexaroProfileService>();
    auto self = profiles ? profiles->Self()->Dto : nullptr;
    return self ? self : Make<ProfileDTO>();
}

}

Text TokenizationService::TokenizeAbout(const Text& text, const TextSubjects& subjects) {
    size_t open = text.View().find('[');
    if (open == std::string::npos) return text;
    Subjects about{subjects, Self()};
    std::string filled;
    std::string_view rest = text;
    for (open = rest.find('['); open != rest.npos; open = rest.find('[')) {
        const size_t close = rest.find(']', open);
        if (close == rest.npos) break;
        filled += rest.substr(0, open);
        auto name = rest.substr(open + 1, close - open - 1);
        auto token = std::ranges::find(tokens, name, &Token::name);
        if (token == std::end(tokens)) {
            filled += '[';
            ++open;
        } else {
            filled += ValueOf(*token, about);
            open = close + 1;
        }
        rest.remove_prefix(open);
    }
    return filled += rest;
}

}
