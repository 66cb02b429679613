import { type MouseEvent, type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { onRendererEvent } from '#renderer/messaging'
import { useVisitState } from '#renderer/navigation'
import { indexOfNamed } from '#shared/accessibility'
import { together } from '#shared/lib'
import { EasyButton } from '../buttons/index.ts'
import { onElementWanted } from '../hooks/index.ts'
import { Pager } from './pager.tsx'

/** A window stays quick with so many entries, whatever each of them is. */
const SHOWN_AT_ONCE = 100

interface LongListProps<Entry> {
  entries: readonly Entry[]
  /** By which an entry is pressed when somebody says it. */
  nameOf(entry: NoInfer<Entry>): string
  /** The id of its element, for what leads people to it. */
  idOf?(entry: NoInfer<Entry>): string
  /** Shows some of them. */
  children(shown: readonly Entry[]): ReactNode
}

/**
 * Hears which entry is wanted that isn't on the page: somebody wants to press it by its name, or is to be led to it.
 */
const useWanted = <Entry,>(
  { entries, nameOf, idOf }: LongListProps<Entry>,
  show: (index: number) => void,
): void => {
  const showFound = (index: number) => {
    if (index >= 0) show(index)
  }
  const findNamed = useEffectEvent((names: readonly string[]) =>
    showFound(indexOfNamed(entries, nameOf, names)),
  )
  const find = useEffectEvent((id: string) => showFound(entries.findIndex((entry) => idOf?.(entry) === id)))
  useEffect(
    () =>
      together(
        onRendererEvent('accessibility-missing-names', (names) => findNamed(names)),
        onElementWanted((id) => find(id)),
      ),
    [],
  )
}

interface PagedListProps<Entry> extends LongListProps<Entry> {
  /** What was found by another search begins on the first page. */
  search?: string
}

/** A list page by page, once it is long. */
export const PagedList = <Entry,>(props: PagedListProps<Entry>) => {
  const { entries, search = '', children } = props
  const { t } = useTranslation()
  const [turned, setTurned] = useVisitState('page of a list', { search, page: 0 })
  const page = turned.search === search ? turned.page : 0
  const setPage = (page: number) => setTurned({ search, page })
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
  const [limit, setLimit] = useVisitState('length of a list', SHOWN_AT_ONCE)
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
