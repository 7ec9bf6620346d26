/*
 * Checks the engine's services below the scene: files, preferences, resources, device, random
 * numbers, MD5 and the clock. The tests on System work in the data folder and look at the files
 * themselves as well as at the answers. Some of the state is shared by the whole process, such as
 * the data folder, the clock and TZ, so tests that change it put it back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "engine/system/clock.h"
#include "engine/system/device.h"
#include "engine/system/files.h"
#include "engine/system/md5.h"
#include "engine/system/preferences.h"
#include "engine/system/random.h"
#include "engine/system/resources.h"
#include "tests/support/log_watch.h"

namespace engine {
namespace {

// An empty data folder of the test's own.
class System : public testing::Test {
 protected:
  // A copy, because the preferences test points the data folder elsewhere and has to find its way
  // back.
  const std::string folder = Files::DataFolder();
};

TEST_F(System, FilesAreWrittenWholeAndTellFailure) {
  VelGame::ExpectError("Can't make the folder");
  const std::string path = folder + "/tables/龙/info";
  EXPECT_FALSE(Files::Read(path));
  // The folders above the file don't exist yet; writing makes them.
  EXPECT_TRUE(Files::WriteSafely(path, "old"));
  EXPECT_TRUE(Files::WriteSafely(path, std::string_view("a\0b", 3), Files::Access::ownerOnly));
  EXPECT_EQ(Files::Read(path), std::string("a\0b", 3));
  EXPECT_EQ(Files::List(folder + "/tables/龙"), std::vector<std::string>{"info"})
      << "nothing is left beside it";
  struct stat facts;
  ASSERT_EQ(stat(path.c_str(), &facts), 0);
  // Group and others get no rights, though the file was first written without ownerOnly.
  EXPECT_EQ(facts.st_mode & 0777, 0600u);
  EXPECT_TRUE(Files::Append(path, "c"));
  EXPECT_EQ(Files::Read(path), std::string("a\0bc", 4));
  // A file stands where a folder would be needed, so this fails and logs the expected error.
  EXPECT_FALSE(Files::WriteSafely(path + "/below a file", "x"));
  EXPECT_TRUE(Files::Delete(path));
  // Deleting what is already gone counts as success.
  EXPECT_TRUE(Files::Delete(path));
  EXPECT_FALSE(Files::Exists(path));
}

TEST_F(System, PreferencesOutliveTheProgram) {
  // Tab, line break and backslash have a meaning in the file, so they must be escaped; the typed
  // backslash and n must not come back as a line break.
  Preferences::SetText("Lang", "中文\t\\n\n");
  Preferences::SetInt("Guide\tStep", -7);
  Preferences::SetFloat("Volume", 0.1f);
  Preferences::SetInt("Gone", 1);
  Preferences::Delete("Gone");

  Files::SetDataFolder(folder + "/other");  // as a new start does, this reads the file again
  EXPECT_FALSE(Preferences::Has("Lang"));
  // Added while another folder is current, so the switch back reads these lines. They are skipped
  // without harm to the good ones.
  Files::Append(folder + "/preferences", "int\tBroken\tx\nnonsense\n");
  Files::SetDataFolder(folder);
  EXPECT_EQ(Preferences::GetText("Lang"), "中文\t\\n\n");
  EXPECT_EQ(Preferences::GetInt("Guide\tStep"), -7);
  EXPECT_EQ(Preferences::GetFloat("Volume"), 0.1f);
  // The key holds a text, so asking for a number gives the fallback.
  EXPECT_EQ(Preferences::GetInt("Lang", 5), 5);
  EXPECT_FALSE(Preferences::Has("Gone"));
  EXPECT_FALSE(Preferences::Has("Broken"));

  Preferences::DeleteAll();
  EXPECT_EQ(Files::Read(folder + "/preferences"), "");
}

TEST_F(System, ResourcesStayBelowTheirRoots) {
  VelGame::ExpectError("Refused the resource name");
  Files::WriteSafely(folder + "/secret", "x");
  Files::WriteSafely(folder + "/root/Config/item.bytes", "items");
  Files::WriteSafely(folder + "/root/Lang/en.txt", "\xEF\xBB\xBFhello");
  Resources::AddRoot(folder + "/root");
  EXPECT_EQ(Resources::Bytes("Config/item.bytes"), "items");
  // The ending may be left out, but a mere beginning of the name, like "Config/it" below, finds
  // nothing.
  EXPECT_EQ(Resources::Bytes("Config/item"), "items");
  // The byte order mark at the start of the file is taken off.
  EXPECT_EQ(Resources::Text("Lang/en"), "hello");
  for (const std::string& name :
       std::vector<std::string>{"../secret", "Config/../../secret", folder + "/secret", "Config", "",
                                "Config/it", "Nowhere/at/all"}) {
    EXPECT_FALSE(Resources::Exists(name)) << name;
  }
}

TEST_F(System, DeviceKeepsItsIdAndOpensOnlyWebAddresses) {
  Device& device = Device::Get();
  EXPECT_EQ(device.uniqueId.size(), 32u);
  EXPECT_EQ(device.uniqueId, Files::Read(folder + "/device-id"));
  EXPECT_GT(device.memoryMegabytes, 100);
  std::vector<std::string> opened;
  // Takes the place of the real opening, so that the count below shows that no refused address got
  // through.
  device.open = [&](const std::string& address) { return opened.push_back(address), true; };
  for (const char* bad : {"file:///etc/passwd", "javascript:x", "--help", "https", "http://a b", ""}) {
    EXPECT_FALSE(device.OpenWebAddress(bad)) << bad;
  }
  EXPECT_TRUE(device.OpenWebAddress("https://example.org/?a=1&b=$(id)"));
  EXPECT_TRUE(device.OpenWebAddress("market://details?id=x"));
  EXPECT_EQ(opened.size(), 2u);
}

TEST(Random, CoversItsRangeAndRepeatsWithASeed) {
  Random random(7), same(7);
  std::array<int, 3> counts{};
  for (int i = 0; i < 3000; i++) {
    const int value = random.Int(-1, 2);
    ASSERT_EQ(value, same.Int(-1, 2));
    ASSERT_TRUE(value >= -1 && value < 2);
    counts[size_t(value + 1)]++;
  }
  // About 1000 each are expected; the fixed seed makes the outcome the same on every run.
  EXPECT_THAT(counts, testing::Each(testing::Gt(900)));
  EXPECT_EQ(random.Int(5, 5), 5);
  // The width of this range, 2^32 - 1, doesn't fit into an int. The upper end stays excluded.
  const int wide = random.Int(INT32_MIN, INT32_MAX);
  EXPECT_LT(wide, INT32_MAX);
  for (int i = 0; i < 1000; i++) {
    const float value = random.Float(-2, 3);
    ASSERT_TRUE(value >= -2 && value <= 3);
  }
}

TEST(Md5, KnownSums) {
  // Padding takes at least 9 bytes: 55 + 9 just fill one block of 64, while 56 need a second.
  const std::pair<std::string, const char*> cases[] = {
      {"", "D41D8CD98F00B204E9800998ECF8427E"},
      {"abc", "900150983CD24FB0D6963F7D28E17F72"},
      {std::string(55, 'a'), "EF1772B6DFF9A122358552954AD0DF65"},
      {std::string(56, 'a'), "3B0C8AC703F828B04C6C197006D17218"},
      {std::string(64, 'a'), "014842D480B571495A4A0363793F7367"},
      {std::string(1000, 'a'), "CABE45DCC9AE5B66BA86600CCA6B8BA8"}};
  for (const auto& [text, sum] : cases) EXPECT_EQ(Md5(text), sum) << text.size();
}

TEST(Clock, ReadsUtcAndLocalTime) {
  setenv("TZ", "Asia/Shanghai", 1);
  Clock::Replace([] { return 1709660709.75; });
  // The fraction is dropped, not rounded up.
  EXPECT_EQ(Clock::UnixSeconds(), 1709660709);
  EXPECT_EQ(Clock::Utc(Clock::UnixSeconds()).Text(), "2024-03-05 17:45:09");
  const DateTime local = Clock::Local(Clock::UnixSeconds());
  EXPECT_EQ(local.Text(), "2024-03-06 01:45:09");
  EXPECT_EQ(local.UnixSeconds(), 1709660709);
  // Reading takes the local wall time as if it were UTC, hence 8 hours more; UnixSeconds gives the
  // true instant.
  EXPECT_EQ(local.Reading(), 1709660709 + 8 * 3600);
  Clock::Replace(nullptr);
  unsetenv("TZ");
}

}  // namespace
}  // namespace engine
