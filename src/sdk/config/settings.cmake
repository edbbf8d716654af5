# What the SDK's packages are set to lies beside the program.
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/content/settings ${CMAKE_BINARY_DIR}/content/settings SYMBOLIC)
