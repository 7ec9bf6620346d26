/*
 * Asks the machine for its name, language and memory, and the data folder for the player's id,
 * when Device::Get is first called. The answers stay in the public fields of one object that is
 * never destroyed. OpenWebAddress checks an address and hands it to the function in open, which
 * starts out as OpenInBrowser.
 */
#include "engine/system/device.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <random>
#include <thread>

#include "engine/system/files.h"
#include "engine/system/log.h"

namespace engine {

namespace {

std::string MachineName() {
  // gethostname need not end a name it cuts short, so the last byte is held back and stays zero.
  char name[256] = "";
  ::gethostname(name, sizeof name - 1);
  return *name ? name : "unknown";
}

std::string KeptUniqueId() {
  const std::string path = Files::DataFolder() + "/device-id";
  std::string id = Files::Read(path).value_or("");
  // A missing file or one of another length gets a new id. Each digit takes 4 random bits, so 32
  // of them carry 128.
  if (id.size() == 32) return id;
  std::random_device random;
  id.clear();
  while (id.size() < 32) id += "0123456789abcdef"[random() & 15];
  Files::WriteSafely(path, id, Files::Access::ownerOnly);
  return id;
}

// From a locale such as "zh_TW.UTF-8".
std::string LanguageName(std::string_view locale) {
  static const std::pair<std::string_view, const char*> names[] = {
      {"C", "English"},     {"POSIX", "English"}, {"en", "English"},    {"zh", "Chinese"},
      {"af", "Afrikaans"},  {"ar", "Arabic"},     {"be", "Belarusian"}, {"bg", "Bulgarian"},
      {"ca", "Catalan"},    {"cs", "Czech"},      {"da", "Danish"},     {"de", "German"},
      {"el", "Greek"},      {"es", "Spanish"},    {"et", "Estonian"},   {"eu", "Basque"},
      {"fi", "Finnish"},    {"fr", "French"},     {"he", "Hebrew"},     {"hu", "Hungarian"},
      {"id", "Indonesian"}, {"is", "Icelandic"},  {"it", "Italian"},    {"ja", "Japanese"},
      {"ko", "Korean"},     {"lt", "Lithuanian"}, {"lv", "Latvian"},    {"nb", "Norwegian"},
      {"nn", "Norwegian"},  {"no", "Norwegian"},  {"nl", "Dutch"},      {"pl", "Polish"},
      {"pt", "Portuguese"}, {"ro", "Romanian"},   {"ru", "Russian"},    {"sk", "Slovak"},
      {"sl", "Slovenian"},  {"sv", "Swedish"},    {"th", "Thai"},       {"tr", "Turkish"},
      {"uk", "Ukrainian"},  {"vi", "Vietnamese"}};
  // Must come before the table, where the bare code "zh" would make these plain Chinese.
  for (const char* traditional : {"zh_TW", "zh_HK", "zh_MO", "zh_Hant"}) {
    if (locale.starts_with(traditional)) return "ChineseTraditional";
  }
  // "fr_CA.UTF-8" becomes "fr"; a locale without any of these signs is kept whole.
  const std::string_view code = locale.substr(0, locale.find_first_of("_.@"));
  for (const auto& [known, name] : names) {
    if (code == known) return name;
  }
  return "Unknown";
}

std::string SystemLanguage() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* locale = std::getenv(variable);
    if (locale && *locale) return LanguageName(locale);
  }
  return "English";
}

bool OpenInBrowser(const std::string& address) {
  // posix_spawnp wants writable strings, hence the copies. The address goes over as one argument
  // and no shell reads it.
  std::string program = "xdg-open", argument = address;
  char* arguments[] = {program.data(), argument.data(), nullptr};
  pid_t child = 0;
  const int error = ::posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ);
  if (error != 0) {
    Log::Error("Can't open " + address + ": " + std::strerror(error) +
               "; install xdg-utils and a web browser");
    return false;
  }
  // Someone must wait for the child or it stays behind as a zombie; a thread does so without
  // holding up the caller. True therefore means that the program started, not that a page is
  // shown.
  std::thread([child] { ::waitpid(child, nullptr, 0); }).detach();
  return true;
}

}  // namespace

Device& Device::Get() {
  static Device& device = *new Device;
  return device;
}

Device::Device()
    : name(MachineName()),
      uniqueId(KeptUniqueId()),
      language(SystemLanguage()),
      memoryMegabytes(int(int64_t(::sysconf(_SC_PHYS_PAGES)) * ::sysconf(_SC_PAGESIZE) / (1024 * 1024))),
#ifdef __ANDROID__
      platform(Platform::android),
#endif
      open(OpenInBrowser),
      exit([](int status) { std::exit(status); }) {
}

bool Device::OpenWebAddress(const std::string& address) {
  // Without a colon the scheme is the whole address, which the comparison of sizes then refuses,
  // even for a bare "http".
  const std::string_view scheme = std::string_view(address).substr(0, address.find(':'));
  const bool allowed =
      scheme.size() < address.size() && (scheme == "http" || scheme == "https" || scheme == "market");
  // The cast keeps UTF-8 bytes above 127 from counting as negative; spaces and control characters
  // are refused.
  const bool plain =
      std::all_of(address.begin(), address.end(), [](char c) { return uint8_t(c) > ' ' && c != 127; });
  if (allowed && plain) return open(address);
  Log::Warning("Refused to open '" + address + "': only web and market addresses are opened");
  return false;
}

}  // namespace engine
