// The requests about the daily puzzle and the coach.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro::Api {

// The first type is the request and the second the response; void marks a request without a body.
// This path also serves the next endpoint, and only the method tells the two apart.
inline constexpr Endpoint<void, GameDetailDto> GetPuzzle{Get, "puzzle"};
inline constexpr Endpoint<LexaroGameCreateRequest, GetOrCreateGameResponse> GetOrCreatePuzzle{Post, "puzzle"};
inline constexpr Endpoint<void, CalendarResponse> GetPuzzleCalendar{Get, "puzzle/calendar"};
inline constexpr Endpoint<void, CalendarUserProfile> GetMyPuzzleCalendar{Get, "puzzle/profile/me"};
// Names no response type, so the default of the Endpoint template applies. Callers that need the
// new state can read GetMyPuzzleCalendar afterwards.
inline constexpr Endpoint<DailyPuzzleClaimCalendarRewardRequest> ClaimPuzzleReward{Post, "puzzle/reward"};
inline constexpr Endpoint<void, GameLocaleResponse> GetPuzzleLanguage{Get, "puzzle/locale"};
// Shares its path with GetPuzzleLanguage, so both must change together if the path does.
inline constexpr Endpoint<DailyPuzzleLanguageRequest> SetPuzzleLanguage{Post, "puzzle/locale"};

inline constexpr Endpoint<void, EducationOptionsResponse> GetCoachingOptions{Get, "education"};
inline constexpr Endpoint<void, EducationGlossaryResponse> GetCoachingGlossary{Get, "education/glossary"};
inline constexpr Endpoint<void, EducationStatisticsResponse> GetCoachingStatistics{Get, "education/stats"};

}
