import { useEffect } from 'react'
import { useDeviceStore } from '#renderer/controls/devices'
import { sendFromRenderer } from '#renderer/messaging'
import { useCurrentUserStore } from '#renderer/session'
import { subscribe } from '#shared/events'

/** Hands a request to connect to the hub again, made anywhere in this window, to the main process. */
export const useHubReconnection = (): void =>
  useEffect(
    () =>
      subscribe('force-reconnect', () => {
        const { restrictions } = useCurrentUserStore.getState()
        if (restrictions && !restrictions.isRemoteControlDisabled) sendFromRenderer('hub-reconnect')
      }),
    [],
  )

/**
 * Has the main process connect this computer to the hub, once it is known that the account may be
 * controlled from elsewhere, and cut it off when it may not.
 */
export const useVirtualControllerLink = (): void => {
  const isDisabled = useCurrentUserStore((state) => state.restrictions?.isRemoteControlDisabled)
  const token = useDeviceStore((state) => (isDisabled === false ? state.virtualDeviceToken : null))

  useEffect(() => {
    if (isDisabled) sendFromRenderer('hub-disconnect')
    else if (token?.token) sendFromRenderer('hub-connect', token)
  }, [token, isDisabled])
  useHubReconnection()
}
