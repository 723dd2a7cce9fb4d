// What is written above an actor's head: his name, with his level where fingers play, and his guild with its mark.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/label3d.h"
#include "engine/scene/sprite3d.h"

// ---- Where fingers play, names are as large from everywhere ----

void stile_nome_touch(Label3D& label);
void stile_detto_touch(Label3D& said, const Label3D& name);  // written above the name, and the guild's
void nome_con_livello(Label3D& label, const std::string& name, const std::string& level);  // side by side; empty: none

// The guild's name on a line of its own above the name, with the mark before it. It shows and hides with the name.
//
//     EtichettaGilda::imposta(name_label, 7, "Lupi");
//     EtichettaGilda::imposta_stemma(name_label, mark);
class EtichettaGilda : public Node3D, public EveryFrame {
public:
    static void imposta(Label3D* name_label, int gid, const std::string& nome);  // 0 or no name: he has left it
    static void imposta_stemma(Label3D* name_label, std::shared_ptr<MaterialTexture> tex);  // null: it has none

    EtichettaGilda() : Node3D(node3d{.name = "EtichettaGilda"}) {}

    int guild_id = 0;
    std::string nome_gilda;
    Ref<Label3D> etichetta;
    Ref<Sprite3D> stemma;

private:
    void update(double delta) override;
    void lay_out();
    double _to_layout = 0;
};
