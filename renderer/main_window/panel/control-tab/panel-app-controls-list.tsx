import { useLayoutEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { keyframes, styled } from 'styled-components'
import { useCurrentDeviceStore, useGlobalCustomControlsStore } from '#renderer/controls'
import { NorvantaActionButton } from '#renderer/design-system/actions'
import { GrowingList, keepFocusBeside } from '#renderer/design-system/lists'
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
import { ControlsToolbar } from './controls-toolbar.tsx'
import { usePanelAppControlsFilterStore } from './filter-store.ts'
import { pressItem } from './press-item.ts'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
`

/** A ground of its own shows where one button ends and the next begins, without a line around each. */
const Grid = styled.div.attrs({ onClickCapture: keepFocusBeside })`
  display: grid;
  /* Two beside one another, unless the letters are large. */
  grid-template-columns: repeat(auto-fill, minmax(min(100%, 10rem), 1fr));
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

/** Keeps the place of the whole list while only some of it is shown: the panel would shrink with every letter. */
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
  const { query, favoritesOnly, globalOnly } = usePanelAppControlsFilterStore()
  const toggleMacroFavorite = useCurrentDeviceStore((state) => state.toggleMacroFavorite)
  const items = filterPanelControlItems(useItems(), query, favoritesOnly, globalOnly, t)
  const place = useSteadyPlace(query !== '' || favoritesOnly || globalOnly)
  return (
    <Column>
      <ControlsToolbar />
      <div ref={place}>
        {items.length > 0 ? (
          <GrowingList
            key={`${query} ${favoritesOnly} ${globalOnly}`}
            entries={items}
            nameOf={({ name }) => name}
          >
            {(shown) => (
              <Grid>
                {shown.map((item, index) => (
                  <NorvantaActionButton
                    key={`${item.kind} ${item.id ?? index}`}
                    id={item.id ?? `${index}`}
                    label={item.name}
                    commands={item.commands.map((command) => ({
                      command,
                      commandType: GetCommandType(command),
                    }))}
                    iconName=""
                    isGlobal={item.kind === 'global'}
                    isFavorite={item.kind === 'macro' && item.isFavorite}
                    onFavoriteClick={item.kind === 'macro' && item.id ? toggleMacroFavorite : undefined}
                    onClick={(_id, isByPointer) => void pressItem(item, isByPointer)}
                  />
                ))}
              </Grid>
            )}
          </GrowingList>
        ) : (
          <None role="status">{t('common:appControlsPanel.noCommandsFound')}</None>
        )}
      </div>
    </Column>
  )
}
