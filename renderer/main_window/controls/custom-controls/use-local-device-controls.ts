import { isEqual } from 'es-toolkit'
import { useEffect } from 'react'
import { useDeviceStore } from '#renderer/controls/devices'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import type { CustomControl } from '#shared/devices'
import { DefaultVoiceLocale, type VoiceLocale } from '#shared/localization'
import {
  generateLocalDeviceControls,
  mergeLocalAndRemoteControls,
  resetLocalAndRemoteControls,
} from './built-in-controls.ts'
import { useGlobalCustomControlsStore } from './custom-controls-store.ts'

const save = async (deviceId: string, controls: CustomControl[], locale: VoiceLocale) => {
  const { updateCustomUserDeviceControls } = useGlobalCustomControlsStore.getState()
  const { resultType } = await updateCustomUserDeviceControls(deviceId, controls, locale)
  if (resultType !== 'Ok') console.warn('Error updating device controls', resultType)
}

/** Makes the controls unless something changes meanwhile, which the next turn of the effect knows. */
const withControls = (locale: VoiceLocale, act: (made: CustomControl[]) => void): (() => void) => {
  let isWanted = true
  void generateLocalDeviceControls(locale).then((made) => isWanted && act(made))
  return () => {
    isWanted = false
  }
}

/** Sees to it that this computer always offers the controls that the application itself makes. */
export const useLocalDeviceControls = (): void => {
  const deviceId = useDeviceStore((state) => state.virtualDeviceId)
  const isLoaded = useAuthStore((state) => state.isLoadingDataComplete)
  const voiceLocale = useCurrentUserStore(
    (state) => state.userLocalePreferences?.defaultVoiceLocale ?? DefaultVoiceLocale,
  )
  const isResetWanted = useGlobalCustomControlsStore((state) => state.resetDeviceControls)
  const held = useGlobalCustomControlsStore(
    (state) => state.availableCustomControls?.find((group) => group.deviceId === deviceId)?.controls,
  )

  useEffect(() => {
    if (!isResetWanted) return
    return withControls(voiceLocale, (made) => {
      if (deviceId) void save(deviceId, resetLocalAndRemoteControls(held ?? [], made).controls, voiceLocale)
      useGlobalCustomControlsStore.getState().setResetDeviceControls(false)
    })
  }, [isResetWanted, deviceId, held, voiceLocale])

  useEffect(() => {
    if (!isLoaded || !deviceId || isResetWanted) return
    // Another voice language waits until the person agrees to lose their own phrases.
    const { customControlsLocale: locale } = useGlobalCustomControlsStore.getState()
    return withControls(locale, (made) => {
      const { controls } = mergeLocalAndRemoteControls(held ?? [], made)
      if (!isEqual(controls, held)) void save(deviceId, controls, locale)
    })
  }, [isLoaded, isResetWanted, deviceId, held])
}
