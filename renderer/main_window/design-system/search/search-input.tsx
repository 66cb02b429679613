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

type OwnProps = 'multiline' | 'minRows' | 'maxRows' | 'label' | 'placeholder' | 'aria-label'

interface SearchInputProps extends Omit<TextFieldProps, OwnProps> {
  /** Stands in the empty field and is its name, as people who speak say what they read. */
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
  const words = label ?? t('common:search')
  return (
    <Pill
      fullWidth
      role="searchbox"
      aria-label={words}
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
