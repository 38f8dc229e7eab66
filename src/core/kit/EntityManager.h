#pragma once

#include <iosfwd>
#include <map>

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
