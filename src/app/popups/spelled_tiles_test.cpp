/*
 * Checks SpelledTiles together with the localization service and the tile templates: the letters
 * and points in several languages, the layout of a row, and the translated words themselves. The
 * first two tests change the language, run one step of the app and then read the labels; the last
 * one reads the texts directly.
 */
#include <gtest/gtest.h>

#include "base/culture.h"
#include "base/unicode.h"
#include "engine/app.h"
#include "engine/label.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/localization_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/testing.h"
#include "all_features.h"
#include "rules/board/character_mappings.h"

using namespace Lexaro;

namespace {

struct TilesSpelled : testing::Test {
    // `texts` is declared further down, but it is created before this body runs, so it can be
    // registered here.
    TilesSpelled() {
        RegisterAllFeatures();
        CommonServiceFactory::Register<IAssetService, AssetService>();
        CommonServiceFactory::Register<ILocalizationService>(texts);
        texts->Initialize();
    }
    // The chosen language, the current culture and the loaded scenes outlive the fixture, so they
    // are reset for the next test.
    ~TilesSpelled() override {
        PlayerPrefsProxy::DeleteKey("UserLocale");
        Culture::SetCurrent(Culture::Invariant());
        Scene::UnloadAll();
    }
    void ChangeLanguage(GameLocale locale) {
        texts->ChangeLocale(locale, [](const HarbixResponse<>&) {});
    }
    Ref<LocalizationService> texts = Make<LocalizationService>();
};

}

TEST_F(TilesSpelled, UseTheMenuLanguageAndItsLetterValues) {
    // The Star in the middle has neither a letter nor points. The third letter must skip it and
    // land on the last tile.
    Node& word =
        Template::Parse(R"({"name": "Word", "SpelledTiles": {"_letters": ["TILES_WORD"]}, "children": [
        {"template": "ui/common/Tile"}, {"template": "ui/common/Tile"}, {"name": "Star"}, {"template": "ui/common/Tile"}]})")
            ->Instantiate();
    std::string shown;
    for (GameLocale locale : {GameLocale::English_US, GameLocale::German, GameLocale::Turkish}) {
        ChangeLanguage(locale);
        App::Step(0);
        for (Node* tile : word.Children()) {
            if (!tile->Find("Letter")) continue;
            const Text letter = tile->Find("Letter")->Get<Label>()->text;
            const Text points = tile->Find("Points")->Get<Label>()->text;
            shown += Concat(letter, points, ' ');
        }
    }
    // Three tiles for each of three languages. W is worth 4 in English but 3 in German, so the
    // test fails if the points don't change along with the letters.
    EXPECT_EQ(shown, "W4 O1 R1 W3 O2 R1 O2 Y3 U2 ");
}

TEST_F(TilesSpelled, FormACentredRowAsLongAsTheWord) {
    Node& row = Template::Parse(R"({"rect": {"width": 560, "height": 272},
        "template": "popups/infohowtoplaylexaro/prefabs/SpelledWord",
        "SpelledTiles": {"_letters": ["TILES_WIN"]}})")
                    ->Instantiate();
    // The row grows from three tiles to five and shrinks again, so tiles have to be hidden as well
    // as shown.
    const std::pair<GameLocale, const char*> words[] = {
        {GameLocale::English_US, "WIN"}, {GameLocale::Spanish, "GANAR"}, {GameLocale::English_US, "WIN"}};
    for (auto& [locale, word] : words) {
        ChangeLanguage(locale);
        App::Step(0);
        std::string shown;
        float offCentre = 0;
        for (Node* tile : row.Children()) {
            // A hidden tile is no part of the row, and its position would distort the sum.
            if (!tile->ActiveSelf()) continue;
            shown += tile->Find("Letter")->Get<Label>()->text->Str();
            // In a centred row the positions to the left and right cancel out: -100, 0 and 100 add
            // up to 0.
            offCentre += tile->Place().position->x;
        }
        EXPECT_EQ(shown, word);
        EXPECT_NEAR(offCentre, 0, 0.1f) << word;
    }
}

TEST_F(TilesSpelled, HaveValidLettersThatFitInEveryLanguage) {
    using enum GameLocale;
    const struct {
        const char* key;
        bool isRow = false;  // up to six letters; the other texts fill fixed places
    } spelledTexts[] = {{"TILES_WORD"}, {"TILES_BINGO"}, {"TILES_STYLE"}, {"TILES_PATH"},
        {"TILES_HELLO", true}, {"TILES_WIN", true}, {"TILES_PLAY", true}};
    for (auto& [key, isRow] : spelledTexts) {
        // For texts with fixed places, the English word sets the number of letters that every
        // translation must have.
        const size_t count = EnglishText(key).Size();
        for (GameLocale locale : {English_US, German, French, Spanish, Italian, Portuguese, Turkish}) {
            ChangeLanguage(locale);
            // A missing translation gives an empty string, which fails the check below instead of
            // passing unnoticed.
            const std::u32string letters = CodePoints(texts->GetLocalizedValue(key, ""));
            const bool fits = isRow ? !letters.empty() && letters.size() <= 6 : letters.size() == count;
            EXPECT_TRUE(fits) << key << " in " << EnumName(locale);
            for (char32_t letter : letters) {
                // A letter without an id in that language's set would have no tile in the game.
                EXPECT_TRUE(CharacterMappings::LetterId(locale, char16_t(letter)))
                    << key << " in " << EnumName(locale);
            }
        }
    }
}
