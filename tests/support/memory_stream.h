// A connection without a socket: what one writes into the pipe is read from the stream, and the other way round.
#pragma once
#include "platform/system/sockets.h"
#include <utility>

struct Pipe {
    std::string to_us, from_us;
    bool open = true;
    bool reads = true;   // false: the other side reads nothing, and all that is written waits
};

class MemoryStream : public Stream {
public:
    explicit MemoryStream(std::shared_ptr<Pipe> pipe) : _pipe(std::move(pipe)) {}
    ~MemoryStream() override { close(); }
    State poll() override { return _pipe->open ? Stream::open : closed; }
    std::string read() override { return std::exchange(_pipe->to_us, {}); }
    void write(std::string_view bytes) override { _pipe->from_us += bytes; }
    size_t waiting() const override { return _pipe->reads ? 0 : _pipe->from_us.size(); }
    void close() override { _pipe->open = false; }
    int error() const override { return 0; }
    std::string peer() const override { return "127.0.0.1"; }

private:
    std::shared_ptr<Pipe> _pipe;
};
