/*
 * Builds a screen from its file twice, with the old and the new content, and reports what is wrong
 * only in the new one. FindSpoiltParts compares a file and its inner templates by their popups,
 * buttons and looks, and joins equal messages. FindTooLongTexts keeps the screen as it is and
 * swaps a single text instead. Both go through Screen, which fills in the texts and collects the
 * buttons' actions while its look is being made.
 */
#include "framework/shell/edited_screens.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "engine/label.h"
#include "engine/spoilt_nodes.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/touch_binder.h"
#include "framework/shell/api/popup_content.h"

namespace Harbix {

namespace {

using TextOfKey = Function<Text(const Text& key)>;

// ---- Texts ----

// Finds the keys of texts among the fields of an object.
void FindKeys(const PartType& type, const void* object, std::vector<Text>& keys) {
    for (auto& field : type.Fields()) {
        const void* value = field.ValueOf(object);
        const bool isList = field.type->kind == PartKind::List && field.type->at;
        if (field.type == &partValueType<LocalizableString>) {
            // A LocalizableString counts under whatever name the field has, while a plain Text
            // counts only if it is called LocalizationKey, since other Text fields need not hold
            // keys.
            keys.push_back(static_cast<const LocalizableString*>(value)->Key);
        } else if (field.type == &partValueType<Text> && field.name == "LocalizationKey") {
            keys.push_back(*static_cast<const Text*>(value));
        } else if (isList && field.type->element->kind == PartKind::Struct) {
            for (size_t i = 0; i < field.type->count(value); ++i) {
                // Lists of structs are searched recursively, so keys nested several lists deep are
                // found too. The const_cast only satisfies the signature of at; the element is
                // just read.
                FindKeys(field.type->element->type(), field.type->at(const_cast<void*>(value), i), keys);
            }
        }
    }
}

// The label that a component has been told to change, or else the one on its own node.
Label* LabelOf(const PartType& type, const Component& part) {
    for (auto& field : type.Fields()) {
        if (field.type != &partValueType<Weak<Label>>) continue;
        // The first label field that is set wins. Fields that point to no label are passed over,
        // so the node's own label remains the fallback.
        if (auto* label = static_cast<const Weak<Label>*>(field.ValueOf(&part))->Get()) return label;
    }
    return part.node->Get<Label>();
}

// Gives the labels the texts that binders would show. Of several texts, a label gets the longest.
void ShowTexts(Node& root, const TextOfKey& textOf) {
    root.Walk([&](Node& node) {
        for (auto& part : node.Components()) {
            const auto* type = Parts::TypeOf(*part);
            if (!type) continue;
            std::vector<Text> keys;
            FindKeys(*type, part.get(), keys);
            Text longest = "";
            for (auto& key : keys) {
                const Text text = key.Empty() ? Text() : textOf(key);
                // An unknown text may be null, hence the Or. Of two texts of equal length, the
                // first one stays.
                if (text.Or("").View().size() > longest.View().size()) longest = text;
            }
            auto* label = longest.Empty() ? nullptr : LabelOf(*type, *part);
            // Without a text to show, the label keeps the one from the file.
            if (label) label->text = longest;
        }
        return true;
    });
}

// ---- Buttons ----

struct Screen {
    Screen(const Template& file, const TextOfKey& textOf)
        : look(file, [&](Node& root) {
              ShowTexts(root, textOf);
              FindActions(root);
          }) {}

    // The actions of view models that buttons call, by the paths of the buttons.
    std::map<std::string, Text> actions;
    std::set<std::string> deadButtons;  // have an action, but don't notice the pointer
    // The path of a popup that only the program can close. Empty if there is none.
    std::string endlessPopup;
    // Must stay the last field. Its initialiser runs FindActions, which writes to the fields
    // above, and they have to be constructed by then.
    ScreenLook look;

private:
    void FindActions(Node& root) {
        root.Walk([this](Node& node) {
            for (auto& part : node.Components()) {
                const auto* type = Parts::TypeOf(*part);
                const auto* field = type ? type->Field("_onClickObserver") : nullptr;
                if (!field || field->type != &partValueType<TouchObserver>) continue;
                if (!node.Get<TouchManager>()) deadButtons.insert(node.Path());
                actions[node.Path()] =
                    static_cast<const TouchObserver*>(field->ValueOf(part.get()))->PropertyName();
            }
            return true;
        });
        const auto* popup = root.Get<PopupContent>();
        // Any button with an action, anywhere below the root, counts as a way out of the popup,
        // whatever the action is.
        const bool hasOwnButtons = !actions.empty();
        const bool isEndless = popup && !hasOwnButtons && !popup->isAcceptButtonVisible &&
            !popup->isCancelButtonVisible && popup->disableCloseFromBlackout;
        if (isEndless) endlessPopup = root.Path();
    }
};

// Finds a button that was copied from another one and still does the same, while nothing does any more what it
// did before.
std::vector<SpoiltNode> FindLostActions(const Screen& before, const Screen& now) {
    // Searches by action, not by path, and returns the first match in the order of the paths.
    auto buttonWith = [](const Screen& screen, const Text& action) {
        return std::ranges::find(screen.actions, action, [](auto& button) { return button.second; });
    };
    std::vector<SpoiltNode> found;
    for (auto& [path, action] : now.actions) {
        const auto old = before.actions.find(path);
        // Skips new buttons and those whose old action is still done by some button. An unchanged
        // button is skipped here as well, because it still does its old action itself.
        if (old == before.actions.end() || buttonWith(now, old->second) != now.actions.end()) continue;
        const auto other = buttonWith(before, action);
        // The button that had this action before must still be there. If it is gone, the action
        // has merely moved to another button, and nothing was copied.
        if (other == before.actions.end() || !now.actions.contains(other->first)) continue;
        // Only the last part of the other button's path is named. In a path without a slash, rfind
        // gives npos, and npos + 1 is 0, so the whole path is used.
        found.emplace_back(path,
            Concat("this button now does the same as ", other->first.substr(other->first.rfind('/') + 1),
                ", and no button does any more what this one did (", old->second, ")"));
    }
    return found;
}

// ---- Messages ----

// Makes a single message of those that say the same about several nodes.
std::vector<std::string> Joined(const std::vector<SpoiltNode>& nodes) {
    // A vector rather than a map, so that the messages keep the order in which they were found.
    std::vector<std::pair<std::string, std::vector<std::string>>> pathsByMessage;
    for (auto& [path, message] : nodes) {
        auto entry = std::ranges::find(pathsByMessage, message, [](auto& known) { return known.first; });
        if (entry == pathsByMessage.end()) entry = pathsByMessage.insert(entry, {message, {}});
        // Two components on one node can lead to the same finding, so a path is listed once per
        // message.
        if (!std::ranges::count(entry->second, path)) entry->second.push_back(path);
    }
    constexpr size_t mostMessages = 5;
    // Messages after the fifth are dropped, so the order of the checks in FindSpoiltParts decides
    // which ones survive.
    if (pathsByMessage.size() > mostMessages) pathsByMessage.resize(mostMessages);
    std::vector<std::string> messages;
    for (auto& [message, paths] : pathsByMessage) {
        // An entry is created together with its first path, so paths is not empty and the
        // subtraction cannot wrap. Four paths give others = 3: the first two are named, followed
        // by "and 2 more".
        const size_t others = paths.size() - 1;
        messages.push_back(Concat(paths[0], ": ", message));
        if (others == 1) messages.back() += Concat(". The same is true of ", paths[1]);
        if (others > 1)
            messages.back() += Concat(". The same is true of ", paths[1], " and ", others - 1, " more");
    }
    return messages;
}

// The file itself and its own templates.
std::vector<Ref<Template>> TemplatesOf(const std::string& screen, const Value& file) {
    const std::filesystem::path path = screen;
    std::vector<Ref<Template>> templates;
    // "lobby/cards/GameCard" is parsed with the name "GameCard" and the bundle "lobby/cards.ab".
    // The file's own template must come first: the inner ones are taken from it below, and
    // FindTooLongTexts uses element 0.
    templates.push_back(
        Template::Parse(ToJson(file), path.filename().string(), path.parent_path().string() + ".ab"));
    const Value& inner = file["templates"];
    if (inner.None()) return templates;
    for (auto& [name, tree] : inner.As<Value::Map>()) templates.push_back(templates[0]->InnerTemplate(name));
    return templates;
}

}

std::vector<std::string> FindSpoiltParts(const std::string& screen, const Value& before, const Value& now) {
    const TextOfKey textOf = [](const Text& key) { return EnglishText(key); };
    const auto templatesBefore = TemplatesOf(screen, before);
    std::vector<SpoiltNode> spoilt;
    for (auto& edited : TemplatesOf(screen, now)) {
        const auto old =
            std::ranges::find(templatesBefore, edited->name, [](auto& known) { return known->name; });
        // Templates are matched by name, so one that was added or renamed has no counterpart and
        // is not judged.
        if (old == templatesBefore.end()) continue;
        const Screen screenBefore(**old, textOf);
        const Screen screenNow(*edited, textOf);
        const auto& popup = screenNow.endlessPopup;
        // Here and for the dead buttons, a state that the old version already had is not blamed on
        // the edit.
        if (!popup.empty() && screenBefore.endlessPopup.empty()) {
            spoilt.emplace_back(popup, "the player can no longer close this popup");
        }
        for (auto& button : screenNow.deadButtons) {
            if (screenBefore.deadButtons.contains(button)) continue;
            spoilt.emplace_back(button, "this button does nothing. It needs \"TouchManager\": {}");
        }
        for (auto& node : FindSpoiltNodes(screenBefore.look, screenNow.look)) spoilt.push_back(node);
        for (auto& button : FindLostActions(screenBefore, screenNow)) spoilt.push_back(button);
    }
    return Joined(spoilt);
}

std::vector<std::string> FindTooLongTexts(
    const std::filesystem::path& archives, const Value& before, const Value& now) {
    // Many texts are shown by a lot of screens, which look alike. Measuring a few is enough.
    constexpr size_t mostTexts = 10;
    constexpr size_t mostScreensPerText = 4;
    struct Longer {
        Text key, before, now;
        std::vector<std::string> screens;
    };
    std::vector<Longer> texts;
    for (auto& [key, text] : now.As<Value::Map>()) {
        // A key that is new in this version has an empty old text and is left out, as there is
        // nothing to compare it with.
        const Text old = before[key].ToText();
        const bool isLonger = !old.Empty() && text.ToText().View().size() > old.View().size();
        if (isLonger && texts.size() < mostTexts) texts.push_back({key, old, text.ToText(), {}});
    }
    // Without a longer text, the whole folder need not be read.
    if (texts.empty()) return {};
    for (auto& entry : std::filesystem::recursive_directory_iterator(archives)) {
        if (entry.path().extension() != ".json" || IsHiddenOrBackup(entry)) continue;
        const auto file = ReadFile(entry);
        if (!file || AsChars(*file).find("\"$type\"") != std::string_view::npos) continue;
        for (auto& text : texts) {
            // The quotes keep a key from matching inside a longer one: "PLAY" is not found in
            // "PLAY_NOW".
            const bool isShown = AsChars(*file).find(Concat('"', text.key, '"')) != std::string_view::npos;
            if (isShown && text.screens.size() < mostScreensPerText) text.screens.push_back(entry.path());
        }
    }

    std::vector<std::string> messages;
    for (auto& text : texts) {
        for (auto& file : text.screens) {
            auto screenWith = [&](const Text& shown) {
                const auto name = std::filesystem::relative(file, archives).replace_extension();
                // Only the text under test differs between the two builds; the others come from
                // EnglishText both times, so they cannot cause a difference. Element 0 is the
                // file's own template, so inner templates are not measured by themselves.
                return Screen(*TemplatesOf(name, ParseJson(AsChars(ReadFile(file).value())))[0],
                    [&](const Text& key) { return key == text.key ? shown : EnglishText(key); });
            };
            const auto spoilt = FindSpoiltNodes(screenWith(text.before).look, screenWith(text.now).look);
            if (spoilt.empty()) continue;
            messages.push_back(
                Concat(text.key, ": with this longer text, something no longer fits in content/archives/",
                    std::filesystem::relative(file, archives).string(), ". ", spoilt[0].first, ": ",
                    spoilt[0].second));
            // One screen is enough to report a text; the loop goes on with the next text.
            break;
        }
    }
    return messages;
}

}
