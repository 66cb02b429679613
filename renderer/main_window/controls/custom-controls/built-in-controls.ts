import { isEqual } from 'es-toolkit'
import {
  getDeviceControlIdTranslationBase,
  LocalDeviceControlIds,
  panelValueControls,
  RemoteDeviceControlIds,
  textControls,
} from '#shared/commands'
import type { CustomControl } from '#shared/devices'
import { i18n, loadLanguage, type VoiceLocale } from '#shared/localization'

const ids = LocalDeviceControlIds
const { generate, ...changesOfTexts } = textControls

/** The controls that this application makes itself, in the order in which they are listed. */
const generated = [
  ids.NorvantaMinimizeApp,
  ids.NorvantaMaximizeApp,
  ids.NorvantaCloseFocusedApp,
  generate,
  ids.NorvantaStopGenerateText,
  ...Object.values(changesOfTexts),
  ids.NorvantaOpenPanel,
  ids.NorvantaClosePanel,
  ids.NorvantaClickByName,
  ids.NorvantaAutomate,
  ids.NorvantaPasteBackgroundEntry,
]
/** Followed by what to write, to click or to do. */
const prefixes: readonly string[] = [...panelValueControls, ids.NorvantaAutomate]

const localIds: readonly string[] = Object.values(LocalDeviceControlIds)
const remoteIds: readonly string[] = Object.values(RemoteDeviceControlIds)

/** People say these, so they are in the language that they speak, not in the one that they read. */
export const generateLocalDeviceControls = async (locale: VoiceLocale): Promise<CustomControl[]> => {
  await loadLanguage(locale)
  const t = i18n.getFixedT(locale)
  return generated.map((id) => {
    const base = getDeviceControlIdTranslationBase(id)
    const phrases = t(`${base}.commands`, { returnObjects: true }) as string[]
    return {
      id,
      name: t(`${base}.name`),
      description: t(`${base}.description`),
      commands: [...phrases],
      defaultCommands: [...phrases],
      isPrefixVoiceCommand: prefixes.includes(id),
      allowWhenDictating: id === ids.NorvantaPasteBackgroundEntry,
      isDeprecated: false,
    }
  })
}

interface DeviceControls {
  controls: CustomControl[]
  /** Those of them that run here. */
  localControls: CustomControl[]
}

/** The user's own phrases stay; everything else is as it is made now, also after a change of language. */
const renewed = (stored: CustomControl, made: CustomControl | undefined): CustomControl => {
  if (!made) return stored
  return isEqual(stored.commands, stored.defaultCommands) ? made : { ...made, commands: stored.commands }
}

/** What the account holds for this computer, with the controls that it doesn't know yet. */
export const mergeLocalAndRemoteControls = (
  stored: readonly CustomControl[],
  made: readonly CustomControl[],
): DeviceControls => {
  const known = stored.filter(({ id }) => localIds.includes(id) || remoteIds.includes(id))
  const controls = [
    ...known.map((control) =>
      renewed(
        control,
        made.find(({ id }) => id === control.id),
      ),
    ),
    ...made.filter(({ id }) => !known.some((control) => control.id === id)),
  ]
  return { controls, localControls: controls.filter(({ id }) => localIds.includes(id)) }
}

/** Gives every control that this application makes its first phrases back. */
export const resetLocalAndRemoteControls = (
  controls: readonly CustomControl[],
  made: readonly CustomControl[],
): DeviceControls => ({
  controls: [...controls.filter(({ id }) => remoteIds.includes(id)), ...made],
  localControls: [...made],
})
