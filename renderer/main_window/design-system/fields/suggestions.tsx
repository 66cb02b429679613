import type { RefObject } from 'react'
import { Popover } from 'react-aria-components/Popover'
import { styled } from 'styled-components'
import { floatingItem, floatingSurface } from '../kit/index.ts'

const Floating = styled(Popover)`
  ${floatingSurface}
  width: var(--trigger-width);
`

/** Some eight of them: a long list would cover all that stands around the field. */
const MAX_HEIGHT = 330

const Option = styled.div`
  ${floatingItem}

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }
`

const Nothing = styled.div`
  ${floatingItem}
  color: ${({ theme }) => theme.color.textBodyLight};
  cursor: default;
`

const Detail = styled.span`
  flex-shrink: 0;
  margin-inline-start: auto;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.75rem;
`

export interface Suggestion {
  value: string
  label: string
  /** Tells apart what has the same name. */
  detail?: string
}

interface SuggestionsProps {
  /** Of the list; each option has it with its place after it. */
  id: string
  label?: string | undefined
  /** The field below which they stand. */
  frame: RefObject<Element | null>
  isOpen: boolean
  options: readonly Suggestion[]
  chosen?: string | null
  /** The one that the arrow keys have reached. */
  highlighted: string | null
  noOptionsText?: string | undefined
  onChoose(value: string): void
  onClose(): void
}

/** What a text field offers. The keyboard stays in the field, and everything else stays within reach. */
export const Suggestions = ({
  id,
  label,
  frame,
  isOpen,
  options,
  chosen,
  highlighted,
  noOptionsText,
  onChoose,
  onClose,
}: SuggestionsProps) => (
  <Floating
    isNonModal
    triggerRef={frame}
    isOpen={isOpen}
    onOpenChange={onClose}
    shouldCloseOnInteractOutside={() => false}
    placement="bottom start"
    offset={4}
    maxHeight={MAX_HEIGHT}
    onMouseDown={(event) => event.preventDefault()}
  >
    {options.length === 0 ? (
      <Nothing role="status">{noOptionsText}</Nothing>
    ) : (
      <div id={id} role="listbox" aria-label={label}>
        {options.map(({ value, label, detail }, index) => (
          <Option
            key={value}
            id={`${id}-${index}`}
            role="option"
            aria-selected={value === chosen}
            data-selected={value === chosen || undefined}
            data-focused={value === highlighted || undefined}
            ref={(element) => {
              if (value === highlighted) element?.scrollIntoView({ block: 'nearest' })
            }}
            onClick={() => onChoose(value)}
          >
            {label}
            {detail && <Detail>{detail}</Detail>}
          </Option>
        ))}
      </div>
    )}
  </Floating>
)
