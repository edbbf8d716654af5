#include "social/contacts/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "platform/foundation/common_service_factory.h"
#include "social/contacts/contacts_popups.h"
#include "social/contacts/contacts_service.h"

namespace Lexaro {

static void RegisterContactsService() {
    auto contacts = Make<ContactsService>();
    CommonServiceFactory::Register<ContactsService>(contacts);
    CommonServiceFactory::Register<IAddressBookService>(contacts);
    for (auto [view, from] : {std::pair(NavigationViews::POPUP_ADDRESS_BOOK_FLOW, AddressBookIntegrationPoint::DEEP_LINK),
                              std::pair(NavigationViews::POPUP_ADDRESS_BOOK_FLOW_VALIDATE_PHONE, AddressBookIntegrationPoint::DEEP_LINK_TO_VALIDATE_PHONE)}) {
        Service<GlobalPopupManager>()->Add(view, [from](auto&, Answer<bool> callback) {
            Service<IAddressBookService>()->StartAddressBookUIFlow(from);
            callback(true);
        });
    }
}

const Feature ContactsFeature{
    .parts = RegisterContactPopups,
    .services = RegisterContactsService,
    .start = {{StartStage::LATE, Initialize<IAddressBookService>}},
};

}
