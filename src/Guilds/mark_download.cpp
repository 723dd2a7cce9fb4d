/*
 * Fetches the marks in a chain of requests in which each answer triggers the next. Once the
 * session is ready, begin asks for the index; note_marks writes it into the atlas and collects the
 * pictures it needs, and ask_next requests these one at a time, called again by draw after each
 * answer. When none is left, the session closes and completed fires; any other end closes it
 * without that signal.
 */
#include "src/Guilds/mark_download.h"

#include <algorithm>

#include "engine/net/packet.h"
#include "engine/net/packet_writer.h"

// After the header byte come four bytes with the length of the whole packet, then the count and
// the entries: three guilds make 7 + 3 * 4 = 19 bytes.
struct MarkList : Packet<7> {
    u16 count = at(5);
    struct Entry : Packet<4> {
        u16 guild = at(0);
        u16 mark = at(2);
    };
    std::vector<Entry> entries = pieces<Entry>(7, count);
};

struct MarkBlocks : Packet<10> {
    u8 image = at(5);
    u32 count = at(6);
    struct Block : Packet<5> {
        u8 position = at(0);
        u32 size = at(1);
        BytesView packed = bytes(5, size);
        // Blocks differ in length, so each one tells where the next begins: 300 packed bytes make
        // 305. The sum is done in size_t because a huge size would wrap around in 32 bits.
        static size_t next_length(BytesView rest) { return 5 + size_t(u32(PacketField{rest, 1})); }
    };
    std::vector<Block> blocks = pieces<Block>(10, std::min<u32>(count, MarkAtlas::BLOCKS));
};

namespace {

constexpr size_t LONGEST = 2 << 20;  // a picture that can't be packed at all takes half of it

}  // namespace

// A length that can't be is no length: then only the packet's first byte comes, which is too short to be one.
PacketSize mark_download_size(BytesView rest) {
    if (rest[0] != GC_MARK_BLOCK && rest[0] != GC_MARK_IDXLIST) return usual_mark_packet_size(rest);
    // The length is in bytes 1 to 4 and can't be read before these are there.
    if (rest.size() < 5) return {PacketSize::needs_more};
    const u32 size = PacketField{rest, 1};
    const size_t least = rest[0] == GC_MARK_IDXLIST ? MarkList::LEAST_LENGTH : MarkBlocks::LEAST_LENGTH;
    return {PacketSize::known, size < least || size > LONGEST ? 1 : size};
}

MarkDownload::MarkDownload(const NetworkManager& game_session, MarkAtlas& atlas)
    : MarkSession("MarkDownload", game_session, {"GuildMarks", 20, mark_download_size}), _atlas(atlas) {}

void MarkDownload::start() {
    _blocks = 0;
    // Without this, note_marks would ignore the new session's index, and no picture would be asked
    // for.
    _has_list = false;
    _to_ask.clear();
    const std::optional<Server> core = server();
    if (!core) return log("nessun indirizzo del core: download non avviato");
    if (open(*core)) log("connessione al mark server %s:%d", core->address, core->port);
    else log("connessione a %s:%d fallita: %s", core->address, core->port, _socket->problem());
}

void MarkDownload::lost() { end(fill_text("stato socket %d", int(_socket->status()))); }

void MarkDownload::end(const std::string& reason) {
    close();
    log("connessione chiusa: %s", reason);
}

// ---- What it asks, and what it gets ----

void MarkDownload::begin() { send(packet_of(CG_MARK_IDXLIST)); }

void MarkDownload::receive(BytesView packet) {
    const u8 header = packet[0];
    if (header == GC_MARK_DIFF_DATA) return;
    if (header == GC_MARK_IDXLIST && packet.size() > 1) return note_marks({{packet}});
    if (header == GC_MARK_BLOCK && packet.size() > 1) return draw({{packet}});
    // A known header gets here only with a packet of one byte, which is how mark_download_size
    // passes on an impossible length.
    const bool known = header == GC_MARK_IDXLIST || header == GC_MARK_BLOCK;
    end(fill_text(known ? "lunghezza impossibile del pacchetto %d" : "header sconosciuto %d", header));
}

void MarkDownload::note_marks(const MarkList& list) {
    // A second index in the same session is ignored; it would start another chain of requests
    // beside the running one.
    if (std::exchange(_has_list, true)) return;
    for (const MarkList::Entry& entry : list.entries) {
        _atlas.marks[entry.guild] = entry.mark;
        // As a set it names each picture once: marks 5 and 1279 both need picture 0, mark 1281
        // needs picture 1.
        _to_ask.insert(MarkAtlas::image_of(entry.mark));
    }
    log("indice: %d stemmi in %d immagini", list.count, _to_ask.size());
    ask_next();
}

void MarkDownload::draw(const MarkBlocks& answer) {
    for (const MarkBlocks::Block& block : answer.blocks)
        if (_atlas.put_block(answer.image, block.position, block.packed)) ++_blocks;
        else log("blocco %d dell'immagine %d corrotto", block.position, answer.image);
    ask_next();
}

void MarkDownload::ask_next() {
    if (_to_ask.empty()) {
        // Closes first, so that whoever hears completed finds is_open() false.
        end("completo");
        return completed.emit();
    }
    // With checksums of 0 it asks for all blocks of the picture.
    const u8 image = u8(_to_ask.extract(_to_ask.begin()).value());
    // The number fits into a byte, since a 16-bit mark lies on picture 51 at most. It has left the
    // set already, so no picture is asked for twice.
    send(packet_of(CG_MARK_CRCLIST, image, zeros<4 * MarkAtlas::BLOCKS>));
}
