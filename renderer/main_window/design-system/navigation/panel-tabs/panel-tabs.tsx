import { type KeyboardEvent, type ReactNode, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon, type IconName } from '../../icons/index.ts'
import { TourTarget } from '../../layout/index.ts'
import { TextSize90 } from '../../type/index.ts'
import { ChangingPanel } from './changing-panel.tsx'

interface TabColors {
  activeBackgroundColor?: string
  activeColor?: string
  inactiveBackgroundColor?: string
  inactiveColor?: string
}

export const TabsWrapper = styled.div`
  display: flex;
  flex-direction: column;
  min-width: 0;
`

export const StyledTabs = styled.div`
  display: flex;
  /* Large letters and long words need a second line; nobody looks for a tab behind an edge. */
  flex-wrap: wrap;
  gap: 0.5rem;
`

export const StyledTab = styled.button<{ $colors: TabColors }>`
  display: inline-flex;
  flex: 1 1 0;
  align-items: center;
  justify-content: center;
  gap: 0.375rem;
  min-width: max-content;
  min-height: 2.5rem;
  padding: 0.25rem 0.75rem;
  border: 1.5px solid transparent;
  border-radius: ${borderRadius.pill};
  background: ${({ theme, $colors }) => $colors.inactiveBackgroundColor ?? theme.color.tint};
  color: ${({ theme, $colors }) => $colors.inactiveColor ?? theme.color.text};
  font: inherit;
  font-weight: 500;
  ${TextSize90}
  white-space: nowrap;
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  &[aria-selected='true'] {
    border-color: ${({ theme, $colors }) => $colors.activeBackgroundColor ?? theme.color.accent};
    background: ${({ theme, $colors }) => $colors.activeBackgroundColor ?? theme.color.accent};
    color: ${({ theme, $colors }) => $colors.activeColor ?? theme.color.background};
  }

  &&:focus {
    outline: none;
  }

  &&:focus-visible {
    outline: 2px solid ${({ theme, $colors }) => $colors.activeBackgroundColor ?? theme.color.accent};
    outline-offset: 1px;
  }

  @media (prefers-reduced-motion: no-preference) {
    transition:
      background-color 0.25s,
      border-color 0.25s,
      color 0.25s;
  }
`

/** Where a key leads from a tab, in a strip of so many. */
export const tabKeyTargets: Record<string, (index: number, count: number) => number> = {
  ArrowRight: (index, count) => (index + 1) % count,
  ArrowLeft: (index, count) => (index + count - 1) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
}

interface PanelTabsProps<Id extends string> extends TabColors {
  tabs: readonly { id: Id; label: string; icon: IconName; content: ReactNode }[]
  /** The tab that is shown, or none; without it the tabs decide for themselves. */
  value?: Id | false
  /** The open tab closes when it is pressed again. */
  allowDeselect?: boolean
  onTabChange?(value: Id | false): void
}

/** A strip of tabs over one panel. None need be open. The Tab key leads to each, as some people have no arrow keys. */
export const PanelTabs = <Id extends string>({
  tabs,
  value,
  allowDeselect = false,
  onTabChange,
  ...colors
}: PanelTabsProps<Id>) => {
  const { t } = useTranslation()
  const prefix = useId()
  const panelId = `${prefix}-tabpanel`
  const [ownValue, setOwnValue] = useState<Id | false>(false)
  const selected = value ?? ownValue

  const tabId = (id: Id) => `${prefix}-tab-${id}`

  const press = (id: Id) => {
    if (id === selected && !allowDeselect) return
    const next = id === selected ? false : id
    setOwnValue(next)
    onTabChange?.(next)
  }
  const moveFocus = (event: KeyboardEvent<HTMLElement>, index: number) => {
    const target = tabs[tabKeyTargets[event.key]?.(index, tabs.length) ?? -1]
    if (!target) return
    event.preventDefault()
    document.getElementById(tabId(target.id))?.focus()
  }

  return (
    <TabsWrapper>
      <TourTarget tourTargetId="#panel-tabs">
        <StyledTabs role="tablist" aria-label={t('common:navigation.panelTabs')}>
          {tabs.map(({ id, label, icon }, index) => (
            <StyledTab
              key={id}
              id={tabId(id)}
              type="button"
              role="tab"
              aria-selected={id === selected}
              aria-controls={panelId}
              $colors={colors}
              onClick={() => press(id)}
              onKeyDown={(event) => moveFocus(event, index)}
            >
              <Icon name={icon} />
              {label}
            </StyledTab>
          ))}
        </StyledTabs>
      </TourTarget>
      <ChangingPanel
        id={panelId}
        role="tabpanel"
        aria-labelledby={selected === false ? undefined : tabId(selected)}
        contents={Object.fromEntries(tabs.map(({ id, content }) => [id, content]))}
        current={selected}
      />
    </TabsWrapper>
  )
}
