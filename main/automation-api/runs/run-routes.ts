import { isRecord } from '#shared/lib'
import { AutomateHttpError, jsonRoute, type RouteHandler, readJsonBody, route } from '../server/index.ts'
import { runFormat } from './answer-format.ts'
import type { AutomateRunSession } from './automate-run-session.ts'
import type { AutomateRuns } from './automate-runs.ts'
import { validateToolResults } from './tool-results.ts'

const RESULTS_PATH = /^\/v1\/runs\/([^/]+)\/tool-results$/

const isStreamed = (body: unknown): boolean => isRecord(body) && body.stream === true

const decoded = (token: string): string => {
  try {
    return decodeURIComponent(token)
  } catch {
    return token
  }
}

const requireSuspended = (runs: AutomateRuns, token: string): AutomateRunSession => {
  const session = runs.findSuspended(token)
  if (session) return session
  throw new AutomateHttpError(
    404,
    'No suspended run matches that resume token. It may have timed out or been cancelled.',
  )
}

const takeToolResults =
  (runs: AutomateRuns): RouteHandler =>
  async ({ request, response, url }) => {
    const [, written] = RESULTS_PATH.exec(url.pathname) ?? []
    if (request.method !== 'POST' || written === undefined) return false
    const token = decoded(written)
    requireSuspended(runs, token)
    const body = await readJsonBody(request)
    const results = validateToolResults(isRecord(body) ? body.results : undefined)
    // Somebody else may have gone on with it meanwhile, or ended it.
    const session = requireSuspended(runs, token)
    await runs.goOn(response, body, session, results, runFormat(isStreamed(body)))
    return true
  }

/** Runs in the API's own format. */
export const runRoutes = (runs: AutomateRuns): readonly RouteHandler[] => [
  jsonRoute('POST', '/v1/automate/cancel', async ({ request }) => {
    const body = await readJsonBody(request)
    return runs.cancelActiveRun(isRecord(body) && body.force === true)
  }),
  takeToolResults(runs),
  route('POST', '/v1/runs', async ({ request, response }) => {
    const body = await readJsonBody(request)
    await runs.begin({ request, response }, body, (wish) => ({ wish, format: runFormat(isStreamed(wish)) }))
  }),
]
