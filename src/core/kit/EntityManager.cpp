/*
 * Keeps a map from id to entity, without owning the entities, and tracks the next id.
 */
#include "core/kit/EntityManager.h"

namespace Common {

int BaseGameEntity::m_NextValidID = 0;

void BaseGameEntity::_setID(unsigned id) {
    m_id = static_cast<int>(id);
    // Follows the last id set, not the highest: 9 and then 3 leave 4.
    m_NextValidID = m_id + 1;
}

EntityManager* EntityManager::instance() {
    static EntityManager manager;
    return &manager;
}

void EntityManager::registerEntity(BaseGameEntity* entity) {
    m_entities.emplace(entity->getID(), entity);
}

BaseGameEntity* EntityManager::getEntityFromID(int id) const {
    const auto entity = m_entities.find(id);
    return entity == m_entities.end() ? nullptr : entity->second;
}

void EntityManager::removeEntity(BaseGameEntity* entity) {
    // Looked up by the present id, so an entity must keep its id while registered.
    m_entities.erase(entity->getID());
}

} // namespace Common
