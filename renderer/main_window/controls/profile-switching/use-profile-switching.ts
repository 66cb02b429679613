import { useEffect } from 'react'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import type { UserDeviceProfile } from '#shared/devices'
import { initializeQueue, together } from '#shared/lib'
import { chooseProfile } from './choose-profile.ts'
import { changeProfileByName, switchProfileForApp } from './switch-profile.ts'

const runChoiceOfPanel = async (deviceId: string, profile: UserDeviceProfile) => {
  // They look at the panel, and not at this window.
  if (!(await chooseProfile(deviceId, profile))) sendFromRenderer('controls-profile-unknown', profile.name)
}

const followWishes = () => {
  // The cloud may answer in another order, and the last wish must win.
  const changes = initializeQueue()
  return together(
    onRendererEvent('norvanta-change-profile', (name) => void changes.run(() => changeProfileByName(name))),
    // Chosen in the panel, whose own choice automatic switching here would not know of.
    onRendererEvent(
      'controls-choose-profile',
      ({ deviceId, profile }) => void changes.run(() => runChoiceOfPanel(deviceId, profile)),
    ),
    onRendererEvent('foreground-app', (name) => void changes.run(() => switchProfileForApp(name))),
  )
}

/** Changes the profile when somebody asks for one, and when another program comes to the front. */
export const useProfileSwitching = (): void => useEffect(followWishes, [])
