// A dark layer with soft round holes. Places and radii are pixels of the screen, counted from its lower left corner.
uniform int _SmoothLength;  // how wide a hole's soft edge is
uniform vec4 _DarkColor;
uniform int _ItemCnt;
uniform vec4 _Item[32];  // x, y, radius

vec4 Paint() {
  float dark = 1.0;
  for (int i = 0; i < min(_ItemCnt, 32); i++)
    dark *= smoothstep(0.0, float(max(_SmoothLength, 1)), distance(screenPlace, _Item[i].xy) - _Item[i].z);
  return vec4(_DarkColor.rgb, 1) * _DarkColor.a * tint.a * dark;
}
