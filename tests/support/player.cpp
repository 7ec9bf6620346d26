// The scripted player of the tests.
