/*
 * Pins down which edits FindUnlikelyEdits mentions, in which words, and which ones it lets pass.
 * The first two tests go through tables of cases, where an empty list of messages means that the
 * edit has to stay unmentioned. One table contains the new versions in full, the other makes them
 * by replacing a piece of the old text. Several cases share a sample, so a change to a sample can
 * affect cases that seem to have nothing to do with it. The last test covers how SumUp shortens
 * long lists.
 */
#include "server/checks/unlikely_edits.h"

#include <gmock/gmock.h>

#include "base/json.h"

using namespace Lexaro;

// From 12 to 120 is ten times as much, and from 60 to 0.6 a hundredth, so both are mentioned.
// Twice as much, from 12 to 24, is not, and neither is a change to 0. Some new versions leave out
// whole members such as Levels, and that gives no message here either.
TEST(UnlikelyEdits, AreNumbersThatBecomeManyTimesLargerOrSmaller) {
    // The Ids show which row is which. If a and b change places, the first Turns goes from 5 to
    // 50, but each row still has its own number, so nothing is mentioned. In the last case, a has
    // moved to the second position, and the message names this new place.
    const char* before =
        R"({"Goal": 12, "Chance": 60, "Levels": [{"Id": "a", "Turns": 5}, {"Id": "b", "Turns": 50}]})";
    const struct {
        const char* now;
        std::vector<std::string> messages;
    } cases[] = {
        {before, {}},
        {R"({"Goal": 120, "Chance": 0.6})",
            {"Goal: this was 12 and is now 120", "Chance: this was 60 and is now 0.6"}},
        {R"({"Goal": 24, "Chance": 0})", {}},  // easily meant
        {R"({"Levels": [{"Id": "b", "Turns": 50}, {"Id": "a", "Turns": 5}]})", {}},  // only moved
        {R"({"Levels": [{"Id": "new", "Turns": 1}, {"Id": "a", "Turns": 500}]})",
            {"Levels[1].Turns: this was 5 and is now 500"}},
    };
    for (auto& [now, messages] : cases) {
        SCOPED_TRACE(now);
        // Compares whole lists, so a superfluous message fails the test just like a missing one.
        // The other cases still run after a failure.
        EXPECT_EQ(Server::FindUnlikelyEdits(ParseJson(before), ParseJson(now)), messages);
    }
}

// Many odd edits stand next to a similar one that has to pass. So the test fails both when a rule
// misses something and when it becomes too eager.
TEST(UnlikelyEdits, AreValuesAndRowsThatNoLongerFitToTheOthers) {
    using enum Server::EditedFile;
    // Two texts that change places give one message, not two. HOURS with the text of MINUTES is
    // mentioned because "hours" is then gone. A new OK with the text of YES passes, because no
    // text is lost. "days of play" has twelve characters where there was one, while "hrs" is about
    // as long as "hours".
    const std::string texts =
        R"({"YES": "Accept", "NO": "Cancel", "HOURS": "hours", "MINUTES": "minutes", "DAY": "d"})";
    // In #3a281b1f, the opacity is 1f, which is 31 of 255 or about 12 percent. In #ff3a281b, the
    // ff stands in front, where it is read as red. The paper turns from light to dark and is
    // mentioned, while the gold only becomes a little darker.
    const std::string colors = R"({"ink": "#3a281b", "paper": "#fffaf1", "gold": "#f4b731"})";
    // The prices rise from 10 to 60. In third place, 15 is less than the 20 before it, but 50 fits
    // between 20 and 60. No picture, link or colour occurs twice. Still, only a repeated picture
    // or link is mentioned, as MayRepeat accepts members that end in "olor". All four rows have a
    // Link, so a row without one stands out.
    const std::string adverts = R"([
        {"Picture": "owl", "Link": "HOME", "Color": "sun", "Price": 10},
        {"Picture": "cup", "Link": "SHOP", "Color": "sky", "Price": 20},
        {"Picture": "sun", "Link": "HELP", "Color": "sea", "Price": 40},
        {"Picture": "cat", "Link": "CHAT", "Color": "ice", "Price": 60}])";
    // States and Pictures are equally long, which makes them look like a pair. Without "lost"
    // there are 2 and 3 entries, and if both lists get a fourth entry, they still fit together.
    // Size is mentioned when 37 becomes 73, although that is only about twice as much. In `rect`,
    // even a change from 8 to 80 passes.
    const std::string screen =
        R"({"States": ["won", "lost", "draw"], "Pictures": ["cup", "rain", "hands"], "Size": 37, "rect": {"left": 8, "top": 40}})";
    // BEST already occurs three times, so a fourth one is fine, even though SUM disappears. With
    // HELP and CHAT in the adverts, where each link occurs once, the same kind of edit is
    // mentioned. The hours rise from 1 to 5, so a 1 in third place breaks the order.
    const std::string arenas = R"({"Arenas": [
        {"Calendar": {"Hours": 1}, "UpdateRule": "BEST"}, {"Calendar": {"Hours": 2}, "UpdateRule": "BEST"},
        {"Calendar": {"Hours": 3}, "UpdateRule": "SUM"}, {"Calendar": {"Hours": 5}, "UpdateRule": "BEST"}]})";
    // The durations repeat from the start, so a new row with 24h isn't taken for a copy that
    // somebody forgot to change.
    const std::string charms = R"([{"Id": "a2", "Duration": "2h"}, {"Id": "a24", "Duration": "24h"},
        {"Id": "b2", "Duration": "2h"}, {"Id": "b24", "Duration": "24h"}, {"Id": "c2", "Duration": "2h"}])";
    // From 300 to 30 is a tenth and also breaks the order. Only the first message is expected,
    // because the rules for values run first and [2].Rewards contains [2].Rewards[0].Quantity.
    // From 300 to 150 is only half, so here the message about the order remains.
    const std::string prizes = R"([
        {"Rewards": [{"CommodityKey": "Coins", "Quantity": 100}]},
        {"Rewards": [{"CommodityKey": "Coins", "Quantity": 200}]},
        {"Rewards": [{"CommodityKey": "Coins", "Quantity": 300}]}])";
    // Both tracks have three entries, like a pair of lists that belong together. But in an
    // animation, one of them may become shorter. Numbers in tracks are still compared: further
    // down, 0.55 that becomes 55 is mentioned.
    const std::string animation =
        R"({"tracks": {"Lid": [[0, 1], [1, 2], [2, 1]], "Box": [[0, 5], [1, 6], [2, 5]]}})";
    // For placeholders, it counts which word follows which number. In "{0} points for {1}!", the
    // points belong to {0} and no longer to {1}, so this is mentioned. "{1:N0} points for {0}!"
    // passes: the order is new, but the points still follow {1}, and the format N0 doesn't matter.
    const struct {
        // Decides which rules apply. The same removal of "lost" is mentioned for ARCHIVES and
        // passes for OTHER.
        Server::EditedFile kind;
        // Both are pieces of JSON text and may cut through rows, as long as the result can be
        // parsed. To insert a row, `to` repeats `from` at its end.
        std::string before, from, to;  // the edit replaces `from`
        std::vector<std::string> messages;
    } cases[] = {
        {TEXTS, texts, R"("Accept", "NO": "Cancel")", R"("Cancel", "NO": "Accept")",
            {"YES: this has changed places with NO"}},
        {TEXTS, texts, R"("hours")", R"("minutes")",
            {"HOURS: this is now \"minutes\", like MINUTES, and nothing is \"hours\" any more"}},
        {TEXTS, texts, R"("hours")", R"("")", {"HOURS: this is now empty"}},
        {TEXTS, texts, R"("d")", R"("days of play")",
            {"DAY: \"days of play\" may not fit in the place of \"d\""}},
        {TEXTS, texts, R"("hours")", R"("hrs")", {}},
        {TEXTS, texts, R"("DAY")", R"("OK": "Accept", "DAY")", {}},  // a word can have several uses

        {OTHER, colors, "#3a281b", "#3a281b1f",
            {"ink: with #3a281b1f, this is nearly transparent. The last two of eight digits are the opacity"}},
        {OTHER, colors, "#3a281b", "#ff3a281b", {"ink: the opacity belongs at the end, as in #3a281bff"}},
        {OTHER, R"({"clear": "#ffffff00"})", "#ffffff00", "#ffffff",
            {"clear: this was transparent, and now it hides what is behind it"}},
        {OTHER, colors, "#fffaf1", "#202020", {"paper: this colour was light and is now dark"}},
        {OTHER, colors, "#f4b731", "#e0a020", {}},

        {OTHER, adverts, R"({"Picture": "sun")",
            R"({"Picture": "cup", "Link": "CLUB", "Color": "red", "Price": 30}, {"Picture": "sun")",
            {"[2]: Picture is the same as in [1]"}},
        {OTHER, adverts, R"("HELP")", R"("CHAT")",
            {"[2].Link: this is now \"CHAT\", like [3].Link, and nothing is \"HELP\" any more"}},
        {OTHER, adverts, "40", "15",
            {"[2].Price: 15 breaks the order. From entry to entry, these numbers became higher"}},
        {OTHER, adverts, R"("Link": "CHAT", )", "",
            {"[3]: this no longer has Link, but all similar entries have it"}},
        {OTHER, R"([{"Id": "owls", "Name": "Owls", "Members": 5, "Picture": "owl"}])", "owls", "birds",
            {"[0].Id: this was owls and is now birds. What is saved for players has the old name. For a "
             "new entry, that is right"}},
        {OTHER, adverts, "40", "50", {}},
        {OTHER, adverts, R"("sky")", R"("sun")", {}},  // the colour may be the same
        {OTHER, adverts, R"({"Picture": "sun")",
            R"({"Picture": "fox", "Link": "CLUB", "Color": "sky", "Price": 30}, {"Picture": "sun")", {}},

        {OTHER, arenas, R"("SUM")", R"("BEST")", {}},  // an option, which several entries may have
        {OTHER, charms, R"({"Id": "c2")", R"({"Id": "b24+", "Duration": "24h"}, {"Id": "c2")", {}},

        // Several rules find these, but the build mentions them once.
        {OTHER, arenas, R"("Hours": 3)", R"("Hours": 1)",
            {"Arenas[2].Calendar.Hours: 1 breaks the order. From entry to entry, these numbers became higher"}},
        {OTHER, prizes, "300", "30", {"[2].Rewards[0].Quantity: this was 300 and is now 30"}},
        {OTHER, prizes, "300", "150",
            {"[2].Rewards: 150 breaks the order. From entry to entry, these numbers became higher"}},

        {OTHER, R"([{"Triggers": ["CLICK_LOCKED_DUELS", "CLICK_INFO"]}])", R"("CLICK_LOCKED_DUELS", )", "",
            {}},
        {OTHER, R"([{"Triggers": ["CLICK_HELP", "CLICK_INFO"]}])", R"(, "CLICK_INFO")", "",
            {"CLICK_INFO: players can still click there, but nothing in this file reacts to it any more"}},
        {ARCHIVES, R"({"children": [{"name": "Play", "TouchManager": {}, "rect": {"top": 8}}]})",
            R"("TouchManager": {}, )", "",
            {"Play: this no longer has TouchManager, which switches something on"}},
        {ARCHIVES, screen, R"("lost", )", "",
            {"States: this list has 2 entries now, but Pictures has 3. Until now, both were equally long"}},
        {OTHER, screen, R"("lost", )", "", {}},  // the server's files contain lists about different things
        {ARCHIVES, animation, "[1, 2], ", "", {}},
        {ARCHIVES, R"({"Tabs": ["a", "b", "c"]})", R"("b", )", "",
            {"Tabs: this list had 3 entries and now has 2. \"b\" is missing. The game may still need it, or the "
             "old positions of the others"}},
        {OTHER, R"({"Sections": ["Gems", "Coins", "Tickets"]})", R"("Gems", "Coins", "Tickets")",
            R"("Coins", "Gems")", {"Sections: this has another order, but Tickets got lost"}},
        {OTHER, R"({"Sections": ["Gems", "Coins", "Tickets"]})", R"(, "Tickets")", "", {}},
        {TEXTS, R"({"WON": "{0} won {1} points"})", "{0} won {1} points", "{0} points for {1}!",
            {"WON: \"points\" stood behind {1} and now stands behind {0}. Each number has its own value, also in "
             "another order"}},
        {TEXTS, R"({"WON": "{0} won {1} points"})", "{0} won {1} points", "{1:N0} points for {0}!", {}},
        {OTHER, R"([{"TopLevelRoute": "CHALLENGES", "Text": "FOOTER_QUESTS"}])", "CHALLENGES", "GAMEROOMS",
            {"[0].TopLevelRoute: this now leads to GAMEROOMS and not to CHALLENGES, but the Text is still "
             "FOOTER_QUESTS"}},
        {OTHER, R"({"Gold": {"Debit": {"Gems": 80}}})", R"("Gems": 80)", R"("Coins": 30)",
            {"Gold.Debit: this was 80 Gems and is now 30 Coins"}},
        {OTHER, R"([{"TemplateId": "level-10-gift", "Level": 10}])", "}]",
            R"(}, {"TemplateId": "level-20-gift", "Level": 10}])",
            {"[1].Level: this is still 10, as in level-10-gift. But the new entry is called level-20-gift"}},
        {ARCHIVES, R"({"States": ["en", "de", "fr"], "Names": ["English", "Deutsch", "Français"]})",
            R"("English", "Deutsch", "Français")", R"("Deutsch", "Français", "English")",
            {"Names: this has another order, but States still has the old one. Both belong together, row by row"}},
        {ARCHIVES, R"({"children": [{"name": "Title", "Label": {"text": "a"}, "TextBinder": {"_text": 1}}]})",
            R"("text": "a")", R"("text": "b")",
            {"Title.Label.text: players don't see this, because the TextBinder of this node sets another text"}},
        {ARCHIVES, R"({"children": [{"name": "Next", "rect": {"top": 8}}]})", R"("name": "Next")",
            R"("name": "Next", "active": false)",
            {"Next: this is now hidden, and nothing in this file shows it"}},
        {ARCHIVES, R"({"Shows": "Page/Gift", "children": [{"name": "Gift", "active": false}]})", "Page/Gift",
            "Page", {"Gift: this is hidden, and nothing names it any more to show it"}},
        {ARCHIVES, screen, "37", "73", {"Size: this was 37 and is now 73"}},
        {ARCHIVES, screen, R"("left": 8)", R"("left": -8)", {}},  // the page was mirrored
        {ARCHIVES, screen, R"("left": 8, "top": 40)", R"("left": 40, "top": 8)", {}},
        {ARCHIVES, screen, R"("left": 8)", R"("left": 80)", {}},  // positions can change a lot
        {ARCHIVES, R"({"tracks": {"Icon.active": [[0, false], [0.55, true]]}})", "0.55", "55",
            {"tracks[\"Icon.active\"][1][0]: this was 0.55 and is now 55"}},
        {ARCHIVES, screen, R"("draw"], "Pictures": ["cup", "rain", "hands")",
            R"("draw", "none"], "Pictures": ["cup", "rain", "hands", "fog")", {}},
    };
    for (auto& [kind, before, from, to, messages] : cases) {
        SCOPED_TRACE(Concat(from, " -> ", to));
        std::string now = before;
        // Only replaces the first match, so `from` has to be long enough to hit the right place.
        // "sun" alone would find a colour before the picture. If `from` doesn't occur at all,
        // `replace` throws, and the case can't pass by accident.
        now.replace(now.find(from), from.size(), to);
        EXPECT_EQ(Server::FindUnlikelyEdits(ParseJson(before), ParseJson(now), kind), messages);
    }
}

// Five messages are the most that are shown in full. The sixth is the first that makes SumUp
// shorten the list.
TEST(UnlikelyEdits, AreSummedUpIfAFileWasReplaced) {
    const std::vector<std::string> five = {"a: 1", "b: 2", "c: 3", "d: 4", "e: 5"};
    std::vector<std::string> six = five;
    six.push_back("f: 6");

    EXPECT_EQ(Server::SumUp(five), five);
    // The first message stays as an example, and the count covers the others, so six edits give 5
    // more.
    EXPECT_EQ(Server::SumUp(six), std::vector<std::string>{"a: 1. 5 more edits of this file are as unusual"});
}
