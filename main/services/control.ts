import { createRequire } from 'node:module'
import { join } from 'node:path'
import { app, ClipboardItem, clipboard, globalShortcut, systemPreferences, webContents } from 'electron'
import { AccessibilityChannel, isNorvantaFocusEditable } from '#main/control/accessibility'
import { DeviceControlsService } from '#main/control/apps'
import { PreservedClipboard } from '#main/control/clipboard'
import { GlobalCustomControlsService } from '#main/control/custom-controls'
import { ForegroundAppListener } from '#main/control/foreground'
import { GamepadService } from '#main/control/gamepad'
import { KeyboardWorkerChannel } from '#main/control/keyboard'
import { CommandGate, GatedOutputs, InputOrder } from '#main/control/output'
import { GlobalInputHook, GlobalShortcutService, MacKeyWatch, shortcutActions } from '#main/control/shortcuts'
import { JsonFile, outsideArchive, runTool } from '#main/node'
import type { BrowserServices } from './browser.ts'
import { forkWorker } from './fork-worker.ts'
import type { ShellServices } from './shell.ts'

const loadPackage = createRequire(import.meta.url)

/** Builds what acts on the desktop, and what tells it of the programs there. */
export const buildControlServices = ({
  programFolder,
  config,
  settingsService,
  locales,
  windows,
  browserAutomation,
}: ShellServices & BrowserServices) => {
  const { platform } = process
  const accessibility = new AccessibilityChannel({
    fork: () => forkWorker(programFolder, 'accessibilityWorker', 'Norvanta Accessibility Worker'),
    windows,
    platform,
    isOwnFocusEditable: () => isNorvantaFocusEditable(webContents),
    hasPermission: () => platform !== 'darwin' || systemPreferences.isTrustedAccessibilityClient(false),
    ...(platform === 'darwin' && {
      findDefaultApp: (protocol: string) =>
        app.getApplicationInfoForProtocol(`${protocol}:`).then(
          ({ name }) => name,
          () => null,
        ),
    }),
    browsedPage: browserAutomation,
  })
  const order = new InputOrder()
  const inputHook = new GlobalInputHook(() => loadPackage('uiohook-napi').uIOhook)
  const keyWatch =
    platform === 'darwin' ? new MacKeyWatch((path) => loadPackage('koffi').load(path)) : inputHook
  const globalCustomControlsService = new GlobalCustomControlsService(windows, settingsService, order)
  const keyboard = new KeyboardWorkerChannel({
    fork: () => forkWorker(programFolder, 'keyboardWorker', 'Norvanta Keyboard Worker'),
    windows,
    clipboard,
    platform,
    systemPreferences,
    heldKeysFile: new JsonFile(join(app.getPath('userData'), 'held-keys.json')),
  })
  const gamepad = new GamepadService({
    // Its package is installed on Windows only.
    loadLibrary: () =>
      loadPackage('koffi').load(
        outsideArchive(loadPackage.resolve('vigemclient/native/x64/ViGEmClient.dll')),
      ),
    system: process,
    driver: { url: config.downloadUrl, digest: config.gamepadDriverDigest },
    runTool,
  })
  const preservedClipboard = new PreservedClipboard({ clipboard, ClipboardItem, runTool, process })
  const commandGate = new CommandGate(windows)
  const outputs = new GatedOutputs(
    {
      localeService: locales,
      transport: keyboard,
      platform,
      windows,
      globalCustomControlsService,
      gamepadService: gamepad,
      clipboard: preservedClipboard,
      isFocusKnown: () => accessibility.isReady,
      isReadAloud: () => app.accessibilitySupportEnabled,
      endPresses: () => accessibility.endPresses(),
      order,
    },
    commandGate,
  )
  return {
    accessibility,
    foregroundApp: new ForegroundAppListener(windows),
    globalCustomControlsService,
    keyboard,
    gamepad,
    outputs,
    commandGate,
    inputOrder: order,
    inputHook,
    keyWatch,
    preservedClipboard,
    apps: new DeviceControlsService(outputs, platform, windows),
    globalShortcutService: new GlobalShortcutService({
      windows,
      globalShortcut,
      platform,
      actions: shortcutActions,
      keyWatch,
    }),
  }
}

export type ControlServices = ReturnType<typeof buildControlServices>
