import { useEffect } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { publish } from '#shared/events'
import { i18n } from '#shared/localization'

const reasons = { terms: 'common:tos.onlyThere', 'sign-in': 'common:login.spoken.onlyThere' } as const

const follow = () =>
  onRendererEvent('output-refused', (reason) => {
    publish('voiceCommandResult', { isSuccess: false })
    const text = i18n.t(reasons[reason])
    useAlertsStore.getState().showWarning(text)
    sendFromRenderer('shell-read-out', text)
  })

/** Tells why a command did nothing, also while the panel is folded up. */
export const useRefusedCommands = (): void => useEffect(follow, [])
