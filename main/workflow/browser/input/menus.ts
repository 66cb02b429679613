import type { ContextMenuParams, MenuItemConstructorOptions, WebContents } from 'electron'
import { isWebAddress } from '#shared/lib'
import { i18n } from '#shared/localization'

type Items = readonly MenuItemConstructorOptions[]

const text = (name: string): string => i18n.t(`common:workspace.browser.context.${name}`)

const item = (name: string, click: () => void, enabled = true): MenuItemConstructorOptions => ({
  label: text(name),
  enabled,
  click,
})

/** With a line between two groups. */
const grouped = (...groups: readonly Items[]): MenuItemConstructorOptions[] =>
  groups
    .filter((group) => group.length > 0)
    .flatMap((group, index) => (index === 0 ? group : [{ type: 'separator' as const }, ...group]))

export interface TabMenuActions {
  createTab(url?: string): unknown
  reloadTab(tabId: string): void
  openTabExternal(tabId: string): void
  openAllTabsExternal(): void
  closeTab(tabId: string): void
  closeOtherTabs(tabId: string): void
  closeTabsToRight(tabId: string): void
}

/** What people can do with a tab of the strip; the addresses are those of all tabs, in order. */
export const tabMenu = (
  tabId: string,
  tabs: readonly { readonly tabId: string; readonly url: string }[],
  act: TabMenuActions,
): MenuItemConstructorOptions[] => {
  const at = tabs.findIndex((tab) => tab.tabId === tabId)
  const url = tabs[at]?.url ?? ''
  const isWeb = isWebAddress(url)
  return grouped(
    [item('newTab', () => act.createTab())],
    [item('reload', () => act.reloadTab(tabId), isWeb), item('duplicate', () => act.createTab(url), isWeb)],
    [
      item('openExternal', () => act.openTabExternal(tabId), isWeb),
      item(
        'openAllExternal',
        () => act.openAllTabsExternal(),
        tabs.some((tab) => isWebAddress(tab.url)),
      ),
    ],
    [
      item('close', () => act.closeTab(tabId)),
      item('closeOthers', () => act.closeOtherTabs(tabId), tabs.length > 1),
      item('closeRight', () => act.closeTabsToRight(tabId), at < tabs.length - 1),
    ],
  )
}

export interface PageMenuActions {
  createTab(url: string): unknown
  openExternally(url: string): void
}

const editRoles = { cut: 'canCut', copy: 'canCopy', paste: 'canPaste', selectAll: 'canSelectAll' } as const

/** What people can do where they click in a web page. */
export const pageMenu = (
  contents: WebContents,
  { linkURL, editFlags }: Pick<ContextMenuParams, 'linkURL' | 'editFlags'>,
  act: PageMenuActions,
): MenuItemConstructorOptions[] => {
  const { navigationHistory: history } = contents
  const url = contents.getURL()
  return grouped(
    [
      item('back', () => history.goBack(), history.canGoBack()),
      item('forward', () => history.goForward(), history.canGoForward()),
      item('reload', () => contents.reload()),
    ],
    linkURL
      ? [
          item('openLinkNewTab', () => act.createTab(linkURL), isWebAddress(linkURL)),
          item('openLinkExternal', () => act.openExternally(linkURL), isWebAddress(linkURL)),
        ]
      : [],
    isWebAddress(url) ? [item('openExternal', () => act.openExternally(url))] : [],
    (['cut', 'copy', 'paste', 'selectAll'] as const)
      .filter((role) => editFlags[editRoles[role]])
      .map((role) => ({ role, label: text(role) })),
  )
}
