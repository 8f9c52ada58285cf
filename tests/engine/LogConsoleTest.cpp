/*
 * Runs command lines through a LogConsole and compares the log lines that come out. The fixture
 * hooks itself into Log as listener, so Run returns what one line caused: the echo, then an answer
 * or a complaint. Handlers are plain lambdas, whose parameter types decide how the words of the
 * line are converted.
 */
#include "engine/debug/LogConsole.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace Brastel {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class LogConsoleTest : public testing::Test {
protected:
    LogConsoleTest() {
        Log::SetListener([this](LogLevel, std::string_view line) { log.emplace_back(line); });
    }
    // The listener holds a pointer to this fixture, so it must be unhooked before the fixture is
    // gone.
    ~LogConsoleTest() override { Log::SetListener(nullptr); }

    // The result is the fixture's own list, which the next call empties.
    const std::vector<std::string>& Run(std::string_view line) {
        log.clear();
        console.Run(line);
        return log;
    }

    LogConsole console;
    std::vector<std::string> log;
};

TEST_F(LogConsoleTest, PicksACommandByItsArgumentsAndPrintsWhatItAnswers) {
    int trophies = 5;
    console.Add("trophies", "Get", {}, [&] { return trophies; });
    console.Add("trophies", "Set", {"trophies"}, [&](int value) { trophies = value; });
    EXPECT_THAT(Run("trophies"), ElementsAre("> trophies", "5"));
    EXPECT_THAT(Run("  trophies   300 "), ElementsAre("> trophies 300"));
    EXPECT_EQ(trophies, 300);

    std::string given;
    console.Add(
        "say", "", {"text", "loud", "seconds"}, [&](const std::string& text, bool loud, float seconds) {
            given = text + (loud ? "!" : ".") + std::to_string(int(seconds * 10));
            return loud;
        });
    EXPECT_THAT(Run("say \"two words\" True 1.5"), ElementsAre("> say two words True 1.5", "True"));
    EXPECT_EQ(given, "two words!15");
    // A pair of quotes with nothing between them is an argument too, and a quote left open ends
    // with the line. That gives "" + "." + "20".
    Run("say \"\" false \"2");
    EXPECT_EQ(given, ".20");

    console.Remove("trophies");
    EXPECT_THAT(Run("trophies"), ElementsAre(HasSubstr("no command \"trophies\"")));
}

TEST_F(LogConsoleTest, SaysWhatIsWrongAndGoesOn) {
    bool ran = false;
    console.Add("set", "", {"value"}, [&](int) { ran = true; });
    console.Add("fail", "", {}, [] { throw ArgumentError("open a level first"); });
    EXPECT_THAT(Run("set 1x"), ElementsAre("> set 1x", HasSubstr("\"1x\" doesn't fit")));
    // A wrong number of arguments gets no echo, only the complaint.
    EXPECT_THAT(Run("set"), ElementsAre("set doesn't take 0 arguments"));
    EXPECT_THAT(Run("fail"), ElementsAre("> fail", HasSubstr("open a level first")));
    EXPECT_THAT(Run("  "), ElementsAre());
    EXPECT_FALSE(ran);
}

TEST_F(LogConsoleTest, PasswordsReachNoLog) {
    std::string password;
    console.Add("login", "", {"email", "password"}, [&](const std::string&, const std::string& value) {
        password = value;
    });
    // Only the first line fits the command. The others have a word too many and a misspelt name,
    // and mustn't give the password away either.
    for (const char* line : {"login a@b.c hunter2", "login a@b.c my hunter2", "logn a@b.c hunter2"}) {
        EXPECT_THAT(Run(line), ElementsAre(Not(HasSubstr("hunter2"))));
    }
    EXPECT_EQ(password, "hunter2");
}

}
