/*
 * Tests the language service and the code that shows its texts: labels, time spans, tokens and the
 * language list. The fixture starts a new service for each test on an American English device, and
 * its ChangeLocale records the answers in a string. Loads from AssetService finish before
 * ChangeLocale returns, so the tests check texts right after it. Two tests register an asset
 * service of their own, to make loads fail or to delay them.
 */
#include "framework/assets/localization_service.h"

#include <gtest/gtest.h>

#include "app/games/language_select_vm.h"
#include "base/culture.h"
#include "engine/app.h"
#include "engine/label.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/assets/api/language_select_event.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/time_format.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/progression/profile_service.h"
#include "metagame/progression/tokenization_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/testing.h"
#include "all_features.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/profile.h"

using namespace Harbix;
using Lexaro::GameLocale;

namespace {

struct Languages : testing::Test {
    Languages() {
        RegisterAllFeatures();
        // This must come before the start, because the language service loads its first table
        // through the asset service.
        CommonServiceFactory::Register<IAssetService, AssetService>();
        StartOnDevice("en_US.UTF-8");
    }
    ~Languages() override {
        // The variable, the stored choice, the culture and the scenes outlive the fixture, so they
        // would leak into the next test.
        unsetenv("LC_ALL");
        PlayerPrefsProxy::DeleteKey("UserLocale");
        Culture::SetCurrent(Culture::Invariant());
        Scene::UnloadAll();
    }
    // Starts the service for the first time on a device with this language.
    void StartOnDevice(const char* device) {
        setenv("LC_ALL", device, 1);
        // SetLocale also stores a language that was taken from the device. If it stayed, "de"
        // would start in French after "fr_CA".
        PlayerPrefsProxy::DeleteKey("UserLocale");
        Restart();
    }
    void Restart() {
        // The constructor reads the stored language, so a choice made before Restart is still in
        // force after it.
        texts = Make<LocalizationService>();
        CommonServiceFactory::Register<ILocalizationService>(texts);
        texts->Initialize();
    }
    void ChangeLocale(GameLocale locale) {
        // Adds a state and a space for each answer, so that one string shows their number and
        // order. The load at a start adds nothing.
        texts->ChangeLocale(locale,
            [this](const HarbixResponse<>& response) { answers += Concat(EnumName(response.State), ' '); });
    }
    Ref<LocalizationService> texts;
    std::string answers;
};

// Registers the profile service, and returns the player's profile.
Lexaro::LexaroProfileModel& RegisterOwnProfile() {
    CommonServiceFactory::Register<Lexaro::ILexaroProfileService, Lexaro::LexaroProfileService>();
    return *Service<Lexaro::ILexaroProfileService>()->Self();
}

}

TEST_F(Languages, TheFirstStartUsesTheDeviceLanguage) {
    struct Case {
        const char* device;
        GameLocale locale;
        const char* culture;
        const char* now;
    };
    // "en_GB" is matched exactly. "fr_CA" has no table of its own and gets the French of another
    // region. "en_AU" becomes British, as English from a region other than Canada does, and
    // "ja_JP" ends at American English because no locale in use has its language.
    const Case cases[] = {
        {"fr_CA.UTF-8", GameLocale::French, "fr-FR", "à l’instant"},
        {"de", GameLocale::German, "de-DE", "gerade eben"},
        {"en_GB", GameLocale::English_GB, "en-GB", "just now"},
        {"es_MX", GameLocale::Spanish, "es-ES", "hace un momento"},
        {"en_AU", GameLocale::English_GB, "en-GB", "just now"},
        {"en_CA", GameLocale::English_US, "en-US", "just now"},
        {"ja_JP", GameLocale::English_US, "en-US", "just now"},
    };
    for (auto& [device, locale, culture, now] : cases) {
        StartOnDevice(device);
        EXPECT_EQ(texts->Locale(), locale) << device;
        EXPECT_EQ(Culture::Current().name, culture);
        EXPECT_EQ(texts->GetLocalizedValue("JUST_NOW", "?"), now);
    }
}

TEST_F(Languages, AChangeUpdatesTextsWithoutARestart) {
    const auto titleTemplate = Template::Parse(
        R"({"name": "Title", "Label": {}, "LocalizedText": {"_content": {"Key": "LABEL_COINS"}}})");
    Node& node = titleTemplate->Instantiate();
    App::Step(0);
    EXPECT_EQ(node.Get<Label>()->text, "Coins");

    ChangeLocale(GameLocale::French);
    EXPECT_EQ(node.Get<Label>()->text, "Pièces");
    // French is already set, and Unknown has no ISO name. Both calls are refused before anything
    // is stored, so French is still the language after the restart.
    ChangeLocale(GameLocale::French);
    ChangeLocale(GameLocale::Unknown);
    EXPECT_EQ(answers, "SUCCESS ERROR ERROR ");

    Restart();
    EXPECT_EQ(texts->Locale(), GameLocale::French);
}

TEST_F(Languages, AMissingTextIsReplacedByTheBestOther) {
    // A key without a British text has the American one. If that is missing, too, the caller's text is used.
    ChangeLocale(GameLocale::English_GB);
    EXPECT_EQ(texts->GetLocalizedValue("FRIENDS_DROP_DOWN_FAVORITES", "?"), "Favourites");
    // The default "?" would be used before the built-in English text, so "Coins" must come from
    // the loaded table itself.
    EXPECT_EQ(texts->GetLocalizedValue("LABEL_COINS", "?"), "Coins");
    EXPECT_EQ(texts->GetLocalizedValue("NOBODY", "Nobody"), "Nobody");
    EXPECT_EQ(texts->GetLocalizedValue("NOBODY", ""), "NOBODY");
    // This method has no fallback, unlike GetLocalizedValue.
    EXPECT_EQ(texts->TryGetLocalizedValue("NOBODY"), std::nullopt);

    // A language without a folder in content/texts shows English texts.
    ChangeLocale(GameLocale::French);
    answers.clear();
    ChangeLocale(GameLocale::Italian_Radarevedo);
    EXPECT_EQ(answers, "SUCCESS ");
    // Only the loaded table is asked here, so the English table must have replaced the French one,
    // which would give "Pièces".
    EXPECT_EQ(texts->TryGetLocalizedValue("LABEL_COINS"), "Coins");
}

TEST_F(Languages, TextsStayIfTheNewOnesCannotBeRead) {

    // Answers each load at once with a null asset, for which ReadTable returns false before it
    // touches the old texts.
    struct Broken : AssetService {
        Connection Load(const AssetConfig&, const AssetType&, Function<void(const Ref<Asset>&)> done,
            const Text&) override {
            done({});
            return Connection();
        }
    };
    CommonServiceFactory::Register<IAssetService, Broken>();
    ChangeLocale(GameLocale::German);
    EXPECT_EQ(answers, "ERROR ");
    // The locale is already German by now, since it is set before the load. Only the texts are
    // still the English ones.
    EXPECT_EQ(texts->GetLocalizedValue("LABEL_COINS", "?"), "Coins");
}

// French is chosen first, and German while the French texts are still being loaded.
TEST_F(Languages, OnlyTheLastChoiceCounts) {
    // Holds each load back until the test calls its entry in loads, which lets the test choose the
    // order of arrival.
    struct Slow : AssetService {
        std::vector<Function<void()>> loads;
        Connection Load(const AssetConfig& config, const AssetType& type,
            Function<void(const Ref<Asset>&)> done, const Text& context) override {
            // The waiting load shares this flag with its Connection. The German load replaces the
            // French Connection in _load and so cancels it, and loads[0] then returns without
            // overwriting the German texts.
            auto isWanted = std::make_shared<bool>(true);
            loads.push_back([=, this, done = std::move(done)] {
                if (!*isWanted) return;
                auto load =
                    AssetService::Load(config, type, [&](const Ref<Asset>& asset) { done(asset); }, context);
                load.End();
            });
            return Connection([isWanted] { *isWanted = false; });
        }
    };
    auto assets = Make<Slow>();
    CommonServiceFactory::Register<IAssetService>(assets);

    ChangeLocale(GameLocale::French);
    ChangeLocale(GameLocale::German);
    EXPECT_EQ(answers, "");

    // The German texts arrive before the French ones.
    assets->loads[1]();
    assets->loads[0]();
    // The callbacks of both choices wait in one list, and the German table answers them all. The
    // cancelled French choice is therefore answered too.
    EXPECT_EQ(answers, "SUCCESS SUCCESS ");
    EXPECT_EQ(texts->GetLocalizedValue("DAY", "?"), "Tag");
}

TEST_F(Languages, TimeSpansHaveShortAndLongFormats) {
    using enum TimeRangeDisplay;
    struct Case {
        double seconds;
        TimeRangeDisplay display;
        bool lexical;
        const char* text;
    };
    // Each unit has a different number, so that a swapped or lost unit shows: 1 day, 2 hours, 3
    // minutes and 4 seconds.
    constexpr double minute = 60, hour = 60 * minute, day = 24 * hour,
                     mixed = day + 2 * hour + 3 * minute + 4;
    // The lexical forms have one whole unit, so 1.5 minutes give "2m" and 0.4 days "0d". For an
    // hour and 30 seconds, SHORT shows the next unit even if it is zero, "1h 0m", while
    // SHORT_WITHOUT_ZEROES skips to "1h 30s". A negative span gives "00".
    const Case cases[] = {
        {mixed, DAYS, false, "01:02:03:04"},
        {mixed, AUTOMATIC, false, "01:02:03:04"},
        {mixed, LONG, false, "02:03:04"},
        {26 * hour + 5 * minute, HOURS, false, "26:05:00"},
        {26 * hour + 5 * minute, AUTOMATIC, true, "1d"},
        {90, MINUTES, false, "01:30"},
        {90, MINUTES, true, "2m"},
        {2.5 * day, DAYS, true, "2d"},
        {0.4 * day, DAYS, true, "0d"},
        {hour + 30, SHORT, false, "1h 0m"},
        {hour + 30, SHORT_WITHOUT_ZEROES, false, "1h 30s"},
        {hour + 30, SUPER_SHORT, false, "1h"},
        {2 * day + 5 * minute, SHORT, false, "2d 0h"},
        {2 * day + 5 * minute, SHORT_WITHOUT_ZEROES, false, "2d 5m"},
        {hour, SHORT_WITHOUT_ZEROES, false, "1h"},
        {45, SHORT, false, "45s"},
        {45, SHORT_WITHOUT_ZEROES, false, "45s"},
        {-90, AUTOMATIC, false, "00"},
    };
    for (auto& [seconds, display, lexical, text] : cases) {
        EXPECT_EQ(FormatTime(TimeSpan::FromSeconds(seconds), display, lexical), text)
            << seconds << ' ' << EnumName(display);
    }

    ChangeLocale(GameLocale::French);
    // 50 hours are 2 days and 2 hours, and the unit names follow the current language.
    EXPECT_EQ(FormatTime(TimeSpan(50, 0, 0), SHORT), "2 j 2 h");
}

TEST_F(Languages, TokensInTextsAreReplacedByValues) {
    auto& profile = RegisterOwnProfile();
    profile.Dto = Make<Lexaro::ProfileDTO>();
    auto& self = *profile.Dto;
    self.UserId = 7;
    // The name contains a token itself, to show that inserted values aren't searched for tokens
    // again.
    self.DisplayName = "Ann [USER_XP]";
    self.Xp = 12345;

    TokenizationService tokens;
    EXPECT_EQ(tokens.Tokenize("[USER_NAME] has [USER_XP] points [so far], [NOBODY] and [BUDDY_NAME]"),
        "Ann [USER_XP] has 12,345 points [so far], [NOBODY] and Opponent");
    // A bracket that is followed by another one before it closes is plain text, so only the inner
    // token is replaced.
    EXPECT_EQ(tokens.Tokenize("[USER_ID][[USER_ID]"), "7[7");
    for (const char* unfinished : {"nothing [", "nothing [USER_ID"}) {
        EXPECT_EQ(tokens.Tokenize(unfinished), unfinished);
    }

    // [USER_NAME] replaces a name this long with a general one, whereas [FULL_USER_NAME] keeps it.
    self.DisplayName = "A name of more than 20 letters";
    ChangeLocale(GameLocale::German);
    TextSubjects subjects{.Player = Make<Lexaro::BasePlayer>(), .Game = Make<Lexaro::GameDetailDto>()};
    subjects.Player->DisplayName = "Bob";
    // The player's own id, 7, comes second, so the scores must be matched by id and not by
    // position. They are 7000 and 9000, which German writes with a dot.
    for (int id : {9, 7}) {
        auto& player = subjects.Game->Players.emplace_back(Make<PlayerStateBase>());
        player->UserId = id;
        player->Score = id * 1000;
    }

    const char* result =
        "[USER_NAME], [FULL_USER_NAME]: "
        "[GAME_USERSCORE]:[GAME_OPPONENTSCORE] vs. [GAME_OPPONENTNAME], [CHALLENGE_NAME]";
    EXPECT_EQ(tokens.TokenizeAbout(result, subjects),
        "Lexaror, A name of more than 20 letters: 7.000:9.000 vs. Bob, Herausforderung");
}

TEST_F(Languages, FrenchPunctuationHasNonBreakingSpaces) {
    ChangeLocale(GameLocale::French);
    // The spaces inside the quotation marks and before the exclamation mark must not break across
    // lines. Localize leaves {0} for the caller to fill in.
    EXPECT_EQ("STORE_NO_ADS_BOUGHT"_text.Localize(), "«\u00A0{0}\u00A0» est à toi. Profite du calme\u00A0!");
    EXPECT_EQ("AD_NONE"_text.Localize(), "Pas de vidéo pour l’instant. Réessaie dans un moment.");
}

TEST_F(Languages, TappingARowSelectsTheGameLanguage) {
    auto& self = RegisterOwnProfile();
    // German is the primary language, so the French row starts unselected and the tap has
    // something to change.
    self.GameLanguages = {GameLocale::French, GameLocale::German};
    self.PrimaryLanguage = GameLocale::German;
    const auto screenTemplate = Template::Parse(R"({
        "name": "Languages", "LanguageSelectVM": {}, "children": [{"name": "Row", "LanguageItemVM": {}}]})");
    Node& screen = screenTemplate->Instantiate();
    auto& list = *screen.Get<Lexaro::LanguageSelectVM>();
    EXPECT_TRUE(Observer(&list, "_isVisible").GetValue<bool>());

    auto& rows = dynamic_cast<ObservableList<Ref<Lexaro::LexaroLanguageModel>>&>(
        *list.Binder().GetObservable("_locales"));
    auto& row = *screen.Find("Row")->Get<Lexaro::LanguageItemVM>();
    // The template has a single row outside any list, so the test gives it its model by hand.
    row.Bind(rows[0]);
    EXPECT_FALSE(Observer(&row, "_isSelected").GetValue<bool>());

    GameLocale selectedLanguage{};
    auto subscription = DomainEvents::RegisterDomainEventHandler<Lexaro::LexaroLanguageSelectEvent>(
        [&](auto& e) { selectedLanguage = e.Language; });

    Observer(&row, "_selectHandler").InvokeAction();
    EXPECT_EQ(selectedLanguage, GameLocale::French);
    EXPECT_TRUE(Observer(&row, "_isSelected").GetValue<bool>());
    // Only one language can be marked, so choosing French must leave the other row unmarked.
    EXPECT_FALSE(rows[1]->IsLastPlayed);
}
