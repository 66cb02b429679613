import { type RouteObject, redirect } from 'react-router'
import type { ExtensionKind } from '#shared/cloud'
import { EXTENSION_DEEP_LINK_ITEM_PARAM, EXTENSION_DEEP_LINK_SECTION_PARAM } from '../entries/deep-links.ts'
import { extensionKinds, manageRoute } from '../entries/kinds.ts'

const loadEditor = () => import('./skills/editor/skill-editor.tsx')
const loadConnectorEditor = () => import('./connectors/editor/connector-editor.tsx')

/** An opened skill stands above the page that it was opened on, and so does a connector. */
const skillRoute = (path: string): RouteObject => ({
  path,
  lazy: async () => ({ Component: (await import('./skills/skill-detail-dialog.tsx')).OpenSkill }),
})
const connectorRoute = (path: string): RouteObject => ({
  path,
  lazy: async () => ({ Component: (await import('./connectors/connector-detail-dialog.tsx')).OpenConnector }),
})

const kinds = Object.keys(extensionKinds) as ExtensionKind[]

/** A link to an extension names the section in which it stands; that section's page opens it. */
const followLink = ({ request }: { request: Request }) => {
  const query = new URL(request.url).searchParams
  const section = query.get(EXTENSION_DEEP_LINK_SECTION_PARAM)
  const kind = kinds.find((one) => extensionKinds[one].section === section)
  if (!kind) return null
  const id = query.get(EXTENSION_DEEP_LINK_ITEM_PARAM)
  return redirect(id ? manageRoute(kind, id) : extensionKinds[kind].path)
}

/** What is opened of a page stands above it and has a route of its own: the way back closes it. */
export const extensionRoutes: RouteObject[] = [
  {
    path: '/extensions',
    lazy: async () => ({ Component: (await import('./extensions-screen.tsx')).ExtensionsScreen }),
    children: [
      {
        index: true,
        loader: followLink,
        lazy: async () => ({ Component: (await import('./discover/discover-page.tsx')).DiscoverPage }),
      },
      {
        path: 'skills',
        lazy: async () => ({ Component: (await import('./skills/skills-page.tsx')).SkillsPage }),
        children: [
          { path: 'new', lazy: async () => ({ Component: (await loadEditor()).NewSkill }) },
          { path: 'edit/:skillId', lazy: async () => ({ Component: (await loadEditor()).EditedSkill }) },
          skillRoute('open/:skillId'),
          {
            path: 'share/:skillId',
            lazy: async () => ({ Component: (await import('./skills/shared-skill.tsx')).SharedSkill }),
          },
        ],
      },
      {
        path: 'connectors',
        lazy: async () => ({ Component: (await import('./connectors/connectors-page.tsx')).ConnectorsPage }),
        children: [
          { path: 'new', lazy: async () => ({ Component: (await loadConnectorEditor()).NewConnector }) },
          {
            path: 'edit/:serverId',
            lazy: async () => ({ Component: (await loadConnectorEditor()).EditedConnector }),
          },
          connectorRoute('open/:serverId'),
          {
            path: 'share/:serverId',
            lazy: async () => ({
              Component: (await import('./connectors/shared-connector.tsx')).SharedConnector,
            }),
          },
        ],
      },
      {
        path: 'features',
        lazy: async () => ({ Component: (await import('./features/features-page.tsx')).FeaturesPage }),
        children: [
          {
            path: 'open/:featureId',
            lazy: async () => ({
              Component: (await import('./features/feature-detail-dialog.tsx')).OpenFeature,
            }),
          },
        ],
      },
      {
        path: 'installed',
        lazy: async () => ({
          Component: (await import('./installed/installed-page.tsx')).InstalledExtensionsPage,
        }),
        children: [skillRoute('skill/:skillId'), connectorRoute('mcp/:serverId')],
      },
    ],
  },
]
