// A stream of bytes to a server, for the frame loop: nothing here ever waits.
//
//     if (!_socket->connect("example.org", 14002)) return log_error("can't connect: %s", _socket->problem());
//
//     _socket->poll();  // once a frame
//     if (_socket->status() == Connection::connected) handle(_socket->read());
//
// Tests put a scripted peer in its place.
#pragma once

#include <string>

#include "engine/core/bytes.h"

class Connection {
public:
    enum Status { idle, connecting, connected, error };

    virtual ~Connection() = default;

    virtual bool connect(const std::string& host, int port) = 0;  // false: it can't even begin
    virtual void poll() = 0;                                      // notices what has happened since the last one
    virtual Bytes read() = 0;                                     // all that has arrived
    virtual void write(BytesView bytes) = 0;                      // arrives whole and in order
    virtual size_t unsent() const = 0;                            // bytes that were written, and still wait here
    virtual void close() = 0;                                     // idle at once; what was written still goes out

    // Idle also once the peer has hung up, but not before everything that it sent has been read.
    Status status() const { return _status; }
    const std::string& problem() const { return _problem; }  // why it can't begin, or has failed

protected:
    Status _status = idle;
    std::string _problem;
};
