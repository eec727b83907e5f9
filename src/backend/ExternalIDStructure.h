// The player's account at another service. Through it the backend finds the player on a new phone.
#pragma once
#include "backend/rest/AccountModels.h"

namespace game {

enum class EExternalIDType { INVALID = -1, FACEBOOK = 0, TEST = 1 };

struct ExternalIDStructure {
    ExternalIDStructure() = default;
    ExternalIDStructure(EExternalIDType type, std::string id, std::string auth) :
        m_type(type), m_ID(std::move(id)), m_auth(std::move(auth)) {}
    ExternalIDStructure(std::string_view serverType, std::string id) : m_type(GetTypeAsEnum(serverType)), m_ID(std::move(id)) {}

    bool IsValid() const { return m_type != EExternalIDType::INVALID && !m_ID.empty(); }
    rest::ExternalID CreateServerFormat() const { return {GetTypeAsServerTypeString(m_type), m_ID}; }
    rest::ExternalIDWithAuth CreateServerFormatWithAuth() const { return {GetTypeAsServerTypeString(m_type), m_ID, m_auth}; }
    // "facebook_id_42"
    std::string ToString() const { return GetTypeAsServerTypeString(m_type) + "_" + m_ID; }

    static std::string GetTypeAsServerTypeString(EExternalIDType type) {
        return type == EExternalIDType::FACEBOOK ? "facebook_id" : type == EExternalIDType::TEST ? "test" : "";
    }
    static EExternalIDType GetTypeAsEnum(std::string_view serverType) {
        return serverType == "facebook_id" ? EExternalIDType::FACEBOOK
               : serverType == "test"      ? EExternalIDType::TEST
                                           : EExternalIDType::INVALID;
    }

    EExternalIDType m_type = EExternalIDType::INVALID;
    std::string m_ID;
    std::string m_auth; // proves the account to the backend; a secret
};

// In the form that an operation of the backend wants.
template <class Model>
std::vector<Model> ToServerFormat(const std::vector<ExternalIDStructure>& accounts, Model (ExternalIDStructure::*form)() const) {
    std::vector<Model> result;
    for (const ExternalIDStructure& account : accounts)
        result.push_back((account.*form)());
    return result;
}

} // namespace game
