import { runCommand, runSkillScript } from './commands/index.ts'
import { contentTools, respondToUser } from './content/index.ts'
import { draftEmail } from './email/index.ts'
import { fileTools } from './files/index.ts'
import { programTools } from './programs/index.ts'
import { requestUserInput } from './questions/index.ts'
import { transcribeMedia } from './recordings/index.ts'
import { screenTools } from './screen/index.ts'
import { analyzeTableTool } from './tables/index.ts'
import { textTools } from './texts/index.ts'
import type { Tool } from './tools/index.ts'
import { webTools } from './web/index.ts'

/** What the assistant can do; every room of tools adds its own. */
export const offeredTools: readonly Tool[] = [
  ...fileTools,
  ...contentTools,
  ...textTools,
  analyzeTableTool,
  transcribeMedia,
  draftEmail,
  ...programTools,
  ...screenTools,
  ...webTools,
  runCommand,
  requestUserInput,
  respondToUser,
  // At the end, as only some runs have it: the model server reads anew whatever comes after a change.
  runSkillScript,
]
