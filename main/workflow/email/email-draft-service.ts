import { basename } from 'node:path'
import { createLogger, reportProblem } from '#main/node'
import type { EmailDraft, EmailDraftRequest, EmailDraftResult } from '#shared/email'
import { messageOf, wait } from '#shared/lib'
import { deliverAttachments, isSameApp } from './deliver-attachments.ts'
import { buildMailtoUrl, mailtoBodyFits } from './mailto.ts'
import { openByMapi } from './open-by-mapi.ts'
import { openByShareService } from './open-by-share-service.ts'
import { openByXdgEmail } from './open-by-xdg-email.ts'
import type { EmailParts, MailProgram } from './parts.ts'

const logger = createLogger('[EmailDraftService]')

const LAUNCH_LIMIT_MS = 20_000
const LOOK_INTERVAL_MS = 400
/** After its window has come, a program may still not be ready for a draft. */
const SETTLING_MS = 2000

/** Opens drafts in the person's own mail program. It never sends one. */
export class EmailDraftService {
  readonly #parts: EmailParts

  constructor(parts: EmailParts) {
    this.#parts = parts
  }

  /** Never fails: a problem is told in the result. The signal ends what would still be done. */
  async openEmailDraft(
    { draft, mailtoOnly = false }: EmailDraftRequest,
    signal: AbortSignal,
  ): Promise<EmailDraftResult> {
    const { platform, shell } = this.#parts
    const hasFiles = draft.attachments.length > 0
    try {
      const program = await this.#findMailProgram()
      if (platform === 'darwin' && program) await this.#launch(program, signal)
      signal.throwIfAborted()
      const fits = mailtoBodyFits(draft.body)
      if (!mailtoOnly && (!fits || hasFiles)) {
        const result = await this.#openNatively(draft, program, signal)
        if (result) return result
        if (!fits) return { success: false, code: 'BODY_TOO_LONG_FOR_MAILTO' }
      }
      const before = await this.#focusBefore(draft)
      signal.throwIfAborted()
      await shell.openExternal(buildMailtoUrl(draft))
      const result = { success: true, channel: 'mailto' } as const
      return hasFiles ? await this.#withFiles(result, { draft, program, before }, signal) : result
    } catch (error) {
      const message = messageOf(error)
      if (signal.aborted) return { success: false, error: message }
      // What the system says may quote the draft, which leaves this computer only when the person sends it.
      logger.error('Failed to open email draft:', message)
      reportProblem({
        message: '[WorkflowChannel] Failed to open email draft',
        extra: { code: 'EMAIL_DRAFT_FAILED' },
      })
      return { success: false, error: message }
    }
  }

  /** Null on systems that don't tell. */
  async #findMailProgram(): Promise<MailProgram | null> {
    const { platform, app } = this.#parts
    if (platform !== 'darwin' && platform !== 'win32') return null
    return app.getApplicationInfoForProtocol('mailto:').catch(() => null)
  }

  /** A program of macOS that only starts with the draft may lose it. */
  async #launch({ name, path }: MailProgram, signal: AbortSignal): Promise<void> {
    const { runTool, shell, clock, captureFocusedElement } = this.#parts
    const running = await runTool('/bin/ps', ['-axo', 'comm=']).catch(() => null)
    if (running === null || running.split('\n').some((line) => line.startsWith(`${path}/Contents/MacOS/`)))
      return
    logger.info(`Launching ${name} before opening the draft`)
    const problem = await shell.openPath(path)
    if (problem) {
      logger.info(`Could not launch ${name}: ${problem}`)
      return
    }
    const end = clock.now() + LAUNCH_LIMIT_MS
    while (clock.now() < end && !isSameApp((await captureFocusedElement())?.appName ?? '', name))
      await wait(clock, LOOK_INTERVAL_MS, signal)
    await wait(clock, SETTLING_MS, signal)
  }

  async #openNatively(
    draft: EmailDraft,
    program: MailProgram | null,
    signal: AbortSignal,
  ): Promise<EmailDraftResult | null> {
    const { platform } = this.#parts
    try {
      if (platform === 'win32') return await openByMapi(this.#parts, draft, signal)
      if (platform === 'linux') return await openByXdgEmail(this.#parts, draft)
      return platform === 'darwin' ? await this.#openOnMac(draft, program, signal) : null
    } catch (error) {
      logger.warn('Native compose failed, falling back to mailto:', error)
      return null
    }
  }

  async #openOnMac(
    draft: EmailDraft,
    program: MailProgram | null,
    signal: AbortSignal,
  ): Promise<EmailDraftResult | null> {
    const takesFiles = program !== null && basename(program.path) === 'Mail.app'
    if (!takesFiles && mailtoBodyFits(draft.body)) return null
    const before = takesFiles ? null : await this.#focusBefore(draft)
    const result = await openByShareService(this.#parts, takesFiles ? draft : { ...draft, attachments: [] })
    if (!result || draft.attachments.length === 0) return result
    if (takesFiles) return { ...result, attachmentDelivery: 'attached' }
    return this.#withFiles(result, { draft, program, before }, signal)
  }

  async #focusBefore({ attachments }: EmailDraft) {
    const { platform, captureFocusedElement } = this.#parts
    const mayPaste = platform === 'darwin' || platform === 'win32'
    return mayPaste && attachments.length > 0 ? captureFocusedElement() : null
  }

  /** The draft is open by now: whatever goes wrong with its files doesn't change that. */
  async #withFiles(
    result: EmailDraftResult,
    {
      draft,
      ...opened
    }: { draft: EmailDraft } & Omit<Parameters<typeof deliverAttachments>[1], 'attachments'>,
    signal: AbortSignal,
  ): Promise<EmailDraftResult> {
    const { attachments } = draft
    const attachmentDelivery = await deliverAttachments(
      this.#parts,
      { attachments, ...opened },
      signal,
    ).catch((error: unknown) => {
      logger.warn('The attachments could not be delivered:', error)
      return 'manual' as const
    })
    return { ...result, attachmentDelivery }
  }
}
