// A round on a designed map: its field, its rules and its sudden death. One of the solo modes is nothing else; games
// against the CPU and journeys take a map as well.
//
// Maps come from assets/maps.json. Each may have: name, designer; field (rows from the top, "0" to "5" or a special's
// letter for each cell); block (weights of J, S, O, L, Z, T, I); special (weights of the specials 6 to 14); rules (rows
// sent by clears, rows a level, levels a step, rows a special, unused, places in the inventory, specials a time);
// sd (sudden death: seconds until the first garbage, rows each time, seconds between).
#pragma once
#include "base/value.h"
#include "net/protocol_field.h"
#include <cstdint>
#include <string>

class GameRules;

struct MapState {   // of one round
    bool on = false;
    std::string name, designer;
    std::string score_key;   // under which this map's high scores are kept

protected:
    int64_t _next_rows_ms = 0;   // sudden death
    int _rows = 1, _rows_every_s = 30;
};

class MapRun : public MapState {
public:
    explicit MapRun(GameRules& game) : _game(game) {}
    void forget() { static_cast<MapState&>(*this) = {}; }

    const List& all();
    void choose(Map map) { _chosen = std::move(map); }   // for the next round on a map; empty: any
    Map choose_any();
    const Map& chosen() const { return _chosen; }

    void begin();
    void begin_with_bots();                     // if a map is chosen, CPU players get the same field
    Field enter(const Map&, int64_t from_ms);   // takes the map's rules; its field, or a maze for an empty map
    void step(int64_t now);

    static Field field_of(const List& rows);

private:
    GameRules& _game;
    List _all;
    Map _chosen;

    void _take_rules(const Map&);
    void _show(const Field&);
    Field _maze();
};
