// For slower devices: the colours as they are, darker in folds.
vec4 Paint() { return vec4(surface.rgb * ambient * mix(0.55, 1.0, sky), 1) * surface.a; }
