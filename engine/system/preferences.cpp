/*
 * Keeps all values in a map in memory and writes the whole map to the file after a change. Each
 * Preferences method goes through PreferenceFile::Current, which loads the file on first use and
 * again when the data folder is another. Set, Delete and DeleteAll mark the map as changed and
 * call Save. The mark stays until a write succeeds, so the next Save or change also writes what
 * failed before.
 */
#include "engine/system/preferences.h"

#include <charconv>
#include <variant>

#include "engine/system/files.h"
#include "engine/system/log.h"

namespace engine {

namespace {

// The file has one line for each value: its type, its key and the value, with tabs between them.
class PreferenceFile {
 public:
  using Value = std::variant<std::string, int32_t, float>;

  // Read anew when the data folder has changed.
  static PreferenceFile& Current() {
    static PreferenceFile& file = *new PreferenceFile;
    const std::string path = Files::DataFolder() + "/preferences";
    // path_ starts out empty, so the first call loads as well.
    if (file.path_ != path) file.Load(path);
    return file;
  }

  // T must be exactly one of the types in Value. Nothing is converted: a 3 stored by SetInt gives
  // GetFloat its default.
  template <class T>
  T Get(const std::string& key, const T& byDefault) const {
    const auto found = values_.find(key);
    const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : byDefault;
  }

  void Set(const std::string& key, Value value) {
    const auto [place, isNew] = values_.try_emplace(key, value);
    // An equal value costs no write. Variants of different types are unequal, so the float 1 does
    // replace the int 1.
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    changed_ = true;
    Save();
  }

  bool Has(const std::string& key) const { return values_.contains(key); }

  void Delete(const std::string& key) {
    if (values_.erase(key) == 0) return;
    changed_ = true;
    Save();
  }

  void DeleteAll() {
    if (values_.empty()) return;
    values_.clear();
    changed_ = true;
    Save();
  }

  bool Save() {
    if (!changed_) return true;
    std::string lines;
    for (const auto& [key, value] : values_) {
      char number[32];
      if (const int32_t* whole = std::get_if<int32_t>(&value)) {
        const auto end = std::to_chars(number, std::end(number), *whole).ptr;
        lines += "int\t" + Escaped(key) + "\t" + std::string(number, end) + "\n";
      } else if (const float* real = std::get_if<float>(&value)) {
        // Without a precision, to_chars writes the shortest text that reads back as the same
        // float, such as 0.1, and uses a point whatever the locale.
        const auto end = std::to_chars(number, std::end(number), *real).ptr;
        lines += "float\t" + Escaped(key) + "\t" + std::string(number, end) + "\n";
      } else {
        lines += "text\t" + Escaped(key) + "\t" + Escaped(std::get<std::string>(value)) + "\n";
      }
    }
    changed_ = !Files::WriteSafely(path_, lines, Files::Access::ownerOnly);
    return !changed_;
  }

 private:
  void Load(const std::string& path) {
    path_ = path;
    values_.clear();
    changed_ = false;
    const std::string lines = Files::Read(path).value_or("");
    for (size_t start = 0; start < lines.size();) {
      // A last line without a line break ends where the file ends.
      const size_t end = std::min(lines.find('\n', start), lines.size());
      const std::string_view line = std::string_view(lines).substr(start, end - start);
      if (!LoadLine(line)) Log::Warning(path + ": passed over a damaged line: " + std::string(line));
      start = end + 1;
    }
  }

  bool LoadLine(std::string_view line) {
    const size_t first = line.find('\t');
    // Without a first tab, first + 1 wraps round to 0 and this searches from the start; the check
    // below refuses the line all the same.
    const size_t second = line.find('\t', first + 1);
    if (first == line.npos || second == line.npos) return false;
    const std::string_view type = line.substr(0, first);
    const std::string key = Unescaped(line.substr(first + 1, second - first - 1));
    const std::string_view value = line.substr(second + 1);
    if (type == "text") {
      values_[key] = Unescaped(value);
      return true;
    }
    return type == "int" ? LoadNumber<int32_t>(key, value) : type == "float" && LoadNumber<float>(key, value);
  }

  template <class T>
  bool LoadNumber(const std::string& key, std::string_view text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fill the whole field: "12x" is refused rather than read as 12.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    values_[key] = number;
    return true;
  }

  // Keeps tabs and line breaks in keys and texts from being taken for the file's own separators.
  // The backslash is doubled so that Unescaped can tell it from the start of an escape.
  static std::string Escaped(std::string_view text) {
    std::string out;
    for (const char c : text) {
      if (c == '\\')
        out += "\\\\";
      else if (c == '\n')
        out += "\\n";
      else if (c == '\t')
        out += "\\t";
      else
        out += c;
    }
    return out;
  }

  static std::string Unescaped(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); i++) {
      // A lone backslash at the very end has nothing to escape and is kept.
      if (text[i] != '\\' || i + 1 == text.size()) {
        out += text[i];
        continue;
      }
      const char c = text[++i];
      // Any other character stands for itself, which turns a doubled backslash back into one.
      out += c == 'n' ? '\n' : c == 't' ? '\t' : c;
    }
    return out;
  }

  std::string path_;
  std::map<std::string, Value> values_;
  // True while the map holds something that the file lacks.
  bool changed_ = false;
};

}  // namespace

std::string Preferences::GetText(const std::string& key, const std::string& byDefault) {
  return PreferenceFile::Current().Get<std::string>(key, byDefault);
}
int32_t Preferences::GetInt(const std::string& key, int32_t byDefault) {
  return PreferenceFile::Current().Get<int32_t>(key, byDefault);
}
float Preferences::GetFloat(const std::string& key, float byDefault) {
  return PreferenceFile::Current().Get<float>(key, byDefault);
}
// The argument's type picks the alternative in Value, and with it the type written to the file.
void Preferences::SetText(const std::string& key, std::string value) {
  PreferenceFile::Current().Set(key, std::move(value));
}
void Preferences::SetInt(const std::string& key, int32_t value) { PreferenceFile::Current().Set(key, value); }
void Preferences::SetFloat(const std::string& key, float value) { PreferenceFile::Current().Set(key, value); }
bool Preferences::Has(const std::string& key) { return PreferenceFile::Current().Has(key); }
void Preferences::Delete(const std::string& key) { PreferenceFile::Current().Delete(key); }
void Preferences::DeleteAll() { PreferenceFile::Current().DeleteAll(); }
bool Preferences::Save() { return PreferenceFile::Current().Save(); }

}  // namespace engine
