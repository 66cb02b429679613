import type { WebContents } from 'electron'
import { createLogger } from '#main/node'

const logger = createLogger('[Page]:')

/** What nobody caught is reported by the page itself. */
const isReported = (message: string): boolean => message.startsWith('Uncaught')

/**
 * Writes down what goes wrong in a page of ours and is caught there: nobody sees its console. In debug mode the rest reaches
 * the terminal, too, and never the log file.
 */
export const logConsole = (contents: WebContents): void => {
  contents.on('console-message', ({ level, message }) => {
    if (isReported(message)) return
    if (level === 'error') logger.error(message)
    else if (level === 'warning') logger.warn(message)
    else logger.debug(message)
  })
}
