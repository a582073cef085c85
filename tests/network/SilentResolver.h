#pragma once

/// While one exists, the resolver gives no answer for names that end in ".silent", as when the name server is gone.
class SilentResolver {
public:
    SilentResolver();
    /// Lets those go who still wait.
    ~SilentResolver();
};
