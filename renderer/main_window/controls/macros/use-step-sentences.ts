import { useTranslation } from 'react-i18next'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import type { MacroEvent } from '#shared/devices'
import { type SentencePart, stepSentences } from './step-sentence.ts'

/** Gives steps in words, in the user's language and with the keys of the profile's. */
export const useStepSentences = (): ((event: MacroEvent) => SentencePart[][]) => {
  const { t } = useTranslation()
  const locale = useEditProfileStore((state) => state.defaultLocale)
  // Names come with the controls, which may load after the profile.
  useGlobalCustomControlsStore((state) => state.availableCustomControls)
  const nameOfControl = useGlobalCustomControlsStore.getState().getDeviceControlName
  return (event) => stepSentences(event, { t, locale, nameOfControl })
}
