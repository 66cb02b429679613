/** Ends this server when it is told to, and when whoever started it is gone, as Windows would do. */
export const endWithOwner = (onEnd: () => void = () => undefined): void => {
  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.on(signal, () => {
      onEnd()
      process.exit(0)
    })
  const parent = process.ppid
  setInterval(() => {
    if (process.ppid !== parent) process.exit(0)
  }, 500)
}
