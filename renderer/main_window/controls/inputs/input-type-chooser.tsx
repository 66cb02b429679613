import { useTranslation } from 'react-i18next'
import { styled, useTheme } from 'styled-components'
import { LaunchCardBase } from '#renderer/design-system/cards'
import { RichDialog } from '#renderer/design-system/dialogs'
import { scrollToWhenReady } from '#renderer/design-system/hooks'
import { Icon } from '#renderer/design-system/icons'
import { type CommandType, commandOptions, commandTypesDisplay } from '#shared/commands'

const Kinds = styled.ul`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  margin: 0;
  padding: 0;
  list-style: none;
`

/** A dialog gives the focus back to what opened it; the field that it made comes after that. */
const SETTLE_MS = 100

interface InputTypeChooserProps {
  open: boolean
  /** Of the field that a choice brings. */
  fieldId: string
  onClose(): void
  onCommandTypeSelected(type: CommandType): void
}

/** Asks how a control is to be given. */
export const InputTypeChooser = ({
  open,
  fieldId,
  onClose,
  onCommandTypeSelected,
}: InputTypeChooserProps) => {
  const { t } = useTranslation()
  const { color } = useTheme()
  return (
    <RichDialog open={open} title={t('common:macros.inputType')} onClose={onClose}>
      <Kinds>
        {commandOptions.map((type) => (
          <li key={type}>
            <LaunchCardBase
              picture={<Icon name={commandTypesDisplay[type].icon} size={35} />}
              title={t(commandTypesDisplay[type].title)}
              accent={color.accent}
              onClick={() => {
                onCommandTypeSelected(type)
                scrollToWhenReady(fieldId, { settleMs: SETTLE_MS, block: 'center' })
              }}
            />
          </li>
        ))}
      </Kinds>
    </RichDialog>
  )
}
