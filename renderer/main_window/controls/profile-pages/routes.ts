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
  {
    path: 'advanced',
    handle: { crumbKey: 'common:profileEditor.advanced.title' },
    children: [
      {
        index: true,
        lazy: async () => ({
          Component: (await import('./advanced/profile-advanced-page.tsx')).ProfileAdvancedPage,
        }),
      },
      {
        path: 'keybindings',
        handle: { crumbKey: 'common:keys.title' },
        lazy: async () => ({ Component: (await import('./advanced/key-bindings-page.tsx')).KeyBindingsPage }),
      },
      {
        path: 'hotkeys',
        handle: { crumbKey: 'common:profileEditor.buttons.title' },
        lazy: async () => ({ Component: (await import('./advanced/hotkeys-page.tsx')).HotkeysPage }),
      },
      {
        path: 'dictation',
        handle: { crumbKey: 'common:dictation.title' },
        lazy: async () => ({ Component: (await import('./advanced/dictation-page.tsx')).DictationPage }),
      },
      {
        path: 'suggested-prompts',
        handle: { crumbKey: 'common:profile.suggestedPrompts.title' },
        lazy: async () => ({
          Component: (await import('./advanced/suggested-prompts-page.tsx')).SuggestedPromptsPage,
        }),
      },
      {
        path: 'summary',
        handle: { crumbKey: 'common:profileOptions.summary' },
        lazy: async () => ({
          Component: (await import('#renderer/controls/profile-tables')).ProfileSummaryPage,
        }),
      },
      {
        path: 'share',
        handle: { crumbKey: 'common:profileSharing.title' },
        lazy: async () => ({ Component: (await import('#renderer/controls/sharing')).ShareProfilePage }),
      },
    ],
  },
  {
    path: 'talkback',
    handle: { crumbKey: 'common:talkback.title' },
    lazy: async () => ({ Component: (await import('./advanced/talkback-page.tsx')).TalkbackPage }),
  },
]

/** Both share the layout: a new profile moves to a route of its own when it is saved. */
export const editorRoutes = (newPath: 'create' | 'new'): RouteObject => ({
  lazy: async () => ({ Component: (await import('./frame/editor-window.ts')).ProfileLayout }),
  children: [
    { path: newPath, handle: { crumbKey: 'common:profile.newName' }, children: editorPages() },
    {
      path: 'edit/:profileId',
      lazy: async () => ({ handle: (await import('./frame/editor-window.ts')).profileCrumb }),
      children: editorPages(),
    },
  ],
})

const beginsWithProfiles = { crumbBefore: { key: 'common:profile.title', href: '/profiles' } }

export const profileRoutes: RouteObject[] = [
  {
    path: '/profiles',
    handle: { crumbKey: 'common:profile.title' },
    children: [
      {
        index: true,
        lazy: async () => ({ Component: (await import('#renderer/controls/profile-list')).ProfilesPage }),
      },
      editorRoutes('create'),
    ],
  },
  {
    path: '/custom-controls',
    handle: { ...beginsWithProfiles, crumbKey: 'common:customControls.title' },
    lazy: async () => ({
      Component: (await import('#renderer/controls/custom-control-list')).CustomControlsPage,
    }),
  },
  {
    path: '/public-profiles',
    handle: { ...beginsWithProfiles, crumbKey: 'common:publicProfiles.title' },
    children: [
      {
        index: true,
        lazy: async () => ({
          Component: (await import('#renderer/controls/public-profiles')).PublicProfilesPage,
        }),
      },
      {
        path: 'generate',
        handle: { crumbKey: 'common:publicProfiles.generator.title' },
        lazy: async () => ({
          Component: (await import('#renderer/controls/public-profiles')).ProfileWizardPage,
        }),
      },
      {
        path: 'preview/:profileId',
        lazy: async () => ({
          handle: (await import('./frame/editor-window.ts')).profileCrumb,
          Component: (await import('#renderer/controls/sharing')).PublicProfileCustomizePage,
        }),
      },
    ],
  },
  {
    // Share links lead here.
    path: '/profileshare/copy/:shareCode',
    lazy: async () => ({
      Component: (await import('#renderer/controls/sharing')).PublicProfileCustomizePage,
    }),
  },
]
