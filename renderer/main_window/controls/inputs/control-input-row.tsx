import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { InputIcon } from '#renderer/controls/macros'
import { Button } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import type { CommandType } from '#shared/commands'
import type { IconName } from '#shared/theme'
import { ControlTypeField } from './control-type-field.tsx'

const ICON_PX = 42

/** The parts stand on the line of the field, whatever label is above it. */
const Row = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: flex-end;
  gap: 0.5rem;
`

const Place = styled.span`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  height: 2.75rem;
  color: ${({ theme }) => theme.color.accent};
`

const Field = styled.div`
  flex: 1 1 14rem;
  min-width: 0;
`

const Remove = styled(Button).attrs({ $color: 'simple', $size: 'small' })`
  min-height: 2.75rem;
`

interface ControlInputRowProps {
  /** Of the field. */
  id?: string
  value: string
  onChange(command: string): void
  onRemove(): void
  commandType: CommandType
  /** In the place of that of the kind. */
  startIcon?: IconName
  disabled?: boolean
  autoFocus?: boolean
}

/** One input of a control, with what takes it away. */
export const ControlInputRow = ({
  id,
  value,
  onChange,
  onRemove,
  commandType,
  startIcon,
  disabled,
  autoFocus,
}: ControlInputRowProps) => {
  const { t } = useTranslation()
  return (
    <Row>
      <Place>
        {startIcon ? (
          <Icon name={startIcon} size={ICON_PX} />
        ) : (
          <InputIcon type={commandType} size={ICON_PX} />
        )}
      </Place>
      <Field>
        <ControlTypeField
          id={id}
          control={commandType}
          value={value}
          onChange={onChange}
          disabled={disabled}
          autoFocus={autoFocus}
        />
      </Field>
      <Remove startIcon="delete" iconSize={1} disabled={disabled} onClick={onRemove}>
        {t('common:macros.removeInput')}
      </Remove>
    </Row>
  )
}
