/*
 * Tests archives in both forms, as plain folders and as packed files. The tests write their files
 * into a temporary folder, open them under a name, and load assets through the archive or by
 * address. They also need the program's own archive ui/common and the tool that packs archives.
 */
#include "engine/asset.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "engine/device.h"
#include "engine/parts.h"
#include "engine/register.h"
#include "engine/sprite.h"

using namespace Engine;

namespace {

struct Season : Asset {
    Text title;
    std::vector<Ref<Sprite>> pictures;
    static void Describe(PartFields& f) { PART_FIELDS(f, Season, title, pictures); }
};

struct Archives : testing::Test {
    Archives() {
        RegisterEngine();
        Assets::RegisterData<Season>("Season");
        folder = std::filesystem::path(testing::TempDir()) / Concat("archives", getpid());
    }
    ~Archives() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder;
};

}

TEST_F(Archives, DataReferToPicturesOfOtherArchives) {
    WriteFile(folder / "Spring.json",
        R"({"$type": "Season", "title": "Spring", "pictures": ["ui/common/tile", null]})");
    // Has to be held: the list of open archives only watches, so without this variable the loads
    // by address below would find nothing.
    auto archive = Archive::Open("seasons/all.ab", folder);

    auto spring = Assets::Load<Season>("seasons/all/Spring");
    EXPECT_EQ(spring->title, "Spring");
    EXPECT_EQ(spring->archive, "seasons/all.ab");
    EXPECT_GT(spring->pictures.at(0)->Size().x, 0);
    EXPECT_EQ(spring->pictures.at(1), nullptr);
    // Both ways lead to the same object, because spring still holds it.
    EXPECT_EQ(archive->Load<Season>("Spring"), spring);
    // Null in each case: first the asset is missing, then the archive, and the last path leads out
    // of the content folder.
    EXPECT_EQ(Assets::Load<Season>("seasons/all/Autumn"), nullptr);
    EXPECT_EQ(Assets::Load<Season>("nowhere/Spring"), nullptr);
    EXPECT_EQ(Assets::Load<Season>("../../etc/Spring"), nullptr);
}

// Drawing programs give the styles of all files the same names, and icons have their colours at <svg>.
TEST_F(Archives, PicturesOfDrawingProgramsKeepTheirOwnStyles) {
    // Both files call their class "a", so styles shared between files would give both pictures the
    // same colour.
    const auto styled = [](const char* color) {
        return Concat("<svg viewBox='0 0 4 4' xmlns='http://www.w3.org/2000/svg'><style>.a{fill:", color,
            "}</style><path class='a' d='M0 0h4v4H0z'/></svg>");
    };
    WriteFile(folder / "my red.svg", styled("#f00"));
    WriteFile(folder / "blue.svg", styled("#00f"));
    WriteFile(folder / "hollow.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4" fill="none" stroke="#0f0">
           <path d="M0 0h4v4H0z"/></svg>)");
    const auto packed = folder / "drawn.ab";
    // The path of the tool is relative, so the test has to run in the folder that contains tools.
    ASSERT_EQ(std::system(Concat("tools/archive ", folder.string(), " ", packed.string()).c_str()), 0);

    const auto archive = Archive::Open("drawn.ab", packed);
    auto colorInside = [&](const char* name) {
        const auto sprite = archive->Load<Sprite>(name);
        const auto middle = sprite->rect.Center();
        return Color32(sprite->texture->GetPixel(int(middle.x), int(middle.y)));
    };
    EXPECT_EQ(colorInside("my red"), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(colorInside("blue"), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(colorInside("hollow").a, 0);
}

TEST_F(Archives, DamageIsReportedWithTheFileName) {
    auto whole = *ReadFile(Device::ContentFolder() / "archives/ui/common.ab");
    // A zip file has its list of files at the end, so the first half alone can't be opened.
    WriteFile(folder / "short.ab", std::span(whole).first(whole.size() / 2));
    try {
        Archive::Open("short.ab", folder / "short.ab");
        ADD_FAILURE() << "The damaged archive was opened";
    } catch (const IoError& e) {
        EXPECT_NE(e.Message().find("short.ab"), std::string::npos);
    }
    // The list of files is intact, but the files are not.
    std::fill_n(whole.begin() + 100, whole.size() / 2, uint8_t(0));
    WriteFile(folder / "worn.ab", whole);
    auto worn = Archive::Open("worn.ab", folder / "worn.ab");
    // It is left open which step notices the damage, unpacking the file or decoding the picture.
    EXPECT_THROW(worn->Load<Sprite>("tile"), Exception);
}
