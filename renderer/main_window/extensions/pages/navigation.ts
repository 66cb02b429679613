import type { IconName } from '#shared/theme'
import { extensionKinds } from '../entries/kinds.ts'
import { FEATURES_PATH } from './features/paths.ts'

export interface ExtensionsPlace {
  readonly id: string
  readonly path: string
  readonly labelKey: string
  readonly icon: IconName
  /** The others stand below its path. */
  readonly isExact?: true
}

/** The pages of the Extensions screen, in their order there and in the main window's navigation. */
export const extensionsNavigation: readonly ExtensionsPlace[] = [
  {
    id: 'discover',
    path: '/extensions',
    labelKey: 'common:extensions.nav.discover',
    icon: 'home',
    isExact: true,
  },
  {
    id: 'skills',
    path: extensionKinds.skill.path,
    labelKey: 'common:extensions.nav.skills',
    icon: 'fileText',
  },
  {
    id: 'connectors',
    path: extensionKinds.mcp.path,
    labelKey: 'common:extensions.nav.connectors',
    icon: 'mcp',
  },
  {
    id: 'features',
    path: FEATURES_PATH,
    labelKey: 'common:extensions.nav.features',
    icon: 'joystick',
  },
  {
    id: 'installed',
    path: '/extensions/installed',
    labelKey: 'common:extensions.nav.installed',
    icon: 'download',
  },
]

/** The id of the link in the main window's navigation that leads to one of them. */
export const sidebarIdOf = (id: ExtensionsPlace['id']): string => `extensions-${id}`
