/*
 * Says an item's link in chat, gives it six seconds to arrive in the chat log, then logs how it
 * stands there and which tooltips open when it is pressed. say() sends and returns at once, while
 * read() waits and reports.
 */
#include "src/LiveTest/chat_link.h"

#include "engine/core/tree.h"
#include "src/Chat/locale_client.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"

bool ChatLink::say() {
    const int vnum = Json(live_test_option("--live-test-link=").value_or("")).as(0);
    if (vnum <= 0) return false;
    // The number is written in hexadecimal: item 19 becomes "item:13:0:1" and so on.
    const std::string link = fill_text("item:%x:0:1:0:0:0:0:0:0:0:1:200", vnum);
    gc.network_manager.send_chat(fill_text("|cffffc700|H%s|h[%s]|h|r", link, LocaleClient::nome_oggetto(vnum)));
    log("chat inviata con link %s", link);
    // Not awaited, so it goes on by itself after say() has returned.
    read(link);
    return true;
}

Task ChatLink::read(std::string link) {
    co_await pause(6);
    if (!gc.game_hud) co_return;
    RichText& chat = *gc.game_hud->chat->chat_log;
    std::string found = "NON TROVATO";
    for (const TextRun& run : *chat.runs)
        if (run.link == link) found = fill_text("[url=%s]%s[/url]", link, run.text);
    log("LINK chat bbcode: %s", found);
    const std::vector<std::string> lines = pieces(chat.plain(), '\n');
    log("LINK testo a schermo: %s", lines.empty() ? "" : lines.back());

    // Raises the signal directly, so the link need not be in view to be pressed.
    chat.link_pressed.emit(link);
    co_await next_frame();
    const auto* tooltips = service<TooltipManager>();
    std::vector<std::string> texts;
    bool shown = false;
    for (const RichText* text : tooltips ? tooltips->descendants<RichText>() : std::vector<RichText*>()) {
        texts.push_back(text->plain());
        shown |= is_shown(text);
    }
    log("LINK tocco -> tooltip visibile=%s righe=%s", shown, Json(texts).to_text());
}
