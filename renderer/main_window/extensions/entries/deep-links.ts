import { getDesktopDeepLinkScheme } from '#shared/build'

export const EXTENSION_DEEP_LINK_SECTION_PARAM = 'section'
export const EXTENSION_DEEP_LINK_ITEM_PARAM = 'itemId'

/** A link that shows one skill or connector to whoever follows it, wherever they read it. */
export const buildExtensionDeepLink = (
  section: 'skills' | 'mcp',
  itemId: string,
  scheme = getDesktopDeepLinkScheme(),
): string => {
  const query = new URLSearchParams({
    [EXTENSION_DEEP_LINK_SECTION_PARAM]: section,
    [EXTENSION_DEEP_LINK_ITEM_PARAM]: itemId,
  })
  return `${scheme}://extensions?${query}`
}
