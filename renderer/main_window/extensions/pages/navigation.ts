import type { IconName } from '#shared/theme'

export interface ExtensionsPlace {
  readonly id: string
  readonly path: string
  readonly labelKey: string
  readonly icon: IconName
}

/** The pages of the Extensions screen, in their order there and in the main window's navigation. */
export const extensionsNavigation: readonly ExtensionsPlace[] = [
  {
    id: 'skills',
    path: '/extensions/skills',
    labelKey: 'common:extensions.nav.skills',
    icon: 'fileText',
  },
  {
    id: 'connectors',
    path: '/extensions/connectors',
    labelKey: 'common:extensions.nav.connectors',
    icon: 'mcp',
  },
]

/** The id of the link in the main window's navigation that leads to one of them. */
export const sidebarIdOf = (id: ExtensionsPlace['id']): string => `extensions-${id}`
