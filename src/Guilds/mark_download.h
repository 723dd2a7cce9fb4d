// Fetches who has which mark, and then the pictures on which these are, one after the other.
//
//     download.start();
//     co_await download.completed;
//
// What came before a session broke off stays in the atlas.
#pragma once

#include <set>

#include "engine/core/signal.h"
#include "src/Guilds/mark_atlas.h"
#include "src/Guilds/mark_session.h"

class MarkDownload : public MarkSession {
public:
    MarkDownload(const NetworkManager& game_session, MarkAtlas& atlas);

    void start();
    int blocks() const { return _blocks; }  // that it has drawn
    Signal<> completed;

private:
    void begin() override;
    void receive(BytesView packet) override;
    void too_late() override { end("timeout"); }
    void lost() override;
    void end(const std::string& reason);

    void note_marks(const struct MarkList& list);
    void draw(const struct MarkBlocks& answer);
    void ask_next();

    MarkAtlas& _atlas;
    bool _has_list = false;  // of this session
    std::set<int> _to_ask;   // pictures
    int _blocks = 0;
};

PacketSize mark_download_size(BytesView rest);  // of what the server sends to it
