import { type ReactNode, type Ref, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { RichDialog } from '#renderer/design-system/dialogs'
import { StyledTextField } from '#renderer/design-system/fields'
import { UnsavedChangesDialog } from '#renderer/design-system/screens'
import { nameToSave, type PlaceholderName } from './name-to-save.ts'

const Fields = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.25rem;
`

interface EditorDialogProps {
  title: string
  description?: string
  confirmButtonText: string
  cancelButtonText?: string
  isSaving: boolean
  error: string | undefined
  hasChanges: boolean
  /** Fails when something is still missing, or couldn't be stored. */
  save(): Promise<unknown>
  onClose(): void
  /** The fields. */
  ref?: Ref<HTMLDivElement>
  children: ReactNode
}

/** Edits a skill or a connector. Nobody leaves it with changes that they have neither saved nor given up. */
export const EditorDialog = ({
  isSaving,
  hasChanges,
  save,
  onClose,
  cancelButtonText,
  ref,
  children,
  ...rest
}: EditorDialogProps) => {
  const { t } = useTranslation()
  const isDone = useRef(false)
  const finish = async () => {
    await save()
    isDone.current = true
  }
  return (
    <>
      <RichDialog
        {...rest}
        open
        fullWidth
        maxWidth="md"
        confirmDisabled={isSaving}
        onConfirm={() => void finish().then(onClose, (error: unknown) => console.error(error))}
        cancelButtonText={cancelButtonText ?? t('common:cancel')}
        onCancel={onClose}
        onClose={onClose}
      >
        <Fields ref={ref}>{children}</Fields>
      </RichDialog>
      <UnsavedChangesDialog
        hasChanges={hasChanges}
        setHasChanges={() => {}}
        mayPass={() => isDone.current}
        onSave={finish}
      />
    </>
  )
}

interface NameFieldProps {
  value: string
  /** What has the name so far. */
  kept: { readonly name: string } | undefined
  placeholderName: PlaceholderName
  autoFocus?: boolean
  /** Stands below the field in the place of the hint. */
  mistake?: string | undefined
  hasMistake: boolean
  onChange(name: string): void
}

/** Takes a name as people write it, and tells what becomes of it. */
export const NameField = ({
  value,
  kept,
  placeholderName,
  mistake,
  hasMistake,
  onChange,
  ...rest
}: NameFieldProps) => {
  const { t } = useTranslation()
  const name = nameToSave({ name: value }, kept, placeholderName)
  const hint =
    name && name !== value
      ? t('common:skills.editor.nameBecomes', { name })
      : t('common:skills.editor.nameHint')
  return (
    <StyledTextField
      {...rest}
      fullWidth
      label={t('common:skills.editor.name')}
      value={value}
      error={hasMistake}
      helperText={mistake ?? hint}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}
