/*
 * Asks a running server for words that can be made from letters, and for the definitions of words.
 * Each test starts its own server with one player, so no state passes from one to the next. The
 * search test posts to a plain and a filtered route, while the tests of definitions go through
 * Define and look at the first definition. Outside English, the expected texts depend on the
 * thesauri and Hunspell dictionaries installed on the machine, so a test can fail there without a
 * change in the code.
 */
#include <gmock/gmock.h>

#include "platform/games/api/records/game_routes.h"
#include "platform/games/api/records/word_finder_routes.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/testing.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

TEST(WordFinder, SpellsWordsFromLetters) {
    TestServer server;
    const Player player(server);
    AnagramFinderRequest anyWord;
    anyWord.Locale = GameLocale::English_US;
    anyWord.Input = "zq_";
    const auto words = player.Post<AnagramFinderResult>("anagrams", anyWord);
    ASSERT_TRUE(words);
    // "za" needs an "a", which only the underscore can supply: it stands for any letter.
    EXPECT_THAT(words->WordsBySize.Get(2), testing::Contains(Text("za")));

    // So many letters are accepted only with filters.
    const Text manyLetters = "aaaaabbbbbcccccddddd";
    // Twenty letters, five of each kind. The same input is refused here without filters and
    // accepted below with them.
    anyWord.Input = manyLetters;
    EXPECT_FALSE(player.Post<AnagramFinderResult>("anagrams", anyWord));
    AnagramFinderByFiltersRequest filtered;
    filtered.Locale = GameLocale::English_US;
    filtered.Input = manyLetters;
    filtered.Starts = "ca";
    filtered.Length = 3;
    const auto filteredWords = player.Post<AnagramFinderByFiltersResult>("anagrams/filtered", filtered);
    ASSERT_TRUE(filteredWords);
    // The filter for the length must leave no other group, not even an empty one.
    EXPECT_EQ(filteredWords->WordsBySizeWithPoints.Keys(), std::vector<int>{3});
    EXPECT_TRUE(std::ranges::any_of(filteredWords->WordsBySizeWithPoints.Get(3),
        [](auto& word) { return word->Word == "cab" && word->Score == 7; }));
}

// Even a word that has no explanation must come back as an entry with empty fields, because at(0)
// throws on an empty list. ExplainInflectedWordsByTheirBaseWord relies on this.
static Ref<WordDefinition> Define(const Client& client, GameLocale locale, const char* word) {
    const std::string route = Api::DefineWords(ToIsoString(locale), word).Endpoint.Str();
    return client.Get<WordDefinitionResponse>(route)->Definitions.at(0);
}

TEST(Definitions, GiveTheMostCommonMeaning) {
    TestServer server;
    const Player player(server);

    const std::pair<const char*, const char*> meanings[] = {
        {"trout", "game and food fishes"},
        {"weaver", "craftsman"},
        {"emperor", "ruler"},
        {"want", "desire"},
        {"absent", "not being"},
        {"dance", "artistic"},
        {"fish", "aquatic vertebrates"},
        {"draw", "pulling"},
        {"blind", "unable to see"},
        {"building", "roof"},
        {"eyes", "sight"},
        {"admirals", "fleet"},
        {"hided", "whip"},
        {"eh", "asks"},
        {"lums", "chimney"},
        {"sirens", "howls"},
        {"bears", "fur"},
    };
    for (auto& [word, meaning] : meanings) {
        const auto definition = Define(player, GameLocale::English_US, word);
        // A part of the text is enough, so the rest of the wording may differ. A missing
        // definition becomes "" and fails like a wrong one.
        EXPECT_THAT(definition->Definition.Or("").Str(), testing::HasSubstr(meaning)) << word;
    }
}

TEST(Definitions, LeaveOutOnlyVulgarWordsInOtherLanguages) {
    TestServer server;
    const Player player(server);
    auto explain = [&](GameLocale locale, const char* word) {
        return Define(player, locale, word)->Definition.Or("").Str();
    };

    const auto rascal = explain(GameLocale::Spanish, "canalla");
    EXPECT_THAT(rascal, testing::HasSubstr("bribón"));
    // Vulgar synonyms are removed one by one, before a sense is cut to its first five, so the
    // harmless ones beside them must remain.
    EXPECT_THAT(rascal, testing::Not(testing::HasSubstr("cabrón")));
    EXPECT_THAT(explain(GameLocale::Italian, "dire"), testing::HasSubstr("divulgare"));
}

// The thesauri also have abbreviations, and synonyms of synonyms.
TEST(Definitions, GiveTheUsualMeaningInOtherLanguages) {
    TestServer server;
    const Player player(server);
    // The German text includes the label, so the drink must be the very first synonym. The sense
    // with "TEE" is skipped, because that is the word itself in capitals. In Portuguese, a line
    // counts only with its first synonym, as those behind it explain that synonym and not the
    // word.
    const std::tuple<GameLocale, const char*, const char*> meanings[] = {
        {GameLocale::German, "tee", "Verwandte Wörter: Aufgussgetränk"},  // not the Trans-Europ-Express
        {GameLocale::Portuguese, "tres", "Sinônimos: trinca"},
    };
    for (auto& [locale, word, meaning] : meanings) {
        EXPECT_THAT(Define(player, locale, word)->Definition.Or("").Str(), testing::HasSubstr(meaning))
            << word;
    }
}

// The forms take different ways to their base. "las" ends with a changed stem of "lesen".
// "abgeholt" loses "ge" and becomes "abholt", whose "t" is replaced by "en". For "prefiro", the
// dictionary gives "ferir"; its "f" is at position 3 of the form, so the three letters before it
// are put in front: "preferir".
TEST(Definitions, ExplainInflectedWordsByTheirBaseWord) {
    TestServer server;
    const Player player(server);
    // Forms with their base words. If the base word is empty, there must be no definition.
    const std::pair<GameLocale, std::vector<std::pair<const char*, const char*>>> languages[] = {
        {GameLocale::German,
            {{"las", "lesen"}, {"tonbands", "Tonband"}, {"häuser", "Haus"}, {"abgeholt", "abholen"},
                {"gebracht", "bringen"}, {"antwortete", "antworten"}, {"wandert", "wandern"},
                {"zeugin", "Zeuge"}, {"warte", "Warte"}, {"uh", "uh"}, {"war", "war"}, {"ratten", "Ratten"},
                {"neunten", "neunte"}, {"deinem", "dein"}, {"ihnen", ""}, {"depps", ""},
                {"mütter", "Mutter"}}},
        {GameLocale::Spanish,
            {{"hablaba", "hablar"}, {"ayudarte", "ayudar"}, {"podemos", "poder"}, {"quiero", "querer"},
                {"anillos", "anillo"}, {"llena", "lleno"}, {"tomate", ""}}},
        {GameLocale::French,
            {{"pensait", "penser"}, {"finissent", "finir"}, {"vais", "aller"}, {"font", "faire"},
                {"peux", "pouvoir"}, {"pars", "partir"}, {"menerent", "mener"}, {"voeux", "vœu"},
                {"boit", "boire"}, {"lettres", "lettre"}}},
        {GameLocale::Italian,
            {{"aspettarmi", "aspettare"}, {"venuto", "venire"}, {"voluto", "volere"}, {"faceva", "fare"},
                {"entra", "entrare"}}},
        {GameLocale::Portuguese,
            {{"comprei", "comprar"}, {"perdeu", "perder"}, {"fizeram", "fazer"}, {"revelemos", "revelar"},
                {"prefiro", "preferir"}}},
        {GameLocale::English_US, {{"twits", ""}}},
        {GameLocale::Turkish, {{"ağaçlar", "ağaç"}, {"geldim", "gel"}, {"oyundan", "oyun"}, {"kitap", ""}}},
    };
    for (auto& [locale, forms] : languages) {
        for (auto& [form, base] : forms) {
            const auto definition = Define(player, locale, form);
            // Function holds the base word, in its usual spelling: "Haus", not "haus".
            EXPECT_EQ(definition->Function.Or(""), base) << form;
            // `!*base` is true for the empty string, so a form without a base must have no
            // definition, and any other form must have one.
            EXPECT_EQ(definition->Definition.Empty(), !*base) << form;
        }
    }
}
