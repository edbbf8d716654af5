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
    // Starts the program in the folder, and checks its message. Without a message, it must succeed.
    void Expect(const std::string& message, const std::string& program, const std::string& arguments) const {
        const auto path = fs::canonical(Device::ContentFolder().parent_path() / program);
        // These programs end without freeing everything, which is no fault.
        const auto command = Concat("cd '", folder.string(), "' && ASAN_OPTIONS=detect_leaks=0 '",
            path.string(), "' ", arguments, " 2>messages");
        const bool hasFailed = std::system(command.c_str()) != 0;
        const Bytes written = ReadFile(folder / "messages").value();
        EXPECT_THAT(std::string(AsChars(written)), HasSubstr(message));
        EXPECT_EQ(hasFailed, !message.empty()) << AsChars(written);
    }

    const fs::path folder = fs::temp_directory_path() / Concat("content-tools-", getpid());
};

}

TEST_F(ContentTools, SoundsAreMadeOfNotes) {
    const std::pair<std::string_view, std::string> cases[] = {
        {R"({"Voices": [{"On": "Wood", "Notes": "C4 e5"}]})", ""},
        {R"({"Voices": []})", ""},  // silent
        {R"({"Voices": [{"On": "Wood", "Notes": "C4 H4"}]})", "sounds.json: click: \"H4\" isn't a note"},
        {R"({"Voices": [{"On": "Piano", "Notes": "C4"}]})", "\"Piano\" is none of: Celesta"},
    };
    for (auto& [sound, message] : cases) {
        SCOPED_TRACE(sound);
        Write("click.json", sound);
        Expect(message, "sounds", "click.json click.wav");
    }
}

TEST_F(ContentTools, TextsOnlyHaveValuesThatTheGameKnows) {
    const struct {
        std::string_view english, german;
        std::string message;
    } cases[] = {
        {R"({"GET": "Get {0:N0}!"})", R"({"GET": "Hol dir {0}!"})", ""},
        {R"({"GET": "Get {0}!"})", R"({"GET": "Hol es dir!"})", ""},
        {R"({"GET": "Get it!", "NEW": "New"})", "{}", ""},
        {R"({"GET": "Get it!"})", R"({"GET": "Hol dir {0}!"})", ""},  // French has the value, too
        {R"({"GET": "Get {0}!"})", R"({"GET": "Hol dir {1}!"})",
            "GET has a placeholder that no other language has"},
        {R"({"GET": "Get it!"})", R"({"OLD": "Alt"})", ""},
        {R"({"GET": "Get {O}!"})", "{}", "texts/en/a.json, line 1: GET: "},
        {R"({"GET": "Get {0!"})", "{}", "texts/en/a.json, line 1: GET: "},
        {R"({"GET": "Get it!", "GET": "Get it!"})", "{}", "\"GET\" stands twice"},
    };
    for (auto& [english, german, message] : cases) {
        SCOPED_TRACE(Concat(english, german));
        Write("texts/en/a.json", english);
        Write("texts/de_de/a.json", german);
        Write("texts/fr_fr/a.json", R"({"GET": "Prends {0} !"})");
        Expect(message, "texts", "out.txt texts/en texts/de_de");
    }
}
