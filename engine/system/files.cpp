/*
 * Reads, writes, lists and deletes files through POSIX calls and std::filesystem. Errors are taken
 * as codes and go to Failed, which logs them with advice and returns false, so a method can report
 * and return in one statement. WriteSafely and Append both make the missing folders first and
 * share WriteAll. The data folder is chosen when DataFolder is first called, unless SetDataFolder
 * has named one before.
 */
#include "engine/system/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "engine/system/log.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

std::string& DataFolderNow() {
  static std::string& folder = *new std::string;
  return folder;
}

std::string DefaultDataFolder() {
  std::error_code error;
  // The link leads to the running program: /opt/play/bin/play gives "play".
  std::string program = fs::read_symlink("/proc/self/exe", error).filename();
  if (program.empty()) program = "data";
  const char* data = std::getenv("XDG_DATA_HOME");
  // A relative path is passed over, since it would mean another place with each working folder.
  if (data && *data == '/') return std::string(data) + "/" + program;
  const char* home = std::getenv("HOME");
  if (home && *home) return std::string(home) + "/.local/share/" + program;
  Log::Warning("The variables HOME and XDG_DATA_HOME are not set: files are kept in the current folder");
  return program;
}

bool Failed(const char* what, const std::string& path, int error) {
  std::string advice;
  if (error == ENOSPC || error == EDQUOT) advice = "; free some space on that disk";
  if (error == EACCES || error == EPERM || error == EROFS) advice = "; allow this user to use that folder";
  Log::Error(std::string("Can't ") + what + " " + path + ": " + std::strerror(error) + advice);
  return false;
}

bool MakeFolders(const std::string& path) {
  const fs::path folder = fs::path(path).parent_path();
  std::error_code error;
  if (!folder.empty()) fs::create_directories(folder, error);
  return error ? Failed("make the folder", folder, error.value()) : true;
}

// Returns the error's number, 0 for success.
int WriteAll(int file, std::string_view contents) {
  // write may take only a part: if 4096 of 10000 bytes went, the next round offers the other 5904.
  // A call broken off by a signal is repeated.
  while (!contents.empty()) {
    const ssize_t written = ::write(file, contents.data(), contents.size());
    if (written < 0 && errno != EINTR) return errno;
    if (written > 0) contents.remove_prefix(size_t(written));
  }
  return 0;
}

}  // namespace

const std::string& Files::DataFolder() {
  std::string& folder = DataFolderNow();
  // Empty means not chosen yet, so SetDataFolder("") brings the default back.
  if (folder.empty()) folder = DefaultDataFolder();
  return folder;
}

void Files::SetDataFolder(std::string folder) { DataFolderNow() = std::move(folder); }

bool Files::Exists(const std::string& path) {
  std::error_code error;
  return fs::exists(path, error);
}

std::optional<std::string> Files::Read(const std::string& path) {
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) {
    if (errno != ENOENT && errno != ENOTDIR) Failed("read", path, errno);
    return std::nullopt;
  }
  std::string contents;
  struct stat facts;
  // The size only saves reallocation; the loop reads to the real end, also when the file grows or
  // reports no size.
  if (::fstat(file, &facts) == 0 && facts.st_size > 0) contents.reserve(size_t(facts.st_size));
  char part[16384];
  ssize_t size;
  while ((size = ::read(file, part, sizeof part)) != 0) {
    if (size > 0) {
      contents.append(part, size_t(size));
    } else if (errno != EINTR) {
      // Before the close, which may change errno.
      Failed("read", path, errno);
      ::close(file);
      return std::nullopt;
    }
  }
  ::close(file);
  return contents;
}

bool Files::WriteSafely(const std::string& path, std::string_view contents, Access access) {
  if (!MakeFolders(path)) return false;
  // In the same folder, because rename can't move a file to another file system.
  std::string beside = path + ".XXXXXX";  // a name of its own: two programs may write the same file
  const int file = ::mkostemp(beside.data(), O_CLOEXEC);
  if (file < 0) return Failed("write", path, errno);
  // mkostemp makes the file for its owner only, so just the wider access needs a change.
  int error = access == Access::everyone && ::fchmod(file, 0644) != 0 ? errno : 0;
  if (!error) error = WriteAll(file, contents);
  // The contents must reach the disk before the new name does, or a crash could leave the name on
  // an incomplete file.
  if (!error && ::fsync(file) != 0) error = errno;
  // Closes after a failure too, and keeps the first error for the report.
  if (::close(file) != 0 && !error) error = errno;
  if (!error && ::rename(beside.c_str(), path.c_str()) != 0) error = errno;
  if (!error) return true;
  ::unlink(beside.c_str());
  return Failed("write", path, error);
}

bool Files::Append(const std::string& path, std::string_view contents) {
  if (!MakeFolders(path)) return false;
  // With O_APPEND each write goes to the end of the file as it is then, even when another program
  // adds to it.
  const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
  if (file < 0) return Failed("write", path, errno);
  int error = WriteAll(file, contents);
  if (::close(file) != 0 && !error) error = errno;
  return error ? Failed("write", path, error) : true;
}

// Removes an empty folder as well; one with contents is a failure.
bool Files::Delete(const std::string& path) {
  std::error_code error;
  fs::remove(path, error);
  return error ? Failed("delete", path, error.value()) : true;
}

std::vector<std::string> Files::List(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code error;
  // An error on the way ends the loop, and the names found until then are still returned.
  for (fs::directory_iterator it(folder, error), end; !error && it != end; it.increment(error)) {
    names.push_back(it->path().filename());
  }
  if (error && error != std::errc::no_such_file_or_directory) Failed("list", folder, error.value());
  std::sort(names.begin(), names.end());
  return names;
}

}  // namespace engine
