import type { BrowserWindow, Session } from 'electron'
import { createLogger } from '#main/node'
import { type MessageDialog, showMessage } from '#main/shell/computer'
import { i18n } from '#shared/localization'

const logger = createLogger('[BrowserTabChannel]:')

const text = (name: string): string => i18n.t(`common:workspace.browser.clearData.${name}`)

/** History, cookies, everything that pages stored, and saved logins. */
const clearBrowsingData = async (session: Session): Promise<void> => {
  await Promise.all([session.clearStorageData(), session.clearCache(), session.clearAuthCache()])
}

/** Wipes the session once the person agrees, and tells whether it is wiped. */
export const offerToClearData = async (
  session: Session,
  dialog: MessageDialog,
  parent: BrowserWindow | null,
): Promise<boolean> => {
  const { response } = await showMessage(dialog, parent, {
    type: 'warning',
    buttons: [text('confirm'), text('cancel')],
    defaultId: 0,
    cancelId: 1,
    title: text('confirmTitle'),
    message: text('confirmMessage'),
    detail: text('confirmDetail'),
  })
  if (response !== 0) return false
  try {
    await clearBrowsingData(session)
    return true
  } catch (error) {
    logger.error('The data of the browser could not be cleared:', error)
    await showMessage(dialog, parent, {
      type: 'error',
      message: text('failed'),
      detail: text('failedDetail'),
    })
    return false
  }
}
