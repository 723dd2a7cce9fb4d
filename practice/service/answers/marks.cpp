// Whoever comes for the guilds' marks: to fetch them all, or to bring a new one.
#include "practice/service/answers.h"
#include "practice/service/say/guild_marks.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

struct AskForList : Packet<1> {};
void give_list(Line& line, const AskForList&) { line.send(say::mark_list(line.service.guilds.all())); }

struct AskForBlocks : Packet<322> {
    u8 sheet = at(1);  // and what the client has of it, which is always nothing
};
void give_blocks(Line& line, const AskForBlocks& p) { line.send(say::mark_blocks(line.service.guilds.all(), p.sheet)); }

// Nobody logs in on such a line. So a guild only takes new pictures while its master is in the game.
Guild* guild_that_takes_pictures(Line& line, u32 id) {
    Guild* guild = line.service.guilds.with_id(id);
    if (guild && line.service.find_player(guild->master().name)) return guild;
    line.mistake("brings a picture for guild %d, whose master isn't here", id);
    return nullptr;
}

struct NewMark : Packet<773> {
    u32 guild = at(1);
    BytesView pixels = bytes(5, 768);
};
void take_mark(Line& line, const NewMark& p) {
    Guild* guild = guild_that_takes_pictures(line, p.guild);
    if (guild) guild->mark = mark_of({p.pixels.begin(), p.pixels.end()});
}

// There is no land here on which it could stand.
struct NewSymbol : Packet<7> {
    u32 guild = at(3);
};
void take_symbol(Line& line, const NewSymbol& p) { guild_that_takes_pictures(line, p.guild); }

}  // namespace

const PacketTable<Line> MARKS = {
    {CG_MARK_CRCLIST, give_blocks},
    {CG_MARK_UPLOAD, take_mark},
    {CG_MARK_IDXLIST, give_list},
    {CG_GUILD_SYMBOL_UPLOAD, take_symbol},
};

}  // namespace answers

}  // namespace practice
