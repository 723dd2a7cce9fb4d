// What the start tells of the installation.
#include "src/Reports/health_check.h"

#include "engine/files/resources.h"
#include "src/Network/opcodes.h"
#include "src/Services/locale.h"
#include "src/Services/logger.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/user_data_test.h"

namespace {

using HealthCheckTest = UserDataTest;

TEST_F(HealthCheckTest, TellsWhatIsMissing) {
    // Only the beginning is compared, and the check runs anew each time, so it sees what was added
    // in between.
    const auto summary_begins = [](const std::string& text) {
        EXPECT_TRUE(HealthCheck::run().summary.starts_with(text)) << HealthCheck::run().summary;
    };
    resources.open();  // for the shaders
    the_tree.add_services<Logger, Locale, Opcodes>();
    summary_begins("HEALTH: shaders 6/6 (rt 6), assets 0/5, autoloads 3/10, ");
    // The five assets are there only as long as this object lives.
    const PracticeContent content;
    summary_begins("HEALTH: shaders 6/6 (rt 6), assets 5/5, autoloads 3/10, ");

    const HealthReport report = HealthCheck::run();
    EXPECT_FALSE(report.ok());
    // Shaders and assets are complete by now, so the seven errors are the services not added: 10 -
    // 3.
    EXPECT_EQ(report.errors.size(), 7u);
    EXPECT_EQ(report.warnings, std::vector<std::string>());
    EXPECT_EQ(report.errors[0], "Autoload non configurato: AssetRegistry");
    HealthCheck::log_report(report);
    EXPECT_TRUE(logged("ERROR: [HealthCheck] Autoload non configurato: AssetRegistry"));
    // Trying whether the folder can be written to must leave nothing behind.
    EXPECT_FALSE(user_data.exists("healthcheck_write_test.tmp"));
}

}  // namespace
