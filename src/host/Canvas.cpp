/*
 * Draws textured quads with OpenGL ES 2, gathered into batches so that few draw calls are needed.
 * Shapes are turned into corners in view pixels, already tinted, and wait in one array; a change
 * of blend, clip, technique or a texture's sampler, one texture too many or a full array sends
 * them. Matrices, colors and effects are stacks, whose top applies to what is drawn next. A frame
 * runs from begin, which resets the stacks and clears the view, to end, which sends the rest. What
 * the driver holds is kept in a Context, which begin makes anew after contextLost.
 */
#include "host/Canvas.h"

#include <GLES2/gl2.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <map>
#include <numbers>
#include <vector>

#include "host/print.h"

namespace {

// 4096 quads have 16384 corners, which the 16-bit indices can number.
constexpr int maxQuads = 4096, maxUnits = 8; // every OpenGL ES 2 chip has eight texture units

// One corner as the vertex program gets it; bindVertices describes this layout to OpenGL. The tint
// is part of it, so a change of color doesn't end a batch. The unit is a float because ES 2 has no
// integer attributes.
struct Vertex {
    float x, y, u, v;
    float r, g, b, a;
    float unit;
};

// Counted from the top left, with r and b just outside. send() turns it over for OpenGL, which
// counts from the bottom.
struct Clip {
    int l = 0, t = 0, r = 0, b = 0; // view pixels
    bool operator==(const Clip&) const = default;
};

struct Effect {
    Blend blend;
    // Not compared in settleEffect: it belongs to a texture, so use() deals with it.
    Sampler sampler;
    Clip clip;
    TechniquePtr technique;
};

// The view uniform is (2 / width, -2 / height). In a view of 1280 by 720, the point (640, 720)
// becomes (0, -1), the middle of the lower edge.
const char* const vertexProgram = R"(
attribute vec2 position;
attribute vec2 texcoord;
attribute vec4 color;
attribute float slot;
uniform vec2 view;
varying vec2 uv;
varying vec4 tint;
varying float unit;
void main() {
    uv = texcoord;
    tint = color;
    unit = slot;
    gl_Position = vec4(position * view + vec2(-1.0, 1.0), 0.0, 1.0);
})";

const char* const fragmentHead = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 uv;
varying vec4 tint;
)";

// Picture and tint are both premultiplied, and so is their product.
const char* const plainFragment = "void main() { gl_FragColor = texture2D(picture, uv) * tint; }";

// Which of the batch's textures a picture uses comes with its corners.
std::string batchFragment(int units) {
    if (units == 1) return std::string(fragmentHead) + "uniform sampler2D picture;" + plainFragment;
    std::string text = std::string(fragmentHead) + "varying float unit;\n";
    for (int i = 0; i < units; ++i) text += fmt::format("uniform sampler2D picture{};\n", i);
    text += "void main() {\n";
    // ES 2 can't pick a sampler by a computed index, so a chain of tests does. With three units,
    // below 0.5 is picture0, below 1.5 picture1, and the rest picture2. The halves leave room for
    // inexact interpolation.
    for (int i = 0; i < units - 1; ++i)
        text += fmt::format("if (unit < {}.5) gl_FragColor = texture2D(picture{}, uv) * tint; else ", i, i);
    return text + fmt::format("gl_FragColor = texture2D(picture{}, uv) * tint;\n}}", units - 1);
}

// Returns the shader even when it is bad: linking then fails, and that is where the collected
// messages are printed.
GLuint compile(GLenum kind, const std::string& source, std::string& error) {
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    char log[1024] = "";
    if (!good) glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    error += log;
    return shader;
}

// Has no destructor, and a copy shares the same id. Technique deletes its own program; those of a
// Context end with the driver's context.
struct Program {
    struct Uniform {
        GLint place = -1;
        GLenum type = GL_FLOAT;
    };
    GLuint id = 0; // stays 0 when it can't be built
    std::map<std::string, Uniform, std::less<>> uniforms;

    Program() = default;
    explicit Program(const std::string& fragment) {
        std::string error;
        GLuint program = glCreateProgram();
        for (GLuint shader : {compile(GL_VERTEX_SHADER, vertexProgram, error),
                              compile(GL_FRAGMENT_SHADER, fragment, error)}) {
            glAttachShader(program, shader);
            glDeleteShader(shader); // goes with the program
        }
        const char* const attributes[] = {"position", "texcoord", "color", "slot"};
        // Must come before linking to have an effect. The numbers are those that bindVertices
        // uses.
        for (GLuint i = 0; i < 4; ++i) glBindAttribLocation(program, i, attributes[i]);
        glLinkProgram(program);
        GLint good = 0, count = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &good);
        if (!good) {
            print(stderr, "drawing program: {}\n", error);
            glDeleteProgram(program);
            return;
        }
        id = program;
        glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
        // Only uniforms that the program really uses are listed, so setting one that was optimized
        // away does nothing.
        for (GLuint i = 0; i < static_cast<GLuint>(count); ++i) {
            char name[64];
            GLint size;
            Uniform uniform;
            glGetActiveUniform(program, i, sizeof name, nullptr, &size, &uniform.type, name);
            uniform.place = glGetUniformLocation(program, name);
            uniforms[name] = uniform;
        }
    }

    // As many of the sixteen numbers as the program asks for.
    void set(std::string_view name, const std::array<float, 16>& values) const {
        // glUniform writes to the program in use, so glUseProgram has to come first. Unknown names
        // are passed over.
        auto uniform = uniforms.find(name);
        if (uniform == uniforms.end()) return;
        GLint place = uniform->second.place;
        // The declared type decides how much is read: a vec2 takes the first two numbers and
        // ignores the other fourteen.
        switch (uniform->second.type) {
            case GL_FLOAT:
                glUniform1fv(place, 1, values.data());
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(place, 1, values.data());
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(place, 1, values.data());
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(place, 1, values.data());
                break;
            case GL_FLOAT_MAT4:
                glUniformMatrix4fv(place, 1, GL_FALSE, values.data());
                break;
            default:
                break;
        }
    }
    void set(std::string_view name, GLint unit) const {
        auto uniform = uniforms.find(name);
        if (uniform != uniforms.end()) glUniform1i(uniform->second.place, unit);
    }
};

// What lives in the graphics driver, and ends with its context.
struct Context {
    // Only places 1, 4 and 8 are filled, see program().
    std::array<Program, maxUnits + 1> programs; // by the number of textures
    GLuint vertices = 0, indices = 0, white = 0;
    int units = maxUnits; // how many textures share a call

    Context() {
        // A graphics chip passes over the textures that a pixel doesn't show. A processor reads them all,
        // which takes longer than a call.
        std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
        for (auto software : {"llvmpipe", "softpipe", "SwiftShader"})
            if (renderer.find(software) != renderer.npos) units = 1;
        std::vector<GLushort> order;
        // Two triangles for each quad: 0 1 2 and 0 2 3, then 4 5 6 and 4 6 7. They never change,
        // so a batch uploads only its corners.
        for (int i = 0; i < maxQuads; ++i)
            for (int corner : {0, 1, 2, 0, 2, 3}) order.push_back(static_cast<GLushort>(i * 4 + corner));
        glGenBuffers(1, &indices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(order.size() * sizeof order[0]),
                     order.data(), GL_STATIC_DRAW);
        glGenBuffers(1, &vertices);
        glGenTextures(1, &white);
        glBindTexture(GL_TEXTURE_2D, white);
        // The default filter expects smaller copies of the picture; without them the texture would
        // count as incomplete and read as black.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        // One white pixel lets plain fills share the program and the batch with pictures: white
        // times the tint is the tint.
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, "\xff\xff\xff\xff");
    }

    // Each one built stops the picture for a moment, so there are few.
    const Program& program(int units) {
        // Rounded up to 1, 4 or 8, so 3 textures use the program for 4. The samplers left over are
        // never chosen by a corner.
        units = units == 1 ? 1 : units <= 4 ? 4 : maxUnits;
        Program& program = programs[static_cast<size_t>(units)];
        if (program.id) return program;
        program = Program(batchFragment(units));
        glUseProgram(program.id);
        // Samplers keep their unit for as long as the program lives, so once is enough. The
        // program for one texture has no picture0; its sampler stays at unit 0, where it starts.
        for (int i = 0; i < units; ++i) program.set(fmt::format("picture{}", i), i);
        return program;
    }

    // Leaves both buffers bound, which send() counts on when it uploads and draws.
    void bindVertices() {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        const struct {
            GLint size;
            size_t offset;
        } parts[] = {{2, offsetof(Vertex, x)},
                     {2, offsetof(Vertex, u)},
                     {4, offsetof(Vertex, r)},
                     {1, offsetof(Vertex, unit)}};
        for (GLuint i = 0; i < 4; ++i) {
            glEnableVertexAttribArray(i);
            glVertexAttribPointer(i, parts[i].size, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                                  reinterpret_cast<const void*>(parts[i].offset));
        }
    }
};

} // namespace

std::optional<Factor> factorOf(int number) {
    // These are OpenGL's own numbers: 0, 1 and one unbroken range. send() can therefore pass a
    // Factor on by a cast.
    bool named = number == 0 || number == 1 || (number >= GL_SRC_COLOR && number <= GL_SRC_ALPHA_SATURATE);
    return named ? std::optional(static_cast<Factor>(number)) : std::nullopt;
}

// Parameters are kept here by name and handed over with each batch, so they can be set before the
// program is built and outlive a lost context.
struct Technique::State {
    struct Vector {
        std::string name;
        std::array<float, 16> values{};
    };
    struct Picture {
        std::string name;
        TexturePtr texture;
        Sampler sampler;
    };
    std::string fragment;
    std::vector<Vector> vectors;
    std::vector<Picture> pictures;
    Program program;
    // Weak, so that a technique doesn't keep a lost context alive.
    std::weak_ptr<Context> context; // in which the program was built

    template <class T>
    static T& named(std::vector<T>& list, const std::string& name) {
        for (T& item : list)
            if (item.name == name) return item;
        // Added at the end, so a picture keeps its place in the list and with it its texture unit.
        // The reference holds until the next addition.
        list.emplace_back().name = name;
        return list.back();
    }
};

struct Canvas::State {
    std::shared_ptr<Context> context;
    int width = 0, height = 0, drawCalls = 0;
    unsigned frame = 0;
    // With sending off, batches are still counted but don't reach the driver.
    bool batching = true, sending = true;

    std::vector<Matrix> matrices;
    std::vector<Color> colors;
    std::vector<Effect> effects;
    float tint[4];
    bool visible = true;

    // The batch: corners, and what they are drawn with.
    std::vector<Vertex> vertices{size_t(maxQuads) * 4};
    int quads = 0, units = 0;
    std::array<GLuint, maxUnits> textures;
    // What the waiting quads are drawn with, while effects.back() is what is asked for next.
    Effect effect;
    // Compared only when something is drawn, so effects pushed and popped with nothing between
    // them don't split a batch.
    bool effectChanged = true;

    Effect& pushEffect();
    void colorChanged();
    void settleEffect();
    void flush();
    void send();
    void setParameters(Technique::State& technique);
    const Program& program();
    int unitOf(GLuint texture);
    bool use(Texture& texture);
    void add(GLuint texture, const Point (&place)[4], const Point (&area)[4]);
    void fill(Point a, Point b, Point c, Point d);
};

// Adding light is the usual blend with an alpha of zero, so glowing pictures stay in the batch.
static bool addsLight(const Effect& effect) {
    // A technique is left out, since its own fragment may work out alpha in another way.
    return effect.blend == Blend{Factor::one, Factor::one} && !effect.technique;
}

// A copy of the last one, to be changed.
Effect& Canvas::State::pushEffect() {
    effectChanged = true;
    effects.push_back(effects.back());
    return effects.back();
}

// Premultiplies: red 1 at alpha 0.5 becomes 0.5. It depends on the blend as well, since added
// light needs alpha 0, which is why settleEffect calls it too.
void Canvas::State::colorChanged() {
    const Color& color = colors.back();
    visible = color.a > 0;
    tint[0] = static_cast<float>(color.r * color.a);
    tint[1] = static_cast<float>(color.g * color.a);
    tint[2] = static_cast<float>(color.b * color.a);
    tint[3] = addsLight(effects.back()) ? 0 : static_cast<float>(color.a);
}

void Canvas::State::settleEffect() {
    effectChanged = false;
    colorChanged();
    const Effect& next = effects.back();
    Blend blend = addsLight(next) ? Blend{} : next.blend;
    // Added light has become the usual blend by now, so going from one to the other doesn't end
    // the batch.
    if (blend == effect.blend && next.clip == effect.clip && next.technique == effect.technique) return;
    // Before the assignment, since the waiting quads must still be sent with the old effect.
    flush();
    effect = next;
    effect.blend = blend;
}

// Starts an empty batch. The list of textures is dropped too, so units are given out from 0 again.
void Canvas::State::flush() {
    if (quads) {
        ++drawCalls;
        if (sending) send();
    }
    quads = units = 0;
}

void Canvas::State::send() {
    const Program& program = this->program();
    glUseProgram(program.id);
    // The second factor is negative because the view counts downward and OpenGL upward.
    program.set("view", {2.0f / static_cast<float>(width), -2.0f / static_cast<float>(height)});
    // When the technique couldn't be built, the plain program draws instead and has no such
    // parameters.
    if (effect.technique && effect.technique->state_->program.id) setParameters(*effect.technique->state_);
    for (int i = units; i-- > 0;) { // unit 0 last: textures load through it
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(i));
        glBindTexture(GL_TEXTURE_2D, textures[static_cast<size_t>(i)]);
    }
    const Clip& clip = effect.clip;
    // In a view 720 high, a clip from 100 to 300 starts at 720 - 300 = 420 from the bottom and is
    // 200 high.
    glScissor(clip.l, height - clip.b, clip.r - clip.l, clip.b - clip.t);
    glBlendFunc(static_cast<GLenum>(effect.blend.src), static_cast<GLenum>(effect.blend.dst));
    // Replaces the whole buffer, so the driver can hand out new memory instead of waiting for the
    // last call to finish reading.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size_t(quads) * 4 * sizeof(Vertex)),
                 vertices.data(), GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, quads * 6, GL_UNSIGNED_SHORT, nullptr);
}

const Program& Canvas::State::program() {
    if (!effect.technique) return context->program(units);
    Technique::State& technique = *effect.technique->state_;
    // True at the first use and after a lost context. The context is noted even when building
    // fails, so a broken technique is reported once, not with each batch.
    if (technique.context.lock() != context) {
        technique.context = context;
        technique.program =
            Program(std::string(fragmentHead) + "uniform sampler2D picture;\n" + technique.fragment);
    }
    // A broken technique draws its pictures plainly.
    return technique.program.id ? technique.program : context->program(units);
}

void Canvas::State::setParameters(Technique::State& technique) {
    for (auto& vector : technique.vectors) technique.program.set(vector.name, vector.values);
    GLint unit = 0; // 0 is the picture itself
    for (auto& picture : technique.pictures) {
        // The unit is made active first, because loading, sampling and binding work on the active
        // one.
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(++unit));
        picture.texture->load(); // through its own unit
        picture.texture->sample(picture.sampler);
        glBindTexture(GL_TEXTURE_2D, picture.texture->id_);
        technique.program.set(picture.name, unit);
    }
}

int Canvas::State::unitOf(GLuint texture) {
    for (int unit = 0; unit < units; ++unit)
        if (textures[static_cast<size_t>(unit)] == texture) return unit;
    // With a technique only unit 0 is for the batch, as the ones above hold its own pictures. With
    // eight units, the ninth texture sends the batch and gets unit 0 of the next.
    if (units == (effect.technique ? 1 : context->units)) flush();
    textures[static_cast<size_t>(units)] = texture;
    return units++;
}

// False when there is nothing to see.
bool Canvas::State::use(Texture& texture) {
    // First, since it brings visible and the batch's clip up to date for what follows.
    if (effectChanged) settleEffect();
    if (!visible) return false;
    if (!texture.id_) texture.load();
    if (!texture.id_) return false;
    texture.lastFrame_ = frame;
    const Sampler& sampler = effects.back().sampler;
    if (texture.sampler_ != sampler) {
        // Quads already waiting with this texture would otherwise be drawn with the new sampler.
        flush(); // the sampler belongs to the texture, which the batch may hold
        texture.sample(sampler);
    }
    return true;
}

// The places are in view pixels, the areas in parts of the texture.
void Canvas::State::add(GLuint texture, const Point (&place)[4], const Point (&area)[4]) {
    // The upright box around the four corners. A turned quad may pass this test and still be out
    // of sight; the scissor then cuts it.
    auto [left, right] = std::minmax({place[0].x, place[1].x, place[2].x, place[3].x});
    auto [top, bottom] = std::minmax({place[0].y, place[1].y, place[2].y, place[3].y});
    const Clip& clip = effect.clip;
    if (right <= clip.l || left >= clip.r || bottom <= clip.t || top >= clip.b) return; // out of sight
    // Before unitOf, because a flush would forget the unit just given out.
    if (quads == maxQuads) flush();
    auto unit = static_cast<float>(unitOf(texture));
    // Worked out after unitOf, which may itself send the batch and set quads back to 0.
    Vertex* vertex = &vertices[size_t(quads) * 4];
    for (int i = 0; i < 4; ++i)
        vertex[i] = {static_cast<float>(place[i].x),
                     static_cast<float>(place[i].y),
                     static_cast<float>(area[i].x),
                     static_cast<float>(area[i].y),
                     tint[0],
                     tint[1],
                     tint[2],
                     tint[3],
                     unit};
    ++quads;
    if (!batching) flush();
}

void Canvas::State::fill(Point a, Point b, Point c, Point d) {
    if (effectChanged) settleEffect();
    if (!visible) return;
    const Matrix& matrix = matrices.back();
    // The texture is a single white pixel, so the area only has to be valid.
    add(context->white, {matrix(a), matrix(b), matrix(c), matrix(d)}, {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
}

Canvas::Canvas() : state_(std::make_unique<State>()) {}
Canvas::~Canvas() = default;

void Canvas::begin(int viewWidth, int viewHeight, const Matrix& worldToView, Color clear) {
    State& s = *state_;
    // Made here and not in the constructor, since it calls OpenGL, which needs a current context.
    if (!s.context) s.context = std::make_shared<Context>();
    s.width = viewWidth, s.height = viewHeight;
    s.drawCalls = 0;
    ++s.frame;
    // Each stack begins with one entry, which back() relies on. Entries left over from the last
    // frame are dropped.
    s.matrices.assign(1, worldToView);
    s.colors.assign(1, {});
    s.effects.assign(1, {{}, {}, {0, 0, viewWidth, viewHeight}, {}});
    s.effectChanged = true;
    s.context->bindVertices();
    glViewport(0, 0, viewWidth, viewHeight);
    // glClear obeys the scissor, so the last batch's clip would leave part of the view uncleared.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(static_cast<float>(clear.r), static_cast<float>(clear.g), static_cast<float>(clear.b), 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
}

void Canvas::end() {
    state_->flush();
    state_->effect = {}; // lets go of the last technique
}

// Remembers how deep each stack is, then pushes copies to be changed. The destructor goes back to
// those depths, whatever was pushed in between.
Canvas::Saved::Saved(Canvas& canvas)
    : canvas_(canvas),
      matrices_(canvas.state_->matrices.size()),
      colors_(canvas.state_->colors.size()),
      effects_(canvas.state_->effects.size()) {
    canvas.pushMatrix();
    canvas.pushColor();
}

Canvas::Saved::~Saved() {
    State& s = *canvas_.state_;
    s.matrices.resize(matrices_);
    while (s.effects.size() > effects_) canvas_.popEffect();
    // Popped by resize and not popColor, so the tint is worked out once, after the last one is
    // gone.
    s.colors.resize(colors_);
    s.colorChanged();
}

void Canvas::pushMatrix() {
    state_->matrices.push_back(state_->matrices.back());
}
void Canvas::popMatrix() {
    state_->matrices.pop_back();
}
void Canvas::translate(double x, double y) {
    apply({1, 0, 0, 1, x, y});
}
void Canvas::scale(double x, double y) {
    apply({x, 0, 0, y, 0, 0});
}
void Canvas::rotate(double radians) {
    double c = std::cos(radians), s = std::sin(radians);
    apply({c, s, -s, c, 0, 0});
}
void Canvas::apply(const Matrix& matrix) {
    state_->matrices.back() = state_->matrices.back() * matrix;
}
void Canvas::setMatrix(const Matrix& localToView) {
    state_->matrices.back() = localToView;
}
const Matrix& Canvas::matrix() const {
    return state_->matrices.back();
}

void Canvas::pushColor() {
    state_->colors.push_back(state_->colors.back());
}
void Canvas::popColor() {
    state_->colors.pop_back();
    state_->colorChanged();
}
void Canvas::setColor(const Color& color) {
    auto& colors = state_->colors;
    // Multiplied with the level below, not with the color it replaces, so two calls in a row don't
    // add up: the second simply wins. The lowest level takes the color as it is.
    colors.back() = colors.size() > 1 ? colors[colors.size() - 2] * color : color;
    state_->colorChanged();
}
const Color& Canvas::color() const {
    return state_->colors.back();
}

void Canvas::pushBlend(const Blend& blend) {
    state_->pushEffect().blend = blend;
}

void Canvas::pushSampler(const Sampler& sampler) {
    state_->pushEffect().sampler = sampler;
}

void Canvas::pushScissor(const Box& box) {
    const Matrix& m = matrix();
    // Turned into view pixels by the current matrix. A rotated box clips to the upright box around
    // it.
    Point corners[] = {m({box.l, box.t}), m({box.r, box.t}), m({box.r, box.b}), m({box.l, box.b})};
    auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [top, bottom] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    // A copy of the outer clip, whose edges are read before it is replaced. The new one can only
    // be smaller: within 0 to 100, a box from 80 to 150 becomes 80 to 100, and one from 120 to 150
    // becomes empty.
    Clip& clip = state_->pushEffect().clip;
    auto pixel = [](double edge, int low, int high) {
        return static_cast<int>(std::lround(std::clamp<double>(edge, low, high)));
    };
    clip = {pixel(left, clip.l, clip.r), pixel(top, clip.t, clip.b), pixel(right, clip.l, clip.r),
            pixel(bottom, clip.t, clip.b)};
}

void Canvas::pushTechnique(const TechniquePtr& technique) {
    state_->pushEffect().technique = technique;
    // Drawn with the old effect, since the new one becomes the batch's only in settleEffect.
    state_->flush(); // what waits still has the technique's old parameters
}

void Canvas::popEffect() {
    // Sent before the pop, as the caller may change the technique's parameters right after.
    if (state_->effects.back().technique) state_->flush();
    state_->effects.pop_back();
    state_->effectChanged = true;
}

void Canvas::drawRect(Texture& texture, const Box& target, const Box& texels) {
    if (!state_->use(texture)) return;
    const Matrix& m = matrix();
    // From texels to parts of the texture: with scale_ 2 and width_ 512, texel 128 becomes 0.5.
    double ku = texture.scale_ / texture.width_, kv = texture.scale_ / texture.height_;
    double l = texels.l * ku, t = texels.t * kv, r = texels.r * ku, b = texels.b * kv;
    state_->add(
        texture.id_,
        {m({target.l, target.t}), m({target.r, target.t}), m({target.r, target.b}), m({target.l, target.b})},
        {{l, t}, {r, t}, {r, b}, {l, b}});
}

void Canvas::drawQuad(Texture& texture, const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    if (!state_->use(texture)) return;
    const Matrix& m = matrix();
    double ku = texture.scale_ / texture.width_, kv = texture.scale_ / texture.height_;
    state_->add(texture.id_, {m({a.x, a.y}), m({b.x, b.y}), m({c.x, c.y}), m({d.x, d.y})},
                {{a.u * ku, a.v * kv}, {b.u * ku, b.v * kv}, {c.u * ku, c.v * kv}, {d.u * ku, d.v * kv}});
}

void Canvas::drawTriangle(Texture& texture, const Corner& a, const Corner& b, const Corner& c) {
    drawQuad(texture, a, b, c, c); // the second half is flat
}

void Canvas::fillRect(const Box& b) {
    state_->fill({b.l, b.t}, {b.r, b.t}, {b.r, b.b}, {b.l, b.b});
}

void Canvas::outlineRect(const Box& b) {
    fillRect({b.l, b.t, b.r, b.t + 1});
    fillRect({b.l, b.b - 1, b.r, b.b});
    // The upright sides leave out the corners, which would be drawn twice and show in a
    // translucent color.
    fillRect({b.l, b.t + 1, b.l + 1, b.b - 1});
    fillRect({b.r - 1, b.t + 1, b.r, b.b - 1});
}

void Canvas::line(Point from, Point to, double width) {
    double dx = to.x - from.x, dy = to.y - from.y, length = std::hypot(dx, dy);
    if (length == 0) return;
    // Half the width at a right angle to the line. From (0, 0) to (10, 0) with width 4 it is (0,
    // 2), so the quad reaches from y = 2 to y = -2. A line without length has no direction and
    // would divide by zero, hence the return above.
    double nx = -dy / length * width / 2, ny = dx / length * width / 2;
    state_->fill({from.x + nx, from.y + ny}, {to.x + nx, to.y + ny}, {to.x - nx, to.y - ny},
                 {from.x - nx, from.y - ny});
}

// Point k of a circle of that many sides; an even number, since two sides make a quad.
static constexpr int circleSides = 48;
static Point onCircle(double x, double y, double radius, int k) {
    double angle = 2 * std::numbers::pi * k / circleSides;
    return {x + radius * std::cos(angle), y + radius * std::sin(angle)};
}

void Canvas::fillCircle(double x, double y, double radius) {
    // Each quad has the center and three points of the rim, which is two slices: 24 quads make the
    // circle.
    for (int k = 0; k < circleSides; k += 2)
        state_->fill({x, y}, onCircle(x, y, radius, k), onCircle(x, y, radius, k + 1),
                     onCircle(x, y, radius, k + 2));
}

void Canvas::outlineCircle(double x, double y, double radius) {
    // A ring one unit wide, between radius - 1 and radius, so it stays inside the circle that
    // fillCircle covers.
    for (int k = 0; k < circleSides; ++k)
        state_->fill(onCircle(x, y, radius, k), onCircle(x, y, radius, k + 1),
                     onCircle(x, y, radius - 1, k + 1), onCircle(x, y, radius - 1, k));
}

void Canvas::fillView(const Color& color) {
    Saved saved(*this);
    // No matrix, so the box is in view pixels. The color is still multiplied with the outer one,
    // and the current clip and blend apply.
    setMatrix({});
    setColor(color);
    fillRect({0, 0, double(state_->width), double(state_->height)});
}

void Canvas::flush() {
    state_->flush();
}
int Canvas::drawCalls() const {
    // Counted since begin. Quads that still wait aren't in it until a flush.
    return state_->drawCalls;
}
void Canvas::setBatching(bool on) {
    state_->batching = on;
}
void Canvas::setUnits(int textures) {
    // Needs a context, so begin must have run. A context made later starts with its own choice
    // again.
    state_->context->units = std::min(textures, maxUnits);
}
void Canvas::setSending(bool on) {
    state_->sending = on;
}
void Canvas::contextLost() {
    // Nothing is deleted, as the names ended with the driver's context. The techniques' weak
    // pointers expire, so they build their programs again.
    state_->context.reset();
}

Technique::Technique(std::string fragment) : state_(std::make_unique<State>()) {
    state_->fragment = std::move(fragment);
}

Technique::~Technique() {
    // Only while the context lives that built it; in a later one the same number could belong to
    // another program. An id of 0 is ignored by OpenGL.
    if (!state_->context.expired()) glDeleteProgram(state_->program.id);
}

void Technique::setMatrix(const std::string& name, const std::array<float, 16>& values) {
    // Read when a batch is sent, not when something is drawn. Between two drawings with different
    // values under one technique, Canvas::flush has to be called.
    State::named(state_->vectors, name).values = values;
}

void Technique::setVector(const std::string& name, float x, float y, float z, float w) {
    // The other twelve numbers become 0, and Program::set hands over only as many as the uniform
    // has.
    State::named(state_->vectors, name).values = {x, y, z, w};
}

void Technique::setTexture(const std::string& name, TexturePtr texture, Sampler sampler) {
    auto& picture = State::named(state_->pictures, name);
    picture.texture = std::move(texture);
    picture.sampler = sampler;
}
