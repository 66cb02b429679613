import { useCurrentDeviceStore } from '#renderer/controls'
import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { spokenLocale } from '#renderer/session'
import { TavicorDesktopVirtualDeviceTypeId } from '#shared/devices'

const architectureOf = async (deviceTypeId: string): Promise<string> =>
  deviceTypeId === TavicorDesktopVirtualDeviceTypeId
    ? (await invokeFromRenderer('models-capabilities')).architecture
    : 'unknown'

/** Counts how much is dictated, never what. */
export const reportDictation = async (text: string): Promise<void> => {
  const { deviceTypeId, device } = useCurrentDeviceStore.getState()
  if (!deviceTypeId || !text) return
  sendFromRenderer('usage-text-generated', {
    eventDate: new Date().toISOString(),
    deviceTypeId,
    locale: spokenLocale(),
    featureName: 'voice_dictation',
    inputType: 'voice',
    outputCharacterCount: text.length,
    outputWordCount: text.split(' ').length,
    platform: device?.platform ?? 'unknown',
    architecture: await architectureOf(deviceTypeId).catch(() => 'unknown'),
    modelName: 'whisper',
  })
}
