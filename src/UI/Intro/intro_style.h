// The look of every screen before the game: its colours, and controls made of its pictures.
//
//     add(IntroStyle::sfondo("login_bg.jpg"));
//     add(panel{.place = centred, .style = IntroStyle::stile_pannello("ambra/panel_login.png")}(column{.gap = 8}(
//         IntroStyle::titolo({.text = translated("INTRO_LOGIN_TITLE")}),
//         _name = IntroStyle::campo({.most_characters = 19}, "ambra/icon_user_14.png"),
//         IntroStyle::bottone("connetti", {.text = translated("INTRO_CONNECT"), .pressed = {this, &LoginUI::_enter}})
//     )));
//
// What the screens say about classes and kingdoms stands in intro_tables.h.
#pragma once

#include <memory>
#include <string>

#include "engine/ui/controls.h"

namespace IntroStyle {

inline const std::string BASE = "Assets/Textures/UI/intro/";  // all pictures are named from here on
inline constexpr float TOCCO = 56;                            // as high as a finger needs it

inline constexpr Color C_GOLD = {0xf7 / 255.0f, 0xdd / 255.0f, 0x98 / 255.0f};
inline constexpr Color C_GOLD_DIM = {0xb2 / 255.0f, 0x91 / 255.0f, 0x4e / 255.0f};
inline constexpr Color C_TEXT = {0xe4 / 255.0f, 0xdc / 255.0f, 0xce / 255.0f};
inline constexpr Color C_TEXT_DIM = {0x96 / 255.0f, 0x8e / 255.0f, 0x82 / 255.0f};
inline constexpr Color C_HINT = {0x80 / 255.0f, 0x76 / 255.0f, 0x66 / 255.0f};
inline constexpr Color C_INK = {0x2e / 255.0f, 0x1e / 255.0f, 0x08 / 255.0f};  // on gold
inline constexpr Color C_RED = {0xe0 / 255.0f, 0x8a / 255.0f, 0x7e / 255.0f};
inline constexpr Color C_GREEN = {0xa8 / 255.0f, 0xd8 / 255.0f, 0x8a / 255.0f};

Picture tex(const std::string& name);  // nothing for an empty name

// ---- Boxes ----
BoxStyle stile_9(const std::string& name, Sides kept, Sides padding = {12, 6});
BoxStyle stile_pannello(const std::string& name = "ambra/panel_sel_left.png");
BoxStyle stile_inset(const std::string& name = "ambra/inset_292x232.png");  // a well in a board

// ---- Texts: with a dark rim, so that they can be read on any picture ----
label etichetta(label options);
label titolo(label options);

// ---- What one can press or fill in ----
// Kinds: "connetti", "entra", "crea" and "conferma" in gold; "esci", "termina", "cambia", "indietro", "prec" and "succ"
// in dark wood; "cancella" in red.
button bottone(std::string_view kind, button options);
button scelta(button options);  // golden while it is down
button spunta(button options);  // a check box for fingers
// "create/prev_btn" stands for three pictures: _01, under the pointer _02, pressed _03.
button bottone_immagine(const std::string& base, button options);
std::unique_ptr<LineEdit> campo(line_edit options, const std::string& icon = "");

// ---- Dialogs: a board over the darkened screen, of which nothing else can be used ----
panel buio(float opacity = 0.55f);
panel tavola(panel options = {.place = centred, .min_size = {460, 0}});
button risposta(std::string_view kind, std::string text, Signal<> pressed);

// ---- Pictures ----
picture_box sfondo(const std::string& name);  // over the whole screen
enum class Edge { top, bottom };
panel velo(Edge from, float part_of_height, float opacity);         // darkens the screen towards that edge
picture_box riga();                                                 // a line across a board
std::unique_ptr<PictureBox> medaglione(int race, float side = 62);  // the face is its child "Faccia"
std::unique_ptr<Panel> barra_stat(double value, double most, Color color);

// ---- The screen ----
inline Place exactly(Rect rect) { return {.offset = rect.position, .end_offset = rect.end()}; }
float altezza_tastiera();  // of the on-screen keyboard, in units of the interface; 0: it is hidden

}  // namespace IntroStyle
