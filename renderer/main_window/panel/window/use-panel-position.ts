import { use, useLayoutEffect } from 'react'
import { ThemeContext } from '#renderer/design-system'
import { onRendererEvent } from '#renderer/messaging'
import { readCopy } from '#renderer/session'
import { APP_SETTINGS, defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'

/** Which edge of the screen the panel stands at, from its first picture on. */
export const usePanelPosition = (): void => {
  const { setPanelPosition } = use(ThemeContext)
  useLayoutEffect(() => {
    const follow = ({ panelPosition }: Partial<LocalAppSettings>) =>
      setPanelPosition(panelPosition ?? defaultLocalAppSettings.panelPosition)
    follow((readCopy(APP_SETTINGS) ?? {}) as Partial<LocalAppSettings>)
    return onRendererEvent('settings-changed', follow)
  }, [setPanelPosition])
}
