import { useShownRequestStore } from '#renderer/context'
import { invokeFromRenderer } from '#renderer/messaging'
import { WORKFLOW_CONTINUATION_INPUT_ID } from '#renderer/navigation'
import { hydratePanelFromHistorySession } from '#renderer/workflow/run'
import type { AiHistorySession } from '#shared/ai-history'
import { useDesktopPanelStore } from '../store/index.ts'

/**
 * Shows a chat as it was, with the keyboard where it can be gone on with. Answers with nothing when it isn't there any
 * more, or people have chosen something else meanwhile.
 */
export const showPastChat = async (id: string, title: string): Promise<AiHistorySession | null> => {
  const { setContinueFromSession } = useShownRequestStore.getState()
  setContinueFromSession({ id, title })
  useDesktopPanelStore.getState().setPanelMode('automate')
  const session = await invokeFromRenderer('ai-history-session', id).catch(() => null)
  if (!session || useShownRequestStore.getState().continueFromSession?.id !== id) return null
  hydratePanelFromHistorySession(session)
  setContinueFromSession({ id, title: session.title || title })
  requestAnimationFrame(() =>
    document.getElementById(WORKFLOW_CONTINUATION_INPUT_ID)?.focus({ preventScroll: true }),
  )
  return session
}
