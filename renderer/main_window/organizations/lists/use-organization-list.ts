import { useEffect, useRef, useState } from 'react'
import { useFocusScroll } from '#renderer/design-system/hooks'
import { useVisitState } from '#renderer/navigation'
import { useOrganizationStore } from '#renderer/session'
import type { ApiResult, OrganizationInvite, OrganizationListQuery, OrganizationMember } from '#shared/cloud'
import { DEBOUNCE_MS } from '#shared/limits'

const PAGE_SIZE = 50
/** One more tells that others follow. */
const firstPage: OrganizationListQuery = { searchText: '', skip: 0, take: PAGE_SIZE + 1 }

interface ListParts<Entry> {
  /** What the store holds of the list. */
  entries: readonly Entry[] | undefined
  isLoading: boolean
  load(query: OrganizationListQuery): Promise<ApiResult<Entry[]>>
  contentId: string
}

export interface OrganizationList<Entry> {
  results: readonly Entry[]
  state: 'waiting' | 'known' | 'failed'
  tryAgain(): void
  /** The element that gets the focus with every other page. */
  contentId: string
  searchQuery: string
  handleSearchQueryChange(text: string): void
  showPrevious: boolean
  showNext: boolean
  handleNext(): void
  handlePrevious(): void
}

/** Searches a list of the cloud, and leafs through it. */
const useOrganizationList = <Entry>(parts: ListParts<Entry>): OrganizationList<Entry> => {
  const { entries = [], isLoading, load, contentId } = parts
  const [searchQuery, handleSearchQueryChange] = useVisitState('search', '')
  const [query, setQuery] = useVisitState('query', firstPage)
  const [state, setState] = useState<OrganizationList<Entry>['state']>('waiting')
  const [hasMore, setHasMore] = useState(false)
  const [hasTurned, setHasTurned] = useState(false)
  const asked = useRef<OrganizationListQuery>(null)
  useFocusScroll(contentId, [query.skip], [hasTurned])

  useEffect(() => {
    if (searchQuery === query.searchText) return
    const timer = setTimeout(() => setQuery({ ...firstPage, searchText: searchQuery }), DEBOUNCE_MS)
    return () => clearTimeout(timer)
  }, [searchQuery, query.searchText, setQuery])

  useEffect(() => {
    // What was searched for while a list loads is asked for afterwards.
    if (isLoading || asked.current === query) return
    asked.current = query
    void load(query).then(({ resultType, data = [] }) => {
      setState(resultType === 'Ok' ? 'known' : 'failed')
      setHasMore(data.length > PAGE_SIZE)
    })
  }, [isLoading, query, load])

  const results = entries.slice(0, PAGE_SIZE)
  const turn = (entryCount: number) => {
    setHasTurned(true)
    setQuery({ ...query, skip: Math.max(0, query.skip + entryCount) })
  }
  return {
    results,
    state,
    tryAgain: () => setQuery({ ...query }),
    contentId,
    searchQuery,
    handleSearchQueryChange,
    showPrevious: query.skip > 0,
    showNext: hasMore,
    // Those that were removed here meanwhile don't count any more.
    handleNext: () => turn(results.length),
    handlePrevious: () => turn(-PAGE_SIZE),
  }
}

export const useOrganizationInvites = (organizationId: string): OrganizationList<OrganizationInvite> => {
  const { invites, loadingData, loadInvites } = useOrganizationStore()
  return useOrganizationList({
    entries: invites[organizationId],
    isLoading: loadingData.invites,
    load: (query) => loadInvites(organizationId, query),
    contentId: 'org-invites-search',
  })
}

export const useOrganizationMembers = (organizationId: string): OrganizationList<OrganizationMember> => {
  const { organizationMembers, loadingData, loadOrganizationMembers } = useOrganizationStore()
  return useOrganizationList({
    entries: organizationMembers[organizationId],
    isLoading: loadingData.organizationMembers,
    load: (query) => loadOrganizationMembers(organizationId, query),
    contentId: 'org-members-search',
  })
}
