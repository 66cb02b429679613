import { useEffect } from 'react'
import { onRendererEvent } from '#renderer/messaging'
import { initializeQueue } from '#shared/lib'
import { changeProfileByName, switchProfileForApp } from './switch-profile.ts'

const followWishes = () => {
  // The cloud may answer in another order, and the last wish must win.
  const changes = initializeQueue()
  const ends = [
    onRendererEvent('norvanta-change-profile', (name) => void changes.run(() => changeProfileByName(name))),
    onRendererEvent('foreground-app', (name) => void changes.run(() => switchProfileForApp(name))),
  ]
  return () => {
    for (const end of ends) end()
  }
}

/** Changes the profile when somebody asks for one, and when another program comes to the front. */
export const useProfileSwitching = (): void => useEffect(followWishes, [])
