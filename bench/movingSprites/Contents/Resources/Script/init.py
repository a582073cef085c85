# Nothing here needs a library.
