import { SkillGenerationChannel } from '#main/extensions'
import type { HistoryServices } from './ai-history.ts'
import type { ExtensionServices } from './extensions.ts'
import type { ModelServices } from './models.ts'
import type { ShellServices } from './shell.ts'
import type { TextServices } from './texts.ts'

/** Builds the writer of skills that repeat what was done once. */
export const buildTeachingServices = ({
  skillsService: skills,
  aiHistoryService: history,
  inferenceEngine,
  server,
}: ShellServices & ExtensionServices & HistoryServices & ModelServices & TextServices) => ({
  skillDrafts: new SkillGenerationChannel({
    skills,
    history,
    model: {
      ensureLlamaEndpoint: () => inferenceEngine.ensureLlamaServerReady(),
      getSlotContextSize: () => server.getActiveContextSize(),
      holdInteractive: () => server.holdInteractive(),
    },
  }),
})

export type TeachingServices = ReturnType<typeof buildTeachingServices>
