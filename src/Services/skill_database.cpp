/*
 * Answers questions about skills from two sources: the rows built in here, and two text tables of
 * the content. Costs, waits and reach come from the content's tables, with the built-in row
 * standing in for cost and wait where a skill has no line there. Formulas from the table run
 * through result(), which turns a level into a power by way of potenza(). The character's levels
 * lie in the notes of the tree's root; whoever fills livelli_pg() changes what all the questions
 * without a level answer.
 */
#include "src/Services/skill_database.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/text/formula.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Chat/locale_client.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"

namespace {

using enum SkillType;
using enum TargetType;

// Name, what it is, whom it is for; seconds until it can be used again, SP; the skill that comes before it and the
// level that this has to have; its highest level.
// clang-format off
const std::map<int, SkillDataRow> SKILL_DATA = {
    // Warrior
    {1, {"Colpo a Tre Vie", ACTIVE, DIRECTION, 3, 15, 0, 0, 20, "Tre fendenti in avanti."}},
    {2, {"Colpo Devastante", ACTIVE, ENEMY, 8, 25, 1, 3, 20, "Un colpo che spezza la guardia."}},
    {3, {"Turbine di Spada", ACTIVE, AREA_ENEMY, 12, 35, 2, 5, 20, "Colpisce tutti i nemici intorno."}},
    {4, {"Grido di Battaglia", SUPPORT, SELF, 60, 50, 0, 0, 20, "Per un po' colpisci più forte."}},
    {5, {"Passo Deciso", PASSIVE, NONE, 0, 0, 0, 0, 20, "È più difficile farti cadere."}},
    {6, {"Coraggio", PASSIVE, NONE, 0, 0, 0, 0, 20, "Aumenta i punti vita."}},
    {16, {"Aura della Spada", ACTIVE, AREA_ENEMY, 20, 60, 0, 0, 20, "La lama brucia chi è vicino."}},
    {17, {"Attacco Fulmineo", ACTIVE, ENEMY, 6, 20, 16, 3, 20, "Uno scatto e la spada è già lì."}},
    {18, {"Colpo Potente", ACTIVE, DIRECTION, 15, 45, 17, 5, 20, "Getta indietro chi ti sta davanti."}},
    {19, {"Guerra Frontale", PASSIVE, NONE, 0, 0, 0, 0, 20, "Più difesa contro i colpi frontali."}},
    {20, {"Spirito Forte", PASSIVE, NONE, 0, 0, 0, 0, 20, "Resisti meglio alla magia."}},
    {21, {"Colpo del Terrore", ACTIVE, ENEMY, 30, 80, 18, 8, 20, "Il nemico trema e colpisce piano."}},

    // Assassin
    {31, {"Attacco Furtivo", ACTIVE, ENEMY, 5, 20, 0, 0, 20, "Un colpo alle spalle."}},
    {32, {"Veleno del Ragno", ACTIVE, ENEMY, 15, 30, 31, 3, 20, "Avvelena il nemico."}},
    {33, {"Colpo Rapido", ACTIVE, DIRECTION, 8, 25, 0, 0, 20, "Due stoccate in un attimo."}},
    {34, {"Cura Veleno", SUPPORT, SELF, 45, 40, 0, 0, 20, "Toglie il veleno."}},
    {35, {"Lama Nascosta", PASSIVE, NONE, 0, 0, 0, 0, 20, "Più colpi critici."}},
    {36, {"Tecnica Invisibile", ACTIVE, SELF, 120, 80, 35, 5, 20, "Per un po' nessuno ti vede."}},
    {46, {"Pioggia di Frecce", ACTIVE, AREA_ENEMY, 20, 45, 0, 0, 20, "Frecce su tutta una zona."}},
    {47, {"Freccia Infuocata", ACTIVE, ENEMY, 10, 30, 46, 3, 20, "Incendia il bersaglio."}},
    {48, {"Scarica di Frecce", ACTIVE, DIRECTION, 12, 35, 0, 0, 20, "Tre frecce a ventaglio."}},
    {49, {"Occhio di Falco", PASSIVE, NONE, 0, 0, 0, 0, 20, "Tiri più lontano."}},
    {50, {"Freccia Avvelenata", ACTIVE, ENEMY, 20, 40, 49, 5, 20, "La punta è bagnata nel veleno."}},
    {51, {"Raffica Ripetuta", ACTIVE, ENEMY, 6, 20, 0, 0, 20, "Una freccia dopo l'altra."}},

    // Sura
    {61, {"Incantesimo del Buio", ACTIVE, ENEMY, 8, 30, 0, 0, 20, "Toglie al nemico la difesa."}},
    {62, {"Magia Oscura", ACTIVE, AREA_ENEMY, 15, 50, 61, 3, 20, "L'ombra colpisce tutti intorno."}},
    {63, {"Spirito della Spada", ACTIVE, DIRECTION, 10, 35, 0, 0, 20, "La spada colpisce più lontano."}},
    {64, {"Colpo dell'Anima", ACTIVE, ENEMY, 20, 60, 62, 5, 20, "Ruba il mana del nemico."}},
    {65, {"Drago Oscuro", ACTIVE, AREA_ENEMY, 40, 90, 63, 8, 20, "Un drago d'ombra attraversa i nemici."}},
    {66, {"Guardia Oscura", SUPPORT, SELF, 90, 70, 0, 0, 20, "Il mana para una parte dei colpi."}},
    {76, {"Lama Incantata", ACTIVE, ENEMY, 10, 35, 0, 0, 20, "La lama prende fuoco magico."}},
    {77, {"Punizione Divina", ACTIVE, AREA_ENEMY, 18, 55, 76, 3, 20, "Luce che cade su tutti i nemici."}},
    {78, {"Colpo del Drago", ACTIVE, DIRECTION, 12, 45, 0, 0, 20, "Colpisce in linea retta."}},
    {79, {"Scudo Magico", PASSIVE, NONE, 0, 0, 0, 0, 20, "Più difesa dalla magia."}},
    {80, {"Aura Magica", SUPPORT, SELF, 120, 80, 79, 5, 20, "Le tue magie sono più forti."}},
    {81, {"Freccia Magica", ACTIVE, ENEMY, 6, 20, 0, 0, 20, "Una freccia che non sbaglia."}},

    // Shaman
    {91, {"Lampo", ACTIVE, ENEMY, 8, 30, 0, 0, 20, "Un lampo sul bersaglio."}},
    {92, {"Richiamo del Fulmine", ACTIVE, AREA_ENEMY, 15, 50, 91, 3, 20, "Il fulmine salta da un nemico all'altro."}},
    {93, {"Pioggia di Fuoco", ACTIVE, AREA_ENEMY, 20, 60, 0, 0, 20, "Fuoco su tutta una zona."}},
    {94, {"Invocazione del Drago", ACTIVE, AREA_ENEMY, 60, 120, 92, 8, 20, "Il drago risponde e colpisce tutti."}},
    {95, {"Soffio del Drago", ACTIVE, DIRECTION, 12, 45, 93, 5, 20, "Una lunga fiammata in avanti."}},
    {96, {"Tempesta di Fuoco", ACTIVE, AREA_ENEMY, 30, 80, 94, 10, 20, "Le fiamme girano intorno a te."}},
    {106, {"Cura", SUPPORT, SELF, 20, 40, 0, 0, 20, "Ridà punti vita."}},
    {107, {"Scudo Riflettente", SUPPORT, SELF, 90, 70, 0, 0, 20, "Rimanda indietro una parte dei colpi."}},
    {108, {"Velocita' del Vento", SUPPORT, SELF, 60, 50, 0, 0, 20, "Corri e colpisci più in fretta."}},
    {109, {"Benedizione", SUPPORT, SELF, 120, 100, 106, 5, 20, "Un compagno sopporta meglio i colpi."}},
    {110, {"Risveglio del Drago", SUPPORT, SELF, 180, 150, 109, 8, 20, "Un compagno colpisce più forte."}},
    {111, {"Cura Divina", SUPPORT, SELF, 30, 60, 106, 3, 20, "Ridà molti punti vita."}},

    // On horseback
    {121, {"Spada del Cavaliere", ACTIVE, ENEMY, 6, 15, 0, 0, 10, "Un fendente dalla sella."}},
    {122, {"Lancia del Cavaliere", ACTIVE, DIRECTION, 12, 25, 121, 5, 10, "Colpisce in linea retta dalla sella."}},

    // Of a guild
    {151, {"Forza della Gilda", SUPPORT, AREA, 600, 0, 0, 0, 5, "Per un po' la gilda colpisce più forte."}},
    {152, {"Scudo della Gilda", SUPPORT, AREA, 600, 0, 0, 0, 5, "Per un po' la gilda sopporta meglio i colpi."}},
};
// clang-format on

// In percent, by level.
constexpr int POTENZA[] = {
    0,  5,  6,  8,  10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 30, 32,  34,  36,  38,  40,  50,
    52, 54, 56, 58, 60, 63, 66, 69, 72, 82, 85, 88, 91, 94, 98, 102, 106, 110, 115, 125, 125,
};

// The words of the attribute table, with the weapon numbers that arma_adatta() compares against.
// Two words may mean the same number, as DAGGER and DOUBLE_SWORD do.
constexpr std::pair<std::string_view, int> ARMI[] = {
    {"SWORD", 0},
    {"DAGGER", 1},
    {"DOUBLE_SWORD", 1},
    {"BOW", 2},
    {"TWO_HANDED", 3},
    {"BELL", 4},
    {"FAN", 5},
    {"ARROW", 6},
    {"MOUNT_SPEAR", 7},
    {"CLAW", 8},
};

// ---- The content's tables ----

struct SkillTable {
    std::map<int, SkillTableRow> skills;
};
struct SkillAttributes {
    struct Row {
        std::vector<std::string> attributes;
        std::vector<int> weapons;
    };
    std::map<int, Row> skills;
};

// Empty parts are dropped, so "A,,B" gives two words and an empty column gives none.
std::vector<std::string> words(std::string_view list, char separator) {
    std::vector<std::string> found;
    for (const std::string_view word : split(list, separator))
        if (!word.empty()) found.emplace_back(word);
    return found;
}

// One skill a line: its number, and what is told of it between tabs.
void read_lines(
    const std::string& path, size_t least_columns,
    const std::function<void(int skill, const std::vector<std::string_view>& columns)>& take
) {
    // Without the file the table stays empty, and costs and waits then come from the built-in
    // rows.
    if (!AssetIO::exists(path)) return;
    const std::string content = AssetIO::read_text(path);
    for (std::string_view line : split(content, '\n')) {
        // A carriage return would cling to the last column: "SWORD\r" would match no weapon.
        if (line.ends_with('\r')) line.remove_suffix(1);
        const std::vector<std::string_view> columns = split(line, '\t');
        const auto skill = read_number<int>(columns[0]);
        // A line without a number in front, such as a heading, is passed over, and so is one that
        // is too short. Therefore take() may use any column below least_columns without looking.
        if (skill && columns.size() >= least_columns) take(*skill, columns);
    }
}

const SkillTable& table() {
    constexpr size_t COLUMNS = 27;
    return content_table<SkillTable>([] {
        SkillTable table;
        read_lines("Assets/Data/skilltable.txt", COLUMNS, [&table](int skill, const auto& columns) {
            // A later line for the same skill replaces the earlier one. Cost and wait stay text
            // here, because their value depends on the level that is asked for. Columns count from
            // 0.
            table.skills[skill] = {
                .sp = std::string(columns[8]),
                .cd = std::string(columns[11]),
                .flag = words(columns[14], ','),
                .portata = read_number<int>(columns[25]).value_or(0),
            };
        });
        return table;
    });
}

SkillAttributes::Row attributes_of(int skill) {
    constexpr size_t COLUMNS = 3;
    const auto& all = content_table<SkillAttributes>([] {
        SkillAttributes table;
        read_lines("Assets/Data/skill_attributi.txt", COLUMNS, [&table](int number, const auto& columns) {
            SkillAttributes::Row& row = table.skills[number] = {.attributes = words(columns[1], '|'), .weapons = {}};
            for (const std::string& word : words(columns[2], '|')) {
                const auto* weapon = std::ranges::find(ARMI, word, &std::pair<std::string_view, int>::first);
                // Words that ARMI lacks are skipped. If none is left, a skill with
                // WEAPON_LIMITATION fits no weapon at all.
                if (weapon != std::end(ARMI)) row.weapons.push_back(weapon->second);
            }
        });
        return table;
    });
    return value_in(all.skills, skill);
}

// ---- Formulas ----

double result(const std::string& formula, int skill, int level) {
    // This has to come before potenza(), which would take -1 for a level out of range and give 0.
    if (level == SkillDatabase::OWN_LEVEL) level = SkillDatabase::own_level(skill);
    // The formula sees the power and not the level: at level 20, k is 0.5, so "30+40*k" would give
    // 50. A formula that yields no value counts as 0.
    return evaluate(formula, "k", SkillDatabase::potenza(level)).value_or(0);
}

// Cuts the fraction off towards zero, 7.9 to 7. Clamping goes first because converting a double
// beyond the range of int is undefined.
int whole(double number) {
    constexpr double MOST = std::numeric_limits<int>::max();
    return int(std::clamp(number, -MOST, MOST));
}

// A type of its own, since the root's notes are asked for by type; a bare map of ints could be
// mistaken for somebody else's.
struct OwnLevels {
    std::map<int, int> by_skill;
};

}  // namespace

namespace SkillDatabase {

// Hands out a copy, so the translated texts never reach the built-in rows. An unknown number gives
// the defaults of SkillDataRow, among them no prerequisite.
SkillDataRow get_skill(int skill) {
    const SkillDataRow* known = find_in(SKILL_DATA, skill);
    if (!known) return {};
    SkillDataRow row = *known;
    const std::string name = LocaleClient::nome_abilita(skill);
    // The comma keeps both assignments under the condition, so name and description change
    // language together. Without a translated name both stay as built in.
    if (!name.empty()) row.name = name, row.description = LocaleClient::descrizione_abilita(skill);
    return row;
}

// ---- At a level ----

double get_cooldown(int skill, int level) {
    const SkillTableRow* row = find_in(table().skills, skill);
    // A row in the content's table wins even when its formula gives nothing: the wait is then 0
    // and not the built-in one. Negative results become 0 too. The built-in wait is the same at
    // every level.
    return row ? std::max(0, whole(result(row->cd, skill, level))) : get_skill(skill).cooldown;
}

int get_mana_cost(int skill, int level) {
    const SkillTableRow* row = find_in(table().skills, skill);
    // As with the wait, the level matters only where the content's table has a row; the built-in
    // cost is one number for all levels.
    return row ? whole(result(row->sp, skill, level)) : get_skill(skill).mana_cost;
}

// Levels run from 0 to 41, and 40 and 41 both give 1.25. Beyond the end the power is 0 and not the
// highest, so a caller with level 42 gets nothing.
double potenza(int level) { return level >= 0 && level < std::ssize(POTENZA) ? POTENZA[level] / 100.0 : 0; }

// ---- What the content says of it ----

SkillTableRow riga_tabella(int skill) { return value_in(table().skills, skill); }

int portata(int skill) {
    constexpr int MELEE_SKILL_TARGET_RANGE = 170;
    const bool by_hand = ha_attributo(skill, "MELEE_ATTACK") || ha_attributo(skill, "CHARGE_ATTACK");
    // Skills that strike by hand have one fixed reach, whatever the table's column says. Which
    // skills those are is told by the other file, the one with the attributes.
    return by_hand ? MELEE_SKILL_TARGET_RANGE : riga_tabella(skill).portata;
}

bool ha_flag(int skill, std::string_view flag) { return std::ranges::count(riga_tabella(skill).flag, flag) > 0; }

bool ha_attributo(int skill, std::string_view attribute) {
    return std::ranges::count(attributes_of(skill).attributes, attribute) > 0;
}

bool arma_adatta(int skill, int weapon) {
    // The list of weapons counts only together with the attribute WEAPON_LIMITATION. Without it
    // each weapon fits, and so does -1, bare hands.
    return !ha_attributo(skill, "WEAPON_LIMITATION") || std::ranges::count(attributes_of(skill).weapons, weapon) > 0;
}

// ---- The player's character ----

std::map<int, int>& livelli_pg() { return tree().root().notes.get_or_add<OwnLevels>().by_skill; }

// Reads the same map that livelli_pg() hands out for writing, so a change there shows in the next
// cost or wait.
int own_level(int skill) { return value_in(livelli_pg(), skill); }

bool check_prerequisite(int skill) {
    const SkillDataRow row = get_skill(skill);
    // Skill 3 asks for skill 2 at level 5, so with skill 2 at 4 this is false. Only the direct
    // predecessor is looked at, not what that one needs in turn.
    return row.prerequisite == 0 || own_level(row.prerequisite) >= row.prereq_level;
}

}  // namespace SkillDatabase
