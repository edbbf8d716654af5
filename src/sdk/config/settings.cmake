# Puts the settings of the SDK's packages beside the program.
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/content/settings ${CMAKE_BINARY_DIR}/content/settings SYMBOLIC)
