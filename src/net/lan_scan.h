// Finds built-in hosts on the local network: one question to everybody, answers for a while, each host once.
#pragma once
#include "base/frame.h"
#include "base/signals.h"
#include "platform/system/sockets.h"
#include <set>

class LanScan : public Owner {
public:
    struct Found {
        std::string host{};
        int port = 0, players = 0, max = 0;
        std::string name{};
    };

    void scan(int duration_ms = 1600);
    std::vector<Packet> targets;   // empty: the broadcast addresses of this device's networks

    Signal<Found> found;
    Signal<> finished;

    static std::vector<std::string> broadcast_addresses(const std::vector<std::string>& local);

private:
    void _frame();

    Udp _udp;
    std::set<std::string> _reported;   // "address:port" of each host that was found
    int64_t _until = 0;
    Wait _poll;
};
