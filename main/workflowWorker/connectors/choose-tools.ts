import { type GoalTerms, relevanceTo } from '#shared/relevance'
import type { OutsideTool } from './outside-tool.ts'

/** Tools that one connector has after each round: each gets its best one before any gets more. */
const rounds = [1, 3, 12]
const MOST_FOUND = 5

const relevanceOf = (goal: GoalTerms, { ownName, tool: { description } }: OutsideTool): number =>
  relevanceTo(goal, { name: ownName, description })

/**
 * Puts the most fitting tools first. Where none fits, the goal may go on with those of the last one; of the others
 * those that a connector tells first are its main ones.
 */
const byRelevance = (
  goal: GoalTerms,
  tools: readonly OutsideTool[],
  lastTools: ReadonlySet<string> = new Set(),
): readonly OutsideTool[] =>
  tools
    .map((tool) => ({ tool, relevance: relevanceOf(goal, tool), isLast: lastTools.has(tool.tool.name) }))
    .sort((one, other) => other.relevance - one.relevance || Number(other.isLast) - Number(one.isLast))
    .map(({ tool }) => tool)

interface Room {
  /** How much the tools of connectors should take, in tokens. */
  readonly wanted: number
  /** How much they may take, so that each connector has at least one. */
  readonly most: number
}

/** The tools that the model is offered from the beginning. */
export const selectToolsForGoal = (
  goal: GoalTerms,
  tools: readonly OutsideTool[],
  { wanted, most }: Room,
  lastTools: ReadonlySet<string>,
): ReadonlySet<OutsideTool> => {
  const ranked = byRelevance(goal, tools, lastTools)
  const selected = new Set<OutsideTool>()
  const counts = new Map<string, number>()
  let taken = 0
  for (const mostOfOne of rounds)
    for (const tool of ranked) {
      const count = counts.get(tool.connector) ?? 0
      const isTooMuch = taken + tool.tokens > (count === 0 ? most : wanted)
      if (selected.has(tool) || count >= mostOfOne || isTooMuch) continue
      selected.add(tool)
      counts.set(tool.connector, count + 1)
      taken += tool.tokens
    }
  return selected
}

/** Tools that do what the model looks for, the best first. */
export const findWithheldTools = (
  wanted: GoalTerms,
  withheld: readonly OutsideTool[],
): readonly OutsideTool[] =>
  byRelevance(
    wanted,
    withheld.filter((tool) => relevanceOf(wanted, tool) > 0),
  ).slice(0, MOST_FOUND)
