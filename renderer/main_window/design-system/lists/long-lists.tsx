import { type MouseEvent, type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { onRendererEvent } from '#renderer/messaging'
import { indexOfNamed } from '#shared/accessibility'
import { EasyButton } from '../buttons/index.ts'
import { Pager } from './pager.tsx'

/** A window stays quick with so many entries, whatever each of them is. */
const SHOWN_AT_ONCE = 100

interface LongListProps<Entry> {
  entries: readonly Entry[]
  /** By which an entry is pressed when somebody says it. */
  nameOf(entry: NoInfer<Entry>): string
  /** Shows some of them. */
  children(shown: readonly Entry[]): ReactNode
}

/** Hears which entry somebody wants to press by its name while nothing on the screen is called so. */
const useWanted = <Entry,>(
  { entries, nameOf }: LongListProps<Entry>,
  show: (index: number) => void,
): void => {
  const look = useEffectEvent((names: readonly string[]) => {
    const index = indexOfNamed(entries, nameOf, names)
    if (index >= 0) show(index)
  })
  useEffect(() => onRendererEvent('accessibility-missing-names', (names) => look(names)), [])
}

/** A list page by page, once it is long. Give it the search as its key: what was found begins on the first page. */
export const PagedList = <Entry,>(props: LongListProps<Entry>) => {
  const { entries, children } = props
  const { t } = useTranslation()
  const [page, setPage] = useState(0)
  useWanted(props, (index) => setPage(Math.floor(index / SHOWN_AT_ONCE)))
  const total = entries.length
  // Some may have gone since.
  const current = Math.min(page, Math.max(0, Math.ceil(total / SHOWN_AT_ONCE) - 1))
  const start = current * SHOWN_AT_ONCE
  const end = Math.min(start + SHOWN_AT_ONCE, total)
  return (
    <>
      {children(entries.slice(start, end))}
      {total > SHOWN_AT_ONCE && (
        <Pager
          range={t('common:pager.range', { start: start + 1, end, total })}
          hasPrevious={start > 0}
          hasNext={end < total}
          onTurn={(pages) => setPage(current + pages)}
        />
      )}
    </>
  )
}

/** The beginning of a list, and more of it on demand. Its children are one element with an element for each entry. */
export const GrowingList = <Entry,>(props: LongListProps<Entry>) => {
  const { entries, children } = props
  const { t } = useTranslation()
  const [limit, setLimit] = useState(SHOWN_AT_ONCE)
  const [wanted, setWanted] = useState<Entry>()
  useWanted(props, (index) => setWanted(entries[index]))
  const shown = entries.slice(0, limit)
  if (wanted && entries.indexOf(wanted) >= limit) shown.push(wanted)

  /** The keyboard goes on with the first of the new ones: the button moves away, or is gone. */
  const grow = ({ currentTarget }: MouseEvent) => {
    const list = currentTarget.previousElementSibling
    flushSync(() => setLimit(limit + SHOWN_AT_ONCE))
    list?.children[limit]?.querySelector('button')?.focus()
  }
  return (
    <>
      {children(shown)}
      {entries.length > limit && (
        <EasyButton endIcon="expandArrow" onClick={grow}>
          {t('common:pager.more')}
        </EasyButton>
      )}
    </>
  )
}
