import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Menu, session, shell, WebContentsView } from 'electron'
import { BrowserAutomationService, BrowserTabChannel } from '#main/workflow/browser'
import type { ShellServices } from './shell.ts'

/** The browser of Norvanta's own, which the assistant and people use. */
export const buildBrowserServices = ({
  config: { searchUrl },
  windowManagementService: windows,
  programFolder,
}: ShellServices) => {
  const tabs = new BrowserTabChannel({
    windows,
    WebContentsView,
    Menu,
    session,
    platform: process.platform,
    searchUrl,
  })
  const readPageTools = () => readFileSync(join(programFolder, 'web-page/web-page.js'), 'utf8')
  return {
    browserTabs: tabs,
    browserAutomation: new BrowserAutomationService({ tabs, windows, shell, searchUrl, readPageTools }),
  }
}

export type BrowserServices = ReturnType<typeof buildBrowserServices>
