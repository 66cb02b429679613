import { findOwnComputer, selectOwnComputer, useDeviceStore } from '#renderer/controls'
import { useCurrentUserStore } from '#renderer/session'
import type { GenAISettings, UserDevice } from '#shared/devices'
import { EnableTextGeneration } from '#shared/features'

const isOnFor = (device: UserDevice | undefined): boolean =>
  device !== undefined && device.genAISettings?.disableTextGeneration !== true

/** What the person wants of texts that this computer writes. */
export const textPreferences = (): Partial<GenAISettings> => findOwnComputer()?.genAISettings ?? {}

/** Whether something can be made of what the person asked for. */
export const canGenerateText = (text: string): boolean =>
  text.trim() !== '' &&
  isOnFor(findOwnComputer()) &&
  useCurrentUserStore.getState().isFeatureFlagEnabled(EnableTextGeneration)

/** Whether this computer may write texts at all. */
export const useIsTextGenerationOn = (): boolean => {
  const isDeviceOn = useDeviceStore((state) => isOnFor(selectOwnComputer(state)))
  const isUserOn = useCurrentUserStore((state) => state.isFeatureFlagEnabled(EnableTextGeneration))
  return isDeviceOn && isUserOn
}

/** Whether the person has turned texts off for this computer. */
export const useIsTextGenerationDisabled = (): boolean =>
  useDeviceStore((state) => selectOwnComputer(state)?.genAISettings?.disableTextGeneration === true)
