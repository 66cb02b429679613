/** The parts of a project's setup, in the order in which a new one goes through them. */
export const wizardSteps = ['basics', 'instructions', 'files', 'tools', 'review'] as const

export type WizardStep = (typeof wizardSteps)[number]

/** What may be skipped, and how much it helps. */
export const stepBadges: Partial<Record<WizardStep, 'recommended' | 'optional'>> = {
  instructions: 'recommended',
  files: 'optional',
  tools: 'optional',
}

/** The advice that belongs to each. */
export const stepTips: Record<WizardStep, string> = {
  basics: 'focus',
  instructions: 'instructions',
  files: 'files',
  tools: 'tools',
  review: 'chats',
}
