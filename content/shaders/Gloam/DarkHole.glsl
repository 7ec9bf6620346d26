// A dark layer with one round hole. Its place and radius are in design pixels, from the middle of the screen.
uniform vec4 _Center;
uniform float _Silder;  // the radius

vec4 Paint() {
  float scale = min(screenSize.x / 1080.0, screenSize.y / 2400.0);
  float away = distance(screenPlace, screenSize * 0.5 + _Center.xy * scale) - _Silder * scale;
  return vec4(tint.rgb, 1) * tint.a * smoothstep(0.0, 24.0 * scale, away);
}
