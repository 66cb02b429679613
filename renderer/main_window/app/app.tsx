import { lazy, Suspense, useEffect, useState } from 'react'
import { AppBase, ThemeContextLoader } from '#renderer/design-system'
import { followPresses } from '#renderer/design-system/hooks'
import { invokeFromRenderer, onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { getDesktopEnvironmentIdentity } from '#shared/build'
import { together } from '#shared/lib'
import { AfterFirstScreen } from './after-first-screen.tsx'
import { FollowAppearance } from './follow-appearance.ts'
import { RouterHost } from './router-host.tsx'

const SoundPlayerHost = lazy(async () => ({ default: (await import('./background.ts')).SoundPlayerHost }))

const OUTLINE = '--desktop-environment-outline'

/** Tells builds that aren't the production one apart at a glance. */
const outlineWindow = (outlineColor: string | undefined) => {
  if (!outlineColor) return
  const { dataset, style } = document.documentElement
  dataset.desktopEnvironmentOutline = 'true'
  style.setProperty(OUTLINE, outlineColor)
  style.setProperty(`${OUTLINE}-width`, '3px')
  return () => {
    delete dataset.desktopEnvironmentOutline
    style.removeProperty(OUTLINE)
    style.removeProperty(`${OUTLINE}-width`)
  }
}

const followPressesOfAllWindows = () => {
  const otherWindows = new BroadcastChannel('presses')
  const onIgnore = (afterMs: number) => sendFromRenderer('shell-press-ignored', afterMs)
  return together(followPresses({ otherWindows, onIgnore }), () => otherWindows.close())
}

export const App = () => {
  const [title, setTitle] = useState(document.title || 'Norvanta')

  // Asked again with every render: the answer may have changed, and nothing waits for it.
  useEffect(() => {
    invokeFromRenderer('shell-get-theme').then(
      (theme) => {
        document.documentElement.dataset.theme = theme
      },
      (error) => console.warn('The theme is unknown', error),
    )
  })
  useEffect(() => onRendererEvent('shell-window-title', setTitle), [])
  useEffect(() => {
    document.title = title
  }, [title])
  useEffect(followPressesOfAllWindows, [])
  useEffect(() => outlineWindow(getDesktopEnvironmentIdentity().outlineColor), [])

  return (
    <>
      <ThemeContextLoader>
        <AppBase>
          <FollowAppearance />
          <RouterHost />
        </AppBase>
      </ThemeContextLoader>
      <AfterFirstScreen>
        <Suspense fallback={null}>
          <SoundPlayerHost />
        </Suspense>
      </AfterFirstScreen>
    </>
  )
}
