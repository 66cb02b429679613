import type { AccessibilityMethod, MethodArguments, MethodResult } from '#main/accessibilityWorker'
import type { AccessibilityElement } from '#shared/accessibility'
import { publish, subscribe } from '#shared/events/main'
import { createUUID } from '#shared/lib'
import type { CanTypeArguments } from './typing-target.ts'

/** What everybody who asks "canType" passes as time limit. */
export const CAN_TYPE_TIMEOUT_MS = 3000
const TIMEOUT_MS = 1500

type Method = AccessibilityMethod | 'canType'
type Arguments<Name extends Method> = Name extends AccessibilityMethod
  ? MethodArguments<Name>
  : CanTypeArguments
type Result<Name extends Method> = Name extends AccessibilityMethod
  ? MethodResult<Name>
  : AccessibilityElement | null

interface Options<Name extends Method> {
  readonly args?: Arguments<Name>
  readonly timeoutMs?: number
}

/**
 * Sends a question to the accessibility worker over the event bus and returns its answer. Returns null when the
 * worker fails, takes too long or doesn't run.
 */
export const requestAccessibilityMethod = <Name extends Method>(
  method: Name,
  { args, timeoutMs = TIMEOUT_MS }: Options<Name> = {},
): Promise<Result<Name> | null> =>
  new Promise((resolve) => {
    const callbackId = `${method}-${createUUID()}`
    const settle = (result: Result<Name> | null) => {
      clearTimeout(timer)
      unsubscribe()
      resolve(result)
    }
    const timer = setTimeout(() => settle(null), timeoutMs)
    const unsubscribe = subscribe('accessibilityMethodResponse', (answer) => {
      if (answer.callbackId === callbackId) settle(answer.success ? (answer.result as Result<Name>) : null)
    })
    publish('accessibilityMethodRequest', { method, args: { ...args }, callbackId })
  })
