import type {
  ChunkProgress,
  InferenceState,
  InferenceStatusUpdate,
  TextTaskRequest,
  TextTaskResult,
} from '#shared/text-tasks'

interface TextTaskRequests {
  'text-tasks-status': () => InferenceState
}

interface TextTaskMessagesToMain {
  /**
   * Ends the task that runs, of which windows hear nothing more; `text-tasks-result`, `-stopped` or `-failed`
   * tells how this one ended.
   */
  'text-tasks-generate': (request: TextTaskRequest) => void
  /** Ends the task and keeps what it has written. */
  'text-tasks-stop': () => void
  /** Gets the model ready if it is on this computer; a name makes it the preferred one. */
  'text-tasks-load': (modelName?: string) => void
  /** Ends the task and whatever works for it. */
  'text-tasks-terminate': () => void
}

interface TextTaskMessagesToWindows {
  'text-tasks-status-changed': (update: InferenceStatusUpdate) => void
  'text-tasks-started': () => void
  /** Comes when everything is typed that is to be. */
  'text-tasks-result': (result: TextTaskResult) => void
  'text-tasks-stopped': () => void
  /** Says in the person's language what went wrong. */
  'text-tasks-failed': (error: string) => void
}

interface TextTaskMessagesToPanel {
  /** How far a long text is. */
  'text-tasks-chunk-progress': (progress: ChunkProgress) => void
  /** The rest of the text won't be typed, it is only kept. */
  'text-tasks-typing-stopped': () => void
}

export interface TextTaskChannels {
  requests: TextTaskRequests
  toMain: TextTaskMessagesToMain
  toWindows: TextTaskMessagesToWindows
  toPanel: TextTaskMessagesToPanel
}
