/** What people use their computer for, in the order in which they choose; profiles of the catalogue name theirs. */
export const interestIds = [
  'create_design',
  'analyze_report',
  'communicate_collaborate',
  'build_develop',
  'game_play',
  'learn_teach',
  'manage_organize',
  'adapt_access',
  'everything',
] as const

export type InterestId = (typeof interestIds)[number]
