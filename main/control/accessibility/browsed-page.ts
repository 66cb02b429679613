import type { SnapshotNode } from '#shared/accessibility'
import type { PageText } from '#shared/browser'

/** The page that the in-app browser shows. */
export interface BrowsedPage {
  getText(): Promise<PageText>
  getSelection(): Promise<string>
}

/** The page as a window with its lines. Nothing in it can be pressed from outside. */
const snapshotOf = ({ url, title, text }: PageText, maxNodes: number): readonly SnapshotNode[] => {
  const node = (depth: number, controlType: string, name: string): SnapshotNode => ({
    name,
    controlType,
    // Windows that bear our own name are none for the assistant.
    appName: 'Browser',
    processId: 0,
    domain: URL.canParse(url) ? new URL(url).hostname : '',
    runtimeIds: [],
    depth,
    state: '',
    isEnabled: true,
    isFocused: false,
    isPassword: false,
    isInteractive: false,
    isOffScreen: false,
    headingLevel: 0,
  })
  const lines = text.split('\n').filter((line) => line.trim() !== '')
  return [node(0, 'Window', title), ...lines.map((line) => node(1, 'Text', line))].slice(0, maxNodes)
}

/** Tells of the page in the in-app browser as of a program, for people who work in that page. */
export const readBrowsedPage = async (
  page: BrowsedPage,
  method: string,
  { maxNodes = 1 }: { readonly maxNodes?: number } = {},
): Promise<unknown> => {
  if (method === 'getDocumentSelectedText') return page.getSelection()
  const text = await page.getText()
  return method === 'getDocumentContent' ? text.text : snapshotOf(text, maxNodes)
}

export const isReading = (method: string): boolean =>
  ['getDocumentSelectedText', 'getDocumentContent', 'getScreenSnapshot'].includes(method)
