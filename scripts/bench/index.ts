import { apiCalls } from './api-calls.ts'
import { assistantReading } from './assistant-reading.ts'
import { cloudWaits } from './cloud-waits.ts'
import { connectorTools } from './connector-tools.ts'
import { controlName } from './control-name.ts'
import { firstWindow } from './first-window.ts'
import { heldDictation } from './held-dictation.ts'
import { historySave } from './history-save.ts'
import { homeWithWork } from './home-with-work.ts'
import { hubCommand } from './hub-command.ts'
import { keyLatency } from './key-latency.ts'
import { killedWorker } from './killed-worker.ts'
import { longLists } from './long-lists.ts'
import { matching } from './matching.ts'
import type { Measurement } from './measurement.ts'
import { outline } from './outline.ts'
import { projectExport } from './project-export.ts'
import { recording } from './recording.ts'
import { scrolling } from './scrolling.ts'
import { skillSwitch } from './skill-switch.ts'
import { spokenCommand } from './spoken-command.ts'
import { tableGroups } from './table-groups.ts'
import { windowsAtRest } from './windows-at-rest.ts'
import { workflowCalls } from './workflow-calls.ts'
import { workflowSteps } from './workflow-steps.ts'
import { writtenText } from './written-text.ts'

/** Everything that `npm run bench` measures. Add yours in a file of its own. */
export const measurements: readonly Measurement[] = [
  apiCalls,
  cloudWaits,
  connectorTools,
  controlName,
  ...assistantReading,
  ...firstWindow,
  heldDictation,
  historySave,
  homeWithWork,
  hubCommand,
  keyLatency,
  killedWorker,
  longLists,
  matching,
  outline,
  projectExport,
  ...recording,
  ...scrolling,
  skillSwitch,
  spokenCommand,
  tableGroups,
  ...windowsAtRest,
  workflowCalls,
  workflowSteps,
  writtenText,
]
