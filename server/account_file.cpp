#include "server/account_file.h"

#include <fcntl.h>
#include <google/protobuf/text_format.h>
#include <md5.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <iostream>
#include <optional>
#include <system_error>
#include <utility>

namespace server {

namespace fs = std::filesystem;

namespace {

// An open file or folder. Whatever fails throws.
class Descriptor {
 public:
  Descriptor(const fs::path& path, int flags) : path_(path) {
    number_ = Checked(open(path.c_str(), flags | O_CLOEXEC, 0666));
  }
  ~Descriptor() {
    if (number_ >= 0) close(number_);
  }
  Descriptor(const Descriptor&) = delete;

  std::string ReadAll() {
    std::string bytes;
    char buffer[16 << 10];
    while (const ssize_t count = Checked(read(number_, buffer, sizeof buffer)))
      bytes.append(buffer, size_t(count));
    return bytes;
  }
  Descriptor& Write(std::string_view bytes) {
    while (!bytes.empty()) bytes.remove_prefix(size_t(Checked(write(number_, bytes.data(), bytes.size()))));
    return *this;
  }
  void Sync() { Checked(fsync(number_)); }
  // The descriptor, which holds the lock until it is closed.
  int Lock() && {
    Checked(flock(number_, LOCK_EX | LOCK_NB));
    return std::exchange(number_, -1);
  }

 private:
  template <class Result>
  Result Checked(Result result) const {
    if (result < 0) throw std::system_error(errno, std::generic_category(), path_.string());
    return result;
  }

  fs::path path_;
  int number_ = -1;
};

}  // namespace

// A file is this line and then the account in the encoding of the wire, which knows fields by their numbers.
static std::string Head(std::string_view encoded) {
  char digest[MD5_DIGEST_STRING_LENGTH];
  MD5Data(reinterpret_cast<const uint8_t*>(encoded.data()), encoded.size(), digest);
  return "#account " + std::string(digest) + "\n";
}

static std::optional<Account> Decode(const std::string& bytes) {
  Account account;
  if (bytes.starts_with("player {")) {
    // Earlier servers wrote text, with `today` at its end: without that it was cut short.
    google::protobuf::TextFormat::Parser parser;
    parser.AllowUnknownField(true);
    if (parser.ParseFromString(bytes, &account) && account.has_today()) return account;
    return {};
  }
  const std::string encoded = bytes.substr(bytes.find('\n') + 1);
  if (bytes.starts_with(Head(encoded)) && account.ParseFromString(encoded)) return account;
  return {};
}

static fs::path FolderOf(const fs::path& file) { return fs::absolute(file).parent_path(); }

AccountFile::AccountFile(fs::path path) : path_(std::move(path)) {
  try {
    Lock();
  } catch (const std::system_error& error) {
    if (error.code() == std::errc::operation_would_block)
      throw std::runtime_error("The game is running already. Play in its window, or close that first.");
    // A folder that takes no lock takes no account either. Store tries again, and reports it.
  }
}

AccountFile::~AccountFile() {
  if (lock_ >= 0) close(lock_);
}

// The folder may have been deleted or moved during play. Then it is made anew, with a new lock.
void AccountFile::Lock() {
  struct stat held, named;
  if (lock_ >= 0 && fstat(lock_, &held) == 0 && stat(Beside(".lock").c_str(), &named) == 0 &&
      held.st_dev == named.st_dev && held.st_ino == named.st_ino)
    return;
  if (lock_ >= 0) close(std::exchange(lock_, -1));
  fs::create_directories(FolderOf(path_));
  lock_ = Descriptor(Beside(".lock"), O_RDONLY | O_CREAT).Lock();
}

AccountFile::Found AccountFile::Load(Account& account) {
  std::vector<fs::path> damaged;
  std::optional<Account> loaded;
  Found found = Found::nothing;
  for (const auto& file : {path_, Beside(".previous")}) {
    if (!fs::exists(file)) continue;
    if ((loaded = Decode(Descriptor(file, O_RDONLY).ReadAll()))) {
      found = file == path_ ? Found::whole : Found::previous;
      break;
    }
    damaged.push_back(file);
    found = Found::damage;
  }
  for (const auto& file : damaged) SetAside(file);
  if (loaded) account = std::move(*loaded);
  return found;
}

void AccountFile::SetAside(const fs::path& damaged) const {
  fs::path aside;
  for (int number = 1; aside.empty() || fs::exists(aside); ++number)
    aside = Beside(".damaged-" + std::to_string(number));
  fs::rename(damaged, aside);
  std::cerr << "game server: " << damaged.string() << " is damaged. It is kept as " << aside.string()
            << ".\n";
}

void AccountFile::Store(const Account& account) {
  std::string encoded = account.SerializeAsString();
  if (encoded == stored_) return;
  // A text that is no UTF-8 can be written but not read, and would take both good files with it.
  if (!Account().ParseFromString(encoded))
    throw std::system_error(std::make_error_code(std::errc::illegal_byte_sequence), path_.string());
  Lock();
  const fs::path fresh = Beside(".new");
  Descriptor(fresh, O_WRONLY | O_CREAT | O_TRUNC).Write(Head(encoded) + encoded).Sync();
  // By a second name, so that there is no moment without the file; not every file system has those.
  if (const fs::path previous = Beside(".previous"); fs::exists(path_)) {
    fs::remove(previous);
    if (link(path_.c_str(), previous.c_str()) != 0) fs::rename(path_, previous);
  }
  fs::rename(fresh, path_);
  Descriptor(FolderOf(path_), O_RDONLY | O_DIRECTORY).Sync();
  stored_ = std::move(encoded);
}

}  // namespace server
