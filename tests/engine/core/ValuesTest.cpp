/*
 * Fixes the exact results of the engine's value types: dates and spans, texts and numbers,
 * encodings and digests, identifiers and random ranges. Most expectations are written out in full,
 * so a change of format or rounding shows up here. The tests stand alone except for state that
 * belongs to the whole process: the time zone the fixture sets, the clock one test replaces, and
 * the seed of Random.
 */
#include <cstdlib>
#include <ctime>
#include <gtest/gtest.h>

#include "engine/core/DateTime.h"
#include "engine/core/Encoding.h"
#include "engine/core/Errors.h"
#include "engine/core/Guid.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"

using namespace Engine;

namespace {

class DateTimeTest : public testing::Test {
protected:
    DateTimeTest() {
        // In this notation the sign is reversed: CET-1 is one hour ahead of UTC. Summer time runs
        // from the last Sunday of March to the last Sunday of October. Spelling out the rule makes
        // the results independent of the machine's zone.
        setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
        // Makes the C library take up the changed variable.
        tzset();
    }
};

TEST_F(DateTimeTest, KeepsKindsThroughItsForms) {
    DateTime utc(2026, 7, 1, 10, 30, 0, 500, DateTimeKind::Utc);
    // The 500 milliseconds are written as .5, without trailing zeros.
    EXPECT_EQ(utc.ToText(), "2026-07-01T10:30:00.5Z");
    EXPECT_EQ(utc.ToLocal().ToText(), "2026-07-01T12:30:00.5+02:00");
    for (DateTime moment : {utc, utc.ToLocal(), DateTime(2026, 12, 24, 1), DateTime::Minimum(), DateTime::Maximum()}) {
        EXPECT_EQ(DateTime::FromBinary(moment.ToBinary()), moment);
        // The kind is compared by itself, so the test holds whether or not equality looks at it.
        EXPECT_EQ(DateTime::FromBinary(moment.ToBinary()).Kind(), moment.Kind());
        EXPECT_EQ(DateTime::FromText(moment.ToText()), moment);
    }
    EXPECT_EQ(utc.ToLocal().ToUniversal(), utc);
    EXPECT_EQ(DateTime(2026, 12, 24, 10, 30).ToGeneralText(), "12/24/2026 10:30:00");
    EXPECT_EQ(DateTime::FromUnixMilliseconds(0).ToText(), "1970-01-01T00:00:00Z");
}

TEST_F(DateTimeTest, AMomentThatLiesAheadWasForEverAgo) {
    DateTime now(2040, 3, 1, 12, 0, 0, 0, DateTimeKind::Utc);
    // The clock refers to the local now, so it has to be reset before this test ends.
    DateTime::SetClock([&] { return now; });
    // The same hour-old moment as UTC, as local time and rebuilt from Unix seconds; the kind must
    // not shift its age.
    for (DateTime hourAgo : {now.AddDays(-1 / 24.0), now.ToLocal().AddDays(-1 / 24.0),
             DateTime::FromUnixSeconds(now.AddDays(-1 / 24.0).ToUnixSeconds())})
        EXPECT_NEAR(hourAgo.Age().TotalMinutes(), 60, 0.001);
    // A moment in the future gets a huge age, not a negative one.
    EXPECT_GT(now.AddDays(1).Age(), TimeSpan::FromDays(1e6));
    DateTime::SetClock({});
}

// 65 minutes are 1.0833 hours, which a double holds only nearly.
TEST_F(DateTimeTest, ALengthInFractionsIsTheOneThatWasMeant) {
    for (std::int64_t minutes = -3000; minutes <= 3000; minutes++) {
        TimeSpan meant{minutes * TimeSpan::TicksPerMinute};
        // Equality is to the tick, so cutting off the fraction instead of rounding would fail
        // wherever the double lies just below the number meant.
        ASSERT_EQ(TimeSpan::FromHours(minutes / 60.0), meant) << minutes;
        ASSERT_EQ(TimeSpan::FromDays(minutes / 1440.0), meant) << minutes;
    }
    EXPECT_EQ(TimeSpan::FromSeconds(0.043).ticks, 43 * TimeSpan::TicksPerMillisecond);
}

TEST_F(DateTimeTest, RefusesWhatIsNoDate) {
    // In turn: nothing at all, a day February lacks, an hour past the end of the day, an unknown
    // zone letter, and month and day without their zeros. FromText answers with an empty result,
    // while the constructor below throws.
    for (const char* text : {"", "2026-02-30T00:00:00Z", "2026-01-01T25:00:00Z", "2026-01-01T00:00:00X", "2026-1-1"})
        EXPECT_FALSE(DateTime::FromText(text)) << text;
    EXPECT_THROW(DateTime(2026, 13, 1), ArgumentOutOfRangeError);
}

TEST(TextTest, WritesNumbersTheSameEverywhere) {
    // The shortest text that gives the same float. Widened to a double first, it would be
    // 0.10000000149011612.
    EXPECT_EQ(Text::From(0.1f), "0.1");
    EXPECT_EQ(Text::From(1e20), "1E+20");
    EXPECT_EQ(Text::FromExactly(0.1), "0.10000000000000001");
    // Halves go away from zero, not to the even 2.
    EXPECT_EQ(Text::Fixed(2.5, 0), "3");
    // The nearest double to -1.005 lies slightly closer to zero, so this is no half and rounds to
    // -1.00.
    EXPECT_EQ(Text::Fixed(-1.005, 2), "-1.00");
    EXPECT_EQ(Text::ToFloat(" 1.5 "), 1.5f);
    EXPECT_FALSE(Text::ToInt("1.5"));
    EXPECT_FALSE(Text::ToInt(""));
}

TEST(TextTest, TurnsTextsIntoOneAnother) {
    // One unit each for the first two characters and a surrogate pair for the last.
    EXPECT_EQ(Text::ToUtf16("aé😀").size(), 4u);
    EXPECT_EQ(Text::ToUtf8(Text::ToUtf16("aé😀")), "aé😀");
    // The last byte opens a sequence of two that never ends, and becomes the replacement
    // character.
    EXPECT_EQ(Text::ToUtf8(Text::ToCodePoints("a\xC3")), "a\uFFFD");
    // Each character maps to a single one, so ß stays instead of growing into SS.
    EXPECT_EQ(Text::ToUpper("straße éж ı"), "STRAßE ÉЖ I");
    EXPECT_EQ(Text::ToLower("STRAßE ÉЖ İ"), "straße éж i");
    EXPECT_EQ(Text::Split("a,,b", ',').size(), 3u);
    // The short form doubles each digit, and a missing alpha counts as ff.
    EXPECT_EQ(Text::ToColor("#f80"), Text::ToColor("#FF8800ff"));
    EXPECT_FALSE(Text::ToColor("#ff"));
    EXPECT_FALSE(Text::ToColor("#gggggg"));
}

TEST(EncodingTest, MatchesPublishedExamples) {
    EXPECT_EQ(Encoding::ToBase64(AsBytes("foob")), "Zm9vYg==");
    Bytes bytes = Encoding::FromBase64("Zm9v\nYmE=");
    EXPECT_EQ(std::string(bytes.begin(), bytes.end()), "fooba");
    // Too little padding, a lone character, a character outside the alphabet, and data after the
    // padding.
    for (const char* text : {"Zg=", "Z", "Zm9v!", "Zg==Zg==="})
        EXPECT_THROW(Encoding::FromBase64(text), FormatError) << text;
    EXPECT_EQ(Digest::ToHexadecimal(Digest::Md5Bytes(AsBytes("abc"))), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Digest::ToHexadecimal(Digest::Sha1Bytes(AsBytes("abc"))), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Digest::ToHexadecimal(Digest::HmacSha256(AsBytes("Jefe"), AsBytes("what do ya want for nothing?"))),
        "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
}

TEST(GuidTest, ReadsBothForms) {
    Guid guid = Guid::New();
    EXPECT_EQ(Guid::FromText(guid.ToText()), guid);
    EXPECT_EQ(Guid::FromText(guid.ToPlainText()), guid);
    // Eight digits, a hyphen, four digits and another hyphen come before it, so this is the
    // version digit; 4 marks a random Guid.
    EXPECT_EQ(guid.ToText()[14], '4');
    EXPECT_FALSE(Guid::FromText("12"));
}

TEST(RandomTest, StaysInsideItsEndsAndRepeats) {
    Random::Seed(5);
    int first = Random::Range(0, 1000000);
    Random::Seed(5);
    EXPECT_EQ(Random::Range(0, 1000000), first);
    std::set<int> seen;
    for (int i = 0; i < 200; i++) seen.insert(Random::Range(-1, 2));
    // The lower end is included and the upper one isn't. The seed above makes these 200 draws the
    // same in every run.
    EXPECT_EQ(seen, (std::set{-1, 0, 1}));
    EXPECT_EQ(Random::Range(3, 3), 3);
    // The width of this range doesn't fit an int, so it can't be computed as one.
    EXPECT_NO_THROW(Random::Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

}
