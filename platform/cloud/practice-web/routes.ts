import { isWebAddress } from '#shared/lib'
import { html, jsonReply, Markup, type Reply, type Request, type Router } from '../http/index.ts'
import { articles, type Trouble, troubles } from './articles.ts'
import { articlePage, joined, page, type Result, resultsPage } from './pages.ts'

const CONSENT = 'practice-search-consent=yes'
/** Nobody listens there. */
const DEAD_ADDRESS = 'http://localhost:2/'

const redirect = (location: string, headers: Reply['headers'] = {}): Reply => ({
  status: 302,
  headers: { Location: location, 'Cache-Control': 'no-store', ...headers },
})

const isTrouble = (id: string): id is Trouble => Object.hasOwn(troubles, id)

const wordsOf = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]{3,}/gu) ?? []

/** Found pages stand at another host than the engine, as on the web. */
const siteOf = ({ origin }: Request): string => `http://localhost:${new URL(origin).port}/practice-web`

const find = (query: string, site: string): Result[] => {
  const wanted = wordsOf(query)
  const troubled = (Object.keys(troubles) as Trouble[])
    .filter((id) => wanted.includes(id))
    .map((id) => ({
      href: id === 'dead' ? DEAD_ADDRESS : `${site}/${id}`,
      title: troubles[id],
      description: 'Not every page does what it should.',
    }))
  const found = articles
    .map((article) => {
      const words = wordsOf(`${article.title} ${article.description}`)
      return { article, matches: wanted.filter((word) => words.includes(word)).length }
    })
    .filter(({ matches }) => matches > 0)
    .sort((one, other) => other.matches - one.matches)
    .map(({ article: { id, title, description } }, index) => {
      const address = `${site}/${id}`
      // Every other one is followed by the engine, as real ones do.
      return { href: index % 2 === 0 ? `/url?q=${encodeURIComponent(address)}` : address, title, description }
    })
  return [...troubled, ...found]
}

const search = (request: Request): Reply => {
  const query = request.query.get('q') ?? ''
  const words = wordsOf(query)
  const returnTo = encodeURIComponent(query)
  if (words.includes('robot')) return redirect(`/sorry/index?q=${returnTo}`)
  if (words.includes('consent') && !request.headers.cookie?.includes(CONSENT))
    return redirect(`/consent?q=${returnTo}`)
  const some = ['green tea', 'bicycle', 'consent', 'robot', ...Object.keys(troubles)].join(', ')
  return resultsPage(query, find(query, siteOf(request)), `This engine knows little: try ${some}.`)
}

const scriptPage = (title: string, script: string): Reply =>
  page(title, html`<p>${title}</p>${new Markup(`<script>${script}</script>`)}`)

/** Sends its beginning, and never its end. */
async function* withoutEnd({ body }: Reply): AsyncGenerator<Buffer> {
  yield Buffer.from(String(body).replace('</html>', ''))
  await new Promise(() => undefined)
}

const troubledPage = (id: Trouble, request: Request): Reply => {
  const { origin, query } = request
  const next = `/practice-web/${id}?step=${Number(query.get('step')) + 1}`
  switch (id) {
    case 'round':
      return redirect(next)
    case 'restless':
      return scriptPage(troubles.restless, `setTimeout(() => location.replace('${next}'), 100)`)
    case 'busy':
      return scriptPage(troubles.busy, 'onload = () => setTimeout(() => { for (;;); })')
    case 'file':
      return { status: 200, headers: { 'Content-Type': 'application/octet-stream' }, body: troubles.file }
    case 'back':
      return redirect(`http://127.0.0.1:${new URL(origin).port}/search?q=tea`)
    case 'endless': {
      const reply = page(troubles.endless, html`<main><p>This much has come, and no more will.</p></main>`)
      return { ...reply, body: withoutEnd(reply) }
    }
    case 'dead':
      return redirect(DEAD_ADDRESS)
  }
}

/** A search engine that behaves as public ones do, with the few pages that it finds. */
export const addPracticeWeb = (router: Router): void => {
  router.on('GET', '/search', search)
  router.on('GET', '/url', ({ query }) => {
    const target = query.get('q') ?? query.get('url') ?? ''
    return redirect(isWebAddress(target) ? new URL(target).href : '/search')
  })
  router.on('GET', '/consent', ({ query }) => {
    const results = `/search?q=${encodeURIComponent(query.get('q') ?? '')}`
    if (query.has('accept')) return redirect(results, { 'Set-Cookie': `${CONSENT}; Path=/; SameSite=Lax` })
    return page(
      'Practice search',
      html`<h1>Before you continue</h1><p>This engine would like to set a cookie.</p>
      <form action="/consent">
        <input type="hidden" name="q" value="${query.get('q')}"><button name="accept" value="yes">Accept</button>
      </form>`,
    )
  })
  router.on('GET', '/sorry/index', () =>
    page(
      'Practice search',
      html`<p>Our systems have detected unusual traffic. Show that you are not a robot.</p>`,
    ),
  )
  router.on('GET', '/practice-web', () =>
    page(
      'Pages for practice',
      html`<ul>${joined(
        [...articles, ...Object.entries(troubles).map(([id, title]) => ({ id, title }))].map(
          ({ id, title }) => html`<li><a href="/practice-web/${id}">${title}</a></li>`,
        ),
      )}</ul>`,
    ),
  )
  router.add({ method: 'GET', path: '/practice-web/:id' }, ({ params: { id = '' }, request }) => {
    if (isTrouble(id)) return troubledPage(id, request)
    const article = articles.find((one) => one.id === id)
    return article ? articlePage(article) : jsonReply(404, ['There is no such page.'])
  })
}
