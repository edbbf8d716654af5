#include "server/checks/new_words.h"

#include <gmock/gmock.h>

using namespace Lexaro;

TEST(NewWords, AreInLinesThatSomebodyHasAdded) {
    const struct {
        const char* file;
        const char* before;
        const char* now;
        std::vector<std::string> words;
    } cases[] = {
        {"familiar/english.txt", "cat\ndog\n", "cat\nrizz\n# new\ndog\n", {"rizz"}},
        {"familiar/english.txt", "cat\n", " rizz\n  \ncat \n+ yeet surf\n", {"rizz", "+ yeet surf"}},
        {"stems/turkish.txt", "", "kitap* kitabı: çı* lık\nev\n", {"kitap", "ev"}},
        {"english.txt", "+ cat\n", "+ en-us chatt bat : y s\n- dog\n+ cat\n",
            {"chatty", "chatts", "baty", "bats"}},
    };
    for (auto& [file, before, now, words] : cases) {
        SCOPED_TRACE(file);
        EXPECT_EQ(Server::WordsAdded(file, before, now), words);
    }
}
