import type { ComponentProps, KeyboardEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { StyledTextField, type TextFieldProps } from '../fields/index.ts'
import { Icon } from '../icons/index.ts'
import { ClearButton } from './clear-button.tsx'

const Pill = styled(StyledTextField)`
  margin-block: 0.5rem;

  /* The frame around the input. */
  & > div:has(> input) {
    border-radius: ${borderRadius.pill};
    background: ${({ theme }) => theme.color.background};
  }
`

interface SearchInputProps extends Omit<TextFieldProps, 'multiline' | 'minRows' | 'maxRows' | 'label'> {
  /** What is searched. It stands in the empty field, unless that has other words, and is the field's name. */
  label?: string
  onClear?(): void
  /** In the place of the magnifying glass. */
  icon?: IconName
  showClearButton?: boolean
  /** Attributes of the input element. */
  htmlInputProps?: ComponentProps<'input'>
}

/** Filters the list that stands on the same screen. */
export const SearchInput = ({
  value,
  onClear,
  icon = 'search',
  showClearButton = Boolean(value),
  label,
  placeholder,
  htmlInputProps,
  ...rest
}: SearchInputProps) => {
  const { t } = useTranslation()
  /** The first Escape empties the field; what it stands in closes with the next. */
  const clearOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing || !value || !onClear) return
    event.preventDefault()
    event.stopPropagation()
    onClear()
  }
  const words = placeholder ?? label ?? t('common:search')
  return (
    <Pill
      fullWidth
      role="searchbox"
      aria-label={label ?? words}
      onKeyDown={clearOnEscape}
      {...rest}
      {...htmlInputProps}
      size={rest.size}
      value={value}
      placeholder={words}
      startAdornment={<Icon name={icon} size={1.125} />}
      endAdornment={onClear && showClearButton && <ClearButton onClear={onClear} />}
    />
  )
}
