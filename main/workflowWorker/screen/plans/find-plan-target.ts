import { inOneLine } from '#shared/lib'
import { roleWord, type ScreenRef } from '#shared/screen-summary'
import { describeTarget, type PlanTarget } from './steps.ts'

export type FoundTarget =
  | {
      readonly target: ScreenRef
      /** So many others fit as well. */
      readonly ambiguous: number
    }
  | {
      readonly error: string
      /** There are some of them, but not as many as were asked for. */
      readonly isAfterLast?: true
    }

const LISTED_CONTROLS = 8

export const normalized = (text = ''): string => inOneLine(text).toLowerCase()

const itemRoles = ['item', 'row', 'list item', 'email', 'message', 'result']
const fieldRoles = ['field', 'textbox', 'search box']

const hasRole = ({ controlType }: ScreenRef, role: string): boolean => {
  const word = roleWord(controlType)
  if (word === role) return true
  if (itemRoles.includes(role)) return ['item', 'tree item', 'row'].includes(word)
  if (fieldRoles.includes(role)) return controlType === 'Edit' || controlType === 'ComboBox'
  return (role === 'button' || role === 'menu') && controlType === 'MenuItem'
}

const sectionsOf = ({ section, outerSections = [] }: ScreenRef): readonly string[] =>
  section === undefined ? outerSections : [section, ...outerSections]

/** A folder of a mail program says in its name how many letters it holds. */
const keyOf = ({ name, controlType }: ScreenRef): string => {
  const key = normalized(name)
  return controlType === 'TreeItem' ? key.replace(/(?: selected)?(?: \d+ unread| \[\d+\] items?)?$/, '') : key
}

/** The first group that holds something. */
const firstFull = (...groups: (() => readonly ScreenRef[])[]): readonly ScreenRef[] => {
  for (const group of groups) {
    const found = group()
    if (found.length > 0) return found
  }
  return []
}

/**
 * Those that are listed after a control of that name, or why nobody can tell. A button may also stand after a
 * field: then there is nothing of that name among the buttons.
 */
const listedAfter = (
  fitting: readonly ScreenRef[],
  refs: readonly ScreenRef[],
  after: string,
): readonly ScreenRef[] | { readonly error: string } => {
  const wanted = normalized(after)
  const anchors = firstFull(
    ...[fitting, refs].flatMap((among) => [
      () => among.filter((ref) => keyOf(ref) === wanted),
      () => among.filter((ref) => keyOf(ref).startsWith(wanted)),
    ]),
  )
  const anchor = anchors.find(({ state }) => state?.includes('expanded')) ?? anchors[0]
  if (!anchor) return { error: `nothing named "${after}" on screen to look after.` }
  if (anchor.state?.includes('collapsed'))
    return { error: `"${anchor.name}" is collapsed: click it to expand it, then look after it again.` }
  const following = new Set(refs.slice(refs.indexOf(anchor) + 1))
  return fitting.filter((ref) => following.has(ref))
}

const isTreeItemInDialog = (ref: ScreenRef): boolean =>
  ref.controlType === 'TreeItem' && sectionsOf(ref).some((title) => title.startsWith('Dialog'))

/** Finds the control that a step of a plan means among those of an outline, or says why it can't be told. */
export const findPlanTarget = (refs: readonly ScreenRef[], wanted: PlanTarget): FoundTarget => {
  const { name = '', nth } = wanted
  const after = normalized(wanted.after) === normalized(name) ? undefined : wanted.after
  const [role, within] = [normalized(wanted.role), normalized(wanted.within)]
  const isWithin = (ref: ScreenRef) => sectionsOf(ref).some((title) => normalized(title).includes(within))

  const inSection = within ? refs.filter(isWithin) : refs
  const fitting = role ? inSection.filter((ref) => hasRole(ref, role)) : inSection
  const listed = after ? listedAfter(fitting, inSection, after) : fitting
  if ('error' in listed) return listed

  const key = normalized(normalized(name).replace(/\s*(?:…|\.{3})$/, ''))
  const containing = () => listed.filter((ref) => keyOf(ref).includes(key))
  const named = after
    ? containing()
    : firstFull(
        () => listed.filter((ref) => keyOf(ref) === key),
        () => listed.filter((ref) => keyOf(ref).startsWith(key)),
        containing,
      )
  const matches = key ? named : listed
  const [first] = matches
  const target = matches[(nth ?? 1) - 1]
  const description = describeTarget({ ...wanted, after, nth: undefined })

  if (first && nth === undefined && !after && isTreeItemInDialog(first)) {
    const twins = matches.filter((ref) => ref.controlType === 'TreeItem' && keyOf(ref) === keyOf(first))
    if (twins.length > 1)
      return {
        error: `${twins.length} tree items are named "${name || first.name}". Say which with after (the item it sits under, such as its mailbox) or nth.`,
      }
  }
  if (target) return { target, ambiguous: nth === undefined ? matches.length - 1 : 0 }
  if (first)
    return {
      error: `only ${matches.length} matches for ${description} on screen, so no #${nth}`,
      isAfterLast: true,
    }
  const noSection = within && inSection.length === 0 ? ` There is no section "${wanted.within}".` : ''
  const others = (listed.length > 0 ? listed : refs)
    .slice(0, LISTED_CONTROLS)
    .map(({ controlType, name: label }) => `${roleWord(controlType)} "${label.slice(0, 50)}"`)
  const list = others.length > 0 ? ` Controls there include: ${others.join(', ')}.` : ''
  return { error: `no ${description} on screen.${noSection}${list}` }
}
