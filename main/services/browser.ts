import { session, WebContentsView } from 'electron'
import { BrowserTabChannel } from '#main/workflow/browser'
import type { ShellServices } from './shell.ts'

/** The browser of Norvanta's own, which the assistant and people use. */
export const buildBrowserServices = ({ config, windowManagementService: windows }: ShellServices) => ({
  browserTabs: new BrowserTabChannel({
    windows,
    WebContentsView,
    session,
    platform: process.platform,
    searchUrl: config.searchUrl,
  }),
})

export type BrowserServices = ReturnType<typeof buildBrowserServices>
