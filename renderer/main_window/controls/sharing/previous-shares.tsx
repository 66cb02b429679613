import type { MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { RowSheet } from '#renderer/design-system/rows'
import type { ProfileShare } from '#shared/devices'

const Row = styled.li`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem 1rem;
  padding: 0.5rem 0.5rem 0.5rem 1rem;
`

const Rows = styled(RowSheet).attrs({ as: 'ul' })`
  margin: 0.75rem 0 0;
  padding: 0;
  list-style: none;
`

/** "Thursday March 05, 2026", and as each other language writes it. */
export const writtenDay = (date: string, language: string): string => {
  const day = new Intl.DateTimeFormat(language, {
    weekday: 'long',
    month: 'long',
    day: '2-digit',
    year: 'numeric',
  }).format(new Date(date))
  return language === 'en' ? day.replace(',', '') : day
}

interface PreviousSharesProps {
  shares: readonly ProfileShare[]
  onRemove(id: string): Promise<void>
}

export const PreviousShares = ({ shares, onRemove }: PreviousSharesProps) => {
  const { t, i18n } = useTranslation()
  const remove = async ({ currentTarget }: MouseEvent, id: string) => {
    const row = currentTarget.closest('li')
    const neighbour = row?.nextElementSibling ?? row?.previousElementSibling
    await onRemove(id)
    // Whoever works by keyboard goes on where they were.
    if (!row?.isConnected) neighbour?.querySelector('button')?.focus()
  }
  return (
    <Rows>
      {shares.map(({ id, createdDate }) => {
        const created = t('common:profileSharing.previous.created', {
          value: writtenDay(createdDate, i18n.language),
        })
        return (
          <Row key={id}>
            {created}
            <Button
              $size="small"
              $color="secondary"
              startIcon="delete"
              aria-description={created}
              onClick={(event) => void remove(event, id)}
            >
              {t('common:profileSharing.previous.remove')}
            </Button>
          </Row>
        )
      })}
    </Rows>
  )
}
