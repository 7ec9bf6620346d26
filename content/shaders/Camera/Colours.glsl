// A camera's filter: how bright, colourful and contrasting its picture is; 1 leaves it as it was.
uniform float _Brightness;
uniform float _Saturation;
uniform float _Contrast;

vec4 Paint() {
  vec3 colour = texture(picture, pagePlace.xy).rgb * _Brightness;
  colour = mix(vec3(dot(colour, vec3(0.21, 0.72, 0.07))), colour, _Saturation);
  return vec4(clamp(mix(vec3(0.5), colour, _Contrast), 0.0, 1.0), 1);
}
