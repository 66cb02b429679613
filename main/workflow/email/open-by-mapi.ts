import { win32 } from 'node:path'
import { createLogger } from '#main/node'
import type { EmailDraft, EmailDraftResult } from '#shared/email'
import { withDraftFile } from './draft-file.ts'
import type { EmailParts } from './parts.ts'
import { readScriptStatus, type ScriptStatus } from './script-status.ts'

const logger = createLogger('[EmailDraftService]')

/** The script may have to be compiled first. */
const START_LIMIT_MS = 30_000
/** Some programs let the script wait until the draft is closed. */
const OPENING_LIMIT_MS = 10_000

type Parts = Pick<EmailParts, 'systemRoot' | 'mapiScript' | 'startProgram' | 'clock'>

/** The signal ends it only before the draft may be open, in which the person could be writing by then. */
const runMapiScript = (
  { mapiScript, startProgram, clock }: Parts,
  powershell: string,
  draftPath: string,
  signal: AbortSignal,
): Promise<ScriptStatus> =>
  new Promise((settle) => {
    signal.throwIfAborted()
    let isSending = false
    const finish = (status: ScriptStatus) => {
      forget()
      signal.removeEventListener('abort', kill)
      settle(status)
    }
    let forget = clock.after(START_LIMIT_MS, () => {
      kill()
      settle({ status: 'failed', reason: 'PowerShell did not start the MAPI call in time.' })
    })
    const options = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass']
    const kill = startProgram(powershell, [...options, '-File', mapiScript, '-DraftPath', draftPath], {
      onOutput: (output) => {
        const told = readScriptStatus(output)
        if (!told) return
        if (told.status !== 'sending') finish(told)
        else if (!isSending) {
          isSending = true
          forget()
          signal.removeEventListener('abort', kill)
          forget = clock.after(OPENING_LIMIT_MS, () => settle({ status: 'opened', reason: 'still open' }))
        }
      },
      onEnd: ({ code, errors }) =>
        finish({
          status: 'failed',
          reason:
            code === null
              ? errors.trim()
              : `PowerShell exited (${code}) without a result. ${errors.trim()}`.trimEnd(),
        }),
    })
    signal.addEventListener('abort', kill)
  })

/** Has the mail program of Windows open the draft, with its files. Null when it can't. */
export const openByMapi = async (
  parts: Parts,
  draft: EmailDraft,
  signal: AbortSignal,
): Promise<EmailDraftResult | null> => {
  const { systemRoot = 'C:\\Windows' } = parts
  const powershell = (folder: string) =>
    win32.join(systemRoot, folder, 'WindowsPowerShell', 'v1.0', 'powershell.exe')
  const outcome = await withDraftFile(draft, async (path) => {
    const first = await runMapiScript(parts, powershell('System32'), path, signal)
    // The library of a 32-bit mail program can only be loaded by a process of its own kind.
    return first.status === 'needs-x86' ? runMapiScript(parts, powershell('SysWOW64'), path, signal) : first
  })
  if (outcome.status === 'opened')
    return {
      success: true,
      channel: 'mapi',
      ...(draft.attachments.length > 0 && { attachmentDelivery: 'attached' }),
    }
  logger.info(`Simple MAPI not used (${outcome.status}): ${outcome.reason ?? outcome.code ?? ''}`)
  return null
}
