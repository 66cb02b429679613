import type { Dialog } from 'electron'

interface QuitParts {
  readonly dialog: Pick<Dialog, 'showMessageBox'>
  readonly windows: { forceQuit(): void }
  /** Whether somebody controls the computer without their hands just now. */
  readonly isHandsFree: () => boolean
  readonly translate: (key: string) => string
}

/** Places of the buttons. */
const QUIT = 0
const STAY = 1

/** Ends Norvanta. Whoever has nothing but their voice or face couldn't start it again, and is asked first. */
export const quitAsked = async ({ dialog, windows, isHandsFree, translate }: QuitParts): Promise<void> => {
  if (!isHandsFree()) return windows.forceQuit()
  const { response } = await dialog.showMessageBox({
    type: 'question',
    buttons: [translate('common:tray.quit'), translate('common:cancel')],
    defaultId: STAY,
    cancelId: STAY,
    message: translate('common:tray.quitQuestion'),
    detail: translate('common:tray.quitDetail'),
  })
  if (response === QUIT) windows.forceQuit()
}
