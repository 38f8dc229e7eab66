#pragma once

#include <iosfwd>
#include <map>

#include "base/geom.h"

namespace Common {

struct Telegram;

// Something that lives in the game world and is known by its id.
class BaseGameEntity {
public:
    explicit BaseGameEntity(int id) { _setID(id); }

    virtual ~BaseGameEntity() = default;
    virtual void updateEntity(float) {}
    virtual void renderEntity() {}
    virtual bool handleMessage(const Telegram&) { return false; }
    virtual void write(std::ostream&) const {}
    virtual void read(std::ifstream&) {}

    int getID() const { return m_id; }
    void _setID(unsigned id);

    static int m_NextValidID; // one above the id that was set last

protected:
    int m_id = 0;
    bool m_tag = false;
    int m_type = -1;
    engine::Vec2 m_position;
    double m_boundingRadius = 0;
    engine::Vec2 m_scale{1, 1};
};

// The entities by id. They belong to whoever made them.
class EntityManager {
public:
    static EntityManager* instance();

    void registerEntity(BaseGameEntity* entity); // keeps the first one of an id
    BaseGameEntity* getEntityFromID(int id) const;
    void removeEntity(BaseGameEntity* entity);

private:
    std::map<int, BaseGameEntity*> m_entities;
};

} // namespace Common
