import { outsidePagePaths, outsidePages, outsidePageVariable } from '#shared/config'
import { html, type Router } from '../http/index.ts'
import { fill, frameFor, page, pageReply } from '../sign-in-pages/index.ts'

/** A plain page in the place of each one that Norvanta's makers have elsewhere. */
export const addOutsidePages = (router: Router): void => {
  for (const name of outsidePages)
    router.on('GET', outsidePagePaths[name], (request) => {
      const frame = frameFor(request)
      const { [name]: title, intro } = frame.texts.outside
      return pageReply(
        frame,
        page(frame, title, html`<p>${fill(intro, 'variable', outsidePageVariable(name))}</p>`),
      )
    })
}
