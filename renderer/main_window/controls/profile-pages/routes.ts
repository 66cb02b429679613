import type { RouteObject } from 'react-router'

/** The pages of one profile, below its own route. */
const editorPages = (): RouteObject[] => [
  {
    index: true,
    lazy: async () => ({ Component: (await import('./edit/edit-profile-page.tsx')).EditProfilePage }),
  },
  {
    path: 'controls/new',
    lazy: async () => ({ Component: (await import('./new-control/new-control-page.tsx')).NewControlPage }),
  },
]

export const profileRoutes: RouteObject[] = [
  {
    path: '/profiles',
    handle: { crumbKey: 'common:profile.title' },
    children: [
      {
        index: true,
        lazy: async () => ({ Component: (await import('#renderer/controls/profile-list')).ProfilesPage }),
      },
      {
        // Both share it: a new profile moves to a route of its own when it is saved.
        lazy: async () => ({ Component: (await import('./frame/editor-window.ts')).ProfileLayout }),
        children: [
          { path: 'create', handle: { crumbKey: 'common:profile.newName' }, children: editorPages() },
          {
            path: 'edit/:profileId',
            lazy: async () => ({ handle: (await import('./frame/editor-window.ts')).profileCrumb }),
            children: editorPages(),
          },
        ],
      },
    ],
  },
]
