#pragma once

// The one object of class T, made when somebody first asks for it and kept for the process. Classes
// whose objects are counted or hidden befriend it.
template <class T>
class Singleton {
public:
    static T* getInstance() {
        T*& object = instance();
        if (!object) object = new T;
        return object;
    }
    static void destroyInstance() {
        delete instance();
        instance() = nullptr;
    }

private:
    static T*& instance() {
        static T* object = new T;
        return object;
    }
};
