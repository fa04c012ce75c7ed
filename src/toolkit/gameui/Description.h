#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "host/Canvas.h"
#include "host/Geometry.h"
#include "host/Record.h"

// What a layout document says, converted once and shared by every widget tree built from it.
namespace gameui {

// A picture as a document names it: a file, or a frame of a sprite sheet.
struct FileData {
    enum class Type { none, image, sprite };
    Type type = Type::none;
    std::string path;  // the file, or the frame's name
    std::string plist; // the sheet
    bool operator==(const FileData&) const = default;
};

// How a presentation of a widget is drawn.
struct PssData {
    enum class Type { image, sprite, text, rect, particle };
    Type type = Type::image;
    FileData file;           // image, sprite; particle: the path of its document
    bool scale9 = false;     // image, sprite: grows without spoiling its frame
    std::optional<Box> cuts; // the part that stretches, in texels; absent: the middle third
    std::optional<double> z; // a small one lies in front; absent counts as 0
    std::optional<double> alpha;
    std::string text;   // text
    std::string bmfont; // empty: the TrueType font
    int fontHeight = 24;
    int horiAlignmentType = 0;  // 0 left, 1 centre, 2 right
    std::optional<Color> color; // text, rect
    // What only layouts of the older editor say.
    bool flipx = false, flipy = false; // image, sprite
    double animFps = 0;                // sprite: above 0, the file's path names an action that plays
    std::optional<double> lineWidth{}; // text
    RecordPtr particles{};             // particle: its document; the file is its texture
};

struct Description;
using DescriptionPtr = std::shared_ptr<const Description>;

// One widget. Anchors run from -0.5 to 0.5, y grows downward, angles are radians.
struct Description {
    std::string type = "gameui.Node";
    std::string name;
    std::vector<DescriptionPtr> childs;

    bool visible = true;
    double anchorx = 0, anchory = 0;
    std::optional<double> relateAnchorx, relateAnchory; // absent: the anchor
    std::optional<double> width, height, x, y;
    std::optional<double> leftMargin, rightMargin, topMargin, bottomMargin; // kept when the father is resized
    double scalex = 1, scaley = 1, rotation = 0;
    std::optional<Color> color;
    std::optional<Blend> blendEff;
    double alpha = 1;
    bool touchEnable = false, clipAble = false;
    std::vector<std::pair<std::string, PssData>> pssData;

    // Of single kinds.
    std::optional<double> progressPercent;  // loading bar
    std::optional<double> percent;          // slider, 0 to 100
    std::string ccsPath;                    // nested layout
    std::optional<int> scrollDirectionType; // scroll view: 0 vertical, 1 both, 2 horizontal
    bool directionType = false;             // list views: vertical
    int verticalType = 0, horizontalType = 0;
    double itemMargin = 0;
    bool isBounceEnabled = false;
    struct Control {          // of the older editor
        std::string selector; // what its taps are called
        bool enabled = true, state = false;
    } control{};
};

// One property of one node, key frame by key frame.
struct Timeline {
    enum class Property { position, alpha, scale, rotationSkew, anchorPoint, visibleForFrame, fileData };
    struct Frame {
        int index = 0;
        bool tween = true; // false: the value holds until the next key frame
        int easing = 0;
        double x = 0, y = 0; // as the document has them; position: the way from the node's own place, y up
        double value = 0;    // alpha 0 to 255; visibility 0 or 1
        FileData texture;
    };
    std::string nodeName; // the widget it drives
    Property property = Property::position;
    Point origin; // position: where the widget stands by itself
    std::vector<Frame> frames;
};

// A named range of frames, both ends included.
struct Clip {
    std::string name;
    int startIndex = 0, endIndex = 0;
};

struct ActionData {
    double fps = 60;
    std::vector<Timeline> timelines; // those that drive a widget, in document order
    std::map<std::string, Clip, std::less<>> trailers;
};
using ActionDataPtr = std::shared_ptr<const ActionData>;

// A layout document, ready to build from.
struct Document {
    DescriptionPtr root;
    ActionDataPtr actionData;
};

} // namespace gameui
