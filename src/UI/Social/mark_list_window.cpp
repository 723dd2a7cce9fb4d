/*
 * Lists the picture files in the upload folders and emits the path of the one the player picks.
 * open() sets the kind of picture, fills the list and shows the window; the refresh button fills
 * it again for the same kind. choose() takes the path from the list as it stands, closes the
 * window and emits `chosen` with kind and path. The file itself isn't opened here.
 */
#include "src/UI/Social/mark_list_window.h"

#include <algorithm>
#include <filesystem>

#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/lower_case.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;
namespace fs = std::filesystem;

namespace {

// The folder in the user's data comes first; other than on mobile systems, the one beside the
// program is searched too.
std::vector<std::string> upload_folders() {
    std::vector<std::string> folders = {user_data.absolute("upload")};
    if (!platform.mobile) folders.push_back(fs::path(platform.program_folder) / "upload");
    return folders;
}

// A .jpg does for either kind, .bmp and .tga only for `stemma`. The ending is put in lower case
// first, so "LUPI.JPG" fits as well.
bool fits(const fs::path& file, GuildPicture tipo) {
    const std::string ending = lower_case(file.extension().string());
    return ending == ".jpg" || (tipo == GuildPicture::stemma && (ending == ".bmp" || ending == ".tga"));
}

}  // namespace

MarkListWindow::MarkListWindow() : DraggableWindow({.name = "MarkListWindow", .visible = false}) {
    const auto option = [this](const char* name, const std::string& text, void (MarkListWindow::*pressed)()) {
        return button{.name = name, .share = 1, .text = text, .pressed = {this, pressed}};
    };
    add(_board = board{.title = " ", .close = {this, &MarkListWindow::hide_window}}(column{.gap = 8}(
            scroll{.min_size = {260, 180}}(_files = item_list{.name = "markListBox"}),
            row{.gap = 6}(
                option("AcceptButton", interfaccia("OK"), &MarkListWindow::choose),
                option("CancelButton", interfaccia("CANCEL"), &MarkListWindow::hide_window),
                option("RefreshButton", interfaccia("MARKLIST_REFRESH"), &MarkListWindow::fill_list)
            )
        )));
}

void MarkListWindow::open(GuildPicture tipo, const std::string& title) {
    // Before fill_list(), which chooses the files by it.
    _tipo = tipo;
    _board->title = title;
    fill_list();
    centre_on_screen(*this);
    show_window();
    // After show_window(), so that the message appears over an open window; the player can then
    // add a file and refresh.
    if (_files->items->empty()) tell(*this, testo("GUILDMARK_UPLOADER_ERROR_PATH"));
}

void MarkListWindow::fill_list() {
    std::vector<ListItem> items;
    for (const std::string& folder : upload_folders()) {
        // With an error code, a folder that is missing or can't be opened yields no files instead
        // of throwing, and the other is still read.
        std::error_code cant_be_read;
        for (const auto& file : fs::directory_iterator(folder, cant_be_read))
            if (fits(file.path(), _tipo)) items.push_back({.text = file.path().filename(), .value = file.path()});
    }
    // Stable, so that two files of the same name keep the order of their folders. The list shows
    // only the names; `value` keeps the full path that tells them apart.
    std::ranges::stable_sort(items, {}, &ListItem::text);
    _files->items = items;
}

void MarkListWindow::choose() {
    const std::vector<int> selected = _files->selected();
    if (selected.empty()) return void(tell(*this, testo("GUILDMARK_UPLOADER_ERROR_SELECT")));
    // The index belongs to the items now in the list, since fill_list() replaces them all at once.
    const std::string path = _files->items->at(selected[0]).value;
    hide_window();
    chosen.emit(_tipo, path);
}
