// The look of everything, as shader sources. One formula lights corners and pixels alike.
#pragma once

namespace shaders {

// What all programs know of the picture that is drawn; struct FrameValues fills it.
inline constexpr char kFrame[] = R"(
layout(std140) uniform Frame {
  mat4 view, sunView;
  vec4 sun, sunColor, sky, earth, fogColor;  // sun: towards it
  vec4 toEye, halfway;                       // one direction for the whole picture; toEye.w: size of a unit
  vec4 fog;                                  // start, end; zw: the brightest place of the picture
  vec4 grade;                                // exposure, saturation, vignette, one texel of the shadow map
  vec4 area;                                 // of the ground: x, z, width, depth
  vec4 vignette;                             // colour of the corners; a: what they lose at most
  vec4 floorGrade;                           // multiplies the ground; a: saturation
  vec4 snow;                                 // colour; a: how much lies on the ground
  vec4 window;                               // left, bottom, width, height of the picture in pixels
  vec4 stillScale, stillShift;               // from places in the map `shade` to those in `still`; a: one texel of that
};
uniform sampler2DShadow shade, still;        // what moves and what never does, or all of it in `shade`

vec3 tone(vec3 c) { c = max(c, 0.); return sqrt(c * (1. + c * .12) / (1. + c * .55)); }
vec3 saturate(vec3 c, float much) { return mix(vec3(dot(c, vec3(.3, .59, .11))), c, much); }

vec3 finished(vec3 c) { return tone(saturate(c, grade.y) * grade.x); }
vec3 darker(vec3 paint) {  // a floor of this colour without the sun, 0 to 1
  return 1. - finished(paint * sky.rgb) / finished(max(paint, .001) * (sky.rgb + sunColor.rgb * sun.y));
}
vec3 exposed(vec2 v) { v -= fog.zw; return grade.x * (1. - min(grade.z * dot(v, v), vignette.a) * (1. - vignette.rgb)); }

// paint: rgb squared, look; v: place in the picture, -0.5 to 0.5. The light that always reaches the
// surface and the light that a shadow takes away.
void shine(vec3 n, vec4 paint, float open, float fogged, float flash, vec2 v, out vec3 always, out vec3 sunny) {
  float gloss = max(-paint.a, 0.), glow = max(paint.a, 0.);
  float lit = clamp(dot(n, sun.xyz) * 1.1 + .08, 0., 1.);
  float rim = 1. - max(dot(n, toEye.xyz), 0.);
  rim *= rim * rim;
  float spot = max(dot(n, halfway.xyz), 0.);
  spot *= spot; spot *= spot; spot *= spot; spot *= spot;
  always = paint.rgb * mix(earth.rgb, sky.rgb, n.y * .5 + .5) * open + sky.rgb * (rim * open * (.16 + .5 * gloss));
  sunny = (paint.rgb * (.55 + .45 * open) + spot * gloss * .9) * sunColor.rgb * lit;
  always = mix(mix(always, paint.rgb * 2.2, glow), flash < 0. ? vec3(2.4, .08, .04) : min(paint.rgb * 2.4 + .3, 1.6), abs(flash));
  sunny *= (1. - glow) * (1. - abs(flash));
  fogged *= 1. - glow * .7;
  fogged *= fogged * (3. - 2. * fogged);
  always = mix(always, fogColor.rgb, fogged);
  sunny *= 1. - fogged;
  vec3 exposure = exposed(v);
  always = saturate(always, grade.y) * exposure;
  sunny = saturate(sunny, grade.y) * exposure;
}

float sunlit(vec3 at) {
  vec2 e = vec2(grade.w, 0);
  return (texture(shade, at + e.xyy) + texture(shade, at - e.xyy) + texture(shade, at + e.yxy) + texture(shade, at - e.yxy)) * .25;
}
)";

// CLOSE is defined for figures that are lit at every pixel, GRADED for those with colours of their
// own.
inline constexpr char kFigureVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;      // w: light left by neighbours; negative: takes the dye
layout(location = 2) in vec4 color;       // a: look
layout(location = 3) in vec4 row0;        // the bone's matrix
layout(location = 4) in vec4 row1;
layout(location = 5) in vec4 row2;
layout(location = 6) in vec4 dye;         // a: flash
layout(location = 7) in vec4 multiply;    // the figure's own grading; a: saturation
layout(location = 8) in vec4 add;        // a: snow; below 0: how bare of paint it is
#ifdef CLOSE
out vec3 N; out vec4 P; out vec3 S; out vec3 L;
flat out vec4 M; flat out vec3 A;
#else
out vec3 shown;
#endif
void main() {
  vec4 p = vec4(position, 1);
  vec3 at = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
  vec3 n = normalize(vec3(dot(row0.xyz, normal.xyz), dot(row1.xyz, normal.xyz), dot(row2.xyz, normal.xyz)));
  gl_Position = view * vec4(at, 1);
  vec3 rgb = normal.w < 0. ? dye.rgb : color.rgb;
  vec4 paint = vec4(rgb * rgb, color.a * 2. - 1.);
#ifdef GRADED
  paint = mix(paint, vec4(snow.rgb * snow.rgb, 0), max(add.a, 0.) * smoothstep(.35, .8, n.y));
  float light = dot(paint.rgb, vec3(.3, .59, .11));
  vec3 plastic = dye.rgb * dye.rgb * (.5 + .5 * light + .9 * smoothstep(.1, 1.2, position.y)) + .32 * dye.g * dye.g * smoothstep(.72, .9, light);
  paint = mix(paint, vec4(plastic, -.3), max(-add.a, 0.));
#endif
  vec3 s = (sunView * vec4(at + n * (.07 * toEye.w), 1)).xyz * .5 + .5;
  s.z -= .0012;
  float fogged = clamp((gl_Position.w - fog.x) / (fog.y - fog.x), 0., 1.);
#ifdef CLOSE
  N = n; P = paint; S = s; L = vec3(abs(normal.w), fogged, dye.a); M = multiply; A = add.rgb;
#else
  vec3 always, sunny;
  shine(n, paint, abs(normal.w), fogged, dye.a, gl_Position.xy / gl_Position.w * .5, always, sunny);
  float lit = texture(shade, s) * texture(still, s * stillScale.xyz + stillShift.xyz);
  shown = tone(always + sunny * lit);
#ifdef GRADED
  shown = saturate(shown, multiply.a) * multiply.rgb + add.rgb;
#endif
#endif
})";
// The CLOSE half lights the figure again at each pixel, from values the vertex stage passed on
// untouched. Interpolation shortens N, so it is made a unit again before shine. The place in the
// picture is given as vec2(0), the middle, so a figure gets one exposure all over instead of
// darkening towards the corners. sunlit reads only `shade`, four times, whereas the plain path
// looks once into `shade` and once into `still`. M and A are flat and belong to the whole figure.
// Both stages need the same CLOSE, or their ins and outs do not match.
inline constexpr char kFigurePixel[] = R"(
out vec4 result;
#ifdef CLOSE
in vec3 N; in vec4 P; in vec3 S; in vec3 L;
flat in vec4 M; flat in vec3 A;
void main() {
  vec3 always, sunny;
  shine(normalize(N), P, L.x, L.y, L.z, vec2(0), always, sunny);
  result = vec4(saturate(tone(always + sunny * sunlit(S)), M.a) * M.rgb + A, 1);
}
#else
in vec3 shown;
void main() { result = vec4(shown, 1); }
#endif
)";

// It reads position and the three bone rows from the same locations as kFigureVertex, so one
// vertex layout can serve both, and a bone bends the shadow just as it bends the figure. Normals
// and colours are not needed. Depths are stored as they are: the shift along the normal and the
// small step towards the sun that keep a surface from shading itself belong to the shaders that
// read the map.
inline constexpr char kShadowVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 3) in vec4 row0;
layout(location = 4) in vec4 row1;
layout(location = 5) in vec4 row2;
void main() {
  vec4 p = vec4(position, 1);
  gl_Position = sunView * vec4(dot(row0, p), dot(row1, p), dot(row2, p), 1);
})";
// Nothing is coloured: the depth is written without the pixel shader's help, and ShadowMap has no
// colour buffer to take a result.
inline constexpr char kShadowPixel[] = "void main() {}";

// Four vertices are made from gl_VertexID alone, in the order of a triangle strip, so no vertex
// attributes are read. Each corner is -1 or 2, which makes the square three times as wide as the
// area: with x -64 and width 128 it runs from -192 to 192. T therefore leaves 0 to 1 out there,
// and the texture's wrap mode decides what the rim shows. The small step in S.z keeps the ground
// from shading itself.
inline constexpr char kGroundVertex[] = R"(
out vec2 T; out vec3 S;
void main() {
  vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2) * 3. - 1.;  // its rim goes on beyond the area
  vec4 at = vec4(area.x + corner.x * area.z, 0, area.y + corner.y * area.w, 1);
  gl_Position = view * at;
  T = corner;
  S = (sunView * at).xyz * .5 + .5;
  S.z -= .001;
})";
// The order of the steps matters. The floor's own grade works on the painted colour, squaring then
// brings it to the scale in which light adds up, and snow covers it before any light falls. Light
// left by neighbours counts fully for the sky but by half for the sun: at .4 the sky gives .4 and
// the sun .7. gl_FragCoord.w holds one over the clip w, so its inverse is the distance that
// figures use for their fog, and .25 of the way smooths to about .16. Fog comes before exposure,
// and tone is last.
inline constexpr char kGroundPixel[] = R"(
in vec2 T; in vec3 S;
out vec4 result;
uniform sampler2D picture;
void main() {
  vec4 t = texture(picture, T);  // a: light left by what stands there
  t.rgb = saturate(t.rgb, floorGrade.a) * floorGrade.rgb;
  t.rgb = mix(t.rgb * t.rgb, snow.rgb * snow.rgb, snow.a);
  float fogged = clamp((1. / gl_FragCoord.w - fog.x) / (fog.y - fog.x), 0., 1.);
  fogged *= fogged * (3. - 2. * fogged);
  vec2 v = (gl_FragCoord.xy - window.xy) / window.zw - .5;
  vec3 c = t.rgb * (sky.rgb * t.a + sunColor.rgb * (sun.y * sunlit(S) * (.5 + .5 * t.a)));
  c = saturate(mix(c, fogColor.rgb, fogged), grade.y) * exposed(v);
  result = vec4(tone(c), 1);
})";

// A square of the floor as it shows without whatever moves; a: how much of the sun reaches it.
inline constexpr char kFloorPaintVertex[] = R"(
layout(location = 0) in vec4 square;  // its place in the texture, its corner in the world
out vec2 T; out vec3 S;
void main() {
  vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2), at = square.zw + corner * 4.;
  T = (square.xy + corner) / 16.;
  S = (sunView * vec4(at.x, 0, at.y, 1)).xyz * .5 + .5;
  S.z -= .001;
  S = S * stillScale.xyz + stillShift.xyz;
  gl_Position = vec4((square.xy + corner) / 8. - 1., 0, 1);
})";
// Fog and dark corners stay out, as they change with the camera; kFloorVertex adds them later.
// Alpha says how much a passing shadow can still take away, compared with a floor in full sun,
// judged by green alone because one channel is left. Where `still` lets no sun through, c equals
// the finished dark colour and alpha is 0, so a second shadow darkens nothing twice. In full sun
// with t.a at 1 it is .8: the rest is headroom, since a lower t.a can push the ratio above one.
// kFloorVertex divides by the same .8, so both must change together.
inline constexpr char kFloorPaintPixel[] = R"(
in vec2 T; in vec3 S;
out vec4 result;
uniform sampler2D picture;
void main() {
  vec4 t = texture(picture, T);
  t.rgb = saturate(t.rgb, floorGrade.a) * floorGrade.rgb;
  t.rgb = mix(t.rgb * t.rgb, snow.rgb * snow.rgb, snow.a);
  vec2 e = vec2(stillScale.a, 0);
  float lit = (texture(still, S + e.xyy) + texture(still, S - e.xyy) + texture(still, S + e.yxy) + texture(still, S - e.yxy)) * .25;
  vec3 dark = t.rgb * sky.rgb * t.a, c = dark + t.rgb * sunColor.rgb * (sun.y * lit * (.5 + .5 * t.a));
  c = finished(c);
  result = vec4(c, .8 * (1. - finished(dark).g / max(c.g, .001)) / darker(t.rgb).g);
})";

// The shadows of all that moves, as they fall on a cell of the floor, already soft.
inline constexpr char kFloorShadeVertex[] = R"(
layout(location = 0) in vec4 cell;
out vec3 S;
void main() {
  vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2) * 4.5 - .25;  // a rim for who reads between two
  gl_Position = sunView * vec4(cell.x + corner.x, 0, cell.y + corner.y, 1);
  S = gl_Position.xyz * .5 + .5;
  S.z -= .001;
})";
// The comparison gives 1 for lit, so it is turned round: 0 is no shadow and 1 a full one. Beyond
// the shadow map its border counts as lit and gives 0, which leaves the floor as painted.
// kFloorPixel reads the red channel and multiplies it by the alpha of the painted floor.
inline constexpr char kFloorShadePixel[] = R"(
in vec3 S;
out vec4 result;
void main() { result = vec4(1. - texture(shade, S)); })";

// SHADED: something that moves may keep the sun off. What the picture does to a colour, by its fog
// and its dark corners, is worked out for three shades at each corner: a curve through them serves
// the pixels.
inline constexpr char kFloorVertex[] = R"(
layout(location = 0) in vec4 cell;
out vec2 T;
out vec3 A, B, C;
#ifdef SHADED
out vec2 S;
flat out vec3 D, F;
#endif
void main() {
  vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2);
  vec4 at = vec4(cell.x + corner.x * 4., 0, cell.y + corner.y * 4., 1);
  gl_Position = view * at;
  T = at.xz / 64.;
  float fogged = clamp((gl_Position.w - fog.x) / (fog.y - fog.x), 0., 1.);
  fogged *= fogged * (3. - 2. * fogged);
  vec3 exposure = exposed(gl_Position.xy / gl_Position.w * .5), haze = saturate(fogColor.rgb, grade.y);
  vec3 light = vec3(.045, .3, 1.2), x = tone(light * grade.x);
  vec3 dark = tone(mix(light.xxx, haze, fogged) * exposure);
  vec3 middle = tone(mix(light.yyy, haze, fogged) * exposure);
  vec3 bright = tone(mix(light.zzz, haze, fogged) * exposure);
  vec3 rise = (middle - dark) / (x.y - x.x);
  C = ((bright - middle) / (x.z - x.y) - rise) / (x.z - x.x);
  B = rise - C * (x.x + x.y);
  A = dark - x.x * (B + C * x.x);
#ifdef SHADED
  S = (sunView * at).xy * .5 + .5;
  vec3 sunlight = sky.rgb + sunColor.rgb * sun.y, low = finished(.06 * sunlight), high = finished(.5 * sunlight);
  D = darker(vec3(.06)) / .8;
  F = (darker(vec3(.5)) / .8 - D) / (high - low);
  D -= F * low;
#endif
})";
// The passing shadow comes off first, because fog and exposure lie over the shaded colour and the
// curve A, B, C stands for both. D + F * t is the share a full shadow takes from a floor of this
// colour, already divided by .8: where that share is a half it reads .625, and with t.a at .8 and
// a full shadow the pixel loses .8 * .625, a half. It is a straight line through two shades, so it
// is near rather than exact between them. Without SHADED alpha is not used.
inline constexpr char kFloorPixel[] = R"(
in vec2 T;
in vec3 A, B, C;
out vec4 result;
uniform sampler2D picture;
#ifdef SHADED
in vec2 S;
flat in vec3 D, F;
uniform sampler2D passing;
#endif
void main() {
  vec4 t = texture(picture, T);
#ifdef SHADED
  t.rgb -= t.rgb * (D + F * t.rgb) * (t.a * texture(passing, S).r);
#endif
  result = vec4(A + t.rgb * (B + t.rgb * C), 1);
})";

// The kinds count as in Quad::Kind. SPOTS: only discs and rings, which most effects are made of; a
// processor works out every branch for every pixel.
inline constexpr char kQuadVertex[] = R"(
layout(location = 0) in vec4 centre;  // w: kind
layout(location = 1) in vec4 right;   // w: value
layout(location = 2) in vec4 up;      // w: glow
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 second;
out vec2 T;
flat out vec4 C, D;
flat out vec4 K;  // kind, value, glow, width / height
void main() {
  vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2) * 2. - 1.;
  T = corner;
  C = color;
  D = second;
  K = vec4(centre.w, right.w, up.w, length(right.xyz) / max(length(up.xyz), .0001));
  gl_Position = view * vec4(centre.xyz + right.xyz * corner.x + up.xyz * corner.y, 1);
})";
// Colours leave multiplied by their alpha, and glow lowers only the alpha: at glow 1 it is 0, so a
// blend of one and one minus alpha purely adds light. A disc's value is capped at .98 because
// smoothstep needs its two edges apart. In a ring D.x is the missing share of the turn, counted
// clockwise from the top: .25 leaves out the last quarter. With SPOTS that cut is gone and other
// kinds come out as plain squares, so only discs and whole rings may be drawn with it. The picture
// branch returns early, as its texture is multiplied by alpha already.
inline constexpr char kQuadPixel[] = R"(
in vec2 T;
flat in vec4 C, D;
flat in vec4 K;
out vec4 result;
uniform sampler2D picture;
float noise(vec2 p) {
  vec2 i = floor(p), f = p - i;
  f *= f * (3. - 2. * f);
  vec4 h = fract(sin(vec4(0, 1, 57, 58) + dot(i, vec2(1, 57))) * 4375.85);
  return mix(mix(h.x, h.y, f.x), mix(h.z, h.w, f.x), f.y);
}
void main() {
  vec4 c = C;
  float r = length(T);
  int kind = int(K.x + .5);
  if (kind == 0) {
    c.a *= 1. - smoothstep(min(K.y, .98), 1., r);
  } else if (kind == 1) {
    float inner = 1. - K.y;
    c.a *= smoothstep(inner - .06, inner, r) * (1. - smoothstep(.94, 1., r));
#ifndef SPOTS
    c.a *= step(fract(atan(T.x, T.y) / 6.2831853), 1. - D.x);
  } else if (kind == 2) {
    float edge = r + (noise(T * 3. + K.y) - .5) * .7;
    c.a *= 1. - smoothstep(.5, .85, edge);
  } else if (kind == 3) {
    float across = 1. - abs(T.x);
    float wave = .88 + .12 * sin((T.y / max(K.w, .001) - K.y) * 2.);
    c.rgb = mix(c.rgb, vec3(1), smoothstep(.45, .9, across) * .8);
    c.a *= smoothstep(0., .5, across) * wave;
  } else if (kind == 4) {
    float across = 1. - abs(T.x), along = T.y * .5 + .5;
    c.rgb = mix(c.rgb, vec3(1), smoothstep(.5, .95, across) * .6);
    c.a *= smoothstep(0., .4, across) * (K.y < 1. ? smoothstep(0., 1. - K.y, along) : 1.);
  } else if (kind == 5) {
    vec2 a = abs(T);
    c.a *= 1. - smoothstep(.5, .62, sqrt(a.x) + sqrt(a.y) - .35);
  } else if (kind == 6) {
    vec2 p = vec2(T.x * K.w, T.y), q = abs(p) - vec2(K.w - 1., 0);  // units of half the height
    float edge = length(max(q, 0.)), beyond = (T.x * .5 + .5 - K.y) * K.w * 2.;
    float fill = step(beyond, 0.) * step(edge, .72);
    c = mix(D, vec4(C.rgb * (1. + .25 * step(.1, T.y)), C.a), fill);
    c.a *= 1. - smoothstep(.9, 1., edge * (1. + 1.2 * step(.28, beyond)));  // what is empty is slim
  } else if (kind == 7) {
    float inside = min(K.w * (1. - abs(T.x)), 1. - abs(T.y)), along = T.y * .5 + .5;
    if (D.x > 0.) {
      inside = D.z > 0. ? min(1. - r, r - D.z) : 1. - r;
      along = r;
      float side = D.x - atan(abs(T.x), T.y);  // radians to the sector's edge
      if (D.x < 3.) inside = min(inside, r * sin(clamp(side, -1.5, 1.5)));
    }
    c.a *= smoothstep(0., D.y * .3, inside);
    if (D.w > 0.) {  // embers: dark in a soft edge of ash, on ground of any colour
      c.rgb = mix(vec3(.5, .42, .36), vec3(.1, .08, .08), smoothstep(0., D.y * 5., inside));
      c.a *= smoothstep(0., D.y * 2., inside) * (.3 + .25 * D.w);
    } else {  // pale in a rim of two colours: seen on ground of any colour
      float hot = max(K.y - 1., 0.), rim = 1. - smoothstep(D.y * .8, D.y, inside);
      float pale = mix(.45, .1, hot), full = along < K.y ? mix(.28, .85, hot) : .07;
      c.rgb = mix(c.rgb, vec3(1, .9, .74), mix(pale, .9 * step(D.y * .4, inside), rim));
      c.a *= mix(full, 1., rim);
    }
  } else {
    vec4 t = texture(picture, vec2(T.x, -T.y) * .5 + .5);  // alpha is multiplied in
    result = vec4(t.rgb * c.rgb, t.a * (1. - K.z)) * c.a;
    return;
#endif
  }
  result = vec4(c.rgb * c.a, c.a * (1. - K.z));
})";

// Vertices 0 and 1 lie on the sharp edge, 2 and 3 on the soft one, each pair across the full
// width, so `soft` grows from 0 to 1 over the band. T is both the place on the screen and the
// place in `small`, which must therefore show the same view as the full picture. Either end of the
// band may be the higher one; swapping them turns the winding round.
inline constexpr char kLensVertex[] = R"(
uniform vec2 band;  // from sharp to soft, as fractions of the height
out vec2 T; out float soft;
void main() {
  soft = float(gl_VertexID / 2);
  T = vec2(gl_VertexID % 2, mix(band.x, band.y, soft));
  gl_Position = vec4(T * 2. - 1., 0, 1);
})";
// The middle counts twice and four diagonal neighbours once each, hence the division by 6, which
// keeps the brightness. Alpha reaches 1 at soft .625, so the blur fades in over the sharp picture
// and then replaces it for the rest of the band. Unlike in kQuadPixel the colour is not multiplied
// by alpha, so the blend has to do that.
inline constexpr char kLensPixel[] = R"(
in vec2 T; in float soft;
out vec4 result;
uniform vec2 texel;
uniform sampler2D small;
void main() {
  vec2 e = texel * 1.4;
  vec3 c = texture(small, T).rgb * 2. + texture(small, T + e).rgb + texture(small, T - e).rgb
         + texture(small, T + vec2(e.x, -e.y)).rgb + texture(small, T - vec2(e.x, -e.y)).rgb;
  result = vec4(c / 6., min(soft * 1.6, 1.));
})";

}  // namespace shaders
