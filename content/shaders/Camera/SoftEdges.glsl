// Softens the stairs along edges in a picture that has only one sample for each pixel: each pixel is mixed with its
// neighbours along the edge.
float Light(ivec2 at) {  // darkest where nothing was drawn
  return dot(texelFetch(picture, at, 0), vec4(0.3, 0.5, 0.2, 0.6));
}

vec4 Paint() {
  ivec2 size = textureSize(picture, 0);
  ivec2 at = clamp(ivec2(pagePlace.xy * vec2(size)), ivec2(1), size - 2);
  float leftUp = Light(at + ivec2(-1, 1)), rightUp = Light(at + ivec2(1, 1));
  float leftDown = Light(at + ivec2(-1, -1)), rightDown = Light(at + ivec2(1, -1));
  vec2 along = vec2(leftDown + rightDown - leftUp - rightUp, leftUp + leftDown - rightUp - rightDown);
  float calm = (leftUp + rightUp + leftDown + rightDown) / 32.0 + 1.0 / 128.0;  // so that faint edges stay sharp
  along = clamp(along / (min(abs(along.x), abs(along.y)) + calm), -4.0, 4.0) / vec2(size);
  return (texture(picture, pagePlace.xy - along / 6.0) + texture(picture, pagePlace.xy + along / 6.0)) / 2.0;
}
