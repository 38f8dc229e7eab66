#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/geom.h"
#include "base/ref.h"

namespace engine {

class Action;
class Attachment;
class Renderer;

constexpr Color3B kGrey{166, 166, 166}; // the usual tint of what is pressed or can't be had

// What moves by itself between the actions and the updates of a frame, in this order.
enum class Motion : uint8_t { None, Skeleton, Particles };

// Something on the screen, or a place to hang things on: its place, its look, its children, and the
// actions, timers and listeners that live and end with it. A parent holds its children.
//
// A node built off stage sleeps: its actions, timers and listeners start when it enters. Removal calls
// onExit at once and, by default, cleanup, which ends all three for good.
class Node : public Ref {
public:
    static constexpr int kNoTag = -1;

    Node();
    ~Node() override;

    // To override. Each onEnter is followed by exactly one onExit. The base's onEnter wakes the node and
    // then enters its children, the base's onExit lets the children exit.
    virtual bool init() { return true; }
    virtual void onEnter();
    virtual void onExit();
    virtual void cleanup();
    virtual void update(float dt);                              // each frame while everyFrame is on
    virtual void advance(float dt);                             // each frame while moveAs is on
    virtual void draw(Renderer& renderer, const Affine& world); // the node's own picture

    // Family. Scroll views pass these on to their content.
    virtual void add(Node* child, int z = 0, std::string_view name = {});
    virtual void removeChildren(bool cleanup = true);
    virtual Node* child(std::string_view name) const; // direct children only; null when there is none
    virtual Node* childByTag(int tag) const;
    virtual std::vector<Ptr<Node>> children() const; // a held copy in drawing order, free to change the tree
    void leaveParent(bool cleanup = true);
    Node* parent() const { return m_parent; }
    bool onStage() const { return m_presence == Presence::On; }

    const std::string& name() const { return m_name; }
    void setName(std::string_view name);
    int tag() const { return m_tag; }
    void setTag(int tag) { m_tag = tag; }
    int userData() const { return m_userData; }
    void setUserData(int data) { m_userData = data; }

    // Drawing order: children by z, equal ones by the order of adding; those below 0 come before the
    // parent's own picture. A global z above 0 lifts the node's own picture over the whole scene and out
    // of its parents' clips; children have their own.
    int z() const { return m_z; }
    void setZ(int z);
    float globalZ() const { return m_globalZ; }
    void setGlobalZ(float z);

    // Place. Degrees run clockwise.
    Vec2 position() const { return m_position; }
    virtual void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition({x, y}); }
    void setPositionInParent(Vec2 fraction); // of the parent's content size; follows its later changes
    Vec2 anchor() const { return m_anchor; }
    virtual void setAnchor(Vec2 fraction);
    Size contentSize() const { return m_contentSize; }
    virtual void setContentSize(Size size);
    float scale() const { return m_scaleX; }
    float scaleX() const { return m_scaleX; }
    float scaleY() const { return m_scaleY; }
    virtual void setScale(float scale); // none of the four setters calls another
    virtual void setScale(float x, float y);
    virtual void setScaleX(float x);
    virtual void setScaleY(float y);
    float rotation() const { return m_rotation; }
    virtual void setRotation(float degrees);
    float turn() const { return m_turn; }
    void setTurn(float degrees); // about the upright axis: 180 mirrors left to right

    const Affine& toParent() const; // from this node's space to its parent's
    Affine world() const;           // from this node's space to the screen, through any parents
    Vec2 toWorld(Vec2 local) const { return world().apply(local); }
    Vec2 toLocal(Vec2 world) const;
    virtual Rect box() const; // the upright rectangle around the node, in its parent's space

    // Look. Opacity and colour reach the children only while the switch is on.
    bool visible() const { return m_visible; }
    virtual void setVisible(bool visible) { m_visible = visible; }
    bool visibleInTree() const; // with all its ancestors
    uint8_t opacity() const { return m_opacity; }
    virtual void setOpacity(uint8_t opacity);
    Color3B color() const { return m_color; }
    virtual void setColor(Color3B color);
    void setPassOpacity(bool on);
    void setPassColor(bool on);
    Color4B shownColor() const { return m_shown; } // colour and opacity with the parents' share, for draw()

    // Actions: the first step comes in the frame after the start (see action.h).
    Action* run(Action* action);
    bool runs(int tag) const;
    int runningActions() const;
    void stop(int tag);
    void stop(Action* action);
    void stopAll();

    // Timers: see base/timers.h for when they are called and with which dt.
    void everyFrame(bool on, int priority = 0);
    void every(float seconds, std::string_view key, std::function<void(float)> call);
    void once(float seconds, std::string_view key, std::function<void()> call);
    void stopTimer(std::string_view key);

    // The node's own actions, timers and updates stand still; its listeners do not.
    void pause();
    void resume();
    bool awake() const { return onStage() && !m_paused; }

    void attach(Attachment* attachment); // the newest first
    void detach(Attachment* attachment);
    const std::vector<Ptr<Attachment>>& attachments() const { return m_attachments; }

    // Calls `visit` for this node and all below it in the order in which they are drawn, global z aside;
    // hidden ones too.
    void inDrawingOrder(const std::function<void(Node&)>& visit);

    // Draws the node and all below it. Clips override this.
    virtual void drawTree(Renderer& renderer);

protected:
    // A part belongs to the node itself (a button's picture, a list's content): it enters, leaves and is
    // drawn like a child and always takes over colour, opacity, global z and the switches, but no look-up
    // finds it and removeChildren leaves it.
    void addPart(Node* part, int z = 0);
    void removePart(Node* part);

    // Calls advance() each frame in the given step, from the next frame on, while the node is awake.
    void moveAs(Motion motion);

    // Layers are placed by their lower left corner; the anchor is only their pivot.
    void placeByCorner() { m_placedByCorner = true; }
    // Colour, opacity and world place for this frame. True when the node or one above it has moved since
    // the last call.
    bool refreshForDrawing();
    void drawOwn(Renderer& renderer);              // now, or after the scene for a lifted node
    void drawMask(Node& part, Renderer& renderer); // this node's colour and opacity leave it alone
    const std::vector<Node*>& sortedChildren();    // parts and children, in drawing order

private:
    friend class ActionRunner;
    friend class Stage;
    enum class Presence : uint8_t { Off, Entering, On };

    void adopt(Node* child, int z, bool part);
    void drop(Node* child, bool cleanup);
    void enterStage();
    void leaveStage();
    void wakeOrSleep();
    Action* running(int tag) const;
    void endOwn(); // actions, timers, listeners, but for inborn ones
    void timerAdded();
    std::vector<Ptr<Node>> held() const; // children and parts
    void moved() { m_localStale = m_worldStale = true; }
    void placeInParent();
    bool drawnBefore(const Node& sibling) const {
        return m_z != sibling.m_z ? m_z < sibling.m_z : m_added < sibling.m_added;
    }

    Node* m_parent = nullptr;
    std::vector<Node*> m_children; // one reference each
    std::vector<Ptr<Attachment>> m_attachments;
    Action* m_firstAction = nullptr; // a chain of what runs on this node; the runner holds them
    std::string m_name;
    int m_userData = 0;
    int m_tag = kNoTag;
    int m_z = 0;
    uint32_t m_added = 0; // grows with each child that any parent is given
    float m_globalZ = 0;

    Vec2 m_position, m_anchor, m_fraction;
    Size m_contentSize;
    float m_scaleX = 1, m_scaleY = 1, m_rotation = 0, m_turn = 0;
    mutable Affine m_local;
    Affine m_world;
    uint32_t m_worldStamp = 0;  // changes with m_world
    uint32_t m_parentStamp = 0; // the parent's stamp when m_world was made
    size_t m_drawnAs = 0;       // place among the lifted nodes of a frame
    uint32_t m_awakeSince = 0;  // frame number
    uint32_t m_motionSince = 0; // frame number

    Color3B m_color;
    Color4B m_shown;
    uint8_t m_opacity = 255;
    Presence m_presence = Presence::Off;
    Motion m_motion = Motion::None;
    bool m_visible = true, m_passOpacity = false, m_passColor = false;
    bool m_paused = false, m_hasTimers = false, m_unsorted = false;
    bool m_part = false, m_placedByCorner = false, m_placedByFraction = false;
    mutable bool m_localStale = true;
    bool m_worldStale = true;
};

// Something that lives and ends with a node, such as a touch listener.
class Attachment : public Ref {
public:
    Node* node() const { return m_node; }
    virtual void nodeLeft() {} // the stage, for now or for good

    // Part of what the node is, like a button's own ear for touches: lives as long as the node, so that one
    // that was removed can be used again.
    bool inborn = false;

private:
    friend class Node;
    Node* m_node = nullptr;
};

} // namespace engine
