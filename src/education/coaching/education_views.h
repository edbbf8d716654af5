// The popups of the coach: the lobby, the glossary and the player's statistics.
#pragma once
#include "education/coaching/classroom.h"

namespace Lexaro::EducationPopups {

Ref<PopupConfig> Lobby(const Ref<Classroom>& classroom);
Ref<PopupConfig> Glossary(const Ref<Classroom>& classroom);
Ref<PopupConfig> Stats(const Ref<EducationStatsModel>& stats);

}
