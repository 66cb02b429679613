// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { workedMs } from '#shared/lib/testing'
import { show } from '../testing/show.tsx'
import { MarkdownArticle, MarkdownRenderer, nodeText } from './index.ts'

afterEach(cleanup)

const text = `# Lamp

### Colours

| a | b |
| - | - |

<b onclick="alert(1)">bold</b> [Web](https://a.test) [Page](#/devices) [Route](/devices) [Below](#colours) [Bad](javascript:alert(1))`

test('a description is plain Markdown, whose links never replace the interface', () => {
  const { container } = show(<MarkdownRenderer>{text}</MarkdownRenderer>)
  expect(screen.getAllByRole('heading').map(({ tagName }) => tagName)).toEqual(['H1', 'H3'])
  expect(container.querySelector('table, b')).toBeNull()
  const links = [...container.querySelectorAll('a')]
  expect(links.map((link) => [link.getAttribute('href'), link.target])).toEqual([
    ['https://a.test', '_blank'],
    ['#/devices', ''],
    ['#/devices', ''],
    ['#colours', ''],
    [null, ''],
  ])
  // Followed as an address, it would be taken for a page of the application.
  expect(fireEvent.click(screen.getByText('Below'))).toBe(false)
})

test.each([
  ['/org-invite?code=a', null],
  ['#/Org-Invite/?code=a', null],
  ['#/devices/../%6frg-invite?code=a', null],
  ['#/overlay/devices/a/panel?startCamera=true', null],
  ['//browser-window', null],
  ['/org/a/members', '#/org/a/members'],
  ['/projects?sort=name', '#/projects?sort=name'],
])('a link to %s in a text of others leads to %s', (link, address) => {
  show(<MarkdownRenderer>{`[Holiday plan](${link})`}</MarkdownRenderer>)
  expect(screen.getByText('Holiday plan').getAttribute('href')).toBe(address)
})

test('a text of strangers that would hold the window up is shown as it is', () => {
  const began = workedMs()
  for (const View of [MarkdownArticle, MarkdownRenderer]) {
    const { container } = show(<View>{'>'.repeat(30_000)}</View>)
    expect(container.textContent).toBe('>'.repeat(30_000))
  }
  show(<MarkdownArticle>{`${'A long page. '.repeat(4000)}\n\n# Its end`}</MarkdownArticle>)
  expect(screen.getByRole('heading').textContent).toBe('Its end')
  expect(workedMs() - began).toBeLessThan(3000)
})

test('the text of a piece of the page is what can be read of it', () => {
  const piece = [
    'npm ',
    <b key="b">
      run {3} {false}
      {null}
    </b>,
    [<br key="br" />, ' times'],
  ]
  expect(nodeText(piece)).toBe('npm run 3  times')
})
