import { create } from 'zustand'
import { useCurrentUserStore } from '#renderer/session'

/** Connecting takes less than this. */
const GRACE_MS = 5000

/** Whether the link with the other devices has been away for longer than connecting takes. */
export const useHubAbsence = create<{ readonly isLong: boolean }>()(() => ({ isLong: false }))

/** Keeps `useHubAbsence` up to date; the result ends it. */
export const followHubAbsence = (): (() => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const note = (isConnected: boolean) => {
    clearTimeout(timer)
    if (isConnected) useHubAbsence.setState({ isLong: false })
    else timer = setTimeout(() => useHubAbsence.setState({ isLong: true }), GRACE_MS)
  }
  note(useCurrentUserStore.getState().signalRConnected)
  const stop = useCurrentUserStore.subscribe(({ signalRConnected }, before) => {
    if (signalRConnected !== before.signalRConnected) note(signalRConnected)
  })
  return () => {
    clearTimeout(timer)
    stop()
    useHubAbsence.setState({ isLong: false })
  }
}
