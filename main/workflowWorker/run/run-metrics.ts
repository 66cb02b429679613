import { openMetricsRecorder } from '#main/node'
import type { ChatServer } from '../model/index.ts'
import type { WorkflowWorkerInitParams } from '../protocol.ts'

type Measuring = Pick<WorkflowWorkerInitParams, 'enableMetrics' | 'cacheDir' | 'verbose' | 'backendInfo'>

const backendFields = ({ backendInfo }: Measuring) => ({
  llama_flavor: backendInfo?.flavorId ?? 'unknown',
  accelerator: backendInfo?.accelerator,
  cpu_fallback: backendInfo?.cpuFallback,
})

const perSecond = (tokens: number, ms: number) => (tokens > 0 && ms > 0 ? { tps: tokens / (ms / 1000) } : {})

/** Notes how long something of the assistant took, if the person wants that noted. */
export const measure = (settings: Measuring, runId: string, phase: string) => {
  const { enableMetrics, cacheDir, verbose } = settings
  const recorder = openMetricsRecorder(enableMetrics, cacheDir, { runId, verbose })
  recorder.set({ phase })
  recorder.mark('start')
  return (fields: Readonly<Record<string, unknown>> = {}): void => {
    recorder.snapshotMemory('post_')
    void recorder.finalize({ total_ms: recorder.since('start'), ...backendFields(settings), ...fields })
  }
}

/** The same for one turn of the model. */
export const measureTurn = (settings: Measuring, runId: string, turn: number, server: ChatServer) => {
  const before = server.metrics.counts
  const note = measure(settings, `${runId}_turn_${turn}`, 'workflow_step')
  return (tool: string | null): void => {
    const { totalTokens, inputTokens, genMs } = server.metrics.counts
    const tokens = totalTokens - before.totalTokens
    const gen_ms = genMs - before.genMs
    note({
      request_id: runId,
      turn,
      reasoning: true,
      tool,
      tokens,
      input_tokens: inputTokens - before.inputTokens,
      gen_ms,
      ...perSecond(tokens, gen_ms),
    })
  }
}

/** What a run took altogether. */
export const runFields = (server: ChatServer, turns: number, calls: number) => {
  const { totalTokens, inputTokens, genMs, ttft_ms } = server.metrics.counts
  return {
    total_tokens: totalTokens,
    total_input_tokens: inputTokens,
    generation_ms: genMs,
    ttft_ms,
    turn_count: turns,
    tool_call_count: calls,
    ...perSecond(totalTokens, genMs),
  }
}
