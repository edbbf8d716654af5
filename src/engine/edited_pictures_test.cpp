/*
 * Runs the search for unlikely edits in two ways: a table of edits goes straight to
 * FindUnlikelyEdit, while the other tests write real folders for FindUnlikelyPictures. In those,
 * the order of calls matters, because each search also copies the edited pictures to `accepted`,
 * and the next one compares with these copies. Drawing needs rsvg-convert, and the last test needs
 * git and a shell.
 */
#include "engine/edited_pictures.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "base/files.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
namespace fs = std::filesystem;

namespace {

PictureFile Svg(std::string_view attributes, std::string_view drawing, PictureUse use = PictureUse::Any) {
    return {".svg",
        AsBytes(Concat("<svg xmlns=\"http://www.w3.org/2000/svg\" ", attributes, ">", drawing, "</svg>")),
        use};
}

// Without data-density, a unit becomes 2 pixels, so this page is drawn with 160 × 160.
constexpr std::string_view Page = R"(width="80" height="80")";
constexpr std::string_view Icon = R"(<circle cx="40" cy="40" r="32" fill="white"/>)";
// Spans x from 6 to 74, so its extent is 68 / 80 = 0.85. On a page of 210mm, about 794 units, the
// same 68 units are the expected 9 %.
constexpr std::string_view Gem = R"(<path d="M20 10h40l14 20-34 42L6 30z" fill="#28c"/>)";
constexpr std::string_view Scenery = R"(<rect width="80" height="80" fill="#8c4"/>)";

// A folder of content with pictures, and a folder for their copies.
class EditedPictures : public testing::Test {
protected:
    EditedPictures() {
        // Both folders must exist, even if a test leaves one empty, because the search throws if
        // it can't open one.
        fs::create_directories(content / "archives/ui");
        fs::create_directories(content / "server/pictures");
    }
    ~EditedPictures() override { fs::remove_all(root); }

    void Write(const std::string& name, const PictureFile& picture) const {
        // A failure here only ends Write, not the test that called it.
        ASSERT_TRUE(WriteFile(content / name, picture.content));
    }
    std::vector<std::string> Find() const { return FindUnlikelyPictures(content, root / "accepted"); }

    // Tests of one process share this path, so the destructor must remove it, or the next test
    // would find old copies. It is declared before `content`, which is built from it.
    const fs::path root = fs::temp_directory_path() / Concat("edited-pictures-", getpid());
    const fs::path content = root / "content";
};

}

TEST_F(EditedPictures, ThatLookWrongAreMentioned) {
    const struct {
        PictureFile before, now;
        // Only the first fault is reported, so an edit has to pass all earlier checks to reach its
        // own. For example, 24 units instead of 80 are blurred: 24 * 3 = 72 is at most 80, and 48²
        // * 9 = 20736 at most 160² = 25600.
        std::string message;  // empty: this edit is fine
    } cases[] = {
        // Other drawings.
        {Svg(Page, Icon), Svg(Page, R"(<path d="M10 10L70 40 10 70z" fill="white"/>)"), ""},
        {Svg(Page, Gem), Svg(Page, R"(<rect x="2" y="2" width="76" height="76" rx="20" fill="#c33"/>)"), ""},
        {Svg(Page, Gem), Svg(R"(viewBox="0 0 80 80" width="512" height="512")", Gem), ""},
        {Svg(Page, Scenery), Svg(Page, R"(<rect width="80" height="80" fill="#214"/>)"), ""},
        {Svg(Page, R"(<circle cx="40" cy="40" r="40" fill="white"/>)"),
            Svg(Page, R"(<rect width="80" height="80" rx="5" fill="white"/>)"), ""},
        // Wrong colours.
        {Svg(Page, Icon), Svg(Page, R"(<circle cx="40" cy="40" r="32"/>)"), "this picture was white"},
        {Svg(Page, Gem), Svg(Page, R"(<path d="M20 10h40l14 20-34 42L6 30z"/>)"), "has become black"},
        {Svg(Page, Gem), Svg(R"(width="80" height="80" opacity="0.1")", Gem), "nearly transparent"},
        // Wrong pages.
        {Svg(Page, Gem), Svg(Page, ""), "nothing can be seen"},
        {Svg(Page, Gem), Svg(R"(width="210mm" height="297mm")", Gem), "only 9 % of the page"},
        {Svg(Page, Gem), Svg(R"(width="80" height="80" viewBox="0 0 40 40")", Gem), "beside the page"},
        {Svg(Page, Gem), Svg(Page, Concat(Scenery, Gem)), "Remove the ground"},
        {Svg(Page, Scenery), Svg(Page, Gem), "a part of it is transparent"},
        {Svg(Page, Gem), Svg(R"(width="80" height="110")", Gem), "80 × 80 and is now 80 × 110"},
        {Svg(Page, Gem), Svg(R"(width="24" height="24" viewBox="0 0 80 80")", Gem), "is blurred"},
        {Svg(Page, Gem), Svg(R"(width="1200" height="1200" viewBox="0 0 80 80")", Gem), "2400 × 2400 pixels"},
        {Svg(R"(width="80" height="80" data-border="9 9 9 9")", Gem), Svg(Page, Gem), "has lost data-border"},
        {Svg(Page, Scenery), Svg(R"(width="80" height="99")", Scenery, PictureUse::Portrait),
            "Make the page a square"},
        {Svg(Page, Gem), Svg(Page, Gem, PictureUse::Frame), "covers the player's face"},
        // What the game can't draw.
        {Svg(Page, Gem), Svg(Page, Concat(Gem, "<image href='gem.jpg'/>")), "only linked"},
        {Svg(Page, Gem), Svg(Page, Concat(Gem, "<foreignObject/>")), "can't draw some texts"},
    };
    for (auto& [before, now, message] : cases) {
        const auto found = FindUnlikelyEdit(&before, now);

        // HasSubstr would accept any text here, as each one contains the empty text.
        if (message.empty()) {
            EXPECT_EQ(found, "") << AsChars(now.content);
        } else {
            EXPECT_THAT(found, HasSubstr(message)) << AsChars(now.content);
        }
    }
}

TEST_F(EditedPictures, AreMentionedOnce) {
    Write("archives/ui/lock.svg", Svg(Page, Icon));
    Write("server/pictures/tom.svg", Svg(Page, Scenery));
    // Without copies or a git repository, no picture counts as an own edit, but both are copied
    // for the next search.
    EXPECT_THAT(Find(), IsEmpty());

    Write("archives/ui/lock.svg", Svg(Page, Gem));
    Write("archives/ui/lock (1).svg", Svg(Page, Icon));
    // The SVG text under this ending is never decoded, because the folder alone already decides
    // the message.
    Write("server/pictures/tom.jpg", Svg(Page, Gem));
    auto found = Find();
    // Folders are listed in no fixed order.
    std::ranges::sort(found);

    EXPECT_THAT(found,
        ElementsAre(HasSubstr("content/archives/ui/lock (1).svg: players see lock.svg instead"),
            HasSubstr("content/archives/ui/lock.svg: this picture was white"),
            HasSubstr("content/server/pictures/tom.jpg: players only see the SVG files")));
    // Pictures that were mentioned have been copied, too, so nothing differs now.
    EXPECT_THAT(Find(), IsEmpty());
}

TEST_F(EditedPictures, OfAnUpdateAreNotMentioned) {
    const auto commit = Concat("cd '", root.string(),
        "' && git init -q && git add content && git -c user.name=Tom -c user.email=tom commit -qm Pictures");
    Write("archives/ui/lock.svg", Svg(Page, Icon));
    ASSERT_EQ(std::system(commit.c_str()), 0);
    // Stores the white icon, so that the gem below counts as edited. Only its commit keeps it from
    // being mentioned.
    Find();

    Write("archives/ui/lock.svg", Svg(Page, Gem));
    ASSERT_EQ(std::system(commit.c_str()), 0);

    EXPECT_THAT(Find(), IsEmpty());
}
