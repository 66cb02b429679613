import { type RouteObject, redirect } from 'react-router'

const loadEditor = () => import('./skills/editor/skill-editor.tsx')
const loadConnectorEditor = () => import('./connectors/editor/connector-editor.tsx')

/** What is opened of a page stands above it and has a route of its own: the way back closes it. */
export const extensionRoutes: RouteObject[] = [
  {
    path: '/extensions',
    lazy: async () => ({ Component: (await import('./extensions-screen.tsx')).ExtensionsScreen }),
    children: [
      { index: true, loader: () => redirect('/extensions/skills') },
      {
        path: 'skills',
        lazy: async () => ({ Component: (await import('./skills/skills-page.tsx')).SkillsPage }),
        children: [
          { path: 'new', lazy: async () => ({ Component: (await loadEditor()).NewSkill }) },
          { path: 'edit/:skillId', lazy: async () => ({ Component: (await loadEditor()).EditedSkill }) },
          {
            path: 'open/:skillId',
            lazy: async () => ({ Component: (await import('./skills/skill-detail-dialog.tsx')).OpenSkill }),
          },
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
          {
            path: 'open/:serverId',
            lazy: async () => ({
              Component: (await import('./connectors/connector-detail-dialog.tsx')).OpenConnector,
            }),
          },
          {
            path: 'share/:serverId',
            lazy: async () => ({
              Component: (await import('./connectors/shared-connector.tsx')).SharedConnector,
            }),
          },
        ],
      },
    ],
  },
]
