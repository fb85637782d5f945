/*
 * Keeps two registries, classes by name and method lists by class, and answers member lookups by
 * walking from a class up its bases. CLIENT_COMPONENT_FIELDS and CLIENT_COMPONENT_METHODS fill
 * them through MakeKnown and AddMethods while static objects are initialized, so lookups belong
 * after that.
 */
#include "engine/scene/component_type.h"

#include "engine/scene/component.h"

#include <cstdio>
#include <cstdlib>
#include <map>

namespace client {

namespace {

// A static within a function is built on first use, so a registration from another source file
// finds the map ready whatever the initialization order.
std::map<std::string_view, const ComponentType*>& Known() {
    static std::map<std::string_view, const ComponentType*> s_Known;
    return s_Known;
}

std::map<const ComponentType*, std::vector<ComponentMethod>>& Methods() {
    static std::map<const ComponentType*, std::vector<ComponentMethod>> s_Methods;
    return s_Methods;
}

} // namespace

bool ComponentType::Is(const ComponentType& other) const {
    for (const ComponentType* type = this; type; type = type->base) {
        // Types compare by address, which works because a class has one static type object.
        if (type == &other)
            return true;
    }
    return false;
}

const ComponentField* ComponentType::FindField(std::string_view fieldName) const {
    for (const ComponentType* type = this; type; type = type->base) {
        for (const ComponentField& field : type->fields) {
            if (field.name == fieldName)
                return &field;
        }
    }
    return nullptr;
}

const ComponentMethod* ComponentType::FindMethod(std::string_view methodName) const {
    for (const ComponentType* type = this; type; type = type->base) {
        // A class without listed methods gets an empty list here. Map entries don't move when
        // others are added, so method pointers handed out before stay valid.
        for (const ComponentMethod& method : Methods()[type]) {
            if (method.name == methodName)
                return &method;
        }
    }
    return nullptr;
}

bool detail::AddMethods(const ComponentType& type, std::vector<ComponentMethod> methods) {
    Methods()[&type] = std::move(methods);
    return true;
}

const ComponentType* ComponentType::Find(std::string_view name) {
    auto found = Known().find(name);
    return found == Known().end() ? nullptr : found->second;
}

bool detail::MakeKnown(const ComponentType& type) {
    if (!Known().emplace(type.name, &type).second) {
        std::fprintf(stderr, "two component classes are named %s\n", std::string(type.name).c_str());
        std::abort();
    }
    return true;
}

} // namespace client
