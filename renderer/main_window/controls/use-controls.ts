import { useEffect } from 'react'
import { sendFromRenderer } from '#renderer/messaging'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { useCurrentDeviceFetching, useVirtualControllerLink } from './controller/index.ts'
import {
  followControlChanges,
  useLocalDeviceControls,
  useSyncDeviceCustomControls,
} from './custom-controls/index.ts'
import { followDeviceChanges, followQuickChanges } from './devices/index.ts'
import { followFavorites } from './favorites/index.ts'
import { followHubAbsence } from './hub-status/index.ts'
import { followProfileChanges, useDefaultProfiles } from './profiles/index.ts'

const followChanges = () => {
  return together(
    followDeviceChanges(),
    followProfileChanges(),
    followControlChanges(),
    followHubAbsence(),
    followQuickChanges(),
    followFavorites(),
    subscribe('update-voice-dictation-controls', (phrases) =>
      sendFromRenderer('output-dictation-controls', [...phrases]),
    ),
  )
}

/** Keeps devices, profiles and controls up to date in the main window while somebody is signed in. */
export const useControls = (): void => {
  useEffect(followChanges, [])
  useCurrentDeviceFetching()
  useSyncDeviceCustomControls()
  useLocalDeviceControls()
  useDefaultProfiles()
  useVirtualControllerLink()
}
