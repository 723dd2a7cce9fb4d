// The real connection. Belongs to a node: what is left to send after close() goes out while the tree's frames pass.
#pragma once

#include <memory>

#include "engine/net/connection.h"

class TcpConnection : public Connection {
public:
    ~TcpConnection() override { close(); }

    bool connect(const std::string& host, int port) override;
    void poll() override;
    Bytes read() override;
    void write(BytesView bytes) override;
    void close() override;

private:
    struct Link;

    void see_whether_connected();
    void finish(Status status, std::string problem);
    static void hang_up(std::shared_ptr<Link> link, double latest);

    std::shared_ptr<Link> _link;  // while connecting or connected
};
