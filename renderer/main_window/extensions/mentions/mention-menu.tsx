import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { floatingItem, MenuPopover } from '#renderer/design-system/kit'
import { MixinTruncate } from '#renderer/design-system/type'
import type { ContextMention } from './use-context-mention.ts'

const List = styled(MenuPopover)`
  min-width: 0;
  width: 22rem;
  max-width: calc(100vw - 1.5rem);
`

const Heading = styled.p`
  margin: 0;
  padding: 0.375rem 0.625rem 0.25rem;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.75rem;
  font-weight: 600;
`

const Item = styled.div`
  ${floatingItem}
  gap: 0.75rem;

  & > :first-child {
    flex-shrink: 0;
    color: ${({ theme }) => theme.color.accent};
  }

  &[data-active='true'] {
    background: ${({ theme }) => theme.color.cardHover};
    box-shadow: inset 0 0 0 2px ${({ theme }) => theme.color.accent};
  }
`

const Words = styled.div`
  display: grid;
  min-width: 0;

  strong {
    font-weight: 600;
  }

  span {
    ${MixinTruncate}
    color: ${({ theme }) => theme.color.textBodyLight};
    font-size: 0.8125rem;
  }
`

interface ComposerMentionMenuProps {
  mention: ContextMention
  /** The element beside which the menu stands. */
  anchor: RefObject<HTMLElement | null>
  /** The panel's field stands at the upper edge, where no room is above it. */
  placement?: 'bottom start' | 'top start'
}

/** What fits the word that is being written. It never takes the keyboard. */
export const ComposerMentionMenu = ({
  mention,
  anchor,
  placement = 'bottom start',
}: ComposerMentionMenuProps) => {
  const { t } = useTranslation()
  const { isOpen, items, activeIndex, setActiveIndex, select, close, listId, idOf } = mention
  const title = t('common:mcp.picker.title')
  return (
    <List
      triggerRef={anchor}
      isOpen={isOpen}
      onOpenChange={(isStillOpen) => {
        if (!isStillOpen) close()
      }}
      isNonModal
      placement={placement}
      offset={4}
      containerPadding={8}
    >
      <Heading aria-hidden>{title}</Heading>
      <div id={listId} role="listbox" aria-label={title}>
        {items.map((item, index) => (
          <Item
            key={`${item.kind} ${item.id}`}
            id={idOf(index)}
            role="option"
            // By its name alone it is found when somebody says it.
            aria-label={item.name}
            aria-description={item.description}
            tabIndex={-1}
            // None is before it was pressed: what is selected already can't be chosen by its name.
            aria-selected={false}
            data-active={index === activeIndex}
            onPointerMove={() => setActiveIndex(index)}
            // The field keeps the keyboard, with its caret.
            onPointerDown={(event) => event.preventDefault()}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => select(item)}
          >
            <Icon name={item.icon} size={1.25} />
            <Words>
              <strong>{item.name}</strong>
              <span>{item.description}</span>
            </Words>
          </Item>
        ))}
      </div>
    </List>
  )
}
