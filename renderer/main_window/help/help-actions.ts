import type { useTeaching } from '#renderer/extensions/teaching'
import { sendFromRenderer } from '#renderer/messaging'
import { initiatorRef, useTourStore } from '#renderer/tour'
import { publish } from '#shared/events'
import { type HelpActionId, type HelpTarget, isHelpActionId } from '#shared/help-links'

export const helpArticlePath = (id: string): string => `/support/help/${encodeURIComponent(id)}`

/** Pages that actions lead to. */
export const actionRoutes: { readonly [Id in HelpActionId]?: string } = {
  'open-workspace': '/',
  'open-settings': '/settings',
  'open-extensions': '/extensions',
  'open-skills': '/extensions/skills',
  'open-projects': '/projects',
  'open-scheduled-tasks': '/scheduled-tasks',
  'open-ai-history': '/ai-history',
  'open-use-cases': '/use-cases',
}

type Listen = (isDictation: boolean) => void

/** Only the panel can listen, so other windows have it opened for that. */
const openToListen: Listen = (dictation) =>
  sendFromRenderer('panel-launch', { mode: 'control', startVoice: true, dictation })
let listen = openToListen

/** The panel brings its own way; the result takes it away again. */
export const joinListening = (own: Listen): (() => void) => {
  listen = own
  return () => {
    listen = openToListen
  }
}

/** Begins a tour. A key that no tour has changes nothing. */
export const startHelpTour = (key: string): void =>
  useTourStore.getState().startTourFromKey(initiatorRef.current, key)

type Teach = ReturnType<typeof useTeaching>['teach']

const runAction = (id: HelpActionId, teach: Teach): void => {
  const path = actionRoutes[id]
  if (path) publish('navigateTo', { path })
  else if (id === 'record-task') teach({ showCoach: true })
  else if (id !== 'open-panel') listen(id === 'start-dictation')
  else if (listen === openToListen) sendFromRenderer('panel-launch', { mode: 'auto' })
}

/** Does what help offers, in whichever window it stands. `teach` begins a recording. */
export const runHelpTarget = ({ kind, id }: HelpTarget, teach: Teach): void => {
  if (kind === 'tour') startHelpTour(id)
  else if (kind === 'article') publish('navigateTo', { path: helpArticlePath(id) })
  else if (isHelpActionId(id)) runAction(id, teach)
}
