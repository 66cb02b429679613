import { isEqual } from 'es-toolkit'
import { useEffect } from 'react'
import { useDeviceStore } from '#renderer/controls/devices'
import { selectIsLanguageHeard, useAuthStore, useCurrentUserStore } from '#renderer/session'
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
  const preferences = useCurrentUserStore((state) => state.userLocalePreferences)
  const voiceLocale = preferences?.defaultVoiceLocale ?? DefaultVoiceLocale
  const isHeard = useCurrentUserStore(selectIsLanguageHeard)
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

  // People can't say the phrases of one language to a recogniser for another, and some can do nothing but speak.
  useEffect(() => {
    const { customControlsLocale, translateCustomControls } = useGlobalCustomControlsStore.getState()
    if (!isLoaded || !isHeard || !preferences || voiceLocale === customControlsLocale) return
    translateCustomControls(preferences).catch((error) =>
      console.error('The controls stay in their language:', error),
    )
  }, [isLoaded, isHeard, preferences, voiceLocale])

  useEffect(() => {
    if (!isLoaded || !deviceId || isResetWanted) return
    const { customControlsLocale: locale } = useGlobalCustomControlsStore.getState()
    return withControls(locale, (made) => {
      const { controls } = mergeLocalAndRemoteControls(held ?? [], made)
      if (!isEqual(controls, held)) void save(deviceId, controls, locale)
    })
  }, [isLoaded, isResetWanted, deviceId, held])
}
