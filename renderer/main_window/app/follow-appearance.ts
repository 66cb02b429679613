import { use, useEffect, useEffectEvent } from 'react'
import { ThemeContext } from '#renderer/design-system'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { LocalAppSettings } from '#shared/settings'

/** Shows this window in the sizes that are set, wherever they were set last; it draws nothing. */
export const FollowAppearance = () => {
  const { setScaleSize, setPanelButtonScaleSize } = use(ThemeContext)
  const apply = useEffectEvent(({ uiScaleSize, panelButtonScaleSize }: Partial<LocalAppSettings>) => {
    if (uiScaleSize) setScaleSize(uiScaleSize)
    if (panelButtonScaleSize) setPanelButtonScaleSize(panelButtonScaleSize)
  })
  useEffect(() => {
    // Without an answer the window keeps the sizes that it began with.
    invokeFromRenderer('settings-get').then(
      (settings) => apply(settings),
      () => undefined,
    )
    return onRendererEvent('settings-changed', (settings) => apply(settings))
  }, [])
  return null
}
