/*
 * Puts a rim and a font scale on the texts now in the tree, and stores both settings in a file.
 * The setters limit the value, keep it in `current`, apply it and save. Loading only returns what
 * was stored: it changes neither `current` nor any text until the caller passes the values to the
 * setters.
 */
#include "src/UI/Kit/text_readability.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/files/settings.h"
#include "engine/files/user_data.h"
#include "engine/ui/texts.h"

namespace {

constexpr const char* CONFIG_PATH = "accessibility.cfg";

TextReadability::Config current;

struct BaseFontSize {  // of a label, before anybody scaled it
    float size;
};

// Writes both values from `current`, whichever of them was set.
void save() {
    Settings settings(CONFIG_PATH);
    settings.set("text", "outline_size", current.outline_size);
    settings.set("text", "font_scale", current.font_scale);
    settings.save();
}

}  // namespace

std::optional<TextReadability::Config> TextReadability::load_config() {
    if (!user_data.exists(CONFIG_PATH)) return std::nullopt;
    const Settings settings(CONFIG_PATH);
    return Config{
        .outline_size = settings.get("text", "outline_size", Config().outline_size),
        .font_scale = settings.get("text", "font_scale", Config().font_scale),
    };
}

void TextReadability::set_outline_size(int size) {
    current.outline_size = std::clamp(size, 0, 8);
    const float outline = float(current.outline_size);
    for (Label* text : tree().root().descendants<Label>()) {
        text->outline = outline;
        text->outline_color = Color(0, 0, 0, 0.9f);
    }
    // Rich texts get only the width; their outline colour is left as it is.
    for (RichText* text : tree().root().descendants<RichText>()) text->outline = outline;
    save();
}

void TextReadability::set_font_scale(double scale) {
    current.font_scale = std::clamp(scale, 0.5, 2.5);
    for (Label* text : tree().root().descendants<Label>()) {
        // The size before the first scaling is noted on the label, and later scales start from it.
        // So 12 becomes 18 at 1.5 and 12 again at 1, instead of growing with each call. Fractions
        // are cut off: 13 at 1.5 gives 19.
        const auto* known = text->notes.get<BaseFontSize>();
        const float base = known ? known->size : text->notes.set(BaseFontSize{text->font_size}).size;
        text->font_size = float(int(base * current.font_scale));
    }
    save();
}

int TextReadability::get_outline_size() { return current.outline_size; }
double TextReadability::get_font_scale() { return current.font_scale; }
