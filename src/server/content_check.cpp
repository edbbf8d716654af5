/*
 * Checks the JSON files in content/server in two stages. First each content file and the store are
 * loaded by their own readers, and if one of them throws, the check ends with those faults.
 * Otherwise it collects the commodity keys and walks through the JSON of each file, handing down
 * the place and the last member name. That name decides whether a text or key is looked up as a
 * commodity or as the name of a text, while pictures are looked up for each object as a whole.
 * Faults gather in one list, so a single run can report many.
 */
#include "server/content_check.h"

#include "metagame/api/records/commodities.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "server/core/content.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/commodities.h"
#include "server/economy/metagame.h"
#include "server/economy/store.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

namespace {

// Members that name a text.
const std::set<std::string_view> TextMembers = {
    "ActionText", "BodyCopy", "BurstTag", "CTAButtonLabel", "Content", "CtaText", "CustomDisplayName", "Disclaimer", "Greeting",
    "HeaderCopy", "HeaderText", "Message", "OfferDisplay", "Phrases", "Text", "TierName", "TimeLimitedText", "Title"};
// Members that say how much there is of which commodity.
const std::set<std::string_view> QuantityMembers = {"Credit", "Credits", "Debit", "FriendRewards", "Rewards"};

// Meant for one run: the faults and commodities are never cleared, so a second Run would bring up
// old faults again. The names passed in are held by reference and must outlive the object.
class Check {
public:
    explicit Check(const ArchivedNames& archived) : _archived(archived) {}

    std::vector<std::string> Run() {
        // Each file has its own Try, so one that can't be read doesn't hide the faults of the
        // next.
        for (auto* file : ContentFile::All()) Try([&] { file->Read(); });
        Try([] { Listings().Store(); });
        if (!_faults.empty()) return _faults;  // whatever else is wrong may follow from these
        // Must come before Walk, or CheckCommodity would find an empty set and complain about
        // every key.
        FindCommodities();
        for (auto& entry : fs::recursive_directory_iterator(_folder, fs::directory_options::follow_directory_symlink)) {
            if (entry.path().extension() != ".json") continue;
            _file = fs::relative(entry.path(), _folder);
            // A Name can also be that of a folder. The slash keeps "events" from covering
            // "events_old/a.json".
            const bool isRead = std::ranges::any_of(ContentFile::All(), [&](auto* file) { return _file == file->Name || _file.starts_with(Concat(file->Name, '/')); });
            if (!isRead) Complain("", "nobody reads this file");
            if (_file == "settings.json") TrySettings();
            Walk(ParseJson(AsChars(*ReadFile(entry.path())), true), "", "");
        }
        return _faults;
    }

private:
    template <class F>
    void Try(F&& attempt) {
        try {
            attempt();
        } catch (const std::exception& failure) {
            // Doesn't use Complain, because `_file` is still empty while the readers run. The
            // message of the exception has to say where the fault is.
            _faults.push_back(failure.what());
        }
    }
    void Complain(const std::string& place, const std::string& fault) {
        _faults.push_back(Concat("content/server/", _file, ": ", place, place.empty() ? "" : ": ", fault));
    }

    void FindCommodities() {
        auto all = commodities.Copy();
        for (auto& more : {CosmeticCommodities(), CharmCommodities()}) {
            for (auto& commodity : more) all->AllCommodities.Set(commodity->Key, commodity);
        }
        AddCollectionCommodities(all->AllCommodities);
        // Comes after all additions, since only the keys present now are copied.
        for (auto& key : all->AllCommodities.Keys()) _commodities.insert(key);
        using namespace CommodityKeys;
        for (std::string_view key : {  // what nobody keeps: prices, boosts and steps that are used as soon as they are bought
                 // The elements in the braces must all have one type, so the two plain literals
                 // are wrapped.
                 VideoAd, XP, std::string_view("USP"), std::string_view("Exercise.Step"), GL_SWAP_BOARD, EXCHANGE_TILE_BOOST, SWAP_ALL_TILES_BOOST,
                 WORD_RADAR_BOOST, WORD_HINT_BOOST, QUICK_WORD_BOOST, QUICK_WORD_V2_BOOST, SCHOLAR_BOOST, WORD_FINDER_BOOST, BLANK_TILE_BOOST,
                 WORD_SPY_BOOST, EDUCATION_WORD_SPY_BOOST, EDUCATION_QUICK_WORD_BOOST, EDUCATION_UNDO_BOOST, RESPIN_BOOST, UPGRADE_BOOST, HINT_BOOST,
                 WF_VORTEX_BOOST, WF_UPGRADE_BOOST, WF_HINT_BOOST, SHOWDOWN_QUICKWORD_BOOST, SHOWDOWN_GILDER_BOOST, SHOWDOWN_VORTEX_BOOST}) {
            _commodities.insert(key);
        }
    }

    void TrySettings() {
        const auto settings = ServerSettings().All();
        for (auto& [key, text] : settings) {
            bool isDeclared = false;
            // There is no break after a match: every setting that covers the key tries the text,
            // and each can add a fault.
            for (auto* setting : SettingBase::All()) {
                if (!setting->Covers(key)) continue;
                isDeclared = true;
                // Caught here and not by Try, so that the fault names the file and the key, and
                // the other settings are still tried.
                try {
                    setting->Try(text);
                } catch (const std::exception& failure) {
                    Complain(key.Str(), failure.what());
                }
            }
            if (!isDeclared) Complain(key.Str(), "no setting is called so (platform/foundation/api/setting.h says how to declare one)");
        }
    }

    // `member` is the last on the way that is no number.
    void Walk(const Value& value, const std::string& place, const std::string& member) {
        if (value.Is<Value::List>()) {
            // Elements keep the member of their list: in {"Phrases": ["A"]}, the text "A" has the
            // place Phrases[0] and the member Phrases, so it is looked up as a text.
            for (int index = 0; auto& element : value.As<Value::List>()) Walk(element, Concat(place, '[', index++, ']'), member);
        } else if (value.Is<Value::Map>()) {
            CheckPictures(value, place);
            // In {"Rewards": {"Tickets": 5}} the key is the commodity. In {"Rewards":
            // [{"CommodityKey": "Tickets"}]} the keys are ordinary members, and the commodity is
            // checked when Walk reaches the text.
            const bool isLine = !value["CommodityKey"].None() || !value["Commodities"].None() || !value["Type"].None();
            for (auto& [key, inner] : value.As<Value::Map>()) {
                if (QuantityMembers.contains(member) && !isLine && !inner.Is<Value::Map>()) CheckCommodity(key, place);
                Walk(inner, Concat(place, place.empty() ? "" : ".", key), key.Str());
            }
        } else if (value.Is<Text>() && !value.As<Text>().Empty()) {
            const Text text = value.As<Text>();
            if (member == "CommodityKey") CheckCommodity(text, place);
            if (TextMembers.contains(member) && !text.View().starts_with('/') && !_archived.isText(text)) Complain(place, Concat("content/texts/en_us has no text called ", text));
        }
    }

    void CheckCommodity(const Text& key, const std::string& place) {
        if (!_commodities.contains(key)) Complain(place, Concat("there is no commodity called ", key));
    }

    void CheckPictures(const Value& object, const std::string& place) {
        // Archive and picture must have the same prefix: SKU_Image is looked up in
        // SKU_AssetBundle, never in AssetBundle. If either of the two is empty, there is nothing
        // to compare.
        for (const char* prefix : {"", "SKU_"}) {
            const Text archive = object[Concat(prefix, "AssetBundle")].ToText();
            for (const char* name : {"AssetName", "Image", "Prefab"}) {
                const Text asset = object[Concat(prefix, name)].ToText();
                if (!archive.Empty() && !asset.Empty() && !_archived.isAsset(archive, asset)) Complain(place, Concat(archive, " has no ", asset));
            }
        }
    }

    const ArchivedNames& _archived;
    const fs::path _folder = ContentFolder() / "server";
    // Relative to `_folder`, such as "features/masters.json". Run sets it before anything can call
    // Complain.
    std::string _file;
    std::set<Text> _commodities;
    std::vector<std::string> _faults;
};

}

std::vector<std::string> FaultsOfContent(const ArchivedNames& archived) { return Check(archived).Run(); }

}
