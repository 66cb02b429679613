import { z } from 'zod'
import type { HubEventArguments, HubEventOf } from '#shared/cloud'
import { type Macro, type MacroEventType, macroEventTypes } from '#shared/devices'
import { MAX_PHRASE_LENGTH } from '#shared/limits'

/** Events of the hub that come from another device and do something here. */
export type RemoteEvent = HubEventOf<'control' | 'workflow'>

export const MAX_REMOTE_MESSAGE_LENGTH = 1024 * 1024
const MAX_STEPS = 1000
/** Names, ids and the like; longer ones were never meant as such. */
const MAX_NAME_LENGTH = 1000
const MAX_LIST_LENGTH = 100

export const phrase = z.string().max(MAX_PHRASE_LENGTH)
export const name = z.string().max(MAX_NAME_LENGTH)
export const names = z.array(name).max(MAX_LIST_LENGTH)
const milliseconds = z
  .number()
  .int()
  .min(0)
  .max(24 * 60 * 60_000)
const amount = z.number().min(-100_000).max(100_000)

/** Other devices write a field without a value as null. */
export const optional = <Schema extends z.ZodType>(schema: Schema) =>
  schema.nullish().transform((value) => value ?? undefined)

const stepKinds = macroEventTypes.map(({ eventType }) => eventType) as [MacroEventType, ...MacroEventType[]]

const knownStep = z.object({
  eventType: z.enum(stepKinds),
  keys: optional(names),
  holdTimeMilliseconds: optional(milliseconds),
  isKeyLatch: optional(z.boolean()),
  typedPhrase: optional(phrase),
  outputSpeech: optional(phrase),
  mouseMoveX: optional(amount),
  mouseMoveY: optional(amount),
  mouseMoveScroll: optional(amount),
  joystickLeftMoveX: optional(amount),
  joystickLeftMoveY: optional(amount),
  joystickRightMoveX: optional(amount),
  joystickRightMoveY: optional(amount),
  deviceTypeCustomActionId: optional(name),
  deviceTypeId: optional(name),
  additionalInputContent: optional(phrase),
})

/** A newer device may know steps that this one doesn't; they are left out, as the engine would do. */
const unknownStep = z
  .object({ eventType: name.refine((kind) => !(stepKinds as string[]).includes(kind)) })
  .transform(() => null)

const remoteCommand = phrase.min(1)
const remoteText = phrase.min(1)

export const remoteMacro = z.object({
  id: optional(name),
  name: optional(name),
  commands: names.nullish().transform((commands) => commands ?? []),
  events: z
    .array(z.union([knownStep, unknownStep]))
    .max(MAX_STEPS)
    .transform((steps) => steps.filter((step) => step !== null)),
  issuedAt: optional(name),
  issuedBy: optional(name),
})

const remoteControl = z.object({
  appInterfaceControlId: name.min(1),
  command: optional(phrase),
  additionalCommandValue: optional(phrase),
})

const remoteWorkflowStart = z.object({ prompt: phrase })

const remoteWorkflowInput = z.object({
  requestId: name.min(1),
  answers: optional(z.record(name, z.union([phrase, names]))),
})

/** The arguments of every hub event that acts on the computer or its workflows. */
export const remoteArguments = {
  Command: z.tuple([remoteCommand]),
  CommandMacro: z.tuple([remoteCommand, remoteMacro]),
  UserAppInterfaceCommand: z.tuple([remoteControl]),
  Type: z.tuple([remoteText]),
  WorkflowStart: z.tuple([remoteWorkflowStart]),
  WorkflowStop: z.tuple([]),
  WorkflowInput: z.tuple([remoteWorkflowInput]),
  WorkflowStatusRequest: z.tuple([]),
} satisfies { [Name in RemoteEvent]: z.ZodType<HubEventArguments<Name>> }

/** A message over the data channel between two devices. */
export type PeerMessage =
  { type: 'command'; command: string } | { type: 'macro'; command: string; macro: Macro }

export const peerMessage: z.ZodType<PeerMessage> = z.discriminatedUnion('type', [
  z.object({ type: z.literal('command'), command: remoteCommand }),
  z.object({ type: z.literal('macro'), command: remoteCommand, macro: remoteMacro }),
])
