// A secret that saves may hold: it is encrypted in memory already, with a key that never leaves this device.
#pragma once
#include <string>
#include <string_view>

namespace game {

class SecretText {
public:
    bool IsEmpty() const { return m_sealed.empty(); }
    // The secret itself. Empty when there is none, and for one that came from another device.
    std::string Get() const;
    void Set(std::string_view secret);

    // The encrypted form, for saves. Older ones have the plain secret, which is encrypted when it is read.
    std::string GetSealed() const { return m_sealed; }
    void SetSealed(std::string text);

private:
    std::string m_sealed;
};

} // namespace game
