import type { Norvanta } from './norvanta.ts'

/** Only the screen knows where keys go: the page counts as having the keyboard as soon as it asks for it. */
export const takesKeysIn = async (norvanta: Norvanta, title: string): Promise<boolean> => {
  const wanted = ['getactivewindow', 'getwindowname', 'getwindowpid', 'getwindowfocus', '-f', 'getwindowpid']
  const told = await norvanta.onScreen('xdotool', ...wanted).catch(() => '')
  const [name = '', application, browser = application] = told.split('\n')
  // The page is in a window of the browser's, which gets the keyboard from ours around it.
  return name.includes(title) && browser !== application
}

export const takesKeysInPanel = (norvanta: Norvanta): Promise<boolean> => takesKeysIn(norvanta, 'Panel')
