import { platform } from 'node:os'
import { join } from 'node:path'
import { app, shell } from 'electron'
import { captureFocusedElement, requestAccessibilityMethod } from '#main/control/accessibility'
import { outsideArchive, runTool } from '#main/node'
import { EmailDraftService, startProgram } from '#main/workflow'
import { systemClock } from '#shared/lib'
import type { ControlServices } from './control.ts'
import type { ShellServices } from './shell.ts'

/** Opens drafts in the mail program of the system that this really runs on. */
export const buildEmailDrafts = ({
  programFolder,
  preservedClipboard: clipboard,
  outputs,
}: ShellServices & ControlServices): EmailDraftService => {
  const system = platform()
  const pasteKeys = [system === 'darwin' ? 'cmd' : 'ctrl', 'v']
  return new EmailDraftService({
    platform: system,
    systemRoot: process.env.SystemRoot,
    mapiScript: outsideArchive(join(programFolder, 'main/mapi-send-mail.ps1')),
    app,
    shell,
    clipboard,
    pressPaste: () => outputs.actForAssistant(() => outputs.pressKeysAsync(pasteKeys, 0, false)),
    captureFocusedElement,
    findMailProgramName: () => requestAccessibilityMethod('getDefaultApp', { args: { protocol: 'mailto' } }),
    runTool,
    startProgram,
    clock: systemClock,
  })
}
