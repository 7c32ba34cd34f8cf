// Commands that servers carry out for one player or about one: "/msg Bob hello", "/whois Bob".
#pragma once
#include "base/text.h"
#include "net/protocol_line.h"

// `answer` goes to whoever wrote last; the others have a player's name behind them
enum class PersonCommand { none, message, answer, report, question };

inline PersonCommand person_command(std::string_view typed) {
    using enum PersonCommand;
    static constexpr std::pair<std::string_view, PersonCommand> ALL[] = {{"/msg", message}, {"/m", message},
        {"/tell", message}, {"/w", message}, {"/whisper", message}, {"/reply", answer}, {"/r", answer},
        {"/report", report}, {"/whois", question}, {"/profile", question}, {"/stats", question}};
    const std::string verb = lower(Protocol::parts(trim(typed), ' ', 2)[0]);
    for (const auto& [name, kind] : ALL)
        if (verb == name) return kind;
    return none;
}
