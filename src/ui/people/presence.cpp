#include "ui/people/presence.h"
#include "core/room_name.h"

Presence Presence::read(const Map& answer) {
    Presence all{.online = answer["total_players"].integer(), .at = answer["updated"].integer64()};
    if (const Value& peak = answer["busy"]["peak"]; !peak.is_null()) all.busy_hour = (peak.integer() % 24 + 24) % 24;
    for (const Value& one : answer["waiting"].list())
        if (const Waiting found{trim(plain_text(one["n"].text())), room_name(plain_text(one["c"].text()))};
            !found.nick.empty() && !found.room.empty())
            all.waiting.push_back(found);
    for (const Value& one : answer["lobby_discord"].list())
        if (const std::string name = trim(plain_text(one.text())); !name.empty()) all.discord.push_back(name);
    for (const Value& told : answer["servers"].list()) {
        if (!told.is_map()) continue;
        const std::string host = told["host"].text();
        Server server{.host = host,
            .name = told["name"].text(host),
            .kind = told["kind"].text("zelvarin"),
            .port = told["port"].integer()};
        for (const Value& room : told["channels"].list())
            server.rooms.push_back({.name = room["name"].text(),
                .cur = room["players"].integer(),
                .max = room["max"].integer(),
                .status = room["ingame"].flag()});
        for (const Value& player : told["roster"].list())
            if (const std::string nick = trim(plain_text(player["n"].text())); !nick.empty())
                server.players.push_back({nick, trim(player["c"].text()), player["w"].flag()});
        all.servers.push_back(std::move(server));
    }
    return all;
}
