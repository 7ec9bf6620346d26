// What all pictures of a dragon have in common.
#pragma once
#include "client/data/records.h"
#include "engine/ui/graphic.h"

namespace VelGame::CardParts {

int32_t QualityOf(int32_t dragonID);
inline bool Shines(int32_t quality) { return quality > 2; }

// A quality that the list has no picture for leaves the image as it is.
void ShowQuality(engine::Ref<engine::Image> image, const std::vector<engine::PictureName>& pictures,
                 int32_t quality);
// In place of what the panel holds. Size 0: that of their picture.
void ShowStars(engine::Object& panel, int32_t star, float size);
// White when the player has that much, which it answers; else red.
bool ShowPrice(engine::Text& text, EPlayerResType type, int32_t price);

}  // namespace VelGame::CardParts
