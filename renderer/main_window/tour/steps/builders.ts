import type { TourStep } from './tour-step.ts'

type StepOptions = Partial<Omit<TourStep, 'target' | 'title' | 'content'>>

/** Points at something. */
export const spotlight = (
  target: TourStep['target'],
  title: string,
  content: string,
  options: StepOptions = {},
): TourStep => ({ target, targetWindow: 'panel', title, content, ...options })

/** Tells something in a dialog. */
export const info = (title: string, content: string, options: StepOptions = {}): TourStep =>
  spotlight('body', title, content, { dialog: {}, ...options })

/** Points at something, and goes on when this built-in control was called. */
export const command = (
  target: TourStep['target'],
  voiceCommand: string,
  title: string,
  content: string,
): TourStep => spotlight(target, title, content, { hideOverlay: true, voiceCommand })

export const congrats = (content: string): TourStep =>
  info('tour:congrats', content, { dialog: { decorator: { icon: 'discoball', size: 4.5 } } })
