export interface RecordedFrames {
  /** When each frame began, in milliseconds. */
  frames: number[]
  /** How often the page kept its user waiting for more than 50 ms. */
  longTasks: number
}

/** Notes the frames of the page until it is asked for them. */
export const recordFrames = (): (() => RecordedFrames) => {
  const seen: RecordedFrames = { frames: [], longTasks: 0 }
  const observer = new PerformanceObserver((list) => {
    seen.longTasks += list.getEntries().length
  })
  observer.observe({ type: 'longtask' })
  let request = 0
  const next = (now: number) => {
    seen.frames.push(now)
    request = requestAnimationFrame(next)
  }
  request = requestAnimationFrame(next)
  return () => {
    cancelAnimationFrame(request)
    observer.disconnect()
    return seen
  }
}
