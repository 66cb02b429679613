import { type ReactNode, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { StickyFooter } from '#renderer/design-system/layout'
import { Note } from '#renderer/design-system/notices'
import { RowList } from '#renderer/design-system/rows'
import { SearchInput } from '#renderer/design-system/search'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { FirstSection } from '../frame/first-section.ts'
import type { OrganizationList } from './use-organization-list.ts'

/** It has the focus only to be read out. */
const Results = styled(FirstSection)`
  outline: none;
`

const Pages = styled(StickyFooter)`
  gap: 0.75rem;
  margin-top: auto;
`

/** A dialog needs so long to give the focus back to what opened it. */
const SETTLE_MS = 100

/**
 * Whoever removes an entry was on a button that is gone then. Without the focus the keyboard would have to begin anew;
 * the result takes it where the list is empty.
 */
const useLastingFocus = (count: number | null, contentId: string) => {
  const search = useRef<HTMLInputElement>(null)
  const before = useRef(count)
  useEffect(() => {
    const isFirst = before.current === null
    before.current = count
    if (isFirst) return
    const timer = setTimeout(() => {
      if (document.activeElement !== document.body) return
      const next = document.getElementById(contentId) ?? search.current
      next?.focus()
    }, SETTLE_MS)
    return () => clearTimeout(timer)
  }, [count, contentId])
  return search
}

interface PeopleListProps<Entry> {
  list: OrganizationList<Entry>
  /** Said when the list can't be had. */
  failure: string
  /** In the place of a list without entries. */
  empty: ReactNode
  children(entry: Entry): ReactNode
}

/** The members of an organization, or whom it has invited: searched, and leafed through. */
export const PeopleList = <Entry,>({ list, failure, empty, children }: PeopleListProps<Entry>) => {
  const { t } = useTranslation()
  const { results, state, searchQuery, handleSearchQueryChange, showPrevious, showNext } = list
  const search = useLastingFocus(state === 'known' ? results.length : null, list.contentId)
  if (state === 'waiting') return <LoadingScreen />
  return (
    <>
      <SearchInput
        ref={search}
        value={searchQuery}
        onChange={({ target }) => handleSearchQueryChange(target.value)}
        onClear={() => handleSearchQueryChange('')}
      />
      {state === 'failed' && (
        <Note
          tone="error"
          end={
            <EasyButton startIcon="repeat" onClick={list.tryAgain}>
              {t('common:reload')}
            </EasyButton>
          }
        >
          {failure}
        </Note>
      )}
      {state === 'known' && results.length === 0 && empty}
      {state === 'known' && results.length > 0 && (
        <Results id={list.contentId} tabIndex={-1} title={t('common:results')}>
          <RowList>{results.map(children)}</RowList>
        </Results>
      )}
      {(showPrevious || showNext) && (
        <Pages contentPosition="center">
          <EasyButton data-again startIcon="previous" disabled={!showPrevious} onClick={list.handlePrevious}>
            {t('common:pager.previous')}
          </EasyButton>
          <EasyButton data-again endIcon="forward" disabled={!showNext} onClick={list.handleNext}>
            {t('common:pager.next')}
          </EasyButton>
        </Pages>
      )}
    </>
  )
}
