// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { pageTools } from './index.ts'

const show = (markup: string, head = '') => {
  document.head.innerHTML = head
  document.body.innerHTML = markup
}
afterEach(() => {
  show('')
  vi.restoreAllMocks()
})

const far = 'Somewhere else on the page. '.repeat(5)

test('results are links with a heading, each with what stands around it', () => {
  show(`<nav><a href="https://a.example/">Images</a></nav><div id="search"><div id="rso">
    <div><div><a href="https://tea.example/"><h3>Green  tea</h3></a></div>
      <p>Green tea wants water of 75 °C, and no more than two minutes.</p></div>
    <a href="https://more.example/">More</a></div></div><p>${far}</p>`)
  const { answer, links } = pageTools.readResults()
  expect(answer).toMatch(/^Green tea\s+Green tea wants .* More$/)
  expect(links).toEqual([
    {
      url: 'https://tea.example/',
      title: 'Green tea',
      snippet: 'wants water of 75 °C, and no more than two minutes.',
    },
  ])
  expect(pageTools.readResultLinks()).toEqual({
    headed: ['https://tea.example/'],
    all: ['https://tea.example/', 'https://more.example/'],
  })
})

test('an article tells its price, wherever the page keeps it', () => {
  const text = '<article>Next: a lid</article><article>A quiet kettle. '.padEnd(300, 'x')
  const data = { '@graph': [{ '@type': 'Product', offers: [{ price: 39, priceCurrency: 'EUR' }] }] }
  const script = (content: string) => `<script type="application/ld+json">${content}</script>`
  show(text, `<title>Kettle</title>${script('{broken')}${script(JSON.stringify(data))}`)
  expect(pageTools.readArticle()).toMatchObject({ title: 'Kettle', price: '39 EUR' })
  expect(pageTools.readArticle().text).toMatch(/^A quiet kettle/)
  show(text, '<meta property="og:price:amount" content="39.00"><meta name="description" content="Quiet">')
  expect(pageTools.readArticle()).toMatchObject({ price: '39.00', description: 'Quiet' })
  show(text)
  expect(pageTools.readArticle()).not.toHaveProperty('price')
})

test('a text is written so that the page notices it, and its form is sent once', () => {
  show('<form><input name="q"></form><textarea></textarea><div contenteditable="true">Old</div>')
  const input = document.querySelector('input') as HTMLInputElement
  const sent = vi.fn((event: Event) => event.preventDefault())
  const heard = vi.fn()
  document.querySelector('form')?.addEventListener('submit', sent)
  for (const name of ['input', 'change', 'keydown', 'keyup'])
    document.body.addEventListener(name, ({ type }) => heard(type), { once: true })
  // Some libraries put a value of their own in the way, and compare.
  Object.defineProperty(input, 'value', { configurable: true, get: () => 'theirs', set: () => undefined })
  expect(pageTools.type('[name="q"]', 'green "tea"', true)).toEqual({ success: true })
  Reflect.deleteProperty(input, 'value')
  expect([input.value, sent.mock.calls.length]).toEqual(['green "tea"', 1])
  expect(heard.mock.calls.flat()).toEqual(['input', 'change', 'keydown', 'keyup'])

  input.addEventListener('keydown', (event) => event.preventDefault())
  pageTools.type('[name="q"]', 'x', true)
  expect(sent).toHaveBeenCalledOnce()
  pageTools.type('textarea', 'a\nb', false)
  expect(document.querySelector('textarea')?.value).toBe('a\nb')
  expect(pageTools.type('#none', 'x', false)).toEqual({ success: false, error: 'not_found' })
})

test('elements are found again by what is said of them, and no password is told', () => {
  show(`<label>Name <input value="Ada"></label><input type="password" value="secret" aria-label="Password">
    <ul><li></li><li><button>Send <b>now</b></button></li></ul><a id="help" href="/help"><img alt="Help"></a>`)
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList)
  const elements = pageTools.readElements()
  expect(elements.map(({ role, name, value }) => [role, name, value])).toEqual([
    ['textbox', 'Name', 'Ada'],
    ['textbox', 'Password', undefined],
    ['button', 'Send now', undefined],
    ['link', 'Help', undefined],
  ])
  const pressed = vi.fn()
  document.querySelector('button')?.addEventListener('click', pressed)
  expect(pageTools.click(elements[2]?.selector ?? '')).toEqual({ success: true })
  expect(pressed).toHaveBeenCalledOnce()
  expect(document.querySelector(elements[3]?.selector ?? '')?.tagName).toBe('A')
})

test('what somebody has marked is told, also in a field, but never of a password', () => {
  show('<textarea>Dear Ada</textarea><input type="password" value="secret"><p>Good tea</p>')
  const mark = (selector: string) => {
    const field = document.querySelector<HTMLInputElement>(selector)
    field?.focus()
    field?.setSelectionRange(0, 4)
    return pageTools.readSelection()
  }
  expect([mark('textarea'), mark('input')]).toEqual(['Dear', ''])
})
