import {
  AUTOMATE_BUILT_IN_TOOLS,
  AUTOMATE_TOOL_GROUPS,
  type AutomateBuiltInTool,
  DEFAULT_TOOLS_BY_MODE,
  resolveRunToolAllowList,
} from '#shared/automation'
import {
  type AutomateHttpSettingsStore,
  type AutomatePreferences,
  jsonRoute,
  type RouteHandler,
  readJsonBody,
} from '../server/index.ts'
import { validateToolPolicy } from './tool-checks.ts'

const catalogueOf = ({ toolPolicy }: AutomatePreferences) => {
  const [assistant, model] = (['assistant', 'model'] as const).map((mode) => {
    const allowed = resolveRunToolAllowList(mode, undefined, toolPolicy)
    return (name: string) => !allowed || allowed.some((one) => one === name)
  })
  return {
    object: 'list',
    data: AUTOMATE_BUILT_IN_TOOLS.map((tool: AutomateBuiltInTool) => {
      const { name, category, destructive = false, content = false, description } = tool
      const enabledByDefault = { assistant: assistant?.(name), model: model?.(name) }
      return { name, category, destructive, content, description, enabledByDefault }
    }),
    groups: AUTOMATE_TOOL_GROUPS,
    modeDefaults: DEFAULT_TOOLS_BY_MODE,
    serverPolicy: toolPolicy ?? null,
  }
}

/** What the assistant can do, and what it may do for other programs. */
export const toolRoutes = (store: AutomateHttpSettingsStore): readonly RouteHandler[] => {
  const setPolicy = async (value: unknown) => {
    const policy = validateToolPolicy(value, 'policy')
    const hasLists = policy !== undefined && Object.keys(policy).length > 0
    return catalogueOf(await store.updatePreferences({ toolPolicy: hasLists ? policy : null }))
  }
  return [
    jsonRoute('GET', '/v1/automate/tools', async () => catalogueOf(await store.getPreferences())),
    jsonRoute('PUT', '/v1/automate/tools/policy', async ({ request }) =>
      setPolicy(await readJsonBody(request)),
    ),
    jsonRoute('DELETE', '/v1/automate/tools/policy', () => setPolicy(null)),
  ]
}
