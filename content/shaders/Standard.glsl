// Soft light from the sun and the sky, a bright rim, a little gloss.
vec4 Paint() {
  vec3 normal = normalize(worldNormal), view = normalize(eye - worldPlace);
  float lit = smoothstep(0.18, 0.82, dot(normal, sun) * 0.5 + 0.5);
  vec3 above = mix(vec3(0.92, 0.74, 0.80), vec3(0.84, 0.90, 1.0), normal.y * 0.5 + 0.5);
  vec3 light = above * ambient * 0.66 * mix(0.7, 1.0, sky) + vec3(1.04, 0.96, 0.80) * lit * 0.48 * mix(0.75, 1.0, sky);
  float edge = 1.0 - max(dot(normal, view), 0.0);
  float rim = edge * edge * edge * smoothstep(-0.2, 0.7, normal.y + normal.x * 0.3);
  float gloss = pow(max(dot(normal, normalize(sun + view)), 0.0), 48.0) * 0.28;
  vec3 colour = surface.rgb * light + rim * (surface.rgb * 0.3 + 0.2) + gloss;
  return vec4(colour, 1) * surface.a;
}
