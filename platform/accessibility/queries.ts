import { QueryType } from '#shared/accessibility'
import type { Node } from './nodes.ts'
import { controlTypeOf, isInteractive } from './roles.ts'
import { idsOfRef } from './runtime-ids.ts'

/**
 * Nobody says brackets and quotation marks, nor the dots of buttons that open something or the colon behind the
 * label of a field.
 */
const spoken = (name: string): string =>
  name
    .normalize('NFKC')
    .toLowerCase()
    .replace(/["“”„«»()[\]]|(?<!\p{L})['‘’]|['‘’](?!\p{L})/gu, '')
    .replace(/\s+/g, ' ')
    .replace(/[\s.…:]+$/, '')
    .trim()

const isTrue = (value: string): boolean => value.toLowerCase() === 'true'

type Test = (node: Node, value: string) => boolean
const tests: Record<QueryType, Test> = {
  [QueryType.ControlType]: ({ role }, value) => controlTypeOf(role) === value,
  [QueryType.IsEnabled]: ({ states }, value) => states.has('sensitive') === isTrue(value),
  [QueryType.Name]: ({ name }, value) => spoken(name) !== '' && spoken(name) === spoken(value),
  [QueryType.RuntimeIds]: ({ ref }, value) => idsOfRef(ref).join('.') === value,
  [QueryType.IsKeyboardFocusable]: ({ states }, value) => states.has('focusable') === isTrue(value),
  [QueryType.ExcludeIsOffScreen]: ({ states }, value) => !isTrue(value) || states.has('showing'),
}

export interface Query {
  readonly onlyShowing: boolean
  matches(node: Node): boolean
}

/**
 * Values of one type are alternatives, and of every type one must hold. What is disabled can't be clicked and
 * is left out unless it is asked for.
 */
export const readQuery = (types: readonly QueryType[], values: readonly string[]): Query => {
  const groups = new Map<QueryType, string[]>()
  types.forEach((type, at) => {
    groups.set(type, [...(groups.get(type) ?? []), values[at] ?? ''])
  })
  if (!groups.has(QueryType.IsEnabled)) groups.set(QueryType.IsEnabled, ['true'])
  return {
    onlyShowing: groups.get(QueryType.ExcludeIsOffScreen)?.some(isTrue) ?? false,
    matches: (node) =>
      [...groups].every(([type, wanted]) => wanted.some((value) => tests[type](node, value))),
  }
}

/**
 * The controls that match, from top to bottom. A table's cell that has its name from the button inside it is
 * left out: the button is meant.
 */
export const findControls = (node: Node, query: Query): readonly Node[] => {
  const inside = node.children.flatMap((child) => findControls(child, query))
  const isMeant =
    isInteractive(node.role, node.name, node.states) &&
    query.matches(node) &&
    !inside.some(({ name }) => name !== '' && spoken(name) === spoken(node.name))
  return isMeant ? [node, ...inside] : inside
}
