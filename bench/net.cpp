// The network. Targets: a field line read, checked and applied in 5 us; the host passes a line on in 0.2 ms, and six
// players with 20 fields a second each cost it under 1 % of a core.
#include "base/frame.h"
#include "base/frame_loop.h"
#include "net/net.h"
#include "net/net_server.h"
#include "net/protocol_line.h"
#include "support/memory_stream.h"
#include <benchmark/benchmark.h>
#include <thread>

namespace {

std::string field_line(int seat) {   // what a locked piece and a cleared row change
    Field field{}, last{};
    for (size_t i = 240; i < 264; ++i) field[i] = uint8_t(1 + i % 5);
    return Protocol::encode_field_partial_zelvarin(seat, field, last);
}

void read_field_lines(benchmark::State& state) {
    constexpr int LINES = 100;
    const FakeTime time;
    NetClient net;
    const auto pipe = std::make_shared<Pipe>();
    net.dialer = [pipe](const std::string&, int) { return std::make_unique<MemoryStream>(pipe); };
    net.connect_to_server("127.0.0.1", 1, "Ann", "", Protocol::MODE_ZELVARIN);
    run_frame();
    Field field{};
    net.field_update.connect(&net, [&](int, const std::string& raw) { Protocol::decode_field(field, net.mode, raw); });
    std::string lines;
    for (int i = 0; i < LINES; ++i) lines += Protocol::frame(field_line(2), 0);
    for (auto _ : state) {
        pipe->to_us = lines;
        run_frame();
    }
    state.SetItemsProcessed(state.iterations() * LINES);
}
BENCHMARK(read_field_lines)->Unit(benchmark::kMicrosecond);

// One frame of the host in which each of six players has sent a field, over real sockets. There are 20 such frames a
// second.
void host_relays_six_fields(benchmark::State& state) {
    NetServer host;
    host.discovery_port = 0;
    host.start(0, "127.0.0.1");
    std::vector<std::unique_ptr<Stream>> players;
    for (int i = 0; i < NetServer::MAX_PLAYERS; ++i) {
        players.push_back(connect_tcp("127.0.0.1", host.port()));
        players.back()->poll();
        players.back()->write(Protocol::frame("login P (null) 2.19", 0));
        for (int tries = 0; tries < 10; ++tries) {
            host.pump();
            players.back()->poll();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    for (auto _ : state) {
        state.PauseTiming();
        for (size_t i = 0; i < players.size(); ++i) {
            players[i]->poll();
            players[i]->read();
            players[i]->write(Protocol::frame(field_line(int(i) + 1), 0));
        }
        state.ResumeTiming();
        host.pump();
    }
}
BENCHMARK(host_relays_six_fields)->Unit(benchmark::kMicrosecond);

}
