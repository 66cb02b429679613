import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { VisuallyHidden } from '#renderer/design-system/type'
import { type CommandType, commandOptions, commandTypesDisplay } from '#shared/commands'
import { borderRadius } from '#shared/theme'

const Kinds = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

const Kind = styled.label`
  display: flex;
  position: relative;
  /* Two in a row where their words fit. */
  flex: 1 1 11rem;
  min-width: fit-content;
  max-width: 100%;
  align-items: center;
  gap: 0.75rem;
  min-height: 3rem;
  padding: 0.375rem 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  color: ${({ theme }) => theme.color.text};
  font-size: 0.9375rem;
  overflow-wrap: anywhere;
  cursor: pointer;

  &:hover {
    border-color: ${({ theme }) => theme.color.link};
  }

  &:has(:checked) {
    border-color: ${({ theme }) => theme.color.accent};
    background: ${({ theme }) => theme.color.accentCard};
    box-shadow: inset 0 0 0 1px ${({ theme }) => theme.color.accent};
    font-weight: 500;
  }

  &:has(:focus-visible) {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }
`

const KindIcon = styled(Icon)`
  flex-shrink: 0;
  color: ${({ theme }) => theme.color.accent};
`

interface KindChoiceProps {
  label: string
  value: CommandType
  onChange(kind: CommandType): void
}

/** How a control is given, in one view of all kinds. */
export const KindChoice = ({ label, value, onChange }: KindChoiceProps) => {
  const { t } = useTranslation()
  return (
    <Kinds role="radiogroup" aria-label={label}>
      {commandOptions.map((kind) => (
        <Kind key={kind} id={kind}>
          <VisuallyHidden
            as="input"
            type="radio"
            name="input-kind"
            checked={kind === value}
            onChange={() => onChange(kind)}
          />
          <KindIcon name={commandTypesDisplay[kind].icon} size={28} />
          {t(commandTypesDisplay[kind].title)}
        </Kind>
      ))}
    </Kinds>
  )
}
