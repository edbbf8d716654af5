// Tests of the programs that make texts and sounds from the files in content/. They also report mistakes.
#include <gmock/gmock.h>

#include "base/files.h"
#include "base/strings.h"
#include "engine/device.h"

using namespace Engine;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

// A folder with files for a program of the build.
class ContentTools : public testing::Test {
protected:
    ~ContentTools() override { fs::remove_all(folder); }

    void Write(const std::string& file, std::string_view text) const {
        ASSERT_TRUE(WriteFile(folder / file, text));
    }
    // Starts the program in the folder. Returns its messages, and adds "failed" if it has failed.
    std::string Run(const std::string& program, const std::string& arguments) const {
        const auto path = fs::canonical(Device::ContentFolder().parent_path() / program);
        // These programs end without freeing everything, which is no fault.
        const auto command = Concat("cd '", folder.string(), "' && ASAN_OPTIONS=detect_leaks=0 '",
            path.string(), "' ", arguments, " 2>messages");
        const bool hasFailed = std::system(command.c_str()) != 0;
        return Concat(AsChars(ReadFile(folder / "messages").value()), hasFailed ? "failed" : "");
    }

    const fs::path folder = fs::temp_directory_path() / Concat("content-tools-", getpid());
};

}

TEST_F(ContentTools, SoundsThatCannotBeMeantAreReportedBeforeTheyArePlayed) {
    const struct {
        std::string_view sound;
        std::string message;  // empty: this sound is right
    } cases[] = {
        {R"({"Volume": 0, "Voices": []})", ""},
        {R"({"Voices": [{"On": "Wood", "Notes": ""}]})", "click: it has no notes"},
        {R"({"Voices": [{"On": "Wood", "Notes": "C4 H4"}]})", "Voices[0].Notes: \"H4\" isn't a note"},
        {R"({"Voices": [{"On": "Piano", "Notes": "C4"}]})", "\"Piano\" is none of: Celesta"},
        {R"({"Voices": [{"On": "Wood", "Notes": "C4", "Force": 35}]})", "Force: 35 is more than 1"},
        {R"({"Voices": [{"On": "Wood", "Notes": "C4 C4", "Step": 250}]})", "a pause of 250 seconds"},
        {R"({"Loop": 2, "Voices": [{"On": "Wood", "Notes": "C4 . . . C4", "Step": 1}]})",
            "Loop: it starts again after 2 seconds, but its last note is at 4"},
        {R"({"Volume": 85, "Voices": [{"On": "Wood", "Notes": "C4"}]})", "Volume: 85 is too loud"},
    };
    for (auto& [sound, message] : cases) {
        Write("click.json", sound);

        const auto result = Run("sounds", "click.json click.wav");

        if (message.empty()) {
            EXPECT_EQ(result, "") << sound;
        } else {
            EXPECT_THAT(result, testing::StartsWith("content/sounds.json: click: "));
            EXPECT_THAT(result, testing::AllOf(HasSubstr(message), testing::EndsWith("\nfailed")));
        }
    }
}

TEST_F(ContentTools, TextsAreComparedWithTheOtherLanguages) {
    const struct {
        std::string_view english, german, french;
        std::string message;  // empty: these texts are right
        bool isOnlyMentioned = false;
    } cases[] = {
        {R"("GET": "Get {0:N0}!")", R"("GET": "Hol dir {0}!")", "", ""},
        {R"("GET": "I <3 <b>you</b> :-}")", R"("GET": "a < b")", "", ""},
        {R"("GET": "Get {0}!")", R"("GET": "Hol es dir!")", "",
            "texts/de_de/a.json, line 2: GET: it has no placeholder, but in English {0}",
            /*isOnlyMentioned=*/true},
        {R"("GET": "Get it!")", R"("GET": "Hol dir {0}!")", R"("GET": "Prends {0} !")",
            "texts/en/a.json, line 2: GET: it has no placeholder, but in the other languages {0}",
            /*isOnlyMentioned=*/true},
        {R"("GET": "Get {O}!")", "", "", "texts/en/a.json, line 2: GET: {O} is no placeholder"},
        {R"("GET": "Get {0!")", "", "", "texts/en/a.json, line 2: GET: a } is missing"},
        {R"("GET": "Get it!")", R"("GET": "Hol <b>es</bb>!")", "",
            "texts/de_de/a.json, line 2: GET: there is no <bb> before </bb>"},
        {R"("GET": "Get <color=red it</color>")", "", "",
            "texts/en/a.json, line 2: GET: the tag <color has no >"},
        {R"("GET": "<color=#0078A1>Get</color> <link=a>it</link>")", R"("GET": "<size=80%>Hol es")", "", ""},
        {R"("GET": "Get 1,000 points")", R"("GET": "Hol 1.000 Punkte")", R"("GET": "Prends 1000 points")",
            ""},
        {R"("GET": "Get 30 points")", R"("GET": "Hol 20 Punkte")", R"("GET": "Prends 30 points")",
            "texts/de_de/a.json, line 2: GET: it has 20, but in English 30", /*isOnlyMentioned=*/true},
        {R"("GET": "Get 30 points")", R"("GET": "Hol 20 Punkte")", R"("GET": "Prends 20 points")",
            "texts/en/a.json, line 2: GET: it has 30, but in the other languages 20",
            /*isOnlyMentioned=*/true},
        {R"("GET": "Get <link=a>it")", "", "", "GET: the tag <link> has no end"},
        {R"("GET": "Get <b>it</b>!")", R"("GET": "Hol <b>es!")", "",
            "texts/de_de/a.json, line 2: GET: the tag <b> has no end"},
        {R"("GET": "<colour=#0078A1>Get</colour> it")", "", "", "no such tag. Did you mean color?"},
        {R"("GET": "<color=#0078A>Get</color> it")", "", "", "#0078A is no colour"},
        {R"("GET": "<b>Get</ b> it")", "", "", "players would see </ b> like this"},
        {R"("GET": "Get <b>it<b>")", "", "", "<b> stands twice. The end of it is written </b>"},
        {R"("GET": "Get **it**, 2 ** 3")", "", "", "players would see **it** like this"},
        {R"("GET_IT": "GET_IT")", "", "", "players would see this name"},
        {R"("OK": "OK")", "", "", ""},
        {R"("GET": "Get it!")", R"("GET": " ")", "", ""},
        {R"("GET": "Get it!")", R"("GET": "")", "", "texts/de_de/a.json, line 2: GET: it is empty"},
        {R"("GET_COINS": "Get it!")", R"("GET_COIN": "Hol es!")", "",
            "texts/de_de/a.json, line 2: GET_COIN: no English text is called so. Did you mean GET_COINS?"},
        {R"("GET_COIN": "Get it!")", R"("GET_COINS": "Hol es!")", R"("GET_COINS": "Prends")",
            "line 2: GET_COIN: this name of a text was probably changed by mistake. It was GET_COINS, as in"},
        {R"("A": "a", "LABEL_rubies": "Rubies")", R"("A": "a", "LABEL_GEMS": "Edelsteine")",
            R"("A": "a", "LABEL_GEMS": "Gemmes")", "LABEL_rubies: this name of a text was probably changed"},
        {"", R"("GET": "Hol es dir!")", R"("GET": "Prends-le")", "texts/en has no text called GET"},
        {R"("GET": "Get it!/nNow!")", "", "", "players would see !/n like this"},
        {R"("GET": "%d coins")", "", "", "players would see %d like this"},
        {R"("GET": "100 % sure, and/or not")", "", "", ""},
        {R"("GET": "Get {0:NO}!")", "", "", "{0:NO} has no valid format"},
        {R"("GET": "Get it!")", R"("GET": "FÃ¼r dich")", "", "come from a file in another encoding"},
        {R"("GET": "2L")", R"("GET": "Doppelter Buchstabe")", R"("GET": "2L")", "it is much longer than",
            /*isOnlyMentioned=*/true},
        {R"("GET": "Get it!", "GET": "Get it!")", "", "", "a.json, line 2: JSON: \"GET\" stands twice"},
    };
    for (auto& [english, german, french, message, isOnlyMentioned] : cases) {
        Write("texts/en/a.json", Concat("{\n", english, "}"));
        Write("texts/de_de/a.json", Concat("{\n", german, "}"));
        Write("texts/fr_fr/a.json", Concat("{\n", french, "}"));

        const auto result = Run("texts", "out.txt texts/en texts/de_de");

        if (message.empty()) {
            EXPECT_EQ(result, "") << english;
        } else {
            EXPECT_THAT(result, HasSubstr(message));
            EXPECT_EQ(result.ends_with("\nfailed"), !isOnlyMentioned) << result;
        }
    }
}

TEST_F(ContentTools, ReportsAnotherLanguageInTheEnglishFolder) {
    const auto quests = R"({"A": "Gioca {0} parole", "B": "Gioca una partita", "C": "Vinci una partita",
        "D": "Vinci le parole", "E": "Gioca e vinci"})";
    const auto otherTexts = R"({"F": "Gioca le {0} parole", "G": "Vinci una partita e gioca"})";
    Write("texts/en/quests.json", quests);
    Write("texts/en/store.json", R"({"F": "Play the {0} words", "G": "Win a match and play"})");
    Write("texts/it_it/quests.json", quests);
    Write("texts/it_it/store.json", otherTexts);
    EXPECT_THAT(Run("texts", "out.txt texts/en texts/it_it"),
        HasSubstr(
            "texts/en/quests.json: 5 of its texts aren't English. They are those of texts/it_it/quests.json"));

    // Texts that still wait for their translation are no fault.
    const auto english =
        R"({"A": "Play {0} words", "B": "Play a match", "C": "Win a match", "D": "Win the words",
        "E": "Play and win"})";
    Write("texts/en/quests.json", english);
    Write("texts/it_it/quests.json", english);
    EXPECT_EQ(Run("texts", "out.txt texts/en texts/it_it"), "");
}

TEST_F(ContentTools, MentionsTextsThatEndWithinASentence) {
    Write("texts/en/a.json", R"({"GET": "Get it today, and it is yours."})");
    Write("texts/fr_fr/a.json", R"({"GET": "Prends-le aujourd'hui."})");
    Write("texts/es_es/a.json", R"({"GET": "¡Consíguelo hoy!"})");
    Write("texts/de_de/a.json", R"({"GET": "Hol es dir heute, und es"})");
    EXPECT_THAT(
        Run("texts", "out.txt texts/en texts/de_de"), HasSubstr("its end seems to be missing after \"es\""));
}
