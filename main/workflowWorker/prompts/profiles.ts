import type { SamplingOverrides } from '#shared/automation'

/** How the assistant talks to one family of models. */
export interface ModelProfile {
  readonly id: string
  readonly name: string
  readonly capabilities: {
    /** It takes what changes from run to run as a message of its own. */
    readonly supportsSplitSystemPrompt: boolean
  }
  readonly generationConfig: {
    readonly temperature: number
    readonly topK?: number
    readonly topP: number
    readonly repetitionPenalty: number
    /** For an answer, besides what it thinks. */
    readonly maxNewTokens: number
  }
}

const MAX_NEW_TOKENS = 768

const GemmaPlannerProfile: ModelProfile = {
  id: 'gemma-reasoning-planner',
  name: 'Gemma Reasoning Planner',
  capabilities: { supportsSplitSystemPrompt: true },
  generationConfig: {
    temperature: 0.3,
    topK: 50,
    topP: 0.9,
    repetitionPenalty: 1.12,
    maxNewTokens: MAX_NEW_TOKENS,
  },
}

const MistralPlannerProfile: ModelProfile = {
  id: 'mistral-reasoning-planner',
  name: 'Mistral Reasoning Planner',
  capabilities: { supportsSplitSystemPrompt: false },
  generationConfig: { temperature: 0.15, topP: 0.95, repetitionPenalty: 1.05, maxNewTokens: MAX_NEW_TOKENS },
}

const QwenPlannerProfile: ModelProfile = {
  id: 'qwen-reasoning-planner',
  name: 'Qwen Reasoning Planner',
  capabilities: { supportsSplitSystemPrompt: false },
  generationConfig: {
    temperature: 0.6,
    topK: 20,
    topP: 0.95,
    repetitionPenalty: 1,
    maxNewTokens: MAX_NEW_TOKENS,
  },
}

/** For an answer in the conversation of another program, unless that says otherwise. */
const MODEL_MODE_TOKENS = 2048

/** The profile with what a program wants otherwise. The assistant itself decides how long its turns are. */
export const withSampling = (
  profile: ModelProfile,
  isLed: boolean,
  { maxTokens = MODEL_MODE_TOKENS, ...wanted }: SamplingOverrides = {},
): ModelProfile => ({
  ...profile,
  generationConfig: { ...profile.generationConfig, ...wanted, ...(isLed && { maxNewTokens: maxTokens }) },
})

/** The first whose word stands in the name of the model's file. */
const families: readonly [words: readonly string[], profile: ModelProfile][] = [
  [['gemma'], GemmaPlannerProfile],
  [['qwen'], QwenPlannerProfile],
  [['mistral', 'ministral', 'magistral', 'devstral'], MistralPlannerProfile],
]

/** Fails for a model that nobody has taught the assistant to talk to. */
export const detectProfile = (modelPath: string): ModelProfile => {
  const name = modelPath.toLowerCase().split(/[/\\]/).at(-1) ?? ''
  const [, profile] = families.find(([words]) => words.some((word) => name.includes(word))) ?? []
  if (profile) return profile
  throw new Error(
    `[ModelProfileFactory] No matching profile for model path: ${modelPath}. A structured-output-capable profile is required for workflow execution.`,
  )
}
