/** Keeps the memory of crashed processes. Here the system does that, where it is told to (`coredumpctl`). */
export const crashReporter = {
  start: (_options?: object): void => {},
}
