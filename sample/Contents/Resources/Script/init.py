# Imported before main: the place for what all other modules need.
