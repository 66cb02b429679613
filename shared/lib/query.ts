import { unsafeNames } from './unsafe-names.ts'

type QueryParams = Readonly<Record<string, unknown>>

/** The base with the values as its query. A list gives one pair for each element; blank texts are left out. */
export const buildQueryString = (
  params: QueryParams | null | undefined,
  base = '',
  locale?: string,
): string => {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries({ ...params, ...(locale && { locale }) })) {
    if (value === null || value === undefined) continue
    if (Array.isArray(value) && value.length > 0) for (const one of value) query.append(name, String(one))
    else if (String(value).trim() !== '') query.append(name, String(value))
  }
  return query.size > 0 ? `${base}?${query}` : base
}

/** The address with more values in its query: `overrides` go before `extra`, and both before its own. */
export const mergeParamsToUrl = (
  url: string,
  overrides: QueryParams,
  extra: QueryParams = {},
  locale?: string,
): string => {
  const [path = '', ...query] = url.split('?')
  const own = new URLSearchParams(query.join('?'))
  const values = [...new Set(own.keys())].map((name) => {
    const all = own.getAll(name)
    return [name, all.length > 1 ? all : all[0]]
  })
  const merged = Object.entries({ ...Object.fromEntries(values), ...extra, ...overrides })
  const safe = merged.filter(([name]) => !unsafeNames.includes(name))
  return buildQueryString(Object.fromEntries(safe), path, locale)
}
