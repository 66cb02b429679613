import type { InterestId } from '#shared/devices'

interface ProgramRecipe {
  readonly program: string
  /** The profile whose controls serve this program, too. */
  readonly like: 'everyday' | 'browser' | 'writing' | 'media'
  readonly interests: readonly InterestId[]
}

/** Programs that have a profile of their own, which bears their name in every language. */
export const programRecipes: readonly ProgramRecipe[] = [
  { program: 'Blender', like: 'everyday', interests: ['create_design'] },
  { program: 'Canva', like: 'everyday', interests: ['create_design'] },
  { program: 'Discord', like: 'everyday', interests: ['game_play', 'communicate_collaborate'] },
  { program: 'Figma', like: 'everyday', interests: ['create_design', 'build_develop'] },
  { program: 'Google Calendar', like: 'browser', interests: ['manage_organize'] },
  { program: 'Google Docs', like: 'writing', interests: ['learn_teach'] },
  { program: 'Google Sheets', like: 'everyday', interests: ['analyze_report'] },
  { program: 'IntelliJ IDEA', like: 'everyday', interests: ['build_develop'] },
  { program: 'Microsoft Excel', like: 'everyday', interests: ['analyze_report', 'manage_organize'] },
  { program: 'Microsoft PowerPoint', like: 'writing', interests: ['create_design', 'learn_teach'] },
  { program: 'Microsoft Teams', like: 'everyday', interests: ['communicate_collaborate', 'adapt_access'] },
  { program: 'Minecraft', like: 'everyday', interests: ['game_play'] },
  { program: 'Photoshop', like: 'everyday', interests: ['create_design'] },
  { program: 'Power BI', like: 'everyday', interests: ['analyze_report'] },
  { program: 'Slack', like: 'everyday', interests: ['communicate_collaborate'] },
  { program: 'Trello', like: 'browser', interests: ['manage_organize'] },
  { program: 'Visual Studio', like: 'everyday', interests: ['build_develop'] },
  { program: 'Visual Studio Code', like: 'everyday', interests: ['build_develop'] },
  { program: 'YouTube', like: 'media', interests: ['learn_teach', 'everything'] },
  { program: 'Zoom', like: 'everyday', interests: ['communicate_collaborate'] },
]
