// Field tables. A class says COMPONENT(Shop) in its body and FIELDS(Shop, title, price, Buy) once in a .cpp;
// that one list serves loading, cloning and checking. Data members become fields that content can set,
// functions become operations that content can bind to events.
#pragma once
#include <any>
#include <array>
#include <charconv>
#include <cstring>
#include <map>
#include <memory>
#include <optional>
#include <utility>

#include "engine/objects/json.h"
#include "engine/objects/ref.h"
#include "engine/objects/types.h"

namespace engine {

class Component;
class Object;

// What a field needs to know while it is read.
struct Reader {
  const Document& document;
  std::vector<std::string>& errors;
  Object* at = nullptr;  // the object that paths start from
  bool inScene = true;   // false: a template is read by itself; what it names in its scene stays none

  void Complain(const Json& where, const std::string& what) const {
    errors.push_back(document.Name() + ":" + std::to_string(where.line) + ": " + what);
  }
};

struct FieldType {  // made once per C++ type, not per field
  void (*read)(void*, const Json&, const Reader&);
  void (*copy)(void*, const void*);
};

using MethodKey = std::array<std::byte, 16>;  // a pointer to a member function, as bytes
template <class M>
MethodKey KeyOf(M method) {
  MethodKey key{};
  static_assert(sizeof method == sizeof key);
  std::memcpy(&key, &method, sizeof method);
  return key;
}

struct Operation {
  std::string_view name;
  MethodKey method{};
  void (*call)(Reflected&, const MethodKey&, const std::any&) = nullptr;
  std::any (*readConstant)(const Json&, const Reader&) = nullptr;  // none: takes no argument
};

struct Field {
  std::string_view name;
  const FieldType* type = nullptr;  // none: an operation
  std::ptrdiff_t offset = 0;
  Operation operation;
};

struct ClassInfo {
  std::string_view name;
  const ClassInfo* base;
  std::unique_ptr<Reflected> (*make)();
  unsigned hooks;  // which per-frame functions the class or a base overrides
  std::vector<Field> fields;

  bool Is(const ClassInfo& other) const {
    for (auto* type = this; type; type = type->base)
      if (type == &other) return true;
    return false;
  }
  const Field* Find(std::string_view fieldName) const {
    for (auto* type = this; type; type = type->base)
      for (auto& field : type->fields)
        if (field.name == fieldName) return &field;
    return nullptr;
  }
};

using ClassFunction = const ClassInfo& (*)();
std::map<std::string_view, ClassFunction>& Classes();
bool Enroll(std::string_view name, ClassFunction info);

struct Access {  // lets the engine in without making anything public
  template <class T>
  static const ClassInfo& Info() {
    static_assert(std::same_as<typename T::Self_, T>, "this class has no COMPONENT(...) of its own");
    return T::ClassInfo_();
  }
};
template <class T>
const ClassInfo& InfoOf() {
  return Access::Info<T>();
}

// While a tree is cloned, each slot notes its copy; references to the inside follow it.
template <class T>
Ref<T> TwinOf(Ref<T> ref) {
  if (ref)
    if (const uint32_t twin = slots.all[uint32_t(ref.Identity())].twin)
      return static_cast<T*>(slots.all[twin].target);
  return ref;
}

// Reading and copying, by type. New kinds of field are added as overloads of ReadField() and CopyField().
template <class T>
const FieldType& FieldTypeOf();

template <class T>
concept Number = std::is_arithmetic_v<T> && !std::same_as<T, bool>;
template <Number T>
void ReadField(T& to, const Json& json, const Reader& reader) {
  const char* end = json.value.data() + json.value.size();
  if (json.kind != Json::number) return reader.Complain(json, "expected a number");
  if (const auto [at, error] = std::from_chars(json.value.data(), end, to); error != std::errc() || at != end)
    reader.Complain(json, "'" + std::string(json.value) + "' does not fit the field");
}
void ReadField(bool& to, const Json& json, const Reader& reader);
void ReadField(std::string& to, const Json& json, const Reader& reader);
void ReadField(Vec2& to, const Json& json, const Reader& reader);
void ReadField(Vec3& to, const Json& json, const Reader& reader);  // also [x, y]
void ReadField(Vec4& to, const Json& json, const Reader& reader);
void ReadField(Colour& to, const Json& json, const Reader& reader);
std::optional<Colour> ReadColour(std::string_view text);  // "#FFCC00" or "#FFCC0080"

// A text that names a file of some kind: a picture, a model, a sound. Content that names one which doesn't
// exist is reported with its line. Kind says `what` it is and whether one `Exists(name)`.
template <class Kind>
class NameOf : public std::string {
 public:
  using std::string::string;
  NameOf(std::string name) : std::string(std::move(name)) {}
};
template <class Kind>
void ReadField(NameOf<Kind>& to, const Json& json, const Reader& reader) {
  std::string name;
  ReadField(name, json, reader);
  if (!name.empty() && !Kind::Exists(name))
    return reader.Complain(json, "there is no " + std::string(Kind::what) + " '" + name + "'");
  to = std::move(name);
}

template <class E, E... V>
constexpr std::string_view Spelled() {
  return __PRETTY_FUNCTION__;  // one instantiation names all values
}
using EnumNames = std::vector<std::pair<std::string_view, int>>;
EnumNames SplitNames(std::string_view spelled);
// The names of an enumeration's values from -8 to 119; it needs a fixed underlying type.
template <class E>
const EnumNames& NamesOf() {
  static const EnumNames all = []<int... I>(std::integer_sequence<int, I...>) {
    return SplitNames(Spelled<E, static_cast<E>(I - 8)...>());
  }(std::make_integer_sequence<int, 128>());
  return all;
}
std::optional<int> PickName(const EnumNames& names, const Json& json, const Reader& reader);
template <class E>
  requires std::is_enum_v<E>
void ReadField(E& to, const Json& json, const Reader& reader) {
  if (const auto value = PickName(NamesOf<E>(), json, reader)) to = static_cast<E>(*value);
}

// References by path: "Panel/Title", "../Close", "/Canvas/Shop"
// from the scene's top, "@bullets/fire" for a template.
Entity* ReadTarget(const Json& json, const Reader& reader, const ClassInfo& type);
template <class T>
void ReadField(Ref<T>& to, const Json& json, const Reader& reader) {
  to = static_cast<T*>(ReadTarget(json, reader, InfoOf<T>()));
}

template <class T>
void CopyField(T& to, const T& from) {
  to = from;
}
template <class T>
void CopyField(Ref<T>& to, const Ref<T>& from) {
  to = TwinOf(from);
}

template <class T>
void ReadField(std::vector<T>& to, const Json& json, const Reader& reader) {
  if (json.kind != Json::list) return reader.Complain(json, "expected a list");
  to.clear();
  for (auto& item : json) FieldTypeOf<T>().read(&to.emplace_back(), item, reader);
}
template <class T>
void CopyField(std::vector<T>& to, const std::vector<T>& from) {
  to.resize(from.size());
  for (size_t i = 0; i < from.size(); ++i) FieldTypeOf<T>().copy(&to[i], &from[i]);
}

std::unique_ptr<Reflected> Make(const Json& named, const ClassInfo& base, const Reader& reader);
void Fill(Reflected& it, const Json& json, const Reader& reader);
void CopyFields(Reflected& to, const Reflected& from);

// Base of data assets and of records inside fields (a list
// of sounds, a fire schedule). Has no place in a scene.
class Asset : public Reflected {
 public:
  using Self_ = Asset;
  static const ClassInfo& ClassInfo_();
  template <class D>
    requires(!std::same_as<D, Asset>)
  friend Asset* Above_(D*, const volatile Asset*);

  std::string assetName;  // the file it came from; copies keep it
};
template <class T>
  requires std::derived_from<T, Asset>
void ReadField(T& to, const Json& json, const Reader& reader) {
  Fill(to, json, reader);
}

// A polymorphic data asset: shared while it is read, a copy of one's own from the first Mine() on.
// In content it is either in place, { "CircleFire": { "count": 12 } }, or the path of a file below
// content/data: "fire/circle".
template <class T>
class Data {
 public:
  const T* operator->() const {
    if (!data_) ThrowNone(typeid(T));
    return data_.get();
  }
  const T& operator*() const { return *operator->(); }
  explicit operator bool() const { return bool(data_); }
  const T* Get() const { return data_.get(); }

  T& Mine() {
    if (!data_) ThrowNone(typeid(T));
    if (data_.use_count() > 1) {
      auto own = data_->Type().make();
      CopyFields(*own, *data_);
      data_.reset(static_cast<T*>(own.release()));
    }
    return *data_;
  }
  void Set(std::shared_ptr<T> data) { data_ = std::move(data); }

 private:
  std::shared_ptr<T> data_;
};
std::shared_ptr<Asset> ReadAsset(const Json& json, const ClassInfo& type, const Reader& reader);
// None, logged, when it is missing.
std::shared_ptr<Asset> LoadAsset(std::string_view path, const ClassInfo& type);
template <class T>
void ReadField(Data<T>& to, const Json& json, const Reader& reader) {
  to.Set(std::static_pointer_cast<T>(ReadAsset(json, InfoOf<T>(), reader)));
}
template <class T>
Data<T> LoadData(std::string_view path) {
  Data<T> data;
  data.Set(std::static_pointer_cast<T>(LoadAsset(path, InfoOf<T>())));
  return data;
}

template <class T>
const FieldType& FieldTypeOf() {
  static constexpr FieldType type{
      [](void* to, const Json& json, const Reader& reader) { ReadField(*static_cast<T*>(to), json, reader); },
      [](void* to, const void* from) { CopyField(*static_cast<T*>(to), *static_cast<const T*>(from)); }};
  return type;
}

#define ENGINE_COMMON_FIELDS(X) \
  X(int)                        \
  X(int64_t)                    \
  X(float)                      \
  X(bool)                       \
  X(std::string)                \
  X(Vec2) X(Vec3) X(Colour) X(std::vector<int>) X(std::vector<float>) X(std::vector<std::string>)
#define ENGINE_EXTERN_FIELD(T) extern template const FieldType& FieldTypeOf<T>();
ENGINE_COMMON_FIELDS(ENGINE_EXTERN_FIELD)

template <class Self, class M, class C>
  requires(!std::is_function_v<M>)
Field MakeField(std::string_view name, M C::* member) {
  if (name.ends_with('_')) name.remove_suffix(1);  // a private field
  M Reflected::* plain = static_cast<M Reflected::*>(static_cast<M Self::*>(member));
  Field field{name, &FieldTypeOf<M>(), 0, {}};
  static_assert(sizeof plain == sizeof field.offset);  // this ABI: a pointer to a data member is its offset
  std::memcpy(&field.offset, &plain, sizeof plain);
  return field;
}
template <class... A>
void Invoke(Reflected& it, const MethodKey& key, const std::any& constant) {
  void (Reflected::*method)(A...);
  std::memcpy(&method, &key, sizeof method);
  (it.*method)(std::any_cast<const std::remove_cvref_t<A>&>(constant)...);
}
template <class Self, class C, class... A>
  requires(sizeof...(A) < 2)
Field MakeField(std::string_view name, void (C::*method)(A...)) {
  Field field{name, nullptr, 0, {}};
  field.operation = {name,
                     KeyOf(static_cast<void (Reflected::*)(A...)>(static_cast<void (Self::*)(A...)>(method))),
                     &Invoke<A...>, nullptr};
  if constexpr (sizeof...(A) == 1)
    field.operation.readConstant = [](const Json& json, const Reader& reader) {
      std::tuple<std::remove_cvref_t<A>...> value;
      ReadField(std::get<0>(value), json, reader);
      return std::any(std::get<0>(value));
    };
  return field;
}

template <class T>
std::unique_ptr<Reflected> Construct() {
  if constexpr (std::is_abstract_v<T>)
    return nullptr;
  else
    return std::make_unique<T>();
}
template <class A, class B, class C>
constexpr unsigned Overridden(void (A::*)(), void (B::*)(), void (C::*)()) {
  return unsigned(!std::same_as<A, Component>) | unsigned(!std::same_as<B, Component>) << 1 |
         unsigned(!std::same_as<C, Component>) << 2;
}

#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) \
  ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))  // 256 names
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__
#define ENGINE_EACH(Class, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH1(Class, __VA_ARGS__)))
#define ENGINE_EACH1(Class, name, ...) \
  ::engine::MakeField<Class>(#name, &Class::name), __VA_OPT__(ENGINE_EACH2 ENGINE_PARENS(Class, __VA_ARGS__))
#define ENGINE_EACH2() ENGINE_EACH1

// In the body of a component's or an asset's class.
#define COMPONENT(Class)                            \
 public:                                            \
  using Self_ = Class;                              \
  friend ::engine::Access;                          \
  template <class D_>                               \
    requires(!std::same_as<D_, Class>)              \
  friend Class* Above_(D_*, const volatile Class*); \
  static const ::engine::ClassInfo& ClassInfo_();   \
  const ::engine::ClassInfo& Type() const override; \
  static const bool enrolled_;
#define ASSET(Class) COMPONENT(Class)

// Once in a .cpp file, with the names of fields and operations that content may use.
#define FIELDS(Class, ...)                                                                              \
  const ::engine::ClassInfo& Class::ClassInfo_() {                                                      \
    static const ::engine::ClassInfo info{                                                              \
        #Class,                                                                                         \
        &::engine::InfoOf<std::remove_pointer_t<decltype(Above_((Class*)nullptr, (Class*)nullptr))>>(), \
        &::engine::Construct<Class>,                                                                    \
        []<class T_>(T_*) {                                                                             \
          if constexpr (std::derived_from<T_, ::engine::Component>)                                     \
            return ::engine::Overridden(&T_::OnStep, &T_::OnFrame, &T_::OnLateFrame);                   \
          else                                                                                          \
            return 0u;                                                                                  \
        }((Class*)nullptr),                                                                             \
        {ENGINE_EACH(Class, __VA_ARGS__)}};                                                             \
    return info;                                                                                        \
  }                                                                                                     \
  const ::engine::ClassInfo& Class::Type() const { return ClassInfo_(); }                               \
  const bool Class::enrolled_ = ::engine::Enroll(#Class, &Class::ClassInfo_);

}  // namespace engine
