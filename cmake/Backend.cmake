# Which backend the game talks to, and how it proves to be this game. The values belong to a build and never to the sources.
set(GAME_BACKEND_URL "" CACHE STRING "Address of the backend; empty for a game without one")
set(GAME_BACKEND_TOKEN "" CACHE STRING "The game's token at the backend; empty: one is made up")
set(GAME_BACKEND_CERTIFICATE "" CACHE FILEPATH "PKCS#12 file with the game's key \"brixoquibs\"; empty: one is made")
set(GAME_BACKEND_PASSWORD "" CACHE STRING "Password of that file")

# What is made up serves every preset, so that a game and a server of different presets know each other.
set(made ${CMAKE_SOURCE_DIR}/build/backend)
file(LOCK ${made}/lock GUARD FILE)
if(NOT EXISTS ${made}/settings.cmake)
  string(RANDOM LENGTH 78 token)
  string(RANDOM LENGTH 19 password)
  file(MAKE_DIRECTORY ${made})
  set(ENV{GAME_BACKEND_PASSWORD} ${password})
  execute_process(COMMAND openssl req -x509 -newkey rsa:2048 -nodes -days 3650 -subj /CN=brixoquibs -keyout ${made}/key.pem -out ${made}/certificate.pem
                  COMMAND_ERROR_IS_FATAL ANY OUTPUT_QUIET ERROR_QUIET)
  execute_process(COMMAND openssl pkcs12 -export -name brixoquibs -inkey ${made}/key.pem -in ${made}/certificate.pem
                          -passout env:GAME_BACKEND_PASSWORD -out ${made}/brixo_prod_cert.pfx
                  COMMAND_ERROR_IS_FATAL ANY)
  file(REMOVE ${made}/key.pem ${made}/certificate.pem)
  file(WRITE ${made}/settings.cmake "set(made_token ${token})\nset(made_password ${password})\n")
endif()
include(${made}/settings.cmake)
if(NOT GAME_BACKEND_TOKEN)
  set(GAME_BACKEND_TOKEN ${made_token})
endif()
if(NOT GAME_BACKEND_CERTIFICATE)
  set(GAME_BACKEND_CERTIFICATE build/backend/brixo_prod_cert.pfx)
  set(GAME_BACKEND_PASSWORD ${made_password})
endif()
set_source_files_properties(src/backend/OstrelSettings.cpp PROPERTIES COMPILE_DEFINITIONS
  "GAME_BACKEND_URL=\"${GAME_BACKEND_URL}\";GAME_BACKEND_TOKEN=\"${GAME_BACKEND_TOKEN}\";GAME_BACKEND_CERTIFICATE=\"${GAME_BACKEND_CERTIFICATE}\";GAME_BACKEND_PASSWORD=\"${GAME_BACKEND_PASSWORD}\"")
