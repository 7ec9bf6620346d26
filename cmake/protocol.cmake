# What the game and its server speak: C++ classes from the schemas of the messages and of the configuration
# tables, made at build time, and the packer of message bodies.
set(generated ${CMAKE_BINARY_DIR}/generated)
file(MAKE_DIRECTORY ${generated})
set(schemas client/proto/msg client/proto/msg_type client/proto/grant client/config/config server/account)
set(made)
foreach(schema ${schemas})
  add_custom_command(
    OUTPUT ${generated}/${schema}.pb.cc ${generated}/${schema}.pb.h
    COMMAND protobuf::protoc --proto_path=${CMAKE_SOURCE_DIR} --cpp_out=${generated} ${CMAKE_SOURCE_DIR}/${schema}.proto
    DEPENDS ${CMAKE_SOURCE_DIR}/${schema}.proto VERBATIM)
  list(APPEND made ${generated}/${schema}.pb.cc)
endforeach()
# Which reply belongs to which request, for the compiler: the one that bears its name with "Response" appended.
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS client/proto/msg_type.proto)
file(READ client/proto/msg_type.proto ids)
string(REGEX MATCHALL "The[A-Za-z0-9_]+Response =" replies "${ids}")
set(pairs "")
foreach(reply ${replies})
  string(REGEX REPLACE "^The(.*)Response =$" "\\1" request "${reply}")
  if(ids MATCHES "The${request} =")
    string(APPEND pairs "${request}Response ReplyTo(const ${request}&);\n")
  endif()
endforeach()
file(CONFIGURE OUTPUT ${generated}/client/proto/replies.h
  CONTENT "#pragma once\n#include \"client/proto/msg.pb.h\"\nnamespace Msg {\n${pairs}}\n")
add_library(protocol ${PARTS} ${made} client/proto/packer.cpp)
target_link_libraries(protocol PUBLIC protobuf::libprotobuf Threads::Threads)
