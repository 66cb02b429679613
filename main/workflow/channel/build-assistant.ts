import { IdleModel, type LlamaServerManager, type ModelUser } from '#main/model-runtime/server'
import { type ImageInputCapability, WORKFLOW_PROCESS_REQUEST_ID } from '#shared/workflow'
import { WorkflowEvents } from '../run/index.ts'
import type { SharedLlamaServerState } from '../server/index.ts'
import { type ChannelParts, WorkflowChannel } from './workflow-channel.ts'
import { type EngineParts, WorkflowEngine } from './workflow-engine.ts'

/** Everything that the assistant needs of the application. */
type AssistantParts = Omit<ChannelParts, 'engine' | 'events' | 'server'> &
  Omit<EngineParts, 'onProgress' | 'onLoaded' | 'onMessage' | 'onExit' | 'server'> & {
    readonly windows: ConstructorParameters<typeof WorkflowEvents>[0]
    readonly server: Pick<
      LlamaServerManager,
      | 'getEndpoint'
      | 'isAnswering'
      | 'getPriority'
      | 'holdInteractive'
      | 'waitForCrashInfo'
      | 'stop'
      | 'restListeners'
    >
    /** Tells which pictures the loaded model can be shown. */
    readonly imageInput: (model: SharedLlamaServerState | null) => ImageInputCapability
    /** Who else works with the same model. */
    readonly otherModelUsers: readonly ModelUser[]
    /** The person wants the model ready at any time. */
    readonly isModelKeptReady: () => boolean
  }

/** Joins what makes up the assistant: its runs, the worker in which it lives, and the memory of its model. */
export const buildAssistant = (parts: AssistantParts) => {
  const { windows, server, imageInput, otherModelUsers, isModelKeptReady: isKeptReady, clock } = parts
  const events = new WorkflowEvents(windows)
  const engine: WorkflowEngine = new WorkflowEngine({
    ...parts,
    onProgress: (progress) => channel.tellProgress(progress),
    onLoaded: () =>
      events.tell(WORKFLOW_PROCESS_REQUEST_ID, 'workflow-image-input-changed', imageInput(engine.model)),
    onMessage: (message) => channel.receive(message),
    onExit: (exit) => channel.handleExit(exit),
  })
  const channel = new WorkflowChannel({ ...parts, engine, events })
  new IdleModel({ server, users: [channel, ...otherModelUsers], isKeptReady, clock })
  return { events, engine, channel }
}
