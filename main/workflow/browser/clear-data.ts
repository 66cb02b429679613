import type { BrowserWindow, Dialog, Session } from 'electron'
import { createLogger } from '#main/node'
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
  dialog: Pick<Dialog, 'showMessageBox'>,
  parent: BrowserWindow | null,
): Promise<boolean> => {
  const question = {
    type: 'warning' as const,
    buttons: [text('confirm'), text('cancel')],
    defaultId: 0,
    cancelId: 1,
    title: text('confirmTitle'),
    message: text('confirmMessage'),
    detail: text('confirmDetail'),
  }
  const tell = (message: Parameters<typeof dialog.showMessageBox>[0]) =>
    parent ? dialog.showMessageBox(parent, message) : dialog.showMessageBox(message)
  const { response } = await tell(question)
  if (response !== 0) return false
  try {
    await clearBrowsingData(session)
    return true
  } catch (error) {
    logger.error('The data of the browser could not be cleared:', error)
    await tell({ type: 'error', message: text('failed'), detail: text('failedDetail') })
    return false
  }
}
