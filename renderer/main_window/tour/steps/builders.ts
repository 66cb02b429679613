import type { RequiredState, StepDialog, TourStep, TourWindow } from './tour-step.ts'

export interface StepOptions extends Partial<Pick<StepDialog, 'body' | 'decorator'>> {
  readonly hideOverlay?: boolean
  readonly asDialog?: boolean
  readonly window?: TourWindow
  readonly voiceCommand?: string
  readonly hotkeyCommand?: string
  readonly cameraCommand?: string
  readonly requiredState?: RequiredState
}

const makeStep = (
  target: TourStep['target'],
  title: string,
  content: string,
  options: StepOptions,
): TourStep => {
  const { body, decorator, voiceCommand, hotkeyCommand, cameraCommand, requiredState } = options
  return {
    target,
    targetWindow: options.window ?? 'panel',
    title,
    content,
    ...(options.hideOverlay && { hideOverlay: true }),
    ...(voiceCommand && { voiceCommand }),
    ...(hotkeyCommand && { hotkeyCommand }),
    ...(cameraCommand && { cameraCommand }),
    ...(requiredState && { requiredState: [requiredState] }),
    ...((options.asDialog || body || decorator) && {
      dialog: { title, primaryLabel: content, ...(body && { body }), ...(decorator && { decorator }) },
    }),
  }
}

/** Tells something in a dialog. */
export const info = (title: string, content: string, options: StepOptions = {}): TourStep =>
  makeStep('body', title, content, { hideOverlay: true, ...options, asDialog: true })

/** Points at something. */
export const spotlight = (
  target: TourStep['target'],
  title: string,
  content: string,
  options: StepOptions = {},
): TourStep => makeStep(target, title, content, options)

/** Points at something and waits until a command with these words was given. */
export const command = (
  target: TourStep['target'],
  voiceCommand: string,
  title: string,
  content: string,
  options: StepOptions = {},
): TourStep => makeStep(target, title, content, { hideOverlay: true, ...options, voiceCommand })

export const congrats = (content: string, options: StepOptions = {}): TourStep =>
  info('tour:congrats', content, options)
