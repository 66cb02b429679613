import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { styled } from 'styled-components'
import { usePublicProfilesStore } from '#renderer/controls/profiles'
import { EasyButton, PrevNextButtons } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { PageWrapper } from '#renderer/design-system/headings'
import { useFocusScroll, useOnlineStatus } from '#renderer/design-system/hooks'
import { EmptyContent } from '#renderer/design-system/lists'
import { ToolbarPage } from '#renderer/design-system/page'
import { ActionRow, RowSheet } from '#renderer/design-system/rows'
import { SearchInput } from '#renderer/design-system/search'
import { VisuallyHidden } from '#renderer/design-system/type'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { getRoute, useVisitState } from '#renderer/navigation'
import { useCurrentUserStore } from '#renderer/session'
import { DEBOUNCE_MS } from '#shared/limits'
import { DefaultVoiceLocale } from '#shared/localization'
import { NewProfileCard } from './new-profile-card.tsx'
import { PAGE_SIZE, usePublicPage } from './use-public-page.ts'

const CONTENT_ID = 'public_profiles_content'

const Search = styled.div`
  outline: none;
`

const Sheet = styled(RowSheet)`
  margin-top: 0.75rem;
`

/** Nothing can be fetched without the internet; whoever waits for it should know. */
const OfflineDialog = ({ isOnline }: { isOnline: boolean }) => {
  const { t } = useTranslation()
  const [isRead, setIsRead] = useState(false)
  useEffect(() => {
    if (isOnline) setIsRead(false)
  }, [isOnline])
  const close = () => setIsRead(true)
  return (
    <ConfirmDialog
      open={!isOnline && !isRead}
      title={t('common:publicProfiles.offline.title')}
      description={t('common:publicProfiles.offline.description')}
      confirmButtonText={t('common:publicProfiles.offline.confirm')}
      onConfirm={close}
      onClose={close}
    />
  )
}

/** What the person searches for, once they have stopped typing for a moment. */
const useSearch = () => {
  const locale = useCurrentUserStore(
    (state) => state.userLocalePreferences?.defaultVoiceLocale ?? DefaultVoiceLocale,
  )
  const [text, setText] = useVisitState('search', '')
  const [query, setQuery] = useVisitState('query', { searchText: '', locale, skip: 0 })
  const [hasTurned, setHasTurned] = useState(false)
  useEffect(() => {
    const timer = setTimeout(
      () =>
        setQuery((old) =>
          old.searchText === text && old.locale === locale ? old : { searchText: text, locale, skip: 0 },
        ),
      DEBOUNCE_MS,
    )
    return () => clearTimeout(timer)
  }, [text, locale, setQuery])
  return {
    text,
    setText,
    query,
    clear: () => {
      setText('')
      setQuery({ searchText: '', locale, skip: 0 })
    },
    hasTurned,
    leaf(pages: 1 | -1) {
      setHasTurned(true)
      setQuery((old) => ({ ...old, skip: Math.max(0, old.skip + pages * PAGE_SIZE) }))
    },
  }
}

/** Ready-made app controls for everybody, page by page. */
export const PublicProfilesPage = () => {
  const { t } = useTranslation()
  const [params] = useSearchParams()
  const { isOnline } = useOnlineStatus()
  const { text, setText, query, hasTurned, clear, leaf } = useSearch()
  const tryAgain = usePublicPage(query, isOnline)
  const { publicProfiles, isLoading, errors } = usePublicProfilesStore()
  // Whoever has just come begins at the page's title.
  useFocusScroll(CONTENT_ID, [query.skip], [hasTurned])
  const kind = params.get('filter')
  const listed = publicProfiles.filter(({ features }) => !kind || features?.some((own) => own === kind))
  const isFirst = query.skip === 0
  return (
    <ToolbarPage>
      <PageWrapper
        title={t('common:publicProfiles.title')}
        description={t('common:publicProfiles.description')}
      />
      <Search id={CONTENT_ID} tabIndex={-1}>
        <SearchInput
          label={t('common:publicProfiles.search')}
          value={text}
          onChange={({ target }) => setText(target.value)}
          onClear={clear}
        />
      </Search>
      <VisuallyHidden role="status">
        {listed.length > 0 && t('common:publicProfiles.loaded', { count: listed.length })}
      </VisuallyHidden>
      {isOnline && isLoading && listed.length === 0 ? (
        <LoadingScreen />
      ) : (
        <>
          {isFirst && <NewProfileCard />}
          {listed.length > 0 && (
            <Sheet>
              {listed.map(({ id = '', name, description }) => (
                <ActionRow
                  key={id}
                  title={name}
                  description={description}
                  iconSize={24}
                  href={getRoute(`/public-profiles/preview/${encodeURIComponent(id)}`)}
                />
              ))}
            </Sheet>
          )}
          {listed.length === 0 && errors.length === 0 && (
            <EmptyContent>{t('common:noResultsSearch')}</EmptyContent>
          )}
          {listed.length === 0 && errors.length > 0 && (
            <EmptyState
              role="alert"
              icon="connectionOffline"
              iconSize={48}
              description={t('common:profile.previewOffline')}
            >
              <EasyButton startIcon="sync" onClick={tryAgain}>
                {t('common:reload')}
              </EasyButton>
            </EmptyState>
          )}
        </>
      )}
      <PrevNextButtons
        disablePrevious={!isOnline || isFirst}
        disableNext={!isOnline || isLoading || publicProfiles.length < PAGE_SIZE}
        onPrevious={() => leaf(-1)}
        onNext={() => leaf(1)}
      />
      <OfflineDialog isOnline={isOnline} />
    </ToolbarPage>
  )
}
