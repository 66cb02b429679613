import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { InputChip } from '#renderer/design-system/content'
import { ActionRow } from '#renderer/design-system/rows'
import type { CustomControl } from '#shared/devices'
import { CustomControlEditDialog } from './custom-control-edit-dialog.tsx'

const Phrases = styled.span`
  display: flex;
  flex-wrap: wrap;
  gap: 0.375rem;
  margin-top: 0.375rem;

  /* The ground of a row that is pointed at is nearly theirs. */
  button:hover & > ${InputChip} {
    background: ${({ theme }) => theme.color.card};
  }
`

interface CustomControlRowProps {
  control: CustomControl | undefined
  /** "global" for a control of Norvanta. */
  deviceId: string
}

/** A control and what people say for it; a press changes that. */
export const CustomControlRow = ({ control, deviceId }: CustomControlRowProps) => {
  const { t } = useTranslation()
  /** As it was when somebody opened it: their phrases must not change under their hands. */
  const [edited, setEdited] = useState<CustomControl | null>(null)
  const [isOpen, setIsOpen] = useState(false)
  if (!control) return null
  const close = () => setIsOpen(false)
  return (
    <div id={deviceId + control.id} tabIndex={-1}>
      <ActionRow
        borderless
        title={control.name}
        endIcon="edit"
        iconSize={20}
        description={
          <Phrases>
            {control.commands.map((phrase) => (
              <InputChip key={phrase} $onSheet>
                {t('common:customControls.phrase', { phrase })}
              </InputChip>
            ))}
          </Phrases>
        }
        onClick={() => {
          setEdited(control)
          setIsOpen(true)
        }}
      />
      {edited && (
        <CustomControlEditDialog
          control={edited}
          deviceId={deviceId}
          open={isOpen}
          onClose={close}
          onCancel={close}
        />
      )}
    </div>
  )
}
