"""Turns the schema's messages, records and tables into C++ and script bindings. See schema/README.md."""
