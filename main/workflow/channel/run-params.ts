import { mapValues } from 'es-toolkit'
import type { OfferedConnector, WorkflowRunParams } from '#main/workflowWorker'
import type { RunSkill } from '#shared/extensions'
import { i18n } from '#shared/localization'
import type { ProjectOfRun } from '#shared/projects'
import type { LocalAppSettings } from '#shared/settings'
import { type AutomationStartRequest, WorkflowTools } from '#shared/workflow'
import type { Conversation } from '../history/index.ts'
import { inlineMcpServerToCatalogEntry } from './inline-connectors.ts'

/** An article of the help center for a run whose goal it answers. */
export interface HelpForRun {
  /** For the model. */
  readonly prompt: string
  /** For the person, in Markdown: what can be done next. */
  readonly links: string
}

/** The person's skills, connectors and project, as far as a run needs them. */
export interface FoundForRun {
  readonly conversation: Conversation
  readonly skills: readonly RunSkill[]
  /** Connectors of the person that are switched on. */
  readonly connectors: readonly OfferedConnector[]
  /** The project in which the assistant works, as it is told of it. */
  readonly project: ProjectOfRun | undefined
  readonly help: HelpForRun | null
  readonly canHoldMore: boolean
}

/** Everything that the worker gets for a run: what was asked, with what was found for it. */
export const runParamsOf = (
  { inlineMcpServers = [], conversation: callerConversation, ...request }: AutomationStartRequest,
  { conversation, skills, connectors, project, help, canHoldMore }: FoundForRun,
  settings: LocalAppSettings,
): WorkflowRunParams => {
  const { id: conversationId, messages, contentItems } = conversation
  const inline = inlineMcpServers.map(inlineMcpServerToCatalogEntry)
  const chosen = request.selectedMcpServerIds ?? []
  // In the conversation of another program only what that has named takes part.
  const usable =
    request.agentMode === 'model' ? connectors.filter(({ id }) => chosen.includes(id)) : connectors
  return {
    ...request,
    ...(project && { project }),
    ...(help && { knowledgePrompt: help.prompt }),
    selectedMcpServerIds: [...chosen, ...inline.map(({ id }) => id)],
    ...(callerConversation && { callerConversation }),
    conversation: { conversationId, messages, contentItems },
    skills,
    allowSkillScripts: !settings.disableSkillScripts,
    connectors: { offered: [...usable, ...inline], choosesTools: !settings.disableDynamicMcpTools },
    toolTitles: mapValues(WorkflowTools, (_title, name) => i18n.t(`common:workflowTools.${name}.title`)),
    // Another program gets the answer as it is.
    ...(request.displayGoal !== undefined && {
      noteTitles: {
        changed: i18n.t('common:smartTasks.aiWorkflows.answer.changed'),
        unnamed: i18n.t('common:smartTasks.aiWorkflows.answer.unnamed'),
      },
    }),
    contextExpansionAvailable: canHoldMore && settings.workflowLongTasks !== 'speed',
  }
}
