// Whoever comes for the guilds' marks: to fetch them all, or to bring a new one.
#include "practice/service/answers.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

struct AskForList : Packet<1> {};
void give_list(Line& line, const AskForList&) { line.send(line.service.marks.list()); }

struct AskForBlocks : Packet<322> {
    u8 sheet = at(1);  // and what the client has of it, which is always nothing
};
void give_blocks(Line& line, const AskForBlocks& p) { line.send(line.service.marks.blocks(p.sheet)); }

struct NewMark : Packet<773> {
    u32 guild = at(1);
    BytesView pixels = bytes(5, 768);
};
void take_mark(Line& line, const NewMark& p) {
    Image mark(16, 12);
    mark.bytes.assign(p.pixels.begin(), p.pixels.end());
    line.service.marks.put(p.guild, mark);
    log_line("[practice] guild %d has a new mark", p.guild);
}

struct NewSymbol : Packet<7> {
    u32 guild = at(3);
};
void take_symbol(Line&, const NewSymbol& p) {
    log_line("[practice] guild %d has a new symbol of %d bytes", p.guild, p.length() - 7);
}

}  // namespace

const PacketTable<Line> MARKS = {{101, give_blocks}, {102, take_mark}, {104, give_list}, {112, take_symbol}};

}  // namespace answers

}  // namespace practice
