/** Whose app controls the editor has open: an organization's pages have addresses of their own. */
const openOrganization = (): string =>
  decodeURIComponent(
    /^#\/org\/([^/]+)\/profiles\/(?:new|edit\/)/.exec(globalThis.location?.hash ?? '')?.[1] ?? '',
  )

/** The page from which the editor was opened. */
export const profileListRoute = (organizationId = openOrganization()): string =>
  organizationId ? `/org/${encodeURIComponent(organizationId)}/profiles` : '/profiles'

/** The editor's page for a profile; one without an id isn't saved yet. */
export const editorRoute = (profileId: string | null | undefined, organizationId?: string): string => {
  const list = profileListRoute(organizationId)
  if (profileId) return `${list}/edit/${encodeURIComponent(profileId)}`
  return list === '/profiles' ? '/profiles/create' : `${list}/new`
}

export const keyBindingsRoute = (profileId: string | undefined): string =>
  `${editorRoute(profileId)}/advanced/keybindings`

export const dictationRoute = (profileId: string | undefined): string =>
  `${editorRoute(profileId)}/advanced/dictation`

export const talkbackRoute = (profileId: string | undefined): string => `${editorRoute(profileId)}/talkback`

/** The route of the profile that a page of the editor belongs to; null for other pages. */
export const editorBaseOf = (path: string): string | null =>
  /^(\/org\/[^/]+)?\/profiles\/(create|new|edit\/[^/]+)/.exec(path)?.[0] ?? null
