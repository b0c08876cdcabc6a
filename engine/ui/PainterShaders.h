// The one UI shader, compiled for four kinds of drawing (PLAIN, BOX, PICTURE, LETTER), each with
// and without CLIP (round corners of a mask) and EFFECTS, so that plain drawings stay cheap on
// machines that draw on the processor.
#pragma once

inline constexpr const char* kUiVertex = R"(
layout(location = 0) in vec4 a_axes;    // right, down
layout(location = 1) in vec4 a_place;   // origin, size
layout(location = 2) in vec4 a_shape;   // box: radius, border, band; picture: part of it
layout(location = 3) in vec4 a_shadow;  // offset, blur, grow
layout(location = 4) in vec4 a_top;
layout(location = 5) in vec4 a_bottom;
layout(location = 6) in vec4 a_line;
layout(location = 7) in vec4 a_light;
layout(location = 8) in vec4 a_shade;
layout(location = 9) in vec4 a_part;    // of the rectangle that is drawn: left, top, right, bottom
uniform vec4 u_canvas;  // size in units, size in pixels
out vec2 v_canvas;
out vec4 v_top;
#ifdef BOX
out vec2 v_point;  // from the middle, y down
flat out vec4 v_shape, v_shadow, v_bottom, v_line, v_light, v_shade;
flat out vec3 v_half;  // half the size, pixels a unit
#elif !defined(PLAIN)
out vec2 v_uv;
#endif
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  vec2 part = mix(a_part.xy, a_part.zw, corner), point = part * a_place.zw;
#ifdef BOX
  vec2 outward = vec2(equal(part, vec2(1))) - vec2(equal(part, vec2(0)));
  float scale = u_canvas.z / u_canvas.x * length(a_axes.xy);
  vec2 reach = vec2(1.0 / scale);
  if (a_shade.a > 0.0) reach += max(vec2(0), outward * a_shadow.xy + a_shadow.z * 1.5 + a_shadow.w);
  point += outward * reach;
  v_point = point - a_place.zw * 0.5;
  v_half = vec3(a_place.zw * 0.5, scale);
  v_shape = a_shape; v_shadow = a_shadow;
  v_bottom = a_bottom; v_line = a_line; v_light = a_light; v_shade = a_shade;
#elif !defined(PLAIN)
  v_uv = mix(a_shape.xy, a_shape.zw, corner);
#endif
  v_top = a_top;
#ifdef PLAIN
  v_top = mix(a_top, a_bottom, clamp((point.y - a_shape.y) / (a_place.w - 2.0 * a_shape.y), 0.0, 1.0));
  v_top.rgb *= v_top.a;
#endif
  v_canvas = a_place.xy + a_axes.xy * point.x + a_axes.zw * point.y;
  gl_Position = vec4(v_canvas / u_canvas.xy * 2.0 - 1.0, 0, 1);
})";

inline constexpr const char* kUiFragment = R"(
in vec2 v_canvas;
in vec4 v_top;
out vec4 o_color;  // alpha multiplied in
#ifdef BOX
in vec2 v_point;
flat in vec4 v_shape, v_shadow, v_bottom, v_line, v_light, v_shade;
flat in vec3 v_half;
#elif !defined(PLAIN)
in vec2 v_uv;
uniform sampler2D u_picture;
#endif

float Distance(vec2 p, vec2 halfSize, float radius) {
  radius = min(radius, min(halfSize.x, halfSize.y));
  vec2 q = abs(p) - halfSize + radius;
  return length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - radius;
}

#ifdef BOX
float Cover(float distance) { return clamp(0.5 - distance * v_half.z, 0.0, 1.0); }
vec4 Multiplied(vec4 c) { return vec4(c.rgb * c.a, c.a); }

vec4 Drawn() {
  float radius = v_shape.x, border = v_shape.y;
  vec2 inner = v_half.xy - border;
  float innerRadius = max(radius - border, 0.0);
  float plate = Cover(Distance(v_point, v_half.xy, radius));
  float field = border > 0.0 ? Cover(Distance(v_point, inner, innerRadius)) : 1.0;

  vec4 color = Multiplied(mix(v_top, v_bottom, clamp(v_point.y / (2.0 * inner.y) + 0.5, 0.0, 1.0)));
  if (v_light.a > 0.0) {
    float lit = v_light.a * (1.0 - Cover(Distance(v_point - v_shape.zw, inner, innerRadius)));
    color = vec4(v_light.rgb, 1) * lit + color * (1.0 - lit);
  }
  vec4 line = Multiplied(v_line);
  color = color * field + line * (1.0 - field) + color * (1.0 - field) * (1.0 - line.a);
  color *= plate;
  if (v_shade.a > 0.0) {
    float away = Distance(v_point - v_shadow.xy, v_half.xy + v_shadow.w, radius + v_shadow.w);
    float soft = v_shadow.z;  // the blur ends as far out as it reaches in
    float shade = soft > 0.0 ? 1.0 / (1.0 + exp(away * 3.4 / soft)) : Cover(away);
    color += Multiplied(v_shade) * shade * (1.0 - color.a);
  }
  return color;
}
#elif defined(PLAIN)
vec4 Drawn() { return v_top; }
#elif defined(LETTER)
vec4 Drawn() { return vec4(v_top.rgb * v_top.a, v_top.a) * texture(u_picture, v_uv).r; }
#else
vec4 Drawn() { return texture(u_picture, v_uv) * vec4(v_top.rgb * v_top.a, v_top.a); }
#endif

#ifdef CLIP
uniform vec4 u_clipAxes;   // canvas to the clip's own units
uniform vec4 u_clip;       // middle on the canvas, half size
uniform vec2 u_clipShape;  // radius, pixels a unit
vec4 Clipped(vec4 color) {
  vec2 p = v_canvas - u_clip.xy;
  p = vec2(dot(u_clipAxes.xy, p), dot(u_clipAxes.zw, p));
  return color * clamp(0.5 - Distance(p, u_clip.zw, u_clipShape.x) * u_clipShape.y, 0.0, 1.0);
}
#else
vec4 Clipped(vec4 color) { return color; }
#endif

#ifdef EFFECTS
uniform vec4 u_spanAxes;   // canvas to 0..1 over the picture, from its upper left
uniform vec2 u_span;
uniform vec4 u_tone;       // grey, white, alpha, power
uniform vec4 u_greyTint;
uniform vec4 u_gleam;      // highlight, sheen, sweep, dissolve
uniform vec4 u_spot;       // centre and size on the canvas
uniform vec2 u_fill;       // kind, part

float Grain(vec2 p) { return fract(sin(dot(floor(p), vec2(12.9898, 78.233))) * 43758.5453); }
float Band(float at, float width) { return smoothstep(width, 0.0, abs(at)); }

vec4 Changed(vec4 color) {
  vec2 uv = vec2(dot(u_spanAxes.xy, v_canvas - u_span), dot(u_spanAxes.zw, v_canvas - u_span));
  float value = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  color.rgb = mix(color.rgb, value * u_greyTint.rgb, u_tone.x);
  color.rgb = mix(color.rgb, vec3(color.a), u_tone.y);
  color.rgb = min(color.rgb * u_tone.w + u_gleam.x * color.a, vec3(color.a));
  float slant = uv.x * 0.75 + uv.y * 0.25;
  float gleam = Band(slant - (0.5 - u_gleam.y * 0.75), 0.16) * 0.6;
  if (u_gleam.z > 0.0) gleam += Band(slant - (1.1 - u_gleam.z * 1.2), 0.14) * 0.8;
  gleam *= smoothstep(0.8, 1.0, color.a);  // not on a plate's shadow
  color.rgb = mix(color.rgb, vec3(color.a), min(gleam, 1.0));
  if (u_gleam.w > 0.0) {  // eaten away in small squares with a glowing edge, from the top
    float left = Grain(uv * 26.0) * 0.5 + uv.y * 0.5 - u_gleam.w * 1.1 + 0.05;
    color.rgb = mix(color.rgb, vec3(1.0, 0.85, 0.23) * color.a, smoothstep(0.12, 0.0, left));
    color *= step(0.0, left);
  }
  if (u_spot.z > 0.0) {  // a round hole with a yellow ring
    float away = distance(v_canvas, u_spot.xy) - u_spot.z;
    color = mix(vec4(1.0, 0.851, 0.231, 1.0), color, smoothstep(6.0, 8.0, away)) * smoothstep(-1.0, 1.0, away);
  }
  if (u_fill.x == 1.0) color *= step(uv.x, u_fill.y);
  if (u_fill.x == 2.0)
    color *= step(fract(atan(uv.x - 0.5, 0.5 - uv.y) / 6.2831853 + 1.0), u_fill.y - 0.0001);
  return color * u_tone.z;
}
#else
vec4 Changed(vec4 color) { return color; }
#endif

void main() { o_color = Clipped(Changed(Drawn())); })";
