import { useCallback, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { type UIMatch, useMatches } from 'react-router'
import { together } from '#shared/lib'
import type { BreadcrumbItem } from './breadcrumbs.tsx'

type Params = UIMatch['params']

/** Puts the name of a record in the place of a general word, as soon as the record is there. */
export interface CrumbName {
  /** The part of the route's `crumbKey` that gives way to the name. */
  placeholder: string
  /** The name for a route with these parameters; nothing where this isn't about it. */
  read(params: Params): string | undefined
  /** Tells of every change that may bring another name; a store's own `subscribe` will do. */
  subscribe(changed: () => void): () => void
}

/** What a route says about itself. */
export interface RouteHandle {
  /** Its step on the way to a page: the key of a text, or a placeholder of one of the names. */
  crumbKey?: string
  /** The page that leads here, where the address doesn't tell. */
  crumbBefore?: { readonly key: string; readonly href: string }
  /** Names of records in the way to the page. Where several apply, the last one counts. */
  crumbNames?: readonly CrumbName[]
}

const handleOf = ({ handle }: UIMatch): RouteHandle => (handle ?? {}) as RouteHandle

/** The crumb with a name in it, if one of them applies. It is nobody's key any more: names are never translated. */
const namedCrumb = (match: UIMatch): string | undefined => {
  const { crumbKey = '', crumbNames = [] } = handleOf(match)
  return crumbNames
    .flatMap(({ placeholder, read }) => {
      const name = crumbKey.includes(placeholder) ? read(match.params) : undefined
      return name === undefined ? [] : [crumbKey.replace(placeholder, () => name)]
    })
    .at(-1)
}

/** The way to the current page, from its routes. */
export const useBreadcrumbs = (): { items: BreadcrumbItem[]; matches: UIMatch[] } => {
  const { t } = useTranslation()
  const matches = useMatches()
  const crumbs = matches.filter((match) => handleOf(match).crumbKey)
  const names = crumbs.flatMap((match) => handleOf(match).crumbNames ?? [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: other routes have other names
  const follow = useCallback(
    (changed: () => void) => together(...names.map(({ subscribe }) => subscribe(changed))),
    [matches],
  )
  useSyncExternalStore(follow, () => crumbs.map(namedCrumb).join('\n'))

  const items = crumbs.flatMap((match) => {
    const { crumbKey = '', crumbBefore } = handleOf(match)
    return [
      ...(crumbBefore ? [{ label: t(crumbBefore.key), href: crumbBefore.href }] : []),
      { label: namedCrumb(match) ?? t(crumbKey), href: match.pathname },
    ]
  })
  return { items, matches }
}
