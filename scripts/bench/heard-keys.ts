/** Tells when the key goes down, in this process as in any other program. */
export const hearKeys = async () => {
  const { uIOhook } = await import('uiohook-napi')
  let hear: (time: number) => void = () => undefined
  uIOhook.on('keydown', () => hear(now()))
  uIOhook.start()
  return {
    next: () =>
      new Promise<number>((resolve) => {
        hear = resolve
      }),
    stop: () => uIOhook.stop(),
  }
}

/** In milliseconds since the epoch. */
export const now = (): number => performance.timeOrigin + performance.now()
