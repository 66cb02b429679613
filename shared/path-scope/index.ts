/**
 * Where the agent's file and command tools may go, and which file a slightly wrong name means.
 *
 * For others:
 * - `PathScope`: where the assistant's tools may go; `localComputer` of `#main/node` tells it of this
 *   computer
 * - `pickBestNameMatch`: which file or program a slightly wrong name means
 */

export type { Computer, PathRules, ScopeContext } from './computer.ts'
export { fuzzyNameScore, pickBestNameMatch } from './name-match.ts'
export { PathScope } from './path-scope.ts'
export { scopeOfSettings } from './scope-of-settings.ts'
export { formatScopeForPrompt, formatScopeGuidanceForPrompt } from './scope-prompt.ts'
