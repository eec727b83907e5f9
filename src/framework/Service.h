// Base of a class in which a floor says what it asks of those above:
//     class DiaryServices : public Service<DiaryServices>
// By itself the class does what is harmless. The start of the game fills in the rest.
#pragma once

namespace game {

template <class T>
class Service {
public:
    virtual ~Service() = default;

    static T& Get() { return *ms_service; }
    // None sets the defaults back.
    static void Set(T* service) { ms_service = service ? service : &ms_default; }

private:
    static inline T ms_default;
    static inline T* ms_service = &ms_default;
};

} // namespace game
