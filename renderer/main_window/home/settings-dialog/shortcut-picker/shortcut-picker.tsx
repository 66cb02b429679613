import { type KeyboardEvent, useContext, useMemo, useRef, useState } from 'react'
import { ComboBox, ComboBoxStateContext } from 'react-aria-components/ComboBox'
import { Input } from 'react-aria-components/Input'
import { Label } from 'react-aria-components/Label'
import { ListBox, ListBoxItem } from 'react-aria-components/ListBox'
import { Popover } from 'react-aria-components/Popover'
import { Text } from 'react-aria-components/Text'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MixinFocusVisible } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { fieldFrame, floatingItem, floatingSurface } from '#renderer/design-system/kit'
import { MixinTypographyLabelSmall } from '#renderer/design-system/type'
import { pageValues } from '#renderer/messaging'
import { borderRadius } from '#shared/theme'
import {
  combinationOf,
  heldKeyOptions,
  type KeyOption,
  keyOptions,
  keysOf,
  problemOf,
} from './shortcut-keys.ts'

const Row = styled(ComboBox)`
  display: grid;
  grid-template-columns: minmax(0, 11rem) minmax(0, 1fr);
  gap: 0.375rem 1rem;
  padding: 0.75rem;

  @media (max-width: 600px) {
    grid-template-columns: minmax(0, 1fr);
  }
` as unknown as typeof ComboBox

const Name = styled(Label)`
  align-self: center;
  color: ${({ theme }) => theme.color.text};
  ${MixinTypographyLabelSmall}
  overflow-wrap: anywhere;
`

const Field = styled.div<{ $invalid: boolean }>`
  ${fieldFrame}
  flex-wrap: wrap;
  gap: 0.375rem;
  padding-inline: 0.5rem 0;
`

const WordsField = styled(Input)`
  flex: 1;
  min-width: 4rem;
  min-height: 2.5rem;
  padding: 0;
  border: 0;
  outline: none;
  background: none;
  color: inherit;
  font: inherit;
  font-size: 0.875rem;

  &::placeholder {
    color: ${({ theme }) => theme.input.placeholder};
  }
`

/** The Tab key only leads on here. Left to the list it would choose the key on which that stands, or take it out again. */
const Words = ({ placeholder }: { placeholder: string | undefined }) => {
  const list = useContext(ComboBoxStateContext)?.selectionManager
  return (
    <WordsField
      placeholder={placeholder}
      onKeyDownCapture={({ key }) => key === 'Tab' && list?.setFocusedKey(null)}
    />
  )
}

/** A key as it is printed on the keyboard; those that are held down while another is pressed are tinted. */
const Key = styled.span<{ $isModifier: boolean }>`
  display: inline-flex;
  align-items: center;
  justify-content: center;
  min-width: 1.75rem;
  height: 1.75rem;
  padding-inline: 0.5rem;
  border: 1px solid ${({ theme, $isModifier }) => ($isModifier ? theme.color.accent : theme.input.border)};
  border-radius: ${borderRadius.sm};
  background: ${({ theme, $isModifier }) => ($isModifier ? theme.color.accentCard : theme.color.card)};
  color: ${({ theme }) => theme.color.text};
  ${MixinTypographyLabelSmall}
`

const Clear = styled.button`
  display: flex;
  align-items: center;
  justify-content: center;
  width: 40px;
  min-height: 40px;
  padding: 0;
  border: 0;
  background: none;
  color: ${({ theme }) => theme.color.textBodyLight};
  cursor: pointer;

  ${MixinFocusVisible}

  &:focus-visible {
    outline-offset: -4px !important;
  }
`

const Hint = styled(Text)<{ $invalid: boolean }>`
  grid-column: -2;
  color: ${({ theme, $invalid }) => ($invalid ? theme.color.error : theme.color.textBodyLight)};
  font-size: 0.75rem;
  text-wrap: pretty;
`

const List = styled(Popover)`
  ${floatingSurface}
  max-height: 17rem !important;
`

const Option = styled(ListBoxItem)`
  ${floatingItem}
  justify-content: space-between;
  min-height: 2.5rem;
`

interface ShortcutPickerProps {
  label: string
  /** "Shift+Ctrl+K"; empty for none. */
  value: string
  /** Every new combination, whether it can be a shortcut or not. */
  onChange(value: string): void
  /** What speaks against the combination besides the rules that the picker knows. */
  error?: string | null
  /** Offers only keys that are held down while others are pressed. Any of them will do, but not none. */
  modifiersOnly?: boolean
  /** In the place of what a shortcut has to be. */
  hint?: string
}

/** Makes up a shortcut from a list, for people who can't press its keys at once. */
export const ShortcutPicker = ({
  label,
  value,
  onChange,
  error,
  modifiersOnly = false,
  hint,
}: ShortcutPickerProps) => {
  const { t } = useTranslation()
  const { processOS } = pageValues()
  const options = useMemo(
    () => (modifiersOnly ? heldKeyOptions(processOS) : keyOptions(processOS)),
    [modifiersOnly, processOS],
  )
  const [isOpen, setIsOpen] = useState(false)
  const field = useRef<HTMLDivElement>(null)
  const chosen = keysOf(value, options)
  const problem = modifiersOnly ? null : problemOf(chosen)
  const told = problem ? t(problem) : error
  const modifierKeys =
    processOS === 'MacOS'
      ? { modifierKey: 'Cmd', modifierKey2: 'Option' }
      : { modifierKey: 'Ctrl', modifierKey2: 'Alt' }

  /** With the list folded Escape clears the field, and the dialog around stays open. */
  const canBeCleared = chosen.length > 0 && !modifiersOnly
  const clearOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || isOpen || !canBeCleared) return
    event.preventDefault()
    event.stopPropagation()
    onChange('')
  }
  return (
    <Row<KeyOption, 'multiple'>
      selectionMode="multiple"
      menuTrigger="focus"
      defaultItems={options}
      value={chosen.map(({ key }) => key)}
      isInvalid={Boolean(told)}
      onOpenChange={setIsOpen}
      onChange={(keys) => onChange(combinationOf(keys.flatMap((key) => keysOf(String(key), options))))}
    >
      <Name>{label}</Name>
      <Field ref={field} $invalid={Boolean(told)} onKeyDownCapture={clearOnEscape}>
        {chosen.map(({ key, displayName, isModifier }) => (
          <Key key={key} $isModifier={isModifier}>
            {displayName}
          </Key>
        ))}
        <Words placeholder={chosen.length > 0 ? undefined : t('common:shortcuts.select')} />
        {canBeCleared && (
          <Clear type="button" aria-label={t('common:shortcuts.clear')} onClick={() => onChange('')}>
            <Icon name="closeX" size={1} />
          </Clear>
        )}
      </Field>
      <Hint slot="description" $invalid={Boolean(told)}>
        {told ?? hint ?? t('common:shortcuts.formatHint', modifierKeys)}
      </Hint>
      <List triggerRef={field} placement="bottom start" style={{ width: field.current?.offsetWidth }}>
        <ListBox<KeyOption>>
          {({ key, displayName }) => (
            <Option id={key} textValue={displayName}>
              {({ isSelected }) => (
                <>
                  {displayName}
                  {isSelected && <Icon name="check" size={1} />}
                </>
              )}
            </Option>
          )}
        </ListBox>
      </List>
    </Row>
  )
}
