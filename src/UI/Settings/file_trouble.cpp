/*
 * Chooses between two translated messages according to the trouble that the settings report, and
 * hides itself when there is none.
 */
#include "src/UI/Settings/file_trouble.h"

#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"

FileTrouble::FileTrouble() : Label({.visible = false, .color = Kalvo2Ui::RED, .align = Align::centre, .wrap = true}) {}

void FileTrouble::show_that_of(const Settings& settings) {
    const Settings::Trouble trouble = settings.trouble();
    visible = trouble != Settings::Trouble::none;
    // Without trouble the text is set all the same, to the one about damage; it is visible that
    // decides whether anyone sees it.
    text = translated(trouble == Settings::Trouble::cant_be_saved ? "SET_NOT_SAVED" : "SET_WERE_DAMAGED");
}
