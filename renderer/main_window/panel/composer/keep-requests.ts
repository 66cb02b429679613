import { isFormer, keepPart, PANEL_TEXT } from '#renderer/begun'
import { useShownRequestStore } from '#renderer/context'
import { onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'
import { type BegunRequest, begunRequest, takeUpRequest, useDesktopPanelStore } from '../store/index.ts'

const wait = (requests: readonly BegunRequest[]) =>
  useDesktopPanelStore.setState(({ waitingRequests }) => ({
    waitingRequests: [...requests, ...waitingRequests],
  }))

/**
 * Whoever starts Norvanta and writes a command means just that, and no end of what they wrote the day before. Whose page
 * was lost goes on writing.
 */
const restore = (request: BegunRequest) => {
  if (isFormer(PANEL_TEXT) || begunRequest()) wait([request])
  else takeUpRequest(request)
}

/** Its text begins a new conversation then. */
const leaveDeletedChats = (ids: readonly string[] | null) =>
  useDesktopPanelStore.setState(({ waitingRequests }) => ({
    waitingRequests: waitingRequests.map((request) => {
      const id = request.continueFromSession?.id
      return id && (ids?.includes(id) ?? true) ? { ...request, continueFromSession: null } : request
    }),
  }))

/** Has what somebody writes in the panel outlive its page, and Norvanta. Returns the function that ends it. */
export const keepRequests = (): (() => void) =>
  together(
    keepPart({
      place: 'waiting texts',
      read() {
        const { waitingRequests } = useDesktopPanelStore.getState()
        return waitingRequests.length > 0 ? waitingRequests : null
      },
      restore: wait,
      follow: (changed) => useDesktopPanelStore.subscribe(changed),
    }),
    keepPart({
      place: PANEL_TEXT,
      read: begunRequest,
      restore,
      follow: (changed) =>
        together(useDesktopPanelStore.subscribe(changed), useShownRequestStore.subscribe(changed)),
    }),
    onRendererEvent('workflow-sessions-deleted', leaveDeletedChats),
  )
