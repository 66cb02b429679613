import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { ToolButton } from '#renderer/design-system/tiny'
import type { IconName } from '#shared/theme'

const Tools = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
  /* Their icons stand on the line of the text above. */
  margin-inline: -0.6875rem;
`

const Question = styled.div`
  display: flex;
  flex-wrap: wrap;
  flex: 1;
  align-items: center;
  gap: 0.5rem;

  & > span {
    flex: 1;
  }
`

export interface EntryAction {
  readonly id: string
  readonly icon: IconName
  readonly label: string
  /** The label, unless there is more to say. */
  readonly tooltip?: string
  onClick(): void
}

/** Where the keyboard goes on once the entry with this button is gone: at the next one, or in the search above. */
const placeAfter = (button: HTMLElement): HTMLElement | null => {
  const entry = button.closest('li, [role=article]')
  if (!entry) return null
  const neighbour = entry.nextElementSibling ?? entry.previousElementSibling
  return neighbour ? neighbour.querySelector('button') : document.querySelector('[role=searchbox]')
}

interface EntryActionsProps {
  actions: readonly EntryAction[]
  /** Once the person has confirmed it. */
  onDelete(): void
}

/** What can be done with one skill or connector; the last is to delete it. */
export const EntryActions = ({ actions, onDelete }: EntryActionsProps) => {
  const { t } = useTranslation()
  const [deletion, setDeletion] = useState<'asked' | 'refused'>()
  const next = useRef<HTMLElement>(null)
  useEffect(
    () => () => {
      if (document.activeElement === document.body) next.current?.focus()
    },
    [],
  )
  if (deletion === 'asked') {
    const question = t('common:extensions.deleteConfirm')
    return (
      <Question role="group" aria-label={question}>
        <span>{question}</span>
        <EasyButton
          $color="danger"
          startIcon="check"
          onClick={(event) => {
            next.current = placeAfter(event.currentTarget)
            onDelete()
          }}
        >
          {t('common:yes')}
        </EasyButton>
        <EasyButton autoFocus startIcon="close" onClick={() => setDeletion('refused')}>
          {t('common:no')}
        </EasyButton>
      </Question>
    )
  }
  const deleting: EntryAction = {
    id: 'delete',
    icon: 'delete',
    label: t('common:delete'),
    onClick: () => setDeletion('asked'),
  }
  return (
    <Tools>
      {[...actions, deleting].map(({ id, ...action }) => (
        <ToolButton
          key={id}
          tooltip={action.label}
          {...action}
          variant="diminished"
          autoFocus={id === deleting.id && deletion === 'refused'}
        />
      ))}
    </Tools>
  )
}
