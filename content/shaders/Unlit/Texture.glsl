// For slower devices: a plain light from the viewer, and dark edges in place of an outline.
vec4 Paint() {
  float facing = dot(worldNormal, normalize(eye - worldPlace));
  float light = mix(0.7, 1.0, sky) * min(0.8 + 0.28 * facing, 0.2 + 2.2 * abs(facing));
  return vec4(surface.rgb * ambient * light, 1) * surface.a;
}
