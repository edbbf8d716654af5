/*
 * Tries out the rule files in the content folder and returns the faults as texts instead of
 * stopping at the first. FindRuleFaults looks for missing letter bags, then loads the unplayed
 * words, then walks through the folder and hands each file to ReadRule.
 */
#include "server/rules_check.h"

#include "base/files.h"
#include "base/json.h"
#include "rules/board/board_design.h"
#include "rules/board/character_mappings.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/coach.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/ai_config.h"
#include "rules/words/bots/win_prob.h"
#include "server/core/content.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// The results of the readers are dropped: a file is read only to see whether that fails. Folder
// and name choose the reader, so a file that fits none of the cases is loaded but not parsed.
static void ReadRule(const fs::path& file) {
    const Bytes read = ReadFile(file).value();
    const std::string_view text = AsChars(read);
    const std::string folder = file.parent_path().filename(), name = file.stem();
    if (folder == "bags") ReadLetterSet(ToGameLocale(name), text);
    if (folder == "boards") ReadBoardDesign(text);
    if (name == "ai_tunings") AiTunings{file};
    if (name == "win_chances") WinProb{text};
    if (name.starts_with("coach")) FromJson<CoachTexts>(text, true);
}

std::vector<std::string> FindRuleFaults() {
    const fs::path folder = ContentFolder() / "rules";
    std::vector<std::string> faults;
    // The walk below sees only files that exist, so missing bags have to be looked for by
    // language.
    for (auto locale : LocalesInUse()) {
        const std::string bag = Concat("bags/", ToIsoString(locale), ".txt");
        if (fs::exists(folder / bag)) continue;
        faults.push_back(Concat("content/rules/", bag,
            " is missing. No game can start without it. tools/tilebag.cpp can create one"));
    }
    // Caught here so that one failure doesn't keep the other files from being checked.
    try {
        UnplayedWords{folder / "unplayed_words"};  // needs a file for each language, too
    } catch (const std::exception& failure) {
        faults.push_back(failure.what());
    }
    for (auto& entry :
        fs::recursive_directory_iterator(folder, fs::directory_options::follow_directory_symlink)) {
        if (!entry.is_regular_file() || IsHiddenOrBackup(entry)) continue;
        // For boards/a.json this gives content/rules/boards/a.json.
        ContentFaults ofFile(Concat("content/rules/", fs::relative(entry, folder).string()));
        ofFile.Try("", [&] { ReadRule(entry); });
        for (auto& fault : ofFile.Messages()) faults.push_back(fault);
    }
    return faults;
}

}
