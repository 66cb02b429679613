/** How long the answer to a question that costs nothing may take. */
const TIMEOUT_MS = 5000

/** Whether the server of a model is ready. It answers this also while it works. */
export const isHealthy = async (url: string): Promise<boolean> => {
  try {
    const response = await fetch(`${url}/health`, { signal: AbortSignal.timeout(TIMEOUT_MS) })
    return response.ok && ((await response.json()) as { status?: unknown }).status === 'ok'
  } catch {
    return false
  }
}

/**
 * The same for whoever would end the server otherwise. When this process stands still, the time of its question is
 * over before it reads the answer that has long come, so it asks once more.
 */
export const isStillHealthy = async (url: string): Promise<boolean> =>
  (await isHealthy(url)) || isHealthy(url)
