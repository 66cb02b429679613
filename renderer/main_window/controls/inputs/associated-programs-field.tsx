import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { associatedProgramId } from '#renderer/controls/profile-editor'
import { ChoicesField } from '#renderer/design-system/fields'

interface AssociatedProgramsFieldProps {
  value: readonly string[] | null | undefined
  onChange(programs: string[]): void
  disabled?: boolean
}

/** The programs that select a profile by themselves: installed ones from a list, any others by their names. */
export const AssociatedProgramsField = ({ value, onChange, disabled }: AssociatedProgramsFieldProps) => {
  const { t } = useTranslation()
  const installed = useCurrentDeviceStore((state) => state.installedAppNames)
  useEffect(() => {
    const { installedAppNames, loadInstalledAppNames } = useCurrentDeviceStore.getState()
    if (installedAppNames.length === 0) loadInstalledAppNames()
  }, [])
  return (
    <ChoicesField
      takesOthers
      label={t('common:profile.associatedPrograms.title')}
      description={t('common:profile.associatedPrograms.tooltip')}
      placeholder={t('common:profile.associatedPrograms.placeholder')}
      options={installed.map((name) => ({ value: name, label: name }))}
      values={Array.isArray(value) ? value : []}
      onChange={onChange}
      disabled={disabled}
      choiceId={associatedProgramId}
    />
  )
}
