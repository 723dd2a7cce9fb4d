// Passwords, codes and keys stay in the game, whatever is written down and sent.
#include <boost/algorithm/string/join.hpp>
#include <filesystem>
#include <fstream>

#include "engine/data/text_forms.h"
#include "engine/files/log_file.h"
#include "src/Client/made_windows.h"
#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/crash_reporter.h"
#include "src/Reports/log_excerpts.h"
#include "src/Reports/sessione_guardia.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "src/UI/Storage/storage_passwords.h"
#include "tests/kit/client_test.h"

namespace {

class SecretsTest : public ClientTest {
protected:
    SecretsTest() { the_tree.add_services<SessioneGuardia, CrashReporter>(); }

    void type_into(const LineEdit& field, const std::string& text) {
        click(field);
        the_tree.input.text(text);
    }

    // All that lies in the folder, and what the reports in it hold in another form.
    static std::string all_bytes() {
        // The files are searched as they are, and the logs inside the reports once more after
        // decoding, because a secret in base64 would not be found by its own letters.
        std::string bytes;
        for (const auto& entry :
             std::filesystem::recursive_directory_iterator(user_data.absolute(CrashFiles::FOLDER))) {
            if (!entry.is_regular_file()) continue;
            std::ifstream file(entry.path(), std::ios::binary);
            const std::string text(std::istreambuf_iterator<char>(file), {});
            bytes += text;
            for (const JsonEntry& log : parse_json(text).value["logs"].entries())
                bytes += as_text(from_base64(log.value.as("")).value());
        }
        return bytes;
    }

    const LogWatch log_file = log_to_file(user_data.absolute(LogExcerpts::ENGINE_LOG));
};

TEST_F(SecretsTest, AreInNoReportQueueOrTrace) {
    // Each of these comes into the game another way: a login that fails, a code sent to delete a
    // character, a storage code that is accepted, and one that is typed but never sent.
    const std::string wrong_password = "Ro5e-garden", deletion = "7654321", storage = "864209", unsent = "half-typed";
    frame();
    type_into(*gc.login_ui->descendant<LineEdit>("UsernameInput"), "guest");
    type_into(*gc.login_ui->descendant<LineEdit>("PasswordInput"), wrong_password);
    press_button("LoginButton");
    until([&] { return !gc.login_ui->is_connecting; });
    log_in("guest", "guest");
    const u32 login_key = gc.network_manager.get_login_key();
    gc.network_manager.send_character_delete(0, deletion);
    auto& storage_code = window(gc, gc.safebox_password_ui);
    storage_code.apri("Storage", "/safebox_password ");
    frame();
    type_into(*storage_code.campo, storage);
    storage_code.accetta();
    // The window is opened a second time and left open, so this text is still only in its field
    // when the errors come.
    storage_code.apri("Storage", "/safebox_password ");
    frame();
    type_into(*storage_code.campo, unsent);

    // The password built into the game and the key of this login were never typed, but must stay
    // inside as well.
    const std::vector<std::string> secrets =
        {wrong_password, deletion, storage, unsent, build_settings.storage_password, std::to_string(login_key)};
    // A key of three digits or fewer could turn up among the bytes by chance.
    ASSERT_GT(login_key, 999u);
    // Once all of them stand joined in a plain line, and once each stands in an error of its own
    // with a mark right behind it.
    const auto tell_all = [&] {
        log_line("all of them: %s", boost::join(secrets, "-"));
        for (const std::string& secret : secrets) log_error("it broke at %s!", secret);
    };
    auto* reporter = ::service<CrashReporter>();
    tell_all();
    // What players write themselves goes through the same sieve.
    reporter->segnala({.categoria = "altro", .descrizione = boost::join(secrets, "+")}, {});
    platform.sleep(0.6);  // the trace is written by another thread
    // Read while the services still run and written back once they are gone, so that the next run
    // finds the record of a run that was broken off.
    const std::string record = user_data.read_text(CrashFiles::SESSION);
    root.child<SessioneGuardia>()->free();
    reporter->free();
    log_watch.reset();

    // The next run knows none of them, and reports how this one ended.
    user_data.write(CrashFiles::SESSION, record);
    user_data.rename(LogExcerpts::ENGINE_LOG, "logs/velmo2.log");
    the_tree.add_services<SessioneGuardia, CrashReporter>();
    // Without reports in the queue the search below would prove nothing.
    ASSERT_EQ(ReportQueue::files().size(), 3u);
    const std::string bytes = all_bytes();
    // The masked line must be there, which shows that the logs were really included and decoded.
    EXPECT_NE(bytes.find("it broke at ***!"), std::string::npos);
    for (const std::string& secret : secrets) EXPECT_EQ(bytes.find(secret), std::string::npos) << secret;
}

}  // namespace
