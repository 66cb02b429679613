import { z } from 'zod'
import type { OutputRequest } from '#shared/outputs'

const text = z.string()
const keys = z.array(text).max(100)
/** Pixels, or parts of a stick's way: far more than there are. */
const amount = z.number().min(-100_000).max(100_000)
const move = { x: amount, y: amount, z: amount.optional() }

/** The requests that a window may make. A fault in one of them must not keep the keyboard worker busy for ever. */
export const outputRequest: z.ZodType<OutputRequest> = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('press-keys'),
    keys,
    holdTimeMilliseconds: z.number(),
    isLatch: z.boolean(),
  }),
  z.object({ type: z.enum(['release-keys', 'toggle-keys']), keys }),
  z.object({ type: z.literal('move-mouse'), ...move }),
  z.object({ type: z.literal('move-mouse-proportionally'), movementType: text, ...move }),
  z.object({ type: z.literal('click-mouse'), button: z.enum(['left', 'right', 'middle']) }),
  z.object({
    type: z.literal('move-joystick'),
    leftX: amount,
    leftY: amount,
    rightX: amount,
    rightY: amount,
  }),
  z.object({
    type: z.literal('type-if-focused'),
    text,
    appliesDictationCorrections: z.boolean(),
    capture: z.enum(['newEntry', 'addToPrevious']).optional(),
    endsWithEnter: z.boolean().optional(),
  }),
  z.object({ type: z.enum(['keep-text', 'take-back-dictation']), text }),
  z.object({ type: z.literal('stop-all'), exceptMacroRun: text.optional() }),
  z.object({ type: z.literal('end-commands') }),
  z.object({ type: z.literal('command-event'), command: text, output: text }),
  z.object({
    type: z.literal('custom-command-event'),
    controlId: text,
    label: text,
    isRemote: z.boolean(),
    additionalInput: text.optional(),
  }),
])
