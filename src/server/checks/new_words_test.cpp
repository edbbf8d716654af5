/*
 * Compares what WordsAdded returns for an old and a new version of a word list or of the
 * definitions with the words expected.
 */
#include "server/checks/new_words.h"

#include <gmock/gmock.h>

using namespace Lexaro;

TEST(NewWords, AreInLinesThatSomebodyHasAdded) {
    const struct {
        const char* file;
        const char* before;
        const char* now;
        // The order counts, because whole vectors are compared: "chatt bat : y s" must give both
        // forms of chatt before those of bat.
        std::vector<std::string> words;
    } cases[] = {
        {"words/familiar/english.txt", "cat\ndog\n", "cat\nrizz\n# new\ndog\n", {"rizz"}},
        {"words/familiar/english.txt", "cat\n", " rizz\n  \ncat \n+ yeet surf\n", {"rizz", "+ yeet surf"}},
        {"words/stems/turkish.txt", "", "kitap* kitabı: çı* lık\nev\n", {"kitap", "ev"}},
        {"words/english.txt", "+ cat\n", "+ en-us chatt bat : y s\n- dog\n+ cat\n",
            {"chatty", "chatts", "baty", "bats"}},
        {"server/definitions/english.json", R"({"cat": "it purrs"})",
            R"({"cat": "it sleeps", "dgo": "it barks"})", {"dgo"}},
    };
    for (auto& [file, before, now, words] : cases) {
        SCOPED_TRACE(file);
        EXPECT_EQ(Server::WordsAdded(file, before, now), words);
    }
}
