import type { LlamaServerProvider } from '#main/model-client'
import { openMetricsRecorder } from '#main/node'
import type { InferenceBackend } from './protocol.ts'

/** Where the notes go, and whether the person wants any. */
export interface Measuring {
  readonly isMeasured: boolean
  readonly cacheDir: string
}

/** Notes how the worker got ready. */
export const measureStart = ({ isMeasured, cacheDir }: Measuring, verbose: boolean) => {
  const recorder = openMetricsRecorder(isMeasured, cacheDir, { verbose })
  recorder.set({ phase: 'initialize' })
  recorder.snapshotMemory('pre_init_')
  recorder.mark('init_start')
  return ({ modelType, providerType, executionProvider, backendInfo }: InferenceBackend): void => {
    void recorder.finalize({
      phase: 'initialize_complete',
      total_init_ms: recorder.since('init_start'),
      model_type: modelType,
      provider_type: providerType,
      exec_provider: executionProvider,
      llama_flavor: backendInfo.flavorId ?? 'unknown',
      accelerator: backendInfo.accelerator,
      cpu_fallback: backendInfo.cpuFallback,
    })
  }
}

const orNone = (value: number): number | undefined => (value > 0 ? value : undefined)

/** Notes how one text went, by what the model server has measured since. */
export const measureText = (
  { isMeasured, cacheDir }: Measuring,
  client: LlamaServerProvider | null,
  verbose: boolean,
) => {
  const recorder = openMetricsRecorder(isMeasured, cacheDir, { verbose })
  client?.resetTokens()
  recorder.mark('gen_start')
  return {
    noteToken: (): void => {
      recorder.noteFirstToken()
      recorder.incTokens()
    },
    end: (status: 'complete' | 'stopped' | 'error', extra: object = {}): void => {
      recorder.mark('gen_end')
      recorder.snapshotMemory('post_gen_')
      const { totalTokens = 0, inputTokens = 0, genMs = 0, ttft_ms = 0 } = client?.metrics ?? {}
      recorder.setNativeTotals(orNone(totalTokens), orNone(ttft_ms), orNone(genMs))
      void recorder.finalize({
        status,
        total_ms: recorder.since('gen_start'),
        ...(totalTokens > 0 && { total_tokens: totalTokens }),
        ...(inputTokens > 0 && { total_input_tokens: inputTokens }),
        ...(genMs > 0 && { generation_ms: genMs }),
        ...(genMs > 0 && totalTokens > 0 && { tps: totalTokens / (genMs / 1000) }),
        ...(ttft_ms > 0 && { ttft_ms }),
        ...extra,
      })
    },
  }
}
