import { createLogger } from '#main/node'
import type { RunProject } from '#main/projects/projects'
import type { OfferedConnector } from '#main/workflowWorker'
import type { ChosenSkill, RunSkill } from '#shared/extensions'
import type { LocalAppSettings } from '#shared/settings'
import { type AutomationStartRequest, ownWordsOf } from '#shared/workflow'
import type { Conversation } from '../history/index.ts'
import { isShownToPeople } from './create-run.ts'
import { foldersForRun, foldersOf } from './folders.ts'
import type { FoundForRun, HelpForRun } from './run-params.ts'
import { withProject } from './with-project.ts'

const logger = createLogger('[FindForRun]:')

/** Where a run finds what the person has. */
export interface FinderParts {
  readonly settings: () => LocalAppSettings
  /** Connectors of the person that are switched on. */
  readonly listConnectors: () => Promise<readonly OfferedConnector[]>
  /** The project in which a run starts; null when it is gone. */
  readonly findProject: (id: string) => Promise<RunProject | null>
  /** What the help center says to a question about Norvanta; null for any other goal. */
  readonly findHelp: (goal: string) => HelpForRun | null
  readonly findSkills: (wish: {
    readonly words: string
    readonly chosenIds: readonly string[]
    readonly earlier: readonly ChosenSkill[]
  }) => Promise<readonly RunSkill[]>
}

/** The assistant finds its own way without what could not be read. */
const orNone = <T>(name: string, found: Promise<readonly T[]>): Promise<readonly T[]> =>
  found.catch((error: unknown) => {
    logger.error(`The ${name} could not be read:`, error)
    return []
  })

/** A question with a file or a text beside it is about that, and not about Norvanta. */
const helpFor = (
  { goal, displayGoal = goal, attachments = [], pastedTexts = [], displayContext }: AutomationStartRequest,
  findHelp: FinderParts['findHelp'],
): HelpForRun | null => {
  if (displayContext || attachments.length > 0 || pastedTexts.length > 0) return null
  try {
    return findHelp(displayGoal)
  } catch (error) {
    logger.error('The help articles could not be searched:', error)
    return null
  }
}

interface PreparedRun {
  /** The project in which it works. */
  readonly project: RunProject | null
  /** The request, with what its project brings. */
  readonly wish: AutomationStartRequest
  readonly found: Omit<FoundForRun, 'canHoldMore'>
}

/** Finds what the person has that belongs to a run. Another program that only asks the model gets their connectors alone. */
export const findForRun = async (
  { settings, listConnectors, findProject, findHelp, findSkills }: FinderParts,
  request: AutomationStartRequest,
  conversation: Conversation,
  contextSize: number | undefined,
): Promise<PreparedRun> => {
  const { projectId, skills: earlier } = conversation
  const isShown = isShownToPeople(request)
  const project = isShown && projectId ? await findProject(projectId) : null
  const wish = withProject(request, project)
  const { goal, displayGoal = goal, pastedTexts, selectedSkillIds: chosenIds = [] } = wish
  const words = ownWordsOf(displayGoal, pastedTexts)
  const folders = foldersOf(settings())
  const workspaceApplied = foldersForRun(request, project, folders) !== folders
  const [skills, connectors, described] = await Promise.all([
    isShown ? orNone('skills', findSkills({ words, chosenIds, earlier })) : [],
    orNone('connectors', listConnectors()),
    project?.describe({ workspaceApplied, contextSize }),
  ])
  const help = isShown ? helpFor(request, findHelp) : null
  return { project, wish, found: { conversation, skills, connectors, project: described, help } }
}
