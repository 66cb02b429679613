import { app, autoUpdater, dialog, Menu, nativeImage, Tray } from 'electron'
import { buildFlags } from '#main/shell/config'
import { DeepLinkService } from '#main/shell/deep-links'
import {
  AutoStartService,
  AutoUpdateService,
  quitAsked,
  setApplicationMenu,
  TrayService,
} from '#main/shell/desktop'
import { SoundFeedback } from '#main/shell/sound-feedback'
import { i18n } from '#shared/localization'
import type { ExtensionServices } from './extensions.ts'
import type { ShellServices } from './shell.ts'

/** Builds what makes Norvanta part of the person's desktop: tray, links, start at login, updates and sounds. */
export const buildDesktopServices = ({
  config,
  resources,
  settingsService,
  windows,
  handsFree,
  signInAnswers,
}: ShellServices & ExtensionServices) => {
  const translate = (key: string) => i18n.t(key)
  const quit = () => void quitAsked({ dialog, windows, isHandsFree: () => handsFree.isInUse, translate })
  return {
    deepLinks: new DeepLinkService(app, windows, process, (link) => signInAnswers.resolveOauthDeepLink(link)),
    sounds: new SoundFeedback(windows, settingsService),
    tray: new TrayService({
      Tray,
      Menu,
      nativeImage,
      windows,
      quit,
      resources,
      platform: process.platform,
      translate,
    }),
    /** Writes it in the current language. */
    updateApplicationMenu: () =>
      setApplicationMenu({
        Menu,
        windows,
        quit,
        platform: process.platform,
        isPackaged: app.isPackaged,
        translate,
      }),
    autoStartService: new AutoStartService(settingsService, app, process),
    updates: new AutoUpdateService({
      app,
      autoUpdater,
      dialog,
      windows,
      runtime: process,
      flags: buildFlags,
      updateUrl: config.updateUrl,
    }),
  }
}

export type DesktopServices = ReturnType<typeof buildDesktopServices>
