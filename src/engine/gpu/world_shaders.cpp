#include "engine/gpu/world_shaders.hpp"

namespace ladle::shaders {

// What the sky and the floor do to a surface is worked out here, for each corner: what faces down is darker, and so is
// what stands close to the floor.
const std::string_view mesh = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec3 colour;
layout(location = 3) in uvec4 marks;
layout(location = 4) in mat4x3 matrix;
layout(location = 8) in mat4 tints;
layout(location = 12) in vec4 tone;
layout(location = 13) in vec4 flash;
layout(location = 14) in vec4 values;

uniform mat4 view, sunView;
uniform vec3 towardsSun;

out vec3 itsColour, itsNormal, itsPlace, inShadowMap;
out vec2 itsGround;
flat out vec4 itsTone, itsFlash, itsValues;

vec3 shade(float up, float height) {
  float fromAbove = up * 0.5 + 0.5;
  float sky = 0.84 + 0.16 * fromAbove, below = 1. - fromAbove;
  float lift = clamp(height / 0.7, 0., 1.), nearFloor = 1. - lift;
  float open = 0.80 + 0.20 * lift * (2. - lift);
  return vec3(sky * open, (sky - 0.012 * below) * (open - 0.01 * nearFloor), (sky + 0.03 * below) * open);
}

void main() {
  vec3 place = matrix * vec4(position, 1.);
  // Right for every turn and any even scale; uneven scales bend the light a little, which nobody sees.
  itsNormal = normalize(mat3(matrix) * normal.xyz);
  itsColour = colour;
  if (marks.x > 0u) itsColour *= tints[marks.x - 1u].rgb;
  if (marks.y > 0u) itsColour *= shade(itsNormal.y, place.y);
  itsPlace = position;
  itsTone = tone;
  itsFlash = flash;
  itsValues = values;
  itsGround = place.xz + itsNormal.xz * 0.5;  // a wall is lit by what lies before it
  // The looks into the map reach a little to all sides. On a surface that slopes away from the sun they would find the
  // surface itself, so they start above it.
  float slope = length(cross(itsNormal, towardsSun));
  inShadowMap = (sunView * vec4(place + itsNormal * (0.02 + 0.14 * slope), 1.)).xyz * 0.5 + 0.5;
  gl_Position = view * vec4(place, 1.);
  // Something flat that lies on a surface, like an eye on its head, goes with it when that turns away.
  vec3 ahead = normalize(vec3(view[0].z, view[1].z, view[2].z));
  if (marks.y == 0u && dot(itsNormal, ahead) > -0.15) gl_Position = vec4(2., 2., 2., 1.);
}
)";

std::string meshPixels(std::string_view surface, bool hasSoftShadows) {
  return std::string(hasSoftShadows ? "" : "#define HARD_SHADOWS\n") + R"(
in vec3 itsColour, itsNormal, itsPlace, inShadowMap;
in vec2 itsGround;
flat in vec4 itsTone, itsFlash, itsValues;

uniform sampler2DShadow shadowMap;
uniform vec3 towardsSun, ambient, sun, day, lamplight;
uniform int lampCount;
uniform vec4 lamps[16];  // centre and half of the size

out vec4 result;

// The average of 5 x 5 looks a pixel apart, each of which the device blends from four pixels. Together they weigh 6 x 6
// pixels; a look at the right place between two weighs both, so nine are enough.
float sunlight() {
#ifdef HARD_SHADOWS
  return texture(shadowMap, inShadowMap);
#else
  vec2 size = vec2(textureSize(shadowMap, 0)), place = inShadowMap.xy * size - 0.5, share = fract(place);
  vec2 weights[3] = vec2[3](2. - share, vec2(2.), 1. + share);
  vec2 spots[3] = vec2[3](-1.5 + 1. / weights[0], vec2(1.), 3.5 - 1. / weights[2]);
  float sum = 0.;
  for (int x = 0; x < 3; ++x)
    for (int y = 0; y < 3; ++y) {
      vec2 spot = (place - share + vec2(spots[x].x, spots[y].y)) / size;
      sum += weights[x].x * weights[y].y * texture(shadowMap, vec3(spot, inShadowMap.z));
    }
  return sum / 25.;
#endif
}

vec3 timeOfDay() {
  float dark = 1.;
  for (int i = 0; i < lampCount; ++i)
    dark *= smoothstep(0., 3., length(max(abs(itsGround - lamps[i].xy) - lamps[i].zw, 0.)));
  return mix(lamplight, day, dark);
}

void paint(inout vec4 colour, vec3 place, vec4 values) {
#line 1
)" + std::string(surface) +
         R"(
}

void main() {
  vec4 colour = vec4(itsColour, 1.);
  paint(colour, itsPlace, itsValues);
  float facing = max(dot(normalize(itsNormal), towardsSun), 0.);
  colour.rgb *= (ambient + sun * (facing > 0. ? facing * sunlight() : 0.)) * timeOfDay();
  colour *= itsTone;
  result = vec4(mix(colour.rgb, itsFlash.rgb, itsFlash.a), colour.a);
}
)";
}

// Faded things cast a thinner shadow: some of its pixels are left out, and the soft edge blurs the pattern away.
const std::string_view shadowPixels = R"(
flat in vec4 itsTone;
void main() {
  if (itsTone.a >= 1.) return;
  ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
  int order = ((cell.x ^ cell.y) & 1) * 8 + (cell.y & 1) * 4 + (((cell.x ^ cell.y) >> 1) & 1) * 2 + (cell.y >> 1);
  if (itsTone.a <= (float(order) + 0.5) / 16.) discard;
}
)";

const std::string_view sprite = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 corner;
layout(location = 2) in vec4 colour;
uniform mat4 view;
out vec2 place;
out vec4 tone;
void main() {
  place = corner;
  tone = colour;
  gl_Position = view * vec4(position, 1.);
}
)";

const std::string_view spritePixels = R"(
in vec2 place;
in vec4 tone;
uniform sampler2D picture;
out vec4 result;
void main() { result = texture(picture, place) * tone; }
)";

}  // namespace ladle::shaders
