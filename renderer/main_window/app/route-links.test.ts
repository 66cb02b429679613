// @vitest-environment happy-dom
import { createHashRouter } from 'react-router'
import { expect, it } from 'vitest'
import { followRouteLinks } from './route-links.ts'

it('opens pages of plain links with a way back, and leaves other links to the browser', async () => {
  const router = createHashRouter([{ path: '*', Component: () => null }])
  const stop = followRouteLinks(router)
  const press = (href: string, keys: MouseEventInit = {}) => {
    document.body.innerHTML = `<a href="${href}"><b>Open</b></a>`
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, ...keys })
    document.querySelector('b')?.dispatchEvent(click)
    return click.defaultPrevented
  }
  expect(press('#/projects?sort=name')).toBe(true)
  const { pathname, search, key } = router.state.location
  expect([pathname, search]).toEqual(['/projects', '?sort=name'])
  expect(key, 'the page counts as the first one of the window').not.toBe('default')
  expect([press('#note-1'), press('#/settings', { ctrlKey: true }), press('https://example.com')]).toEqual([
    false,
    false,
    false,
  ])
  stop()
  router.dispose()
})
