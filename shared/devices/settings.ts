import {
  ExpressionHeadTiltBack,
  ExpressionHeadTiltForward,
  ExpressionHeadTiltLeft,
  ExpressionHeadTiltRight,
} from '#shared/commands'
import type { WorkflowDeviceSettings } from '#shared/workflow'

/** Face and head settings of a device. Sensitivities go from 0 to 100. */
export const defaultExpressionSettings = {
  leanBack: 50,
  leanForward: 50,
  leanLeft: 50,
  leanRight: 50,
  moveUp: 50,
  moveDown: 50,
  headTiltDown: 50,
  headTiltUp: 50,
  headTurnLeft: 50,
  headTurnRight: 50,
  headTiltLeft: 50,
  headTiltRight: 50,
  smiling: 50,
  eyebrowRaise: 50,
  mouthClose: 50,
  mouthOpen: 50,
  mouthPucker: 50,
  /** The camera starts as soon as the panel controls this device. */
  isAutoStart: false,
  mouseMoveLeftExpression: ExpressionHeadTiltLeft as string,
  mouseMoveRightExpression: ExpressionHeadTiltRight as string,
  mouseMoveUpExpression: ExpressionHeadTiltBack as string,
  mouseMoveDownExpression: ExpressionHeadTiltForward as string,
  mouseMoveMode: 'Off' as 'Off' | 'SteadyGlide' | 'SpeedBoost' | 'DynamicGlide',
}

/** How the head moves the pointer. What is missing is as it suits the mode. */
export interface HeadMouseSettings {
  mouseMoveSpeed?: number
  /** Only straight across or straight up and down. */
  isMouseMoveLinear?: boolean
  mouseMoveAccelerationCurve?: 'Linear' | 'Exponential' | 'SubLinear'
  /** So many milliseconds until a head that is held still has gained speed once more. */
  mouseMoveAccelerationRate?: number
  /** In pixels a second. */
  mouseMoveMaximumSpeed?: number
}

export type ExpressionSettings = typeof defaultExpressionSettings & HeadMouseSettings

/** Text generation and workflow settings of a device. */
export interface GenAISettings {
  autoWarmModel: boolean
  disableTextGeneration: boolean
  disableLocalHistory: boolean
  additionalTextGenerationPrompt: string
  additionalSummarizationPrompt: string
  additionalWorkflowPrompt: string
  workflowThinkingLevel: string
  /** Buttons that workflows may not press. */
  disableButtonNames: string[]
  preferredModelName?: string | null
}

export const defaultGenAISettings: GenAISettings = {
  autoWarmModel: true,
  disableTextGeneration: false,
  disableLocalHistory: false,
  additionalTextGenerationPrompt: '',
  additionalSummarizationPrompt: '',
  additionalWorkflowPrompt: '',
  workflowThinkingLevel: 'medium',
  disableButtonNames: [],
}

/** Whether the device's model is loaded before somebody asks for it. */
export const isAutoWarmModelEnabled = (
  device: { readonly genAISettings?: Partial<GenAISettings> | null } | null | undefined,
): boolean => (device ? (device.genAISettings?.autoWarmModel ?? defaultGenAISettings.autoWarmModel) : false)

/** How the person wants the assistant of this device. */
export const assistantSettings = (
  device: { readonly genAISettings?: Partial<GenAISettings> | null } | null | undefined,
): WorkflowDeviceSettings => {
  const { additionalWorkflowPrompt, workflowThinkingLevel, disableButtonNames, preferredModelName } =
    device?.genAISettings ?? {}
  return {
    additionalWorkflowPrompt: additionalWorkflowPrompt || '',
    ...(workflowThinkingLevel && { thinkingLevel: workflowThinkingLevel }),
    ...(disableButtonNames && { disableButtonNames }),
    ...(preferredModelName && { preferredModelName }),
  }
}
