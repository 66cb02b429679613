import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { SearchInput } from '#renderer/design-system/search'
import { usePanelAppControlsFilterStore } from './filter-store.ts'
import { PanelProfileSelector, ProfileEditButton } from './panel-profile-selector.tsx'
import { Tool } from './tool.tsx'

const Row = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: flex-end;
  gap: 0.25rem;
`

/** The field takes what the buttons leave, and a line of its own where the letters are large. */
const Field = styled.div`
  flex: 1 1 10rem;
  min-width: 0;

  & * {
    margin-block: 0;
  }

  & div:has(> input) {
    min-height: 2.5rem;
    font-size: 0.875rem;
  }
`

const Buttons = styled.div`
  display: flex;
  gap: 0.25rem;
`

/** Whose commands are listed, and what narrows the list down. The search takes the place of the choice. */
export const ControlsToolbar = () => {
  const { t } = useTranslation()
  const filter = usePanelAppControlsFilterStore()
  const { query, favoritesOnly, globalOnly, setQuery, setFavoritesOnly, setGlobalOnly } = filter
  const [isSearching, setIsSearching] = useState(query !== '')
  const input = useRef<HTMLInputElement>(null)
  const button = useRef<HTMLButtonElement>(null)

  // The keyboard goes on where people look.
  const openSearch = () => {
    flushSync(() => setIsSearching(true))
    input.current?.focus()
  }
  const closeSearch = () => {
    setQuery('')
    flushSync(() => setIsSearching(false))
    button.current?.focus()
  }
  /** The first Escape empties the field, the next one closes it. */
  const leave = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    if (query) setQuery('')
    else closeSearch()
  }
  return (
    <Row>
      <Field>
        {isSearching ? (
          <SearchInput
            ref={input}
            size="small"
            value={query}
            label={t('common:appControlsPanel.searchLabel')}
            onChange={({ target }) => setQuery(target.value)}
            onKeyDown={leave}
            showClearButton
            onClear={closeSearch}
          />
        ) : (
          <PanelProfileSelector />
        )}
      </Field>
      <Buttons>
        {!isSearching && <ProfileEditButton />}
        {!isSearching && (
          <Tool
            ref={button}
            icon="search"
            label={t('common:appControlsPanel.searchLabel')}
            onClick={openSearch}
          />
        )}
        <Tool
          id="controls-favorite"
          icon="star"
          label={t('common:appControlsPanel.favorites.title')}
          isOn={favoritesOnly}
          onClick={() => setFavoritesOnly(!favoritesOnly)}
        />
        <Tool
          id="controls-global"
          icon="commandGlobal"
          label={t('common:appControlsPanel.globalCommands')}
          isOn={globalOnly}
          onClick={() => setGlobalOnly(!globalOnly)}
        />
      </Buttons>
    </Row>
  )
}
