import type { AutomateServerState } from '#shared/automation'

/** The server through which other programs ask the assistant. Changes fail with a reason for people. */
interface AutomationApiRequests {
  'automation-api-state': () => AutomateServerState
  'automation-api-set-enabled': (enabled: boolean) => AutomateServerState
  /** Programs that know only the old key are refused from now on. */
  'automation-api-regenerate-key': () => AutomateServerState
}

export interface AutomationApiChannels {
  requests: AutomationApiRequests
}
