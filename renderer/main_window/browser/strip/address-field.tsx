import { type FocusEvent, type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import { borderRadius } from '#shared/theme'
import { catchEarlyKeys, isTypingEarly } from './early-keys.ts'

/** Can be pressed on the whole height of the row. */
const Target = styled.label`
  display: flex;
  flex: 1;
  align-items: center;
  align-self: stretch;
  min-width: 0;
`

const Field = styled.input`
  flex: 1;
  min-width: 0;
  height: 32px;
  margin-inline: 4px;
  padding-inline: 14px;
  border: 1px solid ${({ theme }) => theme.input.border};
  border-radius: ${borderRadius.pill};
  outline: none;
  background: ${({ theme }) => theme.input.background};
  color: ${({ theme }) => theme.color.text};
  font-size: 0.875rem;
  text-overflow: ellipsis;

  &::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
    opacity: 1;
  }

  &:focus {
    border-color: ${({ theme }) => theme.color.accent};
    box-shadow: 0 0 0 1px ${({ theme }) => theme.color.accent};
  }
`

interface AddressFieldProps {
  /** Of the active tab. */
  address: string
  onNavigate(input: string): void
  /** The person is done with the field, and wants to go nowhere. */
  onLeave(): void
}

/** Where the active tab is, and where it should go. */
export const AddressField = ({ address, onNavigate, onLeave }: AddressFieldProps) => {
  const placeholder = useTranslation().t('common:workspace.browser.addressPlaceholder')
  const field = useRef<HTMLInputElement>(null)
  /** Nothing while the field only shows the address. */
  const [typed, setTyped] = useState<string | null>(null)

  useEffect(() => (field.current ? catchEarlyKeys(field.current) : undefined), [])
  useEffect(
    () =>
      onRendererEvent('browser-focus-address', () => {
        if (isTypingEarly()) return
        field.current?.focus()
        field.current?.select()
      }),
    [],
  )

  const begin = ({ target }: FocusEvent<HTMLInputElement>) => {
    if (typed !== null) return
    setTyped(address)
    target.select()
  }
  const end = async ({ target }: FocusEvent<HTMLInputElement>) => {
    const isLeft = () => document.activeElement !== target
    // People who look into another program, or dictate in the panel, find what they have begun.
    if (!isLeft() && !(await invokeFromRenderer('shell-is-focused').catch(() => true))) return
    if (isLeft() || !document.hasFocus()) setTyped(null)
  }
  /** The first press chooses the whole address, as the keyboard does. */
  const takeFocus = (event: MouseEvent<HTMLInputElement>) => {
    if (event.button !== 0 || document.activeElement === event.currentTarget) return
    event.preventDefault()
    event.currentTarget.focus()
  }
  const act = ({ key, currentTarget, nativeEvent }: KeyboardEvent<HTMLInputElement>) => {
    if (nativeEvent.isComposing || (key !== 'Enter' && key !== 'Escape')) return
    const { value } = currentTarget
    currentTarget.blur()
    if (key === 'Enter' && value.trim()) onNavigate(value)
    else onLeave()
  }

  return (
    <Target>
      <Field
        ref={field}
        type="text"
        inputMode="url"
        autoComplete="off"
        spellCheck={false}
        aria-label={placeholder}
        placeholder={placeholder}
        value={typed ?? address}
        onChange={({ target }) => setTyped(target.value)}
        onFocus={begin}
        onBlur={(event) => void end(event)}
        onMouseDown={takeFocus}
        onKeyDown={act}
      />
    </Target>
  )
}
