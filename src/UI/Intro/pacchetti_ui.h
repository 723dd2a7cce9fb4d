// The first screen of a client that keeps its content up to date: asks the package server what is new, shows what
// there is to download and how it goes on, and tells by `completato` that the game may begin.
//
//     auto& updates = gc.ui_container.add<PacchettiUI>(packages, false);
//     co_await updates.completato;
#pragma once

#include <string>
#include <vector>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/Updates/pacchetti.h"

class PacchettiUI : public Control, public EveryFrame {
public:
    PacchettiUI(Pacchetti& packages, bool without_questions);

    bool automatico;  // downloads without waiting for a press
    Signal<> completato;
    bool contenuto_nuovo = false;  // has come, and takes the place of what the game may already have read

private:
    enum Mode { data, code, app };
    using Action = void (PacchettiUI::*)();

    void build();
    void entered() override;

    // ---- What is new ----
    void check() { ask_server(); }
    Task ask_server();
    void go_on_offline();
    void check_manifest();
    void check_data();
    void offer_app(const PackageEntry& entry);
    void list_entries(Mode mode, std::vector<PackageEntry> entries);

    // ---- Downloading it ----
    void download();
    void update(double delta) override;
    void show_speed(i64 done);
    void finish();
    void fail(const DownloadProgress& progress);
    void install_app();

    void say(const std::string& text);
    void complain(const std::string& text);
    void offer(const std::string& key, Action action);  // by the main button
    void press_main();
    void complete_in(double seconds);
    i64 total() const;
    i64 missing(const std::vector<PackageEntry>& entries) const;  // bytes that have yet to come
    std::string space_line() const;

    Pacchetti& _packages;
    Json _manifest;
    Mode _mode = data;
    std::vector<PackageEntry> _entries;
    bool _downloading = false;
    Action _action = nullptr;

    i64 _sampled_at = 0;  // in milliseconds; 0: not yet
    i64 _sampled_bytes = 0;
    double _speed = 0;  // bytes a second

    Ref<Label> _title, _info, _speed_line, _status;
    Ref<Scroll> _list;
    Ref<Grid> _rows;
    std::vector<Ref<ProgressBar>> _bars;
    Ref<ProgressBar> _total;
    Ref<Button> _main, _page;
};
