import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { MixinFadesSideways } from '#renderer/design-system/layout'
import { innerFocusRing } from '#renderer/design-system/menus'
import { borderRadius } from '#shared/theme'
import { type SectionId, type SettingDefinition, sectionRegistry } from './registry.ts'
import { subSectionRegistry } from './subjects/index.ts'

const Navigation = styled.nav`
  padding: 0.75rem 0.375rem;
  border-inline-end: 1px solid ${({ theme }) => theme.color.border};
  overflow: auto;

  ul {
    margin: 0;
    padding: 0;
    list-style: none;
  }

  @media (max-width: 767.98px) {
    padding: 0.5rem 0.75rem;
    border-inline-end: 0;
    border-bottom: 1px solid ${({ theme }) => theme.color.border};
    scrollbar-width: none;
    ${MixinFadesSideways}

    & > ul {
      display: flex;
      gap: 0.25rem;
    }

    ul ul {
      display: none;
    }
  }
`

const Item = styled.button.attrs<{ $isDimmed: boolean; $isSub?: boolean }>(({ $isDimmed }) => ({
  // Whoever has searched goes on to what was found.
  tabIndex: $isDimmed ? -1 : undefined,
}))`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  width: 100%;
  min-height: 2.5rem;
  padding: 0.25rem 0.25rem 0.25rem 0.75rem;
  border: 0;
  border-radius: ${borderRadius.md};
  background: none;
  color: ${({ theme }) => theme.color.textBody};
  font: inherit;
  font-size: 0.875rem;
  line-height: 1.3;
  text-align: start;
  overflow-wrap: anywhere;
  hyphens: auto;
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.tint};
  }

  &[aria-current] {
    background: ${({ theme }) => theme.color.accentCard};
    color: ${({ theme }) => theme.color.text};
    font-weight: 600;
  }

  ${innerFocusRing}

  ${({ theme, $isSub }) =>
    $isSub &&
    css`
      padding-inline-start: 2.5rem;
      color: ${theme.color.textBodyLight};
      font-size: 0.8125rem;
    `}
  ${({ $isDimmed }) => $isDimmed && 'opacity: 0.45;'}

  @media (max-width: 767.98px) {
    padding-inline-end: 0.75rem;
    white-space: nowrap;
  }
`

/** The groups of a section, in the order of their first settings. */
const groupsOf = (id: SectionId, settings: readonly SettingDefinition[]): string[] => [
  ...new Set(
    settings.flatMap(({ section, subSection }) => (section === id && subSection ? [subSection] : [])),
  ),
]

interface SettingsNavigationProps {
  current: SectionId | undefined
  offered: readonly SettingDefinition[]
  /** Sections that a search has left. All others are dimmed, and lead out of the search. */
  shown: readonly SectionId[]
  /** Sections that have anything in them. */
  sections: readonly SectionId[]
  settings: readonly SettingDefinition[]
  onChoose(id: string): void
}

export const SettingsNavigation = ({
  current,
  offered,
  shown,
  sections,
  settings,
  onChoose,
}: SettingsNavigationProps) => {
  const { t } = useTranslation()
  return (
    <Navigation aria-label={t('common:settings.title')}>
      <ul>
        {sections.map((id) => {
          const { icon, labelKey } = sectionRegistry[id]
          const found = groupsOf(id, settings)
          return (
            <li key={id}>
              <Item
                type="button"
                aria-current={id === current || undefined}
                $isDimmed={!shown.includes(id)}
                onClick={() => onChoose(id)}
              >
                <Icon name={icon} size={1.25} />
                {t(labelKey)}
              </Item>
              <ul>
                {groupsOf(id, offered).map((group) => (
                  <li key={group}>
                    <Item
                      type="button"
                      $isSub
                      $isDimmed={!found.includes(group)}
                      onClick={() => onChoose(`sub-${id}-${group}`)}
                    >
                      {t(subSectionRegistry[group]?.labelKey ?? '')}
                    </Item>
                  </li>
                ))}
              </ul>
            </li>
          )
        })}
      </ul>
    </Navigation>
  )
}
