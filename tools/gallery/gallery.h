// A screen that uses everything the engine shows, to look at and to try: content/scenes/Gallery.json is how
// it looks, this is how it answers.
#pragma once
#include "engine/scene/model.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_list.h"

namespace engine {

class Gallery : public Component {
  COMPONENT(Gallery)
 public:
  static constexpr int rowCount = 10000;
  // Loads the scene and brings it to life; it is there after the next frame.
  static void Open();

 protected:
  void OnStarted() override;

 private:
  Ref<Object> At(std::string_view path) const;  // from the canvas
  template <class T>
  Ref<T> Get(std::string_view path) const {
    return At(path)->Find<T>();
  }
  void DrawRow(Object& row, int number, bool isRefresh);
  void Choose(int dragon);
  void Rename(std::string name);
  void Resize(float size);
  void Celebrate();
  Routine FlyCoins(int count);

  Ref<Model> dragon_;
  Sequence party_;
  int64_t coins_ = 1000;
};

}  // namespace engine
