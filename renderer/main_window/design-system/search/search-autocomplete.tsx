import { type FocusEvent, type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { StyledTextField, Suggestions, type TextFieldProps } from '../fields/index.ts'
import { ClearButton } from './clear-button.tsx'
import { fuzzySearch } from './fuzzy-search.ts'

interface SearchAutocompleteProps extends Omit<TextFieldProps, 'value' | 'onChange' | 'ref'> {
  searchHaystack: readonly string[]
  value?: string | null
  /** The option now chosen, or null for none. */
  onChange(value: string | null): void
  inputLabel?: string
  noOptionsText?: string
  /** In the place of the built-in search. */
  customFilterOptions?(options: readonly string[], state: { inputValue: string }): readonly string[]
  /** Other texts than those of the list may stay. */
  freeSolo?: boolean
  /** Offers the typed text as well. */
  includeInputInList?: boolean
  /** Offers something before anything is typed. */
  showOptionsOnInput?: boolean
}

/** A text field that suggests what could be meant. The choice belongs to its caller. */
export const SearchAutocomplete = ({
  searchHaystack,
  value = null,
  onChange,
  inputLabel,
  noOptionsText,
  customFilterOptions,
  freeSolo = true,
  includeInputInList = true,
  showOptionsOnInput = true,
  disabled,
  ...rest
}: SearchAutocompleteProps) => {
  const listId = useId()
  const input = useRef<HTMLInputElement>(null)
  const frame = useRef<Element | null>(null)
  const [text, setText] = useState(value ?? '')
  const [isOpen, setIsOpen] = useState(false)
  /** The option that the arrow keys have reached. Pointing alone never chooses anything. */
  const [highlighted, setHighlighted] = useState<string | null>(null)

  const [knownValue, setKnownValue] = useState(value)
  if (value !== knownValue) {
    setKnownValue(value)
    setText(value ?? '')
  }

  const search = () => {
    // A text that was chosen before shouldn't hide the other options.
    const typed = text === value ? '' : text
    if (customFilterOptions) return customFilterOptions(searchHaystack, { inputValue: typed })
    const wanted = typed.trim()
    if (!wanted && !showOptionsOnInput) return []
    const found = fuzzySearch(searchHaystack, wanted)
    return includeInputInList && wanted && !found.includes(wanted) ? [wanted, ...found] : found
  }
  const options = isOpen ? [...new Set(search())] : []
  const isListed = options.length > 0 || (isOpen && Boolean(noOptionsText))

  const close = () => {
    setIsOpen(false)
    setHighlighted(null)
  }
  const choose = (option: string | null) => {
    close()
    setText(option ?? '')
    if (option !== value) onChange(option)
  }

  // What the highlighted option adds to the typed text is marked, so that typing on replaces it.
  useLayoutEffect(() => {
    if (highlighted?.toLowerCase().startsWith(text.toLowerCase()))
      input.current?.setSelectionRange(text.length, highlighted.length)
  }, [highlighted, text])

  const moveHighlight = (step: 1 | -1) => {
    setIsOpen(true)
    const index = highlighted === null ? -1 : options.indexOf(highlighted)
    const next = index < 0 && step < 0 ? options.length - 1 : index + step
    setHighlighted(options[next] ?? null)
  }

  /** The only option that the typed text leaves, or the one that it names. */
  const findMeant = () =>
    options.length === 1
      ? options[0]
      : options.find((option) => option.toLowerCase() === text.trim().toLowerCase())

  /** What Enter and Escape do; nothing when they are left to the form or dialog around. */
  const actionOf = (key: string) => {
    if (key === 'ArrowDown') return () => moveHighlight(1)
    if (key === 'ArrowUp') return () => moveHighlight(-1)
    if (key === 'Escape' && (text || isOpen)) return () => choose(null)
    if (key === 'Enter' && highlighted !== null) return () => choose(highlighted)
    if (key === 'Enter' && text && text !== value) {
      const meant = freeSolo ? text : findMeant()
      if (meant !== undefined) return () => choose(meant)
    }
    return undefined
  }

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    rest.onKeyDown?.(event)
    // While a character is being composed, the keys belong to that.
    const act = event.nativeEvent.isComposing ? undefined : actionOf(event.key)
    if (!act) return
    event.preventDefault()
    event.stopPropagation()
    act()
  }

  const leave = ({ relatedTarget }: FocusEvent) => {
    // The button that empties the field belongs to it, and would be gone when the focus comes there.
    if (frame.current?.contains(relatedTarget)) return
    if (highlighted !== null) choose(highlighted)
    else if (freeSolo) choose(text || null)
    else {
      close()
      setText(value ?? '')
    }
  }

  return (
    <>
      <StyledTextField
        size="small"
        fullWidth
        label={inputLabel}
        autoComplete="off"
        {...rest}
        ref={(element) => {
          input.current = element
          frame.current = element?.parentElement ?? null
        }}
        disabled={disabled}
        role="combobox"
        aria-autocomplete="both"
        aria-expanded={isListed}
        aria-controls={isListed ? listId : undefined}
        aria-activedescendant={highlighted === null ? undefined : `${listId}-${options.indexOf(highlighted)}`}
        value={highlighted ?? text}
        onChange={({ target }) => {
          setText(target.value)
          setHighlighted(null)
          setIsOpen(true)
          if (!target.value && value !== null) onChange(null)
        }}
        onClick={({ currentTarget }) => {
          setIsOpen(true)
          // Whoever types now looks for another option, and doesn't change the name of this one.
          if (!freeSolo && text === value) currentTarget.select()
        }}
        onKeyDown={onKeyDown}
        onBlur={(event) => {
          rest.onBlur?.(event)
          leave(event)
        }}
        endAdornment={text && !disabled && <ClearButton onClear={() => choose(null)} onBlur={leave} />}
      />
      <Suggestions
        id={listId}
        label={inputLabel ?? rest['aria-label']}
        frame={frame}
        isOpen={isListed}
        options={options.map((option) => ({ value: option, label: option }))}
        chosen={value}
        highlighted={highlighted}
        noOptionsText={noOptionsText}
        onChoose={choose}
        onClose={close}
      />
    </>
  )
}
