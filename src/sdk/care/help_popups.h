// The configs of the help centre's popups.
#pragma once
#include "framework/shell/api/popup_config.h"
#include "sdk/care/help_desk.h"

namespace Lexaro {

struct HelpConfig : PopupConfig {
    // The id of the only section to show. If there is no such section, all are shown.
    Text Section;

    explicit HelpConfig(Text section = {})
        : PopupConfig("HelpPopupContent", "popups/help.ab"), Section(std::move(section)) {}
};
struct HelpArticleConfig : PopupConfig {
    HelpArticle Article;

    explicit HelpArticleConfig(const HelpArticle& article)
        : PopupConfig("HelpArticlePopupContent", "popups/help.ab"), Article(article) {}
};

}
