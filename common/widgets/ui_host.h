#pragma once

/// What windows that several programs share ask of the program around them. Used as it stands, everything is allowed.
class UiHost {
public:
    enum class Feature { PlayTimeLine, EditTimeLine, EditTabs };

    virtual ~UiHost() = default;

    /// Whether the user may do that. Asks for a password when it is locked.
    virtual bool Allow(Feature) { return true; }
    /// Something was edited that is saved with the show or project.
    virtual void SetModified() {}
};
