import { createLogger } from '#main/node'
import type { EmailDraft, EmailDraftResult } from '#shared/email'
import { withDraftFile } from './draft-file.ts'
import type { EmailParts } from './parts.ts'
import { readScriptStatus } from './script-status.ts'

const logger = createLogger('[EmailDraftService]')

const LIMIT_MS = 15_000

/** Gets the draft's file, opens a window with it and tells how that went, in a line of JSON. */
const SHARE_SERVICE_COMPOSE_SCRIPT = `
ObjC.import('AppKit')
function run([path]) {
  const tell = (status, reason) => JSON.stringify({ status, reason })
  const text = $.NSString.stringWithContentsOfFileEncodingError(path, $.NSUTF8StringEncoding, null)
  const draft = JSON.parse(text.js)
  let outcome = null
  ObjC.registerSubclass({
    name: 'NorvantaShareDelegate',
    protocols: ['NSSharingServiceDelegate'],
    methods: {
      'sharingService:didShareItems:': {
        types: ['void', ['id', 'id']],
        implementation: () => { outcome = tell('opened') },
      },
      'sharingService:didFailToShareItems:error:': {
        types: ['void', ['id', 'id', 'id']],
        implementation: (service, items, error) => { outcome = tell('failed', error.localizedDescription.js) },
      },
    },
  })
  $.NSApplication.sharedApplication.setActivationPolicy($.NSApplicationActivationPolicyAccessory)
  const service = $.NSSharingService.sharingServiceNamed($.NSSharingServiceNameComposeEmail)
  if (service.isNil()) return tell('unavailable', 'There is no share service for e-mail.')
  const items = $.NSMutableArray.array
  items.addObject($(draft.body))
  for (const file of draft.attachments) items.addObject($.NSURL.fileURLWithPath(file))
  if (!service.canPerformWithItems(items)) return tell('unavailable', 'The share service takes no draft.')
  const delegate = $.NorvantaShareDelegate.alloc.init
  service.delegate = delegate
  service.recipients = $(draft.to)
  service.subject = $(draft.subject)
  service.performWithItems(items)
  const end = Date.now() + 10000
  while (outcome === null && Date.now() < end)
    $.NSRunLoop.currentRunLoop.runUntilDate($.NSDate.dateWithTimeIntervalSinceNow(0.1))
  return outcome || tell('timeout')
}`

/**
 * Has the mail program of macOS open the draft. Null when it can't. Only Apple's own takes files along, and none
 * takes more than the recipients.
 */
export const openByShareService = async (
  { startProgram, clock }: Pick<EmailParts, 'startProgram' | 'clock'>,
  draft: EmailDraft,
): Promise<EmailDraftResult | null> => {
  const { told, errors } = await withDraftFile(
    draft,
    (path) =>
      new Promise<{ told: ReturnType<typeof readScriptStatus>; errors: string }>((settle) => {
        let printed = ''
        const forget = clock.after(LIMIT_MS, () => kill())
        const args = ['-l', 'JavaScript', '-e', SHARE_SERVICE_COMPOSE_SCRIPT, path]
        const kill = startProgram('/usr/bin/osascript', args, {
          onOutput: (output) => {
            printed = output
          },
          onEnd: (end) => {
            forget()
            settle({ told: readScriptStatus(printed), errors: end.errors.trim() })
          },
        })
      }),
  )
  if (told?.status !== 'opened' && told?.status !== 'timeout') {
    logger.info(`Share service not used (${told?.status ?? errors})`)
    return null
  }
  const unfilledFields = (['cc', 'bcc'] as const).filter((field) => draft[field].length > 0)
  return {
    success: true,
    channel: 'share-service',
    ...(unfilledFields.length > 0 && { unfilledFields }),
  }
}
