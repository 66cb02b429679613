import { type Dispatch, type SetStateAction, useEffect, useState } from 'react'
import { type DataRouter, useLocation } from 'react-router'
import { create } from 'zustand'

/** One stay of the person at a page. Whoever goes back there finds it as they left it. */
interface Visit {
  readonly path: string
  /** The visit that led here. */
  readonly from: Visit | undefined
  readonly memory: Map<string, unknown>
}

interface VisitsState {
  readonly current: Visit | undefined
  /** By the keys of their entries in the window's history. */
  readonly visits: Readonly<Record<string, Visit>>
}

const noVisits: VisitsState = { current: undefined, visits: {} }
const useVisits = create(() => noVisits)

const isInside = (path: string, outer: string): boolean => outer !== '/' && path.startsWith(`${outer}/`)

/** The visit in which somebody came from the page with this path to where they are: they only go up again. */
const visitAbove = (path: string, current: Visit | undefined): Visit | undefined => {
  let visit = current
  while (visit && isInside(visit.path, path)) visit = visit.from
  return visit !== current && visit?.path === path ? visit : undefined
}

const arrive = ({ location: { key, pathname: path }, historyAction }: DataRouter['state']): void => {
  const { current, visits } = useVisits.getState()
  if (visits[key] && visits[key] === current) return
  const isSamePage = historyAction === 'REPLACE' && current?.path === path
  const known = visits[key] ?? (isSamePage ? current : visitAbove(path, current))
  const visit = known ?? { path, from: current, memory: new Map() }
  useVisits.setState({ current: visit, visits: { ...visits, [key]: visit } })
}

/** Tells the visits of a window apart, before it shows its first page. */
export const followVisits = (router: Pick<DataRouter, 'state' | 'subscribe'>): void => {
  useVisits.setState(noVisits)
  arrive(router.state)
  router.subscribe(arrive)
}

/** The next person begins anew everywhere. */
export const forgetVisits = (): void => useVisits.setState(noVisits)

/** What the page remembers of this visit; undefined where nobody follows them. */
export const useVisitMemory = (): Map<string, unknown> | undefined => {
  const { key } = useLocation()
  return useVisits.getState().visits[key]?.memory
}

/** State of a page that is there again when somebody comes back to it, such as what they have searched for. */
export const useVisitState = <Value>(
  name: string,
  first: Value,
): [Value, Dispatch<SetStateAction<Value>>] => {
  const memory = useVisitMemory()
  const recall = (otherwise: Value) => (memory?.has(name) ? (memory.get(name) as Value) : otherwise)
  const [value, setValue] = useState(() => recall(first))
  const [shown, setShown] = useState(memory)
  // From one visit to another of the same page, its components stay.
  if (memory !== shown) {
    setShown(memory)
    setValue(recall(value))
  }
  useEffect(() => {
    memory?.set(name, value)
  }, [memory, name, value])
  return [value, setValue]
}
