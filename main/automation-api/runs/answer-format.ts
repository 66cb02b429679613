import { errorEnvelope, type SseStream } from '../server/index.ts'
import type { AutomateRunSession, RunListener } from './automate-run-session.ts'
import { type AutomateRunRecord, AWAITING_TOOL_RESULTS, failureOf } from './run-record.ts'

/** How a program wants to be told of its run. */
export interface AnswerFormat {
  readonly isStreamed: boolean
  /** Once the stream is open. */
  open(stream: SseStream, session: AutomateRunSession): void
  /** The assistant is ready and begins; gives what follows it. */
  begin(stream: SseStream, session: AutomateRunSession): RunListener
  /** The whole answer for a program that doesn't listen meanwhile. */
  toJson(record: AutomateRunRecord): unknown
  finish(stream: SseStream, record: AutomateRunRecord): void
  /** There is no record, as the run didn't begin or took too long. */
  fail(stream: SseStream, message: string): void
}

/** Sends each step when it is new, and again when something has changed that people see. */
const runProgressWriter = (stream: SseStream, session: AutomateRunSession): RunListener => {
  const sent = new Map<string, string>()
  return ({ channel, payload }) => {
    if (channel === 'workflow-status' || channel === 'workflow-error') {
      const { status, message, toolName, timestamp } = payload
      stream.send({ status, message, toolName, timestamp }, 'run.status')
    } else if (channel === 'workflow-steps')
      for (const step of payload.changed) {
        const state = `${step.status} ${step.title}`
        if (!session.isOwn(step) || sent.get(step.id) === state) continue
        sent.set(step.id, state)
        stream.send(step, 'run.step')
      }
  }
}

const finalEventOf = ({ status }: AutomateRunRecord): string => {
  if (status === AWAITING_TOOL_RESULTS) return 'run.awaiting_tool_results'
  return status === 'completed' ? 'run.completed' : 'run.failed'
}

/** The API's own format. */
export const runFormat = (isStreamed: boolean): AnswerFormat => ({
  isStreamed,
  open: () => undefined,
  begin: (stream, session) => {
    const { requestId, request } = session
    stream.send({ requestId, mode: request.mode }, 'run.started')
    return runProgressWriter(stream, session)
  },
  toJson: (record) => {
    const error = failureOf(record)
    return error ? { ...record, error } : record
  },
  finish: (stream, record) => {
    if (record.usage) stream.send(record.usage, 'run.usage')
    stream.send(record, finalEventOf(record))
  },
  fail: (stream, message) => stream.send(errorEnvelope(message), 'error'),
})
