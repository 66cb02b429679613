import { html, Markup, type Router } from '../http/index.ts'
import { fill, frameFor, MAILBOX_PATH, page, pageReply } from '../sign-in-pages/index.ts'
import type { Mailbox } from './mailbox.ts'

/** The page that stands in for everybody's mail program. */
export const addMailbox = (router: Router, mailbox: Mailbox): void =>
  router.on('GET', MAILBOX_PATH, (request) => {
    const frame = frameFor(request)
    const { title, intro, empty, to } = frame.texts.mailbox
    const dates = new Intl.DateTimeFormat(frame.locale, { dateStyle: 'medium', timeStyle: 'short' })
    const mails = mailbox.mails.map(
      (mail) =>
        html`<article class="mail">
          <h2>${mail.subject}</h2>
          <p class="hint">${fill(to, 'email', mail.to)}, ${dates.format(new Date(mail.sentAt))}</p>
          <p>${mail.text}</p>
          <a href="${mail.link}">${mail.action}</a>
        </article>`.text,
    )
    const content = html`<p>${intro}</p>${mails.length > 0 ? new Markup(mails.join('')) : html`<p>${empty}</p>`}`
    return pageReply(frame, page(frame, title, content))
  })
