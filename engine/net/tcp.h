// The real connection. Belongs to a node: what is left to send after close() goes out while the tree's frames pass.
//
// A server has a door that others knock at:
//     TcpDoor door("127.0.0.1", 14002);
//     while (auto guest = door.admit()) _guests.push_back(std::move(guest));  // once a frame
#pragma once

#include <memory>

#include "engine/net/connection.h"

class TcpConnection : public Connection {
public:
    TcpConnection() = default;
    explicit TcpConnection(int socket);  // connected already
    ~TcpConnection() override { close(); }

    bool connect(const std::string& host, int port) override;
    void poll() override;
    Bytes read() override;
    void write(BytesView bytes) override;
    size_t unsent() const override;
    void close() override;

private:
    struct Link;

    void see_whether_connected();
    void finish(Status status, std::string problem);
    static void hang_up(std::shared_ptr<Link> link, double latest);

    std::shared_ptr<Link> _link;  // while connecting or connected
};

class TcpDoor {
public:
    TcpDoor(const std::string& address, int port);  // 0: any that is free
    ~TcpDoor();
    TcpDoor(const TcpDoor&) = delete;

    int port() const { return _port; }                       // 0: it couldn't be opened
    const std::string& problem() const { return _problem; }  // why
    std::unique_ptr<TcpConnection> admit();                  // the next who has knocked, or null

private:
    int _socket = -1;
    int _port = 0;
    std::string _problem;
};
