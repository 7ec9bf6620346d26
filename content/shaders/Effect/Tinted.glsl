// Particles and lines in one colour, which their material sets for all of them.
uniform vec4 _TintColor;

vec4 Paint() { return Tinted(texture(pages, pagePlace)); }
