import { useCallback, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { invokeFromRenderer, tellableFailure } from '#renderer/messaging'
import { AUTOMATE_HTTP_SERVER_PORT, type AutomateServerState } from '#shared/automation'
import { publish } from '#shared/events'

const unknownState: AutomateServerState = {
  enabled: false,
  endpoint: `http://127.0.0.1:${AUTOMATE_HTTP_SERVER_PORT}`,
  port: AUTOMATE_HTTP_SERVER_PORT,
  preferredPort: AUTOMATE_HTTP_SERVER_PORT,
  running: false,
  secureStorageAvailable: true,
  token: '',
}

/** The server through which other programs ask the assistant, and what people change of it. */
export const useAutomateHttpServer = () => {
  const { t } = useTranslation()
  const [state, setState] = useState(unknownState)
  const [updating, setUpdating] = useState(false)

  const tellFailure = useCallback(
    (error: unknown) =>
      publish('alertError', {
        message: tellableFailure(t('common:extensions.automateHttpServer.error'), error),
      }),
    [t],
  )
  const load = useCallback(
    () => invokeFromRenderer('automation-api-state').then(setState, tellFailure),
    [tellFailure],
  )
  useEffect(() => void load(), [load])

  const change = async (ask: () => Promise<AutomateServerState>): Promise<boolean> => {
    setUpdating(true)
    try {
      setState(await ask())
      return true
    } catch (error) {
      tellFailure(error)
      return false
    } finally {
      setUpdating(false)
    }
  }
  return {
    state,
    updating,
    setEnabled: async (enabled: boolean) => {
      // The switch shows what is stored, whatever went wrong.
      if (!(await change(() => invokeFromRenderer('automation-api-set-enabled', enabled)))) await load()
    },
    regenerateKey: async () => {
      if (await change(() => invokeFromRenderer('automation-api-regenerate-key')))
        publish('alertSuccess', { message: t('common:extensions.automateHttpServer.keyRegenerated') })
    },
  }
}
