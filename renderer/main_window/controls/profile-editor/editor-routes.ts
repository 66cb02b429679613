/** The editor's page for a profile; one without an id isn't saved yet. */
export const editorRoute = (profileId: string | null | undefined): string =>
  profileId ? `/profiles/edit/${encodeURIComponent(profileId)}` : '/profiles/create'

export const keyBindingsRoute = (profileId: string | undefined): string =>
  `${editorRoute(profileId)}/advanced/keybindings`

export const dictationRoute = (profileId: string | undefined): string =>
  `${editorRoute(profileId)}/advanced/dictation`

export const talkbackRoute = (profileId: string | undefined): string => `${editorRoute(profileId)}/talkback`

/** The route of the profile that a page of the editor belongs to; null for other pages. */
export const editorBaseOf = (path: string): string | null =>
  /^(\/org\/[^/]+)?\/profiles\/(create|new|edit\/[^/]+)/.exec(path)?.[0] ?? null
