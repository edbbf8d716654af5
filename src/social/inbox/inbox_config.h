// What the inbox looks like. A setting of the server chooses its sections, and an asset gives each kind of
// item its icon and its place.
#pragma once
#include "base/record.h"
#include "engine/asset.h"
#include "platform/foundation/api/setting.h"
#include "social/api/inbox_model.h"

namespace Lexaro {

struct InboxViewConfig : Record {
    bool HeaderEnabled = false, RewardsEnabled = false, MessagesEnabled = false, LiveEventsEnabled = false;
    bool TicketsEnabled = false, SocialEnabled = false, QuestsEnabled = false, InvitesEnabled = false;

    static Ref<InboxViewConfig> Default();  // all sections

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
inline const Setting<Ref<InboxViewConfig>> InboxSections{"inbox-view-config", InboxViewConfig::Default};
}

struct InboxItemTheme {
    InboxTemplateType StyleId{};
    AssetConfig InboxIcon;
    int SortIndex = 0;  // items with smaller values come first

    static void Describe(PartFields& f);
};

class InboxThemeRepository final : public Asset {
public:
    static void Describe(PartFields& f);
    const InboxItemTheme& GetTheme(InboxTemplateType type) const;

    InboxItemTheme Default;
    std::vector<InboxItemTheme> Themes;
};

}
