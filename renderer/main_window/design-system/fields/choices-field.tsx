import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { Tooltip } from '../kit/index.ts'
import { FieldName } from './field-name.ts'
import { type Suggestion, Suggestions } from './suggestions.tsx'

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

  &:focus-within {
    border-color: ${({ theme }) => theme.color.accent};
    box-shadow: 0 0 0 1px ${({ theme }) => theme.color.accent};
  }

  &:has(input:disabled) {
    border-color: ${({ theme }) => theme.button.disabled.border};
    background: ${({ theme }) => theme.button.disabled.background};
  }

  button {
    ${MixinFocusVisible}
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

  &:hover:enabled {
    text-decoration: line-through;
  }

  &:disabled {
    color: ${({ theme }) => theme.button.disabled.text};
    cursor: not-allowed;
  }
`

/** The rest of the field, so that a press anywhere in it finds it. */
const Typed = styled.input`
  flex: 1 1 8rem;
  min-width: 0;
  min-height: 2.5rem;
  margin-block: -0.25rem;
  padding: 0 0.375rem;
  border: 0;
  outline: none !important;
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-overflow: ellipsis;

  &::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
    opacity: 1;
  }
`

interface ChoicesFieldProps {
  label: ReactNode
  /** What the choices are for; shown by pointing at the label. */
  description?: string
  options: readonly Suggestion[]
  values: readonly string[]
  onChange(values: string[]): void
  /** Asks for one more choice. */
  placeholder?: string
  /** Takes texts that no option has, too. */
  takesOthers?: boolean
  disabled?: boolean
  /** Of the place to type in. */
  id?: string
  /** Elements of single choices, for those that lead to one. */
  choiceId?(position: number): string
}

const isSame = (one: string, other: string) => one.toLowerCase() === other.trim().toLowerCase()

/** Several choices in one field, found by typing. A press on one takes it out again. */
export const ChoicesField = ({
  label,
  description,
  options,
  values,
  onChange,
  placeholder,
  takesOthers = false,
  disabled = false,
  id: givenId,
  choiceId,
}: ChoicesFieldProps) => {
  const { t } = useTranslation()
  const ownId = useId()
  const id = givenId ?? ownId
  const [labelId, listId] = [`${id}-label`, `${id}-list`]
  const frame = useRef<HTMLDivElement>(null)
  const [text, setText] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  const [highlighted, setHighlighted] = useState<string | null>(null)
  const labelOf = (chosen: string) => options.find(({ value }) => value === chosen)?.label ?? chosen
  const wanted = text.trim().toLowerCase()
  const offered = isOpen
    ? options.filter(({ value, label }) => !values.includes(value) && label.toLowerCase().includes(wanted))
    : []

  const write = (next: string) => {
    setText(next)
    setHighlighted(null)
  }
  const close = () => {
    setIsOpen(false)
    setHighlighted(null)
  }
  const add = (value: string) => {
    write('')
    if (!values.includes(value)) onChange([...values, value])
  }
  /** What was typed counts without a further key, or it would be lost when the form is saved. */
  const takeText = () => {
    const known = options.find((option) => isSame(option.label, text))
    if (known) add(known.value)
    else if (takesOthers && text.trim()) add(text.trim())
  }
  const remove = (position: number) => {
    const chips = frame.current?.querySelectorAll('button') ?? []
    const neighbour = chips[position + 1] ?? chips[position - 1] ?? frame.current?.querySelector('input')
    neighbour?.focus()
    onChange(values.filter((_, other) => other !== position))
  }
  const moveHighlight = (step: 1 | -1) => {
    setIsOpen(true)
    const index = offered.findIndex(({ value }) => value === highlighted)
    const next = index < 0 && step < 0 ? offered.length - 1 : index + step
    setHighlighted(offered[next]?.value ?? null)
  }

  /** What a key does here; nothing when it is left to the form or dialog around. */
  const actionOf = (key: string) => {
    if (key === 'ArrowDown') return () => moveHighlight(1)
    if (key === 'ArrowUp') return () => moveHighlight(-1)
    if (key === 'Enter' && highlighted !== null) return () => add(highlighted)
    if (key === 'Enter' && text) return takeText
    if (key === 'Escape' && (text || offered.length > 0))
      return () => {
        write('')
        close()
      }
    return undefined
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // While a character is being composed, the keys belong to that.
    const act = event.nativeEvent.isComposing ? undefined : actionOf(event.key)
    if (!act) return
    event.preventDefault()
    event.stopPropagation()
    act()
  }

  return (
    <div>
      <Tooltip text={description}>
        <FieldName id={labelId} htmlFor={id}>
          {label}
        </FieldName>
      </Tooltip>
      <Frame ref={frame} role="group" aria-labelledby={labelId}>
        {values.map((value, position) => (
          <Chosen
            // Old lists may hold a text twice.
            key={`${values.slice(0, position).filter((other) => other === value).length} ${value}`}
            type="button"
            id={choiceId?.(position)}
            aria-description={t('common:clear')}
            disabled={disabled}
            onClick={() => remove(position)}
          >
            {labelOf(value)}
            <Icon name="closeX" size={0.875} />
          </Chosen>
        ))}
        <Typed
          id={id}
          role="combobox"
          aria-description={description}
          autoComplete="off"
          aria-autocomplete="list"
          aria-expanded={offered.length > 0}
          aria-controls={offered.length > 0 ? listId : undefined}
          aria-activedescendant={
            highlighted === null
              ? undefined
              : `${listId}-${offered.findIndex(({ value }) => value === highlighted)}`
          }
          placeholder={placeholder}
          disabled={disabled}
          value={text}
          onChange={({ target }) => {
            write(target.value)
            setIsOpen(true)
          }}
          onFocus={() => setIsOpen(true)}
          onClick={() => setIsOpen(true)}
          onKeyDown={onKeyDown}
          onBlur={() => {
            takeText()
            write('')
            close()
          }}
        />
      </Frame>
      <Suggestions
        id={listId}
        label={typeof label === 'string' ? label : undefined}
        frame={frame}
        isOpen={offered.length > 0}
        options={offered}
        highlighted={highlighted}
        onChoose={add}
        onClose={close}
      />
    </div>
  )
}
