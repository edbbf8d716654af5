#pragma once

namespace Lexaro {

void RegisterInbox();
void RegisterInboxService();  // and the view that leads to its popup

}
