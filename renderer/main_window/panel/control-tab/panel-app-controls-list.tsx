import { useLayoutEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { keyframes, styled } from 'styled-components'
import { useCurrentDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { NorvantaActionButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { SearchInput } from '#renderer/design-system/search'
import { useCurrentUserStore } from '#renderer/session'
import { GetCommandType, isCameraControl } from '#shared/commands'
import { EnableCameraControls } from '#shared/features'
import { borderRadius } from '#shared/theme'
import {
  customControlToItem,
  filterPanelControlItems,
  macroToItem,
  type PanelControlItem,
} from './control-items.ts'
import { usePanelAppControlsFilterStore } from './filter-store.ts'
import { PanelProfileSelectorRow } from './panel-profile-selector-row.tsx'
import { pressItem } from './press-item.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

const Filters = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.5rem;
`

const Search = styled.div`
  flex: 1 1 10rem;

  & > * {
    margin-block: 0;
  }
`

const Toggle = styled.button`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  min-height: 2.5rem;
  padding: 0 0.75rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.pill};
  background: none;
  color: ${({ theme }) => theme.color.textBody};
  font: inherit;
  font-size: 0.875rem;
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[aria-pressed='true'] {
    border-color: ${({ theme }) => theme.color.accent};
    background: ${({ theme }) => theme.color.accent};
    color: ${({ theme }) => theme.color.background};
  }

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 1px;
  }
`

/** A ground of its own shows where one button ends and the next begins, without a line around each. */
const Grid = styled.div`
  display: grid;
  grid-template-columns: repeat(2, minmax(0, 1fr));
  gap: 0.375rem;
  padding: 0.375rem;
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.tint};

  & > * > :first-child {
    height: 100%;
    min-height: 3.25rem;
  }
`

const appear = keyframes`
  from {
    opacity: 0;
  }
`

const None = styled.p`
  margin: 2rem 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.875rem;
  text-align: center;
  animation: ${appear} 200ms 100ms both;
`

/** The current profile's commands, then those that work with every profile. */
const useItems = (): PanelControlItem[] => {
  const { t } = useTranslation()
  const profile = useCurrentDeviceStore((state) => state.currentProfile)
  const { global, device } = useGlobalCustomControlsStore((state) => state.currentDeviceControls)
  const hasCamera = useCurrentUserStore((state) => state.isFeatureFlagEnabled(EnableCameraControls))
  return useMemo(
    () => [
      ...(profile?.configuration.macros ?? []).map((macro) => macroToItem(macro, t)),
      ...[...global, ...device]
        .filter((control) => hasCamera || !isCameraControl(control))
        .map(customControlToItem),
    ],
    [profile, global, device, hasCamera, t],
  )
}

/**
 * Keeps the place of the whole list while only some of it is shown. The panel is centred at its edge, so the
 * field would move away from whoever searches in it.
 */
const useSteadyPlace = (isNarrowed: boolean) => {
  const place = useRef<HTMLDivElement>(null)
  const height = useRef(0)
  useLayoutEffect(() => {
    if (!place.current) return
    place.current.style.minHeight = isNarrowed ? `${height.current}px` : ''
    if (!isNarrowed) height.current = place.current.offsetHeight
  })
  return place
}

/** Everything that can be said now. Pressing it does the same. */
export const PanelAppControlsList = () => {
  const { t } = useTranslation()
  const { query, favoritesOnly, globalOnly, setQuery, setFavoritesOnly, setGlobalOnly } =
    usePanelAppControlsFilterStore()
  const toggleMacroFavorite = useCurrentDeviceStore((state) => state.toggleMacroFavorite)
  const items = filterPanelControlItems(useItems(), query, favoritesOnly, globalOnly, t)
  const place = useSteadyPlace(query !== '' || favoritesOnly || globalOnly)
  return (
    <Column>
      <PanelProfileSelectorRow />
      <Filters>
        <Search>
          <SearchInput
            size="small"
            value={query}
            placeholder={t('common:appControlsPanel.searchPlaceholder')}
            aria-label={t('common:appControlsPanel.searchLabel')}
            onChange={({ target }) => setQuery(target.value)}
            onClear={() => setQuery('')}
          />
        </Search>
        <Toggle type="button" aria-pressed={favoritesOnly} onClick={() => setFavoritesOnly(!favoritesOnly)}>
          <Icon name="star" weight={favoritesOnly ? 'fill' : undefined} />
          {t('common:appControlsPanel.favorites.title')}
        </Toggle>
        <Toggle type="button" aria-pressed={globalOnly} onClick={() => setGlobalOnly(!globalOnly)}>
          <Icon name="commandGlobal" />
          {t('common:appControlsPanel.globalCommands')}
        </Toggle>
      </Filters>
      <div ref={place}>
        {items.length > 0 ? (
          <Grid>
            {items.map((item, index) => (
              <NorvantaActionButton
                key={`${item.kind} ${item.id ?? index}`}
                id={item.id ?? `${index}`}
                label={item.name}
                commands={item.commands.map((command) => ({ command, commandType: GetCommandType(command) }))}
                iconName={item.kind === 'global' ? 'commandGlobal' : 'command'}
                isGlobal={item.kind === 'global'}
                isFavorite={item.kind === 'macro' && item.isFavorite}
                onFavoriteClick={item.kind === 'macro' && item.id ? toggleMacroFavorite : undefined}
                onClick={() => void pressItem(item)}
              />
            ))}
          </Grid>
        ) : (
          <None role="status">{t('common:appControlsPanel.noCommandsFound')}</None>
        )}
      </div>
    </Column>
  )
}
