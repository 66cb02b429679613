import type { App, Shell } from 'electron'
import type { PreservedClipboard } from '#main/control/clipboard'
import type { ToolRunner } from '#main/node'
import type { AccessibilityElement } from '#shared/accessibility'
import type { Clock } from '#shared/lib'
import type { StartProgram } from './start-program.ts'

export interface EmailParts {
  /** Of the real system, whose own programs are asked. */
  readonly platform: NodeJS.Platform
  readonly systemRoot: string | undefined
  /** Where the script stands that speaks to the mail programs of Windows. */
  readonly mapiScript: string
  readonly app: Pick<App, 'getApplicationInfoForProtocol'>
  readonly shell: Pick<Shell, 'openExternal' | 'openPath' | 'showItemInFolder'>
  readonly clipboard: Pick<PreservedClipboard, 'pasteFilesPreservingClipboard'>
  /** Presses the keys that paste. False when they didn't arrive. */
  readonly pressPaste: () => Promise<boolean>
  readonly captureFocusedElement: () => Promise<AccessibilityElement | null>
  /** By the accessibility service, where the framework doesn't know it. */
  readonly findMailProgramName: () => Promise<string | null>
  readonly runTool: ToolRunner
  readonly startProgram: StartProgram
  readonly clock: Clock
}

/** The program that opens links to mail addresses. */
export interface MailProgram {
  readonly name: string
  readonly path: string
}
