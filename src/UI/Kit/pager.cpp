/*
 * Keeps a page label and two buttons in step with the page options.
 */
#include "src/UI/Kit/pager.h"

#include "engine/ui/containers.h"

Pager::Pager(pager options) : Live(std::move(options)) {
    add(row{.place = centred}(
        _back = button{.min_size = {28, 0}, .text = "<", .pressed = {this, &Pager::turn, -1}},
        _title = label{.min_size = {title_width, 0}, .align = Align::centre},
        _on = button{.min_size = {28, 0}, .text = ">", .pressed = {this, &Pager::turn, 1}}
    ));
    // The label and buttons are new and still blank, so they are filled in once here.
    pager_was_set(*this);
}

void pager_was_set(Control& control) {
    const auto& changed = static_cast<Pager&>(control);
    changed._title->text = changed.title(changed.page);
    changed._back->disabled = changed.page <= 0;
    changed._on->disabled = changed.page >= changed.pages - 1;
}

void Pager::turn(int way) {
    // Setting the page refreshes label and buttons through pager_was_set, before `changed` is
    // told.
    page = page + way;
    changed.emit(page);
}
