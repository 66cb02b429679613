import { dirname } from 'node:path'
import { createLogger } from '#main/node'
import type { AccessibilityElement } from '#shared/accessibility'
import { isSameElement } from '#shared/accessibility'
import type { AttachmentDelivery, EmailDraft } from '#shared/email'
import { wait } from '#shared/lib'
import type { EmailParts, MailProgram } from './parts.ts'

const logger = createLogger('[EmailDraftService]')

const LOOK_INTERVAL_MS = 400
const BODY_LIMIT_MS = 15_000
/** Kinds of controls in which people write a letter. */
const bodyTypes = ['AXTextArea', 'AXWebArea', 'Edit', 'Document']
const MOST_SHOWN_FOLDERS = 3

/** "Mail" and "Apple Mail" are the same program. */
export const isSameApp = (one: string, other: string): boolean => {
  const [a, b] = [one.trim().toLowerCase(), other.trim().toLowerCase()]
  return a !== '' && b !== '' && (a.includes(b) || b.includes(a))
}

/** A browser shows the draft as a page, in which a paste may land anywhere. */
const isBrowser = async ({ runTool }: EmailParts, { path }: MailProgram): Promise<boolean> => {
  const args = ['-extract', 'CFBundleURLTypes', 'json', '-o', '-', `${path}/Contents/Info.plist`]
  try {
    const types = JSON.parse(await runTool('/usr/bin/plutil', args)) as { CFBundleURLSchemes?: string[] }[]
    return types.some(({ CFBundleURLSchemes: schemes = [] }) =>
      schemes.some((scheme) => /^https?$/i.test(scheme)),
    )
  } catch {
    return false
  }
}

/** The programs in whose window the draft may be, as accessibility names them; none where a paste is no way. */
const pasteTargets = async (parts: EmailParts, program: MailProgram | null): Promise<readonly string[]> => {
  if (parts.platform === 'darwin') {
    if (!program) return []
    if (!(await isBrowser(parts, program))) return [program.name]
    logger.info(`${program.name} handles mail, so the attachments are shown in Finder instead`)
    return []
  }
  if (parts.platform !== 'win32') return []
  const name = program?.name || (await parts.findMailProgramName()) || ''
  const path = program?.path ?? ''
  logger.info(`Default mail app: ${name || 'unknown'} (${path || 'no path'})`)
  return /outlook/i.test(name) || /\\(?:olk|outlook)\.exe$/i.test(path) ? ['Outlook', 'WebView2'] : []
}

/** Waits until the person could write in the new draft, and gives the place where; null when that never comes. */
const waitForBody = async (
  { clock, captureFocusedElement }: EmailParts,
  targets: readonly string[],
  before: AccessibilityElement | null,
  signal: AbortSignal,
): Promise<AccessibilityElement | null> => {
  const isTarget = ({ appName }: AccessibilityElement) => targets.some((target) => isSameApp(appName, target))
  let hasMoved = !before || !isTarget(before)
  let last: AccessibilityElement | null = null
  let seen = ''
  const end = clock.now() + BODY_LIMIT_MS
  while (clock.now() < end) {
    const focused = await captureFocusedElement()
    hasMoved ||= focused !== null && before !== null && !isSameElement(focused, before)
    const isBody =
      focused !== null && hasMoved && isTarget(focused) && bodyTypes.includes(focused.controlType)
    const what = focused ? `${focused.appName} ${focused.controlType}` : 'nothing'
    const now = `focus: ${what} moved=${hasMoved} body=${isBody}`
    if (now !== seen) logger.info(`Waiting for the draft body; ${now}`)
    seen = now
    if (isBody && last && isSameElement(focused, last)) return focused
    last = isBody ? focused : null
    await wait(clock, LOOK_INTERVAL_MS, signal)
  }
  logger.info('The draft body never took focus, so the attachments were not pasted')
  return null
}

interface OpenedDraft {
  readonly attachments: EmailDraft['attachments']
  readonly program: MailProgram | null
  /** What had the keyboard before the draft was opened. */
  readonly before: AccessibilityElement | null
}

/** Brings the files into a draft that was opened without them, or shows them to the person. */
export const deliverAttachments = async (
  parts: EmailParts,
  { attachments, program, before }: OpenedDraft,
  signal: AbortSignal,
): Promise<AttachmentDelivery> => {
  const targets = await pasteTargets(parts, program)
  const body = targets.length > 0 ? await waitForBody(parts, targets, before, signal) : null
  if (body) {
    logger.info(`Pasting ${attachments.length} attachment(s) into the draft`)
    const paste = async () => {
      // It may take seconds until files are on the clipboard, and the person may have gone elsewhere.
      const focused = await parts.captureFocusedElement()
      return focused !== null && isSameElement(focused, body) && !signal.aborted && parts.pressPaste()
    }
    const isPasted = await parts.clipboard
      .pasteFilesPreservingClipboard(attachments, paste)
      .catch(() => false)
    if (isPasted) return 'pasted'
    logger.warn('The attachments could not be pasted')
  }
  signal.throwIfAborted()
  const folders = new Map<string, string>()
  for (const path of attachments) if (!folders.has(dirname(path))) folders.set(dirname(path), path)
  for (const path of [...folders.values()].slice(0, MOST_SHOWN_FOLDERS)) parts.shell.showItemInFolder(path)
  return 'manual'
}
