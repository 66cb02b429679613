import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAlertsStore } from '#renderer/alerts'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { ControlInputRow } from '#renderer/controls/inputs'
import { Button } from '#renderer/design-system/buttons'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { useCurrentUserStore } from '#renderer/session'
import { type CustomControl, GLOBAL_CONTROLS } from '#shared/devices'
import { createUUID } from '#shared/lib'
import { sharedPhrasesOf } from './shared-phrases.ts'

const Rows = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const Add = styled(Button).attrs({ $color: 'text', startIcon: 'plus' })`
  align-self: flex-start;
  min-height: 2.5rem;
`

const save = (deviceId: string, id: string, commands: string[]) => {
  const { updateAppInterfaceControls, updateDeviceCustomControls } = useGlobalCustomControlsStore.getState()
  return deviceId === GLOBAL_CONTROLS
    ? updateAppInterfaceControls([{ appInterfaceControlId: id, commands }])
    : updateDeviceCustomControls(deviceId, [{ deviceTypeCustomControlId: id, commands }])
}

interface CustomControlEditDialogProps {
  control: CustomControl
  /** "global" for a control of Norvanta. */
  deviceId: string
  open: boolean
  onClose(): void
  onCancel(): void
}

const rowsOf = (phrases: readonly string[]) =>
  (phrases.length > 0 ? phrases : ['']).map((text) => ({ id: createUUID(), text }))

/** Changes what people say for a control. Without any phrase it has its first ones again. */
export const CustomControlEditDialog = ({
  control,
  deviceId,
  open,
  onClose,
  onCancel,
}: CustomControlEditDialogProps) => {
  const { t } = useTranslation()
  const [shown, setShown] = useState({ control, open })
  const [rows, setRows] = useState(() => rowsOf(control.commands))
  /** What couldn't be saved, for the next try. */
  const [unsaved, setUnsaved] = useState<typeof rows | null>(null)
  const [added, setAdded] = useState<string | null>(null)
  const add = useRef<HTMLButtonElement>(null)
  if (shown.control !== control || shown.open !== open) {
    setShown({ control, open })
    setRows(unsaved ?? rowsOf(control.commands))
  }

  const cancel = () => {
    setUnsaved(null)
    onCancel()
  }
  const confirm = async () => {
    onClose()
    const phrases = rows.map(({ text }) => text).filter((text) => text.trim())
    const { resultType } = await save(deviceId, control.id, [...new Set(phrases)])
    setUnsaved(resultType === 'Ok' ? null : rows)
    const { showError, showWarning } = useAlertsStore.getState()
    if (resultType !== 'Ok') return showError(t('common:customControls.error.save', { name: control.name }))
    if (useCurrentUserStore.getState().currentUser?.userPreferences.isWarningConflictIndicatorsOptOut) return
    const [shared] = sharedPhrasesOf(control.id, deviceId)
    if (shared)
      showWarning(
        t('common:customControls.conflictIndicators.both', {
          value: shared.value,
          one: control.name,
          other: shared.controlName,
        }),
      )
  }
  return (
    <ConfirmDialog
      open={open}
      fullWidth
      maxWidth="lg"
      title={control.name}
      description={
        (control.description ?? '') +
        (control.isPrefixVoiceCommand ? t('common:customControls.prefixDescription') : '')
      }
      confirmButtonText={t('common:save')}
      confirmIcon="save"
      cancelButtonText={t('common:cancel')}
      onConfirm={() => void confirm()}
      onCancel={cancel}
      onClose={cancel}
    >
      <Rows>
        {rows.map((row) => (
          <ControlInputRow
            key={row.id}
            commandType="voice"
            value={row.text}
            autoFocus={row.id === added}
            onChange={(text) => setRows(rows.map((other) => (other === row ? { ...row, text } : other)))}
            onRemove={() => {
              add.current?.focus()
              setRows(rows.filter((other) => other !== row))
            }}
          />
        ))}
        <Add
          ref={add}
          onClick={() => {
            const [row] = rowsOf([])
            if (!row) return
            setAdded(row.id)
            setRows([...rows, row])
          }}
        >
          {t('common:macros.addInput')}
        </Add>
      </Rows>
    </ConfirmDialog>
  )
}
