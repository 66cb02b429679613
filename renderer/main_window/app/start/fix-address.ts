/**
 * Routes live behind "#", but a sign-in can come back with its code in front of it. Returns true when
 * the page loads again at the mended address; nothing should be drawn then.
 */
export const fixAddress = (): boolean => {
  const { href, hash, search } = window.location
  const page = href.split(/[?#]/, 1)[0]
  if (search && !hash.includes('?')) {
    const route = search.includes('code') ? '#/authcallback' : hash || '#/'
    window.location.replace(`${page}${route}${search}`)
    return true
  }
  const [route = '', ...suffix] = hash.split('--')
  // Behind a "?" it is part of a value: a sign-in code may hold it.
  if (suffix.length > 0 && !route.includes('?'))
    window.history.replaceState(null, '', `${page}${search}${route}`)
  return false
}
