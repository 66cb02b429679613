import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { Menu, session, shell, WebContentsView } from 'electron'
import { createLogger, logEnvironment } from '#main/node'
import { BrowserAutomationService, BrowserTabChannel, PageWatch } from '#main/workflow/browser'
import type { ShellServices } from './shell.ts'

const logger = createLogger('[PageWatch]:')

/** Builds Norvanta's own browser, which the assistant and people use. */
export const buildBrowserServices = ({ config: { searchUrl }, windows, programFolder }: ShellServices) => {
  const tabs = new BrowserTabChannel({
    windows,
    WebContentsView,
    Menu,
    session,
    platform: process.platform,
    searchUrl,
    watch: new PageWatch({
      startWatcher: (memory) => {
        const watcher = new Worker(join(programFolder, 'main/pageWatchWorker.js'), {
          workerData: memory,
          env: { ...process.env, ...logEnvironment() },
        })
        watcher.on('error', (error) => logger.error('Nobody watches over web pages any more:', error))
        watcher.unref()
        return watcher
      },
      ownWindows: () => [
        windows.browserWindow,
        windows.panelWindow,
        windows.mainWindow,
        windows.commandWindow,
      ],
    }),
  })
  const readPageTools = () => readFileSync(join(programFolder, 'web-page/web-page.js'), 'utf8')
  return {
    browserTabs: tabs,
    browserAutomation: new BrowserAutomationService({ tabs, windows, shell, searchUrl, readPageTools }),
  }
}

export type BrowserServices = ReturnType<typeof buildBrowserServices>
