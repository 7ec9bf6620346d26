// A camera's filter: darkens its picture outside soft round spots. Places count from the upper left corner.
uniform int _SmoothLength;  // how wide a spot's soft edge is
uniform vec4 _DarkColor;
uniform int _ItemCnt;
uniform vec4 _Item[32];  // x, y, radius

vec4 Paint() {
  vec2 place = vec2(screenPlace.x, screenSize.y - screenPlace.y);
  float dark = 1.0;
  for (int i = 0; i < min(_ItemCnt, 32); i++)
    dark *= smoothstep(0.0, float(max(_SmoothLength, 1)), distance(place, _Item[i].xy) - _Item[i].z);
  return vec4(_DarkColor.rgb, 1) * _DarkColor.a * dark;
}
