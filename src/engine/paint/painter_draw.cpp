#include <cstddef>

#include <epoxy/gl.h>

#include "engine/gpu/buffer.hpp"
#include "engine/gpu/shader.hpp"
#include "engine/gpu/texture.hpp"
#include "engine/paint/quad.hpp"
#include "engine/paint/sheet.hpp"

namespace ladle {

namespace {

constexpr std::string_view vertexShader = R"(
const uint Box = 0u, Star = 1u, Sparkle = 2u, Rays = 3u, Ring = 4u, Glyph = 5u, Image = 6u;
uniform vec2 canvas;
uniform float pixelsPerUnit;

layout(location = 0) in vec4 axes;
layout(location = 1) in vec4 middleAndHalf;
layout(location = 2) in vec4 form;
layout(location = 3) in vec4 edge;
layout(location = 4) in vec4 clip;
layout(location = 5) in vec4 clipRadii;
layout(location = 6) in vec4 fill;
layout(location = 7) in vec4 fillBelow;
layout(location = 8) in vec4 gloss;
layout(location = 9) in vec4 lip;
layout(location = 10) in vec4 outline;
layout(location = 11) in vec4 shadow;
layout(location = 12) in uvec4 kindAndLook;

out vec4 places;  // own space, canvas
flat out vec4 theForm, theEdge, theClip, theClipRadii;
flat out vec4 theFill, theFillBelow, theGloss, theLip, theOutline, theShadow;
flat out vec4 halfAndSharp;  // half size, pixels per own unit, opacity
flat out uvec2 kindAndGrey;
flat out float mipmap;

void main() {
  vec2 half_ = middleAndHalf.zw;
  float sharp = pixelsPerUnit * sqrt(abs(axes.x * axes.w - axes.y * axes.z));
  vec2 low = half_ + 1.0 / sharp, high = low;
  if (kindAndLook.x <= Ring) {  // shapes are larger by their outline, shadow and tail
    low += edge.x + vec2(edge.w, edge.w + max(edge.z, 0.0));
    if (kindAndLook.x == Box) low.y += form.z;
    high += edge.x + vec2(edge.w, edge.w + max(-edge.z, 0.0));
  } else if (kindAndLook.x == Glyph) {
    low.y += edge.z;
  }
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  vec2 own = mix(-low, high, corner);
  vec2 place = middleAndHalf.xy + axes.xy * own.x + axes.zw * own.y;
  gl_Position = vec4(place / canvas * 2.0 - 1.0, 0.0, 1.0);

  places = vec4(own, place);
  theForm = form;
  theEdge = edge;
  theClip = clip;
  theClipRadii = clipRadii;
  theFill = fill;
  theFillBelow = fillBelow;
  theGloss = gloss;
  theLip = lip;
  theOutline = outline;
  theShadow = shadow;
  halfAndSharp = vec4(half_, sharp, float(kindAndLook.y) / 255.0);
  kindAndGrey = kindAndLook.xz;
  // Half a level finer than usual: small icons stay crisp.
  mipmap = kindAndLook.x == Image ? log2((form.z - form.x) / (2.0 * half_.x * sharp)) - 0.5 : 0.0;
}
)";

constexpr std::string_view fragmentShader = R"(
const uint Box = 0u, Star = 1u, Sparkle = 2u, Rays = 3u, Ring = 4u, Glyph = 5u, Image = 6u;
uniform sampler2D distances, colours;
uniform float pixelsPerUnit;

in vec4 places;
flat in vec4 theForm, theEdge, theClip, theClipRadii;
flat in vec4 theFill, theFillBelow, theGloss, theLip, theOutline, theShadow;
flat in vec4 halfAndSharp;
flat in uvec2 kindAndGrey;
flat in float mipmap;
out vec4 result;

// All distances are negative inside.
float boxDistance(vec2 p, vec2 size, float radius) {
  vec2 q = abs(p) - size + radius;
  return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - radius;
}

float bubbleDistance(vec2 p, vec2 size) {
  float d = boxDistance(p, size, p.y > 0.0 ? theForm.x : theForm.y);
  float tail = theForm.z;
  if (tail <= 0.0) return d;
  // The tail is as wide as a drop's whose round end fits into the box, but opens by 39 degrees at most on each side.
  float round = min(size.x, size.y), way = round + tail;
  float sine = min(0.629, round / way), cosine = sqrt(1.0 - sine * sine);
  vec2 q = vec2(abs(p.x - theForm.w), p.y + size.y + tail);
  float wedge = dot(q, vec2(sine, cosine)) < 0.0 ? length(q) : q.x * cosine - q.y * sine;
  return min(d, max(wedge, q.y - tail * (round + way) / way));
}

float starDistance(vec2 p, float radius) {
  // Two mirrors fold the star onto the half of its upper point.
  const vec2 notch = vec2(0.5877853, 0.8090170), mirror = vec2(notch.y, -notch.x);
  vec2 q = vec2(abs(p.x), p.y);
  q -= 2.0 * max(dot(mirror, q), 0.0) * mirror;
  q -= 2.0 * max(dot(vec2(-mirror.x, mirror.y), q), 0.0) * vec2(-mirror.x, mirror.y);
  radius -= theForm.x;
  vec2 way = 0.68 * radius * notch - vec2(0.0, radius), from = vec2(abs(q.x), q.y - radius);
  float d = length(from - way * clamp(dot(from, way) / dot(way, way), 0.0, 1.0));
  return (way.x * from.y - way.y * from.x > 0.0 ? d : -d) - theForm.x;
}

float sparkleDistance(vec2 p, float radius) {
  vec2 q = abs(p.x) > abs(p.y) ? abs(p.yx) : abs(p);  // folded onto the half of its upper point
  return dot(q - vec2(0.0, radius), vec2(0.9656, 0.26));
}

float raysDistance(vec2 p, vec2 size) {
  float between = theForm.x, away = length(p);
  float aside = abs(mod(atan(p.x, p.y + 1e-4) - theForm.y, between) - between / 2.0) - between / 4.0;
  return max(max(aside * away, away - theForm.z), boxDistance(p, size, theForm.w));
}

// A part of a circle is given by the sines and cosines of its middle angle and of half its width. This turns the
// middle to the top and folds there.
vec2 folded(vec2 p, vec2 middle) {
  return vec2(abs(p.x * middle.y - p.y * middle.x), dot(p, middle));
}

float ringDistance(vec2 p, float radius) {
  float width = theEdge.y / 2.0, way = radius - width;
  vec2 q = folded(p, theForm.xy), end = theForm.zw;
  return (q.x * end.y > q.y * end.x ? length(q - end * way) : abs(length(q) - way)) - width;
}

float glyphDistance(vec2 p) {
  vec2 share = clamp(p / halfAndSharp.xy * 0.5 + 0.5, 0.0, 1.0);
  vec2 spot = mix(theForm.xy, theForm.zw, share) / vec2(textureSize(distances, 0));
  return (0.5 - textureLod(distances, spot, 0.0).a) * 2.0 * theEdge.y;
}

float cover(float distance) { return clamp(0.5 - distance * halfAndSharp.z, 0.0, 1.0); }

vec4 over(vec4 below, vec4 colour, float share) {
  float a = colour.a * share;
  return vec4(colour.rgb * a, a) + below * (1.0 - a);
}

vec4 shape(vec2 p) {
  vec2 size = halfAndSharp.xy;
  vec2 fallen = p + vec2(0.0, theEdge.z);
  vec2 faceSize = size - vec2(0.0, theEdge.y / 2.0), face = p - vec2(0.0, theEdge.y / 2.0);
  float whole, shade, front;
  if (kindAndGrey.x == Box) {
    whole = bubbleDistance(p, size);
    shade = bubbleDistance(fallen, size);
    front = theEdge.y > 0.0 ? boxDistance(face, faceSize, face.y > 0.0 ? theForm.x : theForm.y) : whole;
  } else if (kindAndGrey.x == Star) {
    whole = starDistance(p, size.x);
    shade = starDistance(fallen, size.x);
    front = starDistance(face, faceSize.y);
  } else if (kindAndGrey.x == Sparkle) {
    whole = shade = front = sparkleDistance(p, size.x);
  } else if (kindAndGrey.x == Rays) {
    whole = shade = front = raysDistance(p, size);
  } else {
    whole = shade = front = ringDistance(p, size.x);
  }
  float blur = theEdge.w * halfAndSharp.z;
  float soft = clamp(0.5 - (shade - theEdge.x) * halfAndSharp.z / (1.0 + blur), 0.0, 1.0);
  vec4 c = over(vec4(0.0), theShadow, blur > 0.0 ? soft * soft * (3.0 - 2.0 * soft) : soft);
  c = over(c, theOutline, cover(whole - theEdge.x));
  c = over(c, theLip, cover(whole));
  c = over(c, mix(theFillBelow, theFill, clamp(face.y / faceSize.y * 0.5 + 0.5, 0.0, 1.0)), cover(front));
  if (theGloss.a > 0.0) {
    float inset = min(6.0, 0.1 * faceSize.y * 2.0), height = 0.42 * faceSize.y;
    vec2 q = face - vec2(0.0, faceSize.y - inset - height);
    float part = boxDistance(q, vec2(size.x - inset, height), min(max(theForm.x - inset, 0.0), height));
    c = over(c, theGloss, cover(max(part, front + inset)));  // round ends are higher than it
  }
  return c;
}

void main() {
  vec2 p = places.xy;
  vec4 c;
  if (kindAndGrey.x <= Ring) {
    c = shape(p);
  } else if (kindAndGrey.x == Glyph) {
    float d = glyphDistance(p), fallen = glyphDistance(p + vec2(0.0, theEdge.z));
    // What will be painted on top is left out, but for a pixel at its edge: so nothing shines through when both fade.
    float hidden = cover(d - theEdge.w + 1.0 / halfAndSharp.z);
    c = over(vec4(0.0), theFill, cover(min(d, fallen) - theEdge.x) * (1.0 - hidden));
  } else {
    vec2 share = clamp(p / halfAndSharp.xy * 0.5 + 0.5, 0.0, 1.0);
    vec2 spot = mix(theForm.xy, theForm.zw, share) / vec2(textureSize(colours, 0));
    c = textureLod(colours, spot, mipmap) * vec4(theFill.rgb, 1.0) * theFill.a;
    c *= cover(boxDistance(p, halfAndSharp.xy, 0.0));
    if (theEdge.w > -1.0) {
      vec2 q = folded(p, theEdge.xy);
      c *= cover(q.x * theEdge.w - q.y * theEdge.z);
    }
  }
  if (kindAndGrey.y != 0u) c.rgb = vec3(min(dot(c.rgb, vec3(0.3, 0.59, 0.11)) * 1.15, c.a));

  vec2 clipMiddle = (theClip.xy + theClip.zw) / 2.0, q = places.zw - clipMiddle;
  vec2 radii = q.y < 0.0 ? theClipRadii.xy : theClipRadii.wz;
  float outside = boxDistance(q, theClip.zw - clipMiddle, q.x < 0.0 ? radii.x : radii.y);
  result = c * halfAndSharp.w * clamp(0.5 - outside * pixelsPerUnit, 0.0, 1.0);
}
)";

}  // namespace

struct Painter::Device {
  Shader shader{"interface", vertexShader, fragmentShader};
  Buffer quads{Buffer::Use::EachFrame};
  VertexArray array;
  int canvas = shader.uniform("canvas"), pixelsPerUnit = shader.uniform("pixelsPerUnit");

  Device() {
    shader.use();
    Shader::set(shader.uniform("distances"), 0);
    Shader::set(shader.uniform("colours"), 1);
  }

  /// GL ES cannot start at a later instance, so the array is pointed there instead.
  void startAt(int first) {
    using Type = VertexField::Type;
    array.attach(quads, sizeof(Quad),
                 {{0, Type::Float4, offsetof(Quad, axes)},
                  {1, Type::Float4, offsetof(Quad, middle)},
                  {2, Type::Float4, offsetof(Quad, form)},
                  {3, Type::Float4, offsetof(Quad, edge)},
                  {4, Type::Float4, offsetof(Quad, clip)},
                  {5, Type::Float4, offsetof(Quad, clipRadii)},
                  {6, Type::Byte4, offsetof(Quad, fill)},
                  {7, Type::Byte4, offsetof(Quad, fillBelow)},
                  {8, Type::Byte4, offsetof(Quad, gloss)},
                  {9, Type::Byte4, offsetof(Quad, lip)},
                  {10, Type::Byte4, offsetof(Quad, outline)},
                  {11, Type::Byte4, offsetof(Quad, shadow)},
                  {12, Type::Index4, offsetof(Quad, kind)}},
                 VertexArray::Step::PerInstance, std::size_t(first) * sizeof(Quad));
  }
};

Painter::Painter(Atlas& atlas, Icons& icons) : atlas_(atlas), icons_(icons) {}
Painter::~Painter() = default;

void Painter::draw(const DrawTarget& target) {
  if (quads_.empty()) return;
  if (!device_) device_ = std::make_unique<Device>();
  target.bind();
  device_->shader.use();
  Shader::set(device_->canvas, canvas_);
  Shader::set(device_->pixelsPerUnit, float(target.size.x) / canvas_.x);
  device_->quads.fill(std::span<const Quad>(quads_));
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  int first = 0;
  for (const Batch& batch : batches_) {
    // Sheets are brought up to date before they are bound: that uses texture units of its own.
    const Texture* distances = batch.distances ? &batch.distances->texture() : nullptr;
    const Texture* colours = batch.colours ? &batch.colours->texture() : nullptr;
    if (distances) distances->bind(0);
    if (colours) colours->bind(1);
    device_->startAt(first);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, batch.end - first);
    first = batch.end;
  }
}

}  // namespace ladle
