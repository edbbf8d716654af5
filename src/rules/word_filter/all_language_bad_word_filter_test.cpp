/*
 * Checks the word filters against the real lists in the content folder, so a change to a list can
 * fail these tests as well as a change to the code. The words come in pairs of kinds: those that
 * must be found, and similar ones that must not be. The path is relative, so the tests must run
 * from the folder that holds "content".
 */
#include "rules/word_filter/all_language_bad_word_filter.h"

#include <gtest/gtest.h>

#include "base/strings.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"

namespace Lexaro {

static constexpr auto LIST = "content/rules/bad_words.txt";

TEST(BadWordFilter, FindsWholeWordsDespiteDisguises) {
    const AllLanguageBadWordFilter filter(LIST);
    for (auto word : {"shit", "wankers", "SHIT", "$h!t", "wh0r3", "s.h.i.t", "mérde", "Scheiße", "coño",
             "äingar", "piç", "cazzo", "pelotuda", "terroni"}) {
        EXPECT_TRUE(filter.IsBadWord(word)) << word;
    }
    // These guard against matching too much. "Scunthorpe" only contains a bad word, and "shitake"
    // would match if its beginning had a star in the list. "cono" and "pic" differ from bad words
    // only by an accent or cedilla.
    for (auto word : {"", "put", "Scunthorpe", "shitake", "cono", "con", "bite", "negro", "got", "pic", "sık",
             "député", "english", "Çagan", "boluda"}) {
        EXPECT_FALSE(filter.IsBadWord(word)) << word;
    }
    // The comma is dropped before the lookup, but "mishit" stays one word and isn't searched for
    // parts.
    EXPECT_TRUE(filter.ContainsBadWord("oh  shit, no"));
    EXPECT_FALSE(filter.ContainsBadWord("a mishit ball"));
}

TEST(BadWordFilter, MasksOnlyTheBadWords) {
    const AllLanguageBadWordFilter filter(LIST);
    // The filter masks words with random symbols. This turns them into stars.
    auto starred = [](std::string text) {
        // A star is itself one of the random symbols and can stay as it is. The inputs below must
        // not contain the other five, or they would turn into stars too.
        std::ranges::replace_if(
            text, [](char c) { return std::string_view("@#$%&").find(c) != std::string_view::npos; }, '*');
        return text;
    };
    // "Coño" has four characters but five bytes, and gets four symbols. "a_shit_b" has no spaces,
    // so this pass looks it up as one word.
    EXPECT_EQ(starred(filter.RunFilter(" Oh  Coño jizzes a_shit_b", false)), " Oh  **** ****** a_shit_b");
    // The pass at spaces must come first: at punctuation "Sh!t" would fall apart into "Sh" and
    // "t". The second pass then finds the middle of "a_shit_b".
    EXPECT_EQ(starred(filter.SymbolicFilter("Sh!t a_shit_b, Émile.")), "**** a_****_b, Émile.");
}

TEST(BadWordFilter, ComputersAvoidWordsThatNamesMayContain) {
    CommonServiceFactory::Register<IBadWordFilter>(Make<AllLanguageBadWordFilter>(LIST));
    // IsOffensiveWord looks up both services, so they must be registered before the loop below.
    CommonServiceFactory::Register<UnplayedWords>(Make<UnplayedWords>("content/rules/unplayed_words"));

    using enum GameLocale;
    struct Case {
        GameLocale locale;
        const char *offensive, *harmless;
    };
    // Some words are offensive in one row and harmless in another, such as "pede" in French and
    // Portuguese or "cu" in Portuguese and Spanish. This shows that the lists of the languages
    // stay apart.
    const Case cases[] = {
        {English_US, "sex shit dick", "sea"},
        {English_GB, "sex", "sea"},
        {French, "enculee merdez pede", "retard"},
        {German, "mongoloider endlösungen vergaste bordell", "vergaser judentum ass dick möhren"},
        {Italian, "stronzi", "bimbo bimbi"},
        {Portuguese, "cu porra bunda merda babaca felaçao", "pede viaduto vergaste"},
        {Spanish, "bujaöon bujarron folla orgias", "cu"},  // moves have "ö" for "rr", and puzzles have "rr"
        {Turkish, "kahpelerden sürtüğüyle düzüştü", "kaltakquise sürtüldü merdiven çul"},
    };
    for (auto& [locale, offensive, harmless] : cases) {
        for (auto& word : Split(offensive, " ")) EXPECT_TRUE(IsOffensiveWord(locale, word)) << word;
        for (auto& word : Split(harmless, " ")) EXPECT_FALSE(IsOffensiveWord(locale, word)) << word;
    }
    // Names may contain this word.
    EXPECT_FALSE(Service<IBadWordFilter>()->IsBadWord("sex"));
    Testing::Reset();
}

TEST(BadWordFilter, ABeginningMayBePartOfALongerOne) {
    // The first order offers a beginning that is already covered, the second one replaces a longer
    // beginning. Both must leave just "sun".
    for (auto* entries : {"sun* sunf*", "sunf* sun*"}) {
        WordEntries list;
        list.Add(entries);
        for (auto* word : {"sun", "sunflower", "sunset"}) EXPECT_TRUE(list.Contains(word)) << word;
        for (auto* word : {"su", "summer", "surf"}) EXPECT_FALSE(list.Contains(word)) << word;
    }
}

TEST(BadWordFilter, DoesNotStartWithoutItsList) {
    EXPECT_THROW(AllLanguageBadWordFilter("content/rules/none.txt"), IoError);
}

}
