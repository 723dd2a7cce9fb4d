// A window, tested as the player uses it: by the texts that he reads.
//
//     using MailboxTest = WindowTest<MailboxUI>;
//
//     hear(window.mail_delete, "delete %d");
//     press("Elimina");
//     EXPECT_EQ(heard(), Texts({"delete 1"}));
//     EXPECT_TRUE(shows("Nessun messaggio"));
#pragma once

#include "tests/kit/find_button.h"
#include "tests/kit/game_test.h"

using Texts = std::vector<std::string>;

template <class Window> class WindowTest : public GameTest {
protected:
    WindowTest() {
        if constexpr (requires { window.show_window(); }) window.show_window();
        frame();
    }

    // Writes down what a signal tells, in these words.
    template <class... Values> void hear(Signal<void(Values...)>& signal, const std::string& words) {
        signal.connect(&window, [=, this](Values... values) { _heard.push_back(fill_text(words, values...)); });
    }
    Texts heard() { return std::exchange(_heard, {}); }  // since the last call

    bool shows(const std::string& text) { return shows_text(window, text) || find_button(window, text); }
    void press(const std::string& text) {
        Button* button = find_button(window, text);
        ASSERT_TRUE(button) << "there is no button " << text;
        button->press();
        frame();
    }
    void write(const std::string& placeholder, const std::string& text) {
        for (LineEdit* field : window.template descendants<LineEdit>())
            if (field->placeholder == placeholder) field->text = text;
    }

    Window& window = root.add<Layer>(1).template add<Window>();

private:
    Texts _heard;
};
