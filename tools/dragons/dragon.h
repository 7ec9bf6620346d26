// What content/models/dragons.json tells of a dragon's shape, and the way from there to a mesh.
//
// Every number is a factor on what a little dragon has: 1 is like it, 0 is without. Parts are named by a
// word; an unknown word is an error that lists the known ones. "size" and "span" (of the wings) count
// in a fight only. "whole" asks for a picture of the whole dragon, of so many pixels.
#pragma once
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "tools/dragons/sculpture.h"

namespace dragons {

struct Dragon {
  std::string name;
  std::map<std::string, float> numbers;
  std::map<std::string, std::string> words;
  std::vector<std::string> extras;

  float Number(const std::string& key, float otherwise = 1) const;
  std::string Word(const std::string& key) const;  // "none" when not given
};

// The dragons by name, each with what its "kind" gives it filled in. Throws with what is wrong.
std::map<std::string, Dragon> ReadDragons(const std::string& path);

// Colours by ColourSlot.
using Skin = std::array<Vec3, engine::colourSlotCount>;
std::map<std::string, Skin> ReadSkins(const std::string& path);

engine::Mesh MakeMesh(const Dragon& dragon);

// The steps of MakeMesh. Where things are that several of them need:
struct Anatomy {
  explicit Anatomy(const Dragon& dragon);
  Vec3 headCentre, eye;  // of the left eye, on the side of +x
  float headSize, girth, length, wing;
  Vec3 shoulder, wrist;      // of the left wing
  std::array<Vec3, 5> tail;  // from the body to the tip

  Vec3 Head(float x, float y, float z) const { return headCentre + Vec3(x, y, z) * headSize; }
};
void AddBones(Sculpture& sculpture, const Anatomy& anatomy);
void AddBody(Sculpture& sculpture, const Dragon& dragon, const Anatomy& anatomy);
void AddFace(Sculpture& sculpture, const Dragon& dragon, const Anatomy& anatomy);
void AddHead(Sculpture& sculpture, const Dragon& dragon, const Anatomy& anatomy);  // horns, ears
void AddBack(Sculpture& sculpture, const Dragon& dragon, const Anatomy& anatomy);  // crest, tail tip
void AddWings(Sculpture& sculpture, const Dragon& dragon, const Anatomy& anatomy);
void AddExtras(Sculpture& sculpture, const Dragon& dragon, const Anatomy& anatomy);
std::vector<engine::MeshClip> MakeClips(const std::vector<engine::MeshBone>& bones, const Dragon& dragon);

// Calls the maker that a word stands for.
template <class Makers, class... A>
void MakePart(const Makers& makers, const Dragon& dragon, const std::string& part, A&&... arguments) {
  auto word = dragon.Word(part);
  if (word == "none") return;
  auto found = makers.find(word);
  if (found != makers.end()) return found->second(std::forward<A>(arguments)...);
  std::string known = "none";
  for (auto& [name, maker] : makers) known += ", " + name;
  throw std::runtime_error(dragon.name + ": no " + part + " called \"" + word + "\"; there are " + known);
}

}  // namespace dragons
