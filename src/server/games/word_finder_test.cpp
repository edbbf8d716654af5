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
    Client client{server};
    client.Register();
    AnagramFinderRequest plain;
    plain.Locale = GameLocale::English_US;
    plain.Input = "zq_";
    auto found = client.Post<AnagramFinderResult>("anagrams", plain);
    ASSERT_TRUE(found);
    EXPECT_THAT(found->WordsBySize.Get(2), testing::Contains(Text("za")));
    plain.Input = "aaaaabbbbbcccccddddd";
    EXPECT_FALSE(client.Post<AnagramFinderResult>("anagrams", plain));

    AnagramFinderByFiltersRequest filtered;
    filtered.Locale = GameLocale::English_US;
    filtered.Input = "aaaaabbbbbcccccddddd";
    filtered.Starts = "ca";
    filtered.Length = 3;
    auto scored = client.Post<AnagramFinderByFiltersResult>("anagrams/filtered", filtered);
    ASSERT_TRUE(scored);
    EXPECT_EQ(scored->WordsBySizeWithPoints.Keys(), std::vector<int>{3});
    EXPECT_TRUE(std::ranges::any_of(scored->WordsBySizeWithPoints.Get(3),
        [](auto& word) { return word->Word == "cab" && word->Score == 7; }));
}

TEST(Definitions, GiveTheMostCommonMeaning) {
    TestServer server;
    Client client{server};
    client.Register();

    const std::pair<const char*, const char*> meanings[] = {
        {"yaks", "wild ox"},
        {"trout", "game and food fishes"},
        {"weaver", "craftsman"},
        {"emperor", "ruler"},
        {"want", "desire"},
        {"absent", "not being"},
        {"dance", "artistic"},
        {"fish", "aquatic vertebrates"},
        {"draw", "pulling"},
        {"blind", "unable to see"},
        {"ducks", "swimming"},
        {"building", "roof"},
        {"eyes", "sight"},
        {"admirals", "fleet"},
        {"hided", "whip"},
        {"eh", "asks"},
        {"lums", "chimney"},
        {"sirens", "howls"},
    };
    for (auto& [word, meaning] : meanings) {
        const auto answer =
            client.Get<WordDefinitionResponse>(Api::DefineWords("en-us", word).Endpoint.Str())
                ->Definitions.at(0);
        EXPECT_THAT(answer->Definition.Or("").Str(), testing::HasSubstr(meaning)) << word;
    }
}

TEST(Definitions, LeaveOutOnlyVulgarWordsInOtherLanguages) {
    TestServer server;
    Client client{server};
    client.Register();
    auto explain = [&](GameLocale locale, const char* word) {
        return client.Get<WordDefinitionResponse>(Api::DefineWords(ToIsoString(locale), word).Endpoint.Str())
            ->Definitions.at(0)
            ->Definition.Or("")
            .Str();
    };

    const auto rascal = explain(GameLocale::Spanish, "canalla");
    EXPECT_THAT(rascal, testing::HasSubstr("bribón"));
    EXPECT_THAT(rascal, testing::Not(testing::HasSubstr("cabrón")));
    EXPECT_THAT(explain(GameLocale::Italian, "dire"), testing::HasSubstr("divulgare"));
}

TEST(Definitions, ExplainInflectedWordsByTheirBaseWord) {
    TestServer server;
    Client client{server};
    client.Register();
    // Forms with their base words. If the base word is empty, there must be no definition.
    const std::pair<GameLocale, std::vector<std::pair<const char*, const char*>>> languages[] = {
        {GameLocale::German,
            {{"las", "lesen"}, {"tonbands", "Tonband"}, {"häuser", "Haus"}, {"abgeholt", "abholen"},
                {"gebracht", "bringen"}, {"antwortete", "antworten"}, {"wandert", "wandern"},
                {"zeugin", "Zeuge"}, {"warte", "Warte"}, {"uh", "uh"}, {"war", "war"}, {"ratten", "Ratten"},
                {"neunten", "neunte"}, {"deinem", "dein"}, {"ihnen", ""}}},
        {GameLocale::Spanish,
            {{"hablaba", "hablar"}, {"ayudarte", "ayudar"}, {"podemos", "poder"}, {"tomate", ""}}},
        {GameLocale::French, {{"pensait", "penser"}, {"finissent", "finir"}}},
        {GameLocale::Italian,
            {{"aspettarmi", "aspettare"}, {"venuto", "venire"}, {"voluto", "volere"}, {"violino", ""}}},
        {GameLocale::Portuguese, {{"comprei", "comprar"}, {"perdeu", "perder"}}},
    };
    for (auto& [locale, forms] : languages) {
        for (auto& [form, base] : forms) {
            const auto answer =
                client
                    .Get<WordDefinitionResponse>(Api::DefineWords(ToIsoString(locale), form).Endpoint.Str())
                    ->Definitions.at(0);
            EXPECT_EQ(answer->Function.Or(""), base) << form;
            EXPECT_EQ(answer->Definition.Empty(), !*base) << form;
        }
    }
}
