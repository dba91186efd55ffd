#include "common/files/xml/element_tree.h"

#include "common/files/xml/xml_reader.h"

void CElementTree::Clear() {
    text.clear();
    elements.assign(1, Element());
    attributes.assign(1, Attribute());
}

quint32 CElementTree::Keep(std::string_view part) {
    const int start = text.size();
    text.append(part.data(), int(part.size()));
    return quint32(start);
}

quint32 CElementTree::Add(const Element &element) {
    const quint32 index = quint32(elements.size());
    elements.push_back(element);
    Element &above = elements[element.parent];
    (above.lastChild ? elements[above.lastChild].next : above.firstChild) = index;
    above.lastChild = index;
    return index;
}

ElementRef CElementTree::Append(ElementRef parent, std::string_view name) {
    Element element;
    element.name = Keep(name);
    element.nameLength = quint32(name.size());
    element.parent = parent.index;
    return {Add(element)};
}

std::string_view CElementTree::Name(ElementRef element) const {
    const Element &e = elements[element.index];
    return Text(e.name, e.nameLength);
}

ElementRef CElementTree::Child(ElementRef parent, std::string_view name, int n) {
    Element &above = elements[parent.index];
    const bool anyName = name.empty();
    quint32 child = above.firstChild;
    int number = 0;
    if (above.found && int(above.foundNumber) <= n && bool(above.foundAnyName) == anyName &&
        (anyName || Name({above.found}) == name)) {
        child = above.found;
        number = int(above.foundNumber);
    }
    for (; child; child = elements[child].next) {
        if (!anyName && Name({child}) != name) {
            continue;
        }
        if (number == n) {
            above.found = child;
            above.foundNumber = quint32(number) & 0x7fffffff;
            above.foundAnyName = anyName;
            return {child};
        }
        number++;
    }
    return {};
}

quint32 CElementTree::FindAttribute(ElementRef element, std::string_view name) const {
    quint32 index = elements[element.index].firstAttribute;
    while (index && Text(attributes[index].name, attributes[index].nameLength) != name) {
        index = attributes[index].next;
    }
    return index;
}

std::string_view CElementTree::ValueOf(const Attribute &attribute, std::string &spare) const {
    const std::string_view value = Text(attribute.value, attribute.length);
    if (!attribute.escaped) {
        return value;
    }
    spare = ResolveEscapes(value);
    return spare;
}

std::optional<std::string_view> CElementTree::Value(ElementRef element, std::string_view name,
                                                    std::string &spare) const {
    const quint32 index = FindAttribute(element, name);
    if (!index) {
        return {};
    }
    return ValueOf(attributes[index], spare);
}

void CElementTree::SetValue(ElementRef element, std::string_view name, std::string_view value) {
    quint32 index = FindAttribute(element, name);
    if (!index) {
        index = quint32(attributes.size());
        Attribute attribute;
        attribute.name = Keep(name);
        attribute.nameLength = quint16(name.size());
        attributes.push_back(attribute);

        quint32 *link = &elements[element.index].firstAttribute;
        while (*link) {
            link = &attributes[*link].next;
        }
        *link = index;
    }
    Attribute &attribute = attributes[index];
    attribute.value = Keep(value);
    attribute.length = quint32(value.size()) & 0x7fffffff;
    attribute.escaped = false;
}
