/*
 * Places the labels above a head by pixel offsets from the name's own. nome_con_livello() shifts
 * name and level so that the pair stays centred. EtichettaGilda hangs below the name label as a
 * child: imposta() sets the guild, and imposta_stemma() comes after it, since the mark shows only
 * if guild_id is already set. lay_out() copies font, outline and sign from the name, and update()
 * repeats it every 0.3 seconds to follow later changes.
 */
#include "src/World/Actors/etichetta_nome.h"

#include "engine/data/rgb.h"

// ---- Where fingers play ----

void stile_nome_touch(Label3D& label) {
    constexpr int FONT_NOME_TOUCH = 40;
    constexpr float PIXEL_NOME_TOUCH = 0.0003f;
    label.font.size = FONT_NOME_TOUCH;
    label.look.outline = 12;
    label.look.outline_color = {0, 0, 0, 0.95f};
    label.stands = label3d::Stands::above;
    label.sign = {.pixel_size = PIXEL_NOME_TOUCH, .fixed_size = true, .reads_depth = false, .priority = 10};
}

void stile_detto_touch(Label3D& said, const Label3D& name) {
    const auto* guild = name.child<EtichettaGilda>();
    const Color outline = said.look.outline_color;
    stile_nome_touch(said);
    // stile_nome_touch() sets an outline colour of its own, so the one from before is put back.
    said.look.outline_color = outline;
    said.position = name.position;
    // One name's height up, or two where the guild's line lies between.
    said.sign.offset.y = name.size().y * (guild && guild->guild_id != 0 ? 2 : 1);
}

void nome_con_livello(Label3D& label, const std::string& name, const std::string& level) {
    constexpr Color COLORE_LIVELLO = rgb(152, 255, 51);
    constexpr float SPACE = 0.35f;  // of the letters' size
    label.text = name;
    auto* shown = label.child<Label3D>("LivelloLabel");
    if (shown) shown->visible = !level.empty();
    if (level.empty()) {
        label.sign.offset.x = 0;
        return;
    }
    if (!shown) {
        shown = &label.add(label3d{.name = "LivelloLabel", .look = {.color = COLORE_LIVELLO}});
        stile_nome_touch(*shown);
    }
    shown->text = level;
    const float space = label.font.size * SPACE;
    label.sign.offset.x = (shown->size().x + space) / 2;
    // Both texts must be set before their sizes are read. With a font of 40 the space is 14; a
    // name 100 wide moves to 32 and a level 50 wide to -57, so together they reach from -82 to 82.
    shown->sign.offset.x = -(space + label.size().x) / 2;
}

// ---- Guilds ----

void EtichettaGilda::imposta(Label3D* name_label, int gid, const std::string& nome) {
    constexpr Color COLORE_NOME_GILDA = rgb(239, 211, 255);
    if (!name_label) return;
    auto* known = name_label->child<EtichettaGilda>();
    const bool has_one = gid != 0 && !nome.empty();
    // No node is made for somebody without a guild; one that exists stays when he leaves, with
    // guild_id 0.
    if (!known && !has_one) return;
    EtichettaGilda& guild = known ? *known : name_label->add<EtichettaGilda>();
    guild.guild_id = has_one ? gid : 0;
    guild.nome_gilda = nome;
    if (has_one && !guild.etichetta)
        guild.etichetta = guild.add(label3d{.name = "GuildLabel", .look = {.color = COLORE_NOME_GILDA}});
    if (guild.etichetta) guild.etichetta->visible = has_one, guild.etichetta->text = nome;
    if (guild.stemma && !has_one) guild.stemma->visible = false, guild.stemma->picture = nullptr;
    guild.lay_out();
}

void EtichettaGilda::imposta_stemma(Label3D* name_label, std::shared_ptr<MaterialTexture> tex) {
    auto* guild = name_label ? name_label->child<EtichettaGilda>() : nullptr;
    if (!name_label || (!guild && !tex)) return;
    if (!guild) guild = &name_label->add<EtichettaGilda>();
    if (!guild->stemma) {
        if (!tex) return;
        guild->stemma = guild->add(sprite3d{.name = "GuildMark"});
    }
    guild->stemma->visible = tex && guild->guild_id != 0;
    guild->stemma->picture = std::move(tex);
    guild->lay_out();
}

void EtichettaGilda::update(double delta) {
    constexpr double EVERY = 0.3;
    _to_layout -= delta;
    if (_to_layout > 0) return;
    _to_layout = EVERY;
    lay_out();
}

// All numbers hold for letters of size 12, and grow with the name's.
void EtichettaGilda::lay_out() {
    constexpr float FONT_TEXT_TAIL = 12, Y_NOME_GILDA = 15, Y_STEMMA = 26, MEZZO_STEMMA = 9;
    constexpr Vec2 STEMMA = {16, 12};
    const auto* name = dynamic_cast<const Label3D*>(parent());
    if (!name || !etichetta || guild_id == 0) return;
    // A font of 40 gives 3.33, so the guild's name is 50 pixels above the name, and 30 further
    // right if a mark stands before it.
    const float k = name->font.size / FONT_TEXT_TAIL;
    const Vec2 at = name->sign.offset;
    const bool has_mark = stemma && stemma->visible;

    etichetta->font = name->font;
    etichetta->look.outline = name->look.outline;
    etichetta->look.outline_color = name->look.outline_color;
    etichetta->stands = name->stands;
    etichetta->sign = name->sign;
    etichetta->sign.offset = at + Vec2(has_mark ? MEZZO_STEMMA * k : 0, Y_NOME_GILDA * k);
    if (!has_mark) return;

    using Stands = label3d::Stands;
    const float height = name->size().y;
    const float base = at.y - (name->stands == Stands::around  ? height / 2
                               : name->stands == Stands::below ? height
                                                               : 0);
    // The mark's pixel_size is multiplied by k below, so its offsets are divided by k here. Its
    // middle lies 10 units left of the text, and with a width of 16 that leaves a gap of 2.
    const float left = (etichetta->sign.offset.x - etichetta->size().x / 2) / k;
    stemma->sign = name->sign;
    stemma->sign.pixel_size *= k;
    stemma->size = STEMMA;
    stemma->sign.offset = {left - 2 * MEZZO_STEMMA + STEMMA.x / 2, base / k + Y_STEMMA - STEMMA.y / 2};
}
