/*
 * Connects quests and the daily point chest to the app through one Feature value, which carries
 * the registration functions, the services to start, the links and a fact. A request for a view
 * ends in one of the popup factories given to GlobalPopupManager. The factory asks the quest or
 * chest service for the current state and returns a popup config, or null if there is nothing to
 * show. Popups for content rules take a separate way, with configs that are made in advance.
 */
#include "metagame/challenges/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "engine/parts.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/challenges/challenges_service.h"
#include "metagame/challenges/chest_views.h"
#include "metagame/challenges/daily_point_chest_service.h"
#include "metagame/challenges/quest_service.h"
#include "metagame/challenges/quest_views.h"

namespace Lexaro {

static void RegisterChallenges() {
    REGISTER_PARTS(DailyPointChestInfoPopupContent, DailyPointChestInfoVM, DailyPointChestVM, QuestButtonVM,
        QuestExtensionPopupContent, QuestItemVM, QuestListVM, QuestMilestoneVM, QuestPopupContent,
        QuestReminderPopupContent, QuestsFeatureLockComponent, QuestsPanelVM);
}

static Ref<PopupConfig> MakeQuestPopup(const NavigationModel& nav) {
    Service<IQuestService> quests;
    auto quest = quests->GetQuest(nav.Id);
    // A child quest is shown through its parent. If the parent can't be found, quest becomes null
    // and the request ends in the warning below.
    if (quest && !quest->IsParent()) quest = quests->GetQuest(quest->ParentId);
    // Both quest routes use this function, so the quest's state chooses the popup and not the
    // route: a running quest gets the normal one, an expired quest the extension if it allows one,
    // and otherwise none.
    if (quest && !quest->HasExpired()) return Make<QuestPopupContent::Config>(quest);
    if (quest && quest->EnableExtension) return Make<QuestExtensionPopupContent::Config>(quest);
    Log::Warn("Quest is not available !");
    return nullptr;
}

static void RegisterChallengeServices() {
    CommonServiceFactory::Register<IDailyPointChestService, DailyPointChestService>();
    CommonServiceFactory::Register<IQuestService, QuestService>();

    Service<GlobalPopupManager> router;
    router->AddPopup(NavigationViews::POPUP_QUEST, MakeQuestPopup);
    router->AddPopup(NavigationViews::POPUP_QUEST_EXPIRE, MakeQuestPopup);
    // The return type is spelled out because the two return statements have different types, which
    // a lambda can't deduce.
    router->AddPopup(NavigationViews::POPUP_QUEST_UPSELL, [](auto&) -> Ref<PopupConfig> {
        if (!Service<IQuestService>()->HasQuest()) return nullptr;
        return Make<QuestReminderPopupContent::Config>("QuestUpsellPopupContent");
    });
    router->AddPopup(NavigationViews::POPUP_DAILY_CHEST, [](auto&) -> Ref<PopupConfig> {
        return Service<IDailyPointChestService>()->Model->ShownChallenge()
            ? Make<DailyPointChestInfoPopupContent::Config>()
            : nullptr;
    });
}

static void RegisterQuestPopupsForRules() {
    Service<IDynamicContentRuleService> rules;
    // These configs are made once, during registration, while the routes above make a new one for
    // each request.
    rules->RegisterGamePopup(
        "QuestUpsellPopup", Make<QuestReminderPopupContent::Config>("QuestUpsellPopupContent"));
    rules->RegisterGamePopup("QuestOneAwayPopup",
        Make<QuestReminderPopupContent::Config>("QuestOneAwayPopupContent", /*asksForNotices=*/true));
    rules->RegisterGamePopup("QuestOneAwayUpsellPopup",
        Make<QuestReminderPopupContent::Config>("QuestOneUpsellAwayPopupContent", /*asksForNotices=*/true));
}

// Designated initializers must keep the order in which Feature declares its members.
const Feature ChallengesFeature{
    .parts = RegisterChallenges,
    .services = RegisterChallengeServices,
    .popups = RegisterQuestPopupsForRules,
    .start = {{StartStage::LATE, Initialize<ChallengesService>},
        {StartStage::LATE, Initialize<IDailyPointChestService>},
        {StartStage::LATE, Initialize<IQuestService>}},
    .links = {{.route = TopLevelRoute::CHALLENGES,
                  .view = NavigationViews::LOBBY_CHALLENGES,
                  .lock = FeatureLocks::CHALLENGES},
        {TopLevelRoute::DAILY_POINT_CHEST, NavigationViews::POPUP_DAILY_CHEST},
        {.route = TopLevelRoute::QUEST_INFO, .view = NavigationViews::POPUP_QUEST, .argument = Link::READ}},
    .facts = {{"DailyPointChestAvailable",
        [] { return Service<IDailyPointChestService>()->IsReadyToCollect(); }}},
};

}
