// The pages of the guild's window. Each shows what `gc.guild` knows, and tells what the player wants of it.
//
// What his grade doesn't allow, he sees before he tries: it can't be pressed, and a line says why.
#pragma once

#include <array>

#include "engine/ui/controls.h"
#include "src/Player/player_guild.h"

class GuildPage : public Column {
public:
    using Column::Column;
    virtual void show(const PlayerGuild& guild) = 0;
    virtual std::string descrivi() const = 0;  // what one reads on it, for the log
};

class GuildInfoPage : public GuildPage {
public:
    GuildInfoPage();
    void show(const PlayerGuild& guild) override;
    std::string descrivi() const override;

    Signal<> offer_pressed, requests_pressed;
    Signal<> war_pressed, mark_pressed, symbol_pressed;
    void aggiorna_marchio(const Picture& mark);

private:
    std::array<Ref<Label>, 8> _values;
    std::array<Ref<Label>, 6> _enemies;
    Ref<Button> _declare_war, _offer, _new_mark, _new_symbol;
    Ref<PictureBox> _mark;
};

class GuildBoardPage : public GuildPage {
public:
    GuildBoardPage();
    void show(const PlayerGuild& guild) override;
    std::string descrivi() const override;
    void invia_commento();  // what he has written

    Ref<LineEdit> commento;
    Signal<void(const std::string& text)> posted;
    Signal<void(u32 id)> deleted;
    Signal<> refresh_pressed;

private:
    std::unique_ptr<Row> line(const GuildCommentRecord& post, bool his_to_delete);
    void check();

    bool _may_give_notices = false;
    Ref<Column> _posts;
    Ref<Label> _note;
    Ref<Button> _post;
};

class GuildMembersPage : public GuildPage {
public:
    GuildMembersPage();
    void show(const PlayerGuild& guild) override;
    std::string descrivi() const override;

    Signal<void(u32 pid, int grade)> grade_chosen;
    Signal<void(u32 pid, bool general)> general_chosen;

private:
    // However many members there are, so many lines show them in turn.
    static constexpr int LINES = 13;
    struct Line {
        u32 pid = 0;  // of the one whom it shows
        Ref<Label> name, job, level, share;
        Ref<DropDown> grade;
        Ref<Button> general;
    };
    void show_lines();
    void show_line(Line& line, const GuildMemberRecord* member, u64 all_offers);
    const GuildMemberRecord* member_in(int line) const;  // null: it is empty
    void scroll_by(float members) { _bar->move_to(_bar->value + members); }
    bool pointer_input(const PointerEvent& event) override;
    bool takes_drag(Vec2 way) override;

    const PlayerGuild* _guild = nullptr;
    std::array<Line, LINES> _lines;
    std::vector<MenuEntry> _grades;
    Ref<ScrollBar> _bar;
    Ref<Label> _note;
    float _dragged = 0;  // since the last member went by
};

class GuildSkillsPage : public GuildPage {
public:
    GuildSkillsPage();
    void show(const PlayerGuild& guild) override;
    std::string descrivi() const override;

    Signal<void(int skill)> used, raised;
    Signal<> refill_pressed;

private:
    static constexpr int FIRST = 152, COUNT = 6;
    struct Skill {
        Ref<Button> icon, raise;
        Ref<Label> level;
    };
    std::unique_ptr<Column> cell(int number);

    std::array<Skill, COUNT> _skills;
    Ref<Label> _points, _power, _note;
    Ref<ProgressBar> _gauge;
    Ref<Button> _refill;
};

class GuildGradesPage : public GuildPage {
public:
    GuildGradesPage();
    void show(const PlayerGuild& guild) override;
    std::string descrivi() const override;
    void cambia_permesso_grado(int grado, int permesso);  // the other way round

    Signal<void(int grade)> name_pressed;
    Signal<void(int grade, int auth_flag)> rights_chosen;

private:
    static constexpr int GRADES = 15, RIGHTS = 4;
    struct Line {
        Ref<Button> name;
        std::array<Ref<Button>, RIGHTS> rights;
        int told = 0, wanted = 0;  // rights: of the server, and with what he has asked for since
        double wished_at = -60;    // on the game's clock
    };
    void show_rights(const Line& line);

    std::array<Line, GRADES> _lines;
    Ref<Label> _note;
};
