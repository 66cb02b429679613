import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinLargeTarget } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { Menu, MenuItem, MenuPopover } from '../kit/index.ts'
import { VisuallyHidden } from '../type/index.ts'

const Label = styled.span`
  display: block;
  margin-bottom: 0.375rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: ${({ theme }) => theme.component.inputLabel.fontSize};
  font-weight: ${({ theme }) => theme.component.inputLabel.fontWeight};
`

const Frame = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem 0.375rem;
  min-height: 2.75rem;
  padding: 0.3125rem 0.375rem;
  border: 1px solid ${({ theme }) => theme.input.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.input.background};

  button:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 1px;
  }
`

const Chosen = styled.button`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  max-width: 100%;
  min-height: 2rem;
  padding: 0.125rem 0.5rem 0.125rem 0.625rem;
  border: 0;
  border-radius: ${borderRadius.sm};
  background: ${({ theme }) => theme.tag.background};
  color: ${({ theme }) => theme.tag.text};
  font: inherit;
  font-size: 0.9375rem;
  font-weight: 500;
  text-align: start;
  overflow-wrap: anywhere;
  cursor: pointer;
  ${MixinLargeTarget}

  &:hover {
    text-decoration: line-through;
  }
`

/** The rest of the field: a press anywhere in it lists what can still be chosen. */
const More = styled.button`
  display: flex;
  flex: 1 1 6rem;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem;
  min-height: 2rem;
  padding: 0 0.375rem;
  border: 0;
  border-radius: ${borderRadius.sm};
  background: none;
  color: ${({ theme }) => theme.input.placeholder};
  font: inherit;
  text-align: start;
  cursor: pointer;
  ${MixinLargeTarget}
`

interface ChoicesFieldProps {
  label: string
  options: readonly { value: string; label: string }[]
  values: readonly string[]
  onChange(values: string[]): void
  /** Asks for one more choice. */
  placeholder: string
}

/** Several choices in one field. A press on one takes it out again. */
export const ChoicesField = ({ label, options, values, onChange, placeholder }: ChoicesFieldProps) => {
  const { t } = useTranslation()
  const id = useId()
  const frame = useRef<HTMLDivElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const chosen = options.filter(({ value }) => values.includes(value))
  const others = options.filter(({ value }) => !values.includes(value))
  const remove = (removed: string) => {
    onChange(values.filter((value) => value !== removed))
    // The button goes with its choice, and the keyboard must not be lost with it.
    frame.current?.focus()
  }
  return (
    <div>
      <Label id={id}>{label}</Label>
      <Frame ref={frame} role="group" aria-labelledby={id} tabIndex={-1}>
        {chosen.map(({ value, label }) => (
          <Chosen key={value} type="button" onClick={() => remove(value)}>
            {label}
            <VisuallyHidden> ({t('common:clear')})</VisuallyHidden>
            <Icon name="closeX" size={0.875} />
          </Chosen>
        ))}
        {others.length > 0 && (
          <More type="button" aria-haspopup="menu" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
            {placeholder}
            <Icon name="expandArrow" size={1} />
          </More>
        )}
      </Frame>
      <MenuPopover triggerRef={frame} isOpen={isOpen} onOpenChange={setIsOpen} placement="bottom start">
        <Menu
          aria-label={label}
          autoFocus="first"
          onAction={(key) => {
            onChange([...values, String(key)])
            setIsOpen(false)
          }}
        >
          {others.map(({ value, label }) => (
            <MenuItem key={value} id={value}>
              {label}
            </MenuItem>
          ))}
        </Menu>
      </MenuPopover>
    </div>
  )
}
