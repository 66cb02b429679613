import { join } from 'node:path'
import type { Menu, NativeImage, Tray } from 'electron'
import { type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import { getDesktopEnvironmentIdentity } from '#shared/build'

interface TrayServices {
  readonly Tray: new (image: NativeImage) => Tray
  readonly Menu: Pick<typeof Menu, 'buildFromTemplate'>
  readonly nativeImage: { createFromPath(path: string): NativeImage }
  readonly windows: {
    readonly panelWindow: PanelWindow | null
    showMainWindow(): void
  }
  readonly quit: () => void
  /** The folder that holds "assets". */
  readonly resources: string
  readonly platform: NodeJS.Platform
  readonly translate: (key: string) => string
}

/** The application's icon beside the clock, or in the menu bar of macOS, with its short menu. */
export class TrayService {
  readonly #services: TrayServices
  /** Held here, or the icon disappears with the next clean-up of memory. */
  #tray: Tray | null = null

  constructor(services: TrayServices) {
    this.#services = services
  }

  setupTray(): Tray {
    const { nativeImage, platform, resources, windows } = this.#services
    const file = platform === 'win32' ? 'icon.ico' : 'icon.png'
    const image = nativeImage.createFromPath(join(resources, 'assets', file))
    // macOS then draws it in the menu bar's own colour.
    image.setTemplateImage(true)

    const tray = new this.#services.Tray(image)
    this.#tray = tray
    tray.setToolTip(getDesktopEnvironmentIdentity().displayName)
    tray.on('double-click', () => windows.showMainWindow())
    this.updateMenu()
    return tray
  }

  /** Writes the menu in the current language. */
  updateMenu(): void {
    const { Menu, quit, translate, windows } = this.#services
    this.#tray?.setContextMenu(
      Menu.buildFromTemplate([
        {
          label: translate('common:tray.panel'),
          click: () => sendToRenderer(windows.panelWindow, 'shell-toggle-panel', 'collapse'),
        },
        { label: translate('common:tray.dashboard'), click: () => windows.showMainWindow() },
        { label: translate('common:tray.quit'), click: quit },
      ]),
    )
  }
}
