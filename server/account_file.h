#pragma once

#include <filesystem>
#include <string>

#include "server/account.pb.h"

namespace server {

// The account on the disk, for one server at a time. Beside NAME lie NAME.previous, the state before the last
// change, and NAME.lock. It never overwrites a file that it couldn't use: a damaged one is kept as
// NAME.damaged-1, -2 and so on.
class AccountFile {
 public:
  enum class Found {
    nothing,
    whole,
    previous,  // the file was damaged or gone, and the state before it took over
    damage,    // and nothing else
  };

  // Throws when another server has this file.
  explicit AccountFile(std::filesystem::path path);
  ~AccountFile();
  AccountFile(const AccountFile&) = delete;
  AccountFile& operator=(const AccountFile&) = delete;

  // Both throw std::system_error when the disk doesn't let them. Nothing may be stored after a failed Load.
  Found Load(Account& account);
  // When it returns, the account outlives a kill and a loss of power.
  void Store(const Account& account);

 private:
  std::filesystem::path Beside(const std::string& ending) const { return path_.string() + ending; }
  void Lock();
  void SetAside(const std::filesystem::path& damaged) const;

  std::filesystem::path path_;
  int lock_ = -1;
  std::string stored_;  // the encoded account that Store wrote last
};

}  // namespace server
