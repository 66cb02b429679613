/** Makes one function of those that end several subscriptions. */
export const together =
  (...ends: readonly (() => unknown)[]): (() => void) =>
  () => {
    for (const end of ends) end()
  }
