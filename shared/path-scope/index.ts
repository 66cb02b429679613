/** Where the agent's file and command tools may go, and which file a slightly wrong name means. */
export type { Computer, PathRules, ScopeContext } from './computer.ts'
export { fuzzyNameScore, pickBestNameMatch } from './name-match.ts'
export { PathScope } from './path-scope.ts'
export { scopeOfSettings } from './scope-of-settings.ts'
export { formatScopeForPrompt, formatScopeGuidanceForPrompt } from './scope-prompt.ts'
