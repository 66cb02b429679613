/** Whoever runs the tests may be killed. Programs that a test has started end with its process. */
process.once('disconnect', () => process.exit(1))
