import type { DisplayLocale } from '#shared/localization'
import { color } from '#shared/theme'
import { MIN_PASSWORD_LENGTH } from '../accounts/index.ts'
import { html, Markup } from '../http/index.ts'
import {
  JOIN_ORGANIZATION_PATH,
  MAILBOX_PATH,
  NEW_ORGANIZATION_PATH,
  ORGANIZATION_RULES_PATH,
  REVIEW_PATH,
} from './paths.ts'
import { script, style } from './style.ts'
import { fill, type Texts } from './texts.ts'

export interface Frame {
  readonly texts: Texts
  readonly locale: DisplayLocale
  /** Leads back to the application without signing in. */
  readonly backAddress: string
  /** Marks the page's own style and script, which alone may run. */
  readonly nonce: string
}

export type FieldName = 'email' | 'firstName' | 'password'
export type FieldErrors = Partial<Readonly<Record<FieldName, string>>>

export interface FormView {
  readonly kind: 'signIn' | 'signUp'
  readonly action: string
  readonly otherAddress: string
  readonly email: string
  readonly firstName: string
  readonly isRemembered: boolean
  readonly errors: FieldErrors
}

interface InputField {
  readonly name: string
  readonly label: string
  readonly attributes: Markup
  readonly error?: string
  readonly hint?: string
  /** The cursor waits in it. */
  readonly isFocused: boolean
}

/** A field of a form, with what is wrong about it or else what helps to fill it in. */
export const inputField = ({ name, label, attributes, error, hint, isFocused }: InputField): Markup => {
  const note = error ?? hint
  return html`<div class="field">
    <label for="${name}">${label}</label>
    <input id="${name}" name="${name}" ${attributes} ${isFocused && html`autofocus`}
      ${error && html`aria-invalid="true"`} ${note && html`aria-describedby="${name}-note"`}>
    ${note && html`<p class="${error ? 'error' : 'hint'}" id="${name}-note">${note}</p>`}
  </div>`
}

/** The page with the fields of a sign-in or a new account. */
export const formPage = (frame: Frame, view: FormView): string => {
  const { texts } = frame
  const isSignUp = view.kind === 'signUp'
  const own = texts[view.kind]
  const names: FieldName[] = isSignUp ? ['email', 'firstName', 'password'] : ['email', 'password']
  // The cursor waits where something is to be done, and screen readers read that field with its error.
  const focused = names.find((name) => view.errors[name]) ?? (view.email ? 'password' : 'email')
  const field = (name: FieldName, attributes: Markup, hint?: string) =>
    inputField({
      name,
      label: texts[name],
      attributes,
      error: view.errors[name],
      hint,
      isFocused: focused === name,
    })
  return page(
    frame,
    own.title,
    html`<form method="post" action="${view.action}" novalidate>
      <input type="hidden" name="browser">
      ${field('email', html`type="email" autocomplete="username" spellcheck="false" value="${view.email}"`)}
      ${isSignUp && field('firstName', html`autocomplete="given-name" value="${view.firstName}"`)}
      ${field(
        'password',
        html`type="password" autocomplete="${isSignUp ? 'new-password' : 'current-password'}"`,
        isSignUp ? fill(texts.passwordHint, 'count', MIN_PASSWORD_LENGTH) : undefined,
      )}
      <label class="check" hidden><input type="checkbox" id="show-password">${texts.showPassword}</label>
      ${
        !isSignUp &&
        html`<label class="check">
          <input type="checkbox" name="remember" ${view.isRemembered && html`checked`}>${texts.remember}
        </label>`
      }
      <button class="button">${own.action}</button>
    </form>
    <p class="other">${own.question} <a href="${view.otherAddress}">${own.other}</a></p>`,
  )
}

/** The choice between the person whom this browser remembers and anybody else. */
export const rememberedPage = (
  frame: Frame,
  view: {
    readonly name: string
    readonly email: string
    readonly action: string
    readonly otherAddress: string
  },
): string =>
  page(
    frame,
    frame.texts.remembered.title,
    html`${view.name !== view.email && html`<p>${view.email}</p>`}
    <form method="post" action="${view.action}">
      <input type="hidden" name="browser">
      <button class="button" name="account" value="remembered" autofocus>
        ${fill(frame.texts.remembered.action, 'name', view.name)}
      </button>
    </form>
    <a class="button second" href="${view.otherAddress}">${frame.texts.remembered.other}</a>`,
  )

/** The way to the first command, on this computer or from another device. */
export const welcomePage = (frame: Frame, phrases: readonly string[]): string => {
  const { title, intro, remote } = frame.texts.welcome
  const [before = '', after = ''] = intro.split('{shortcut}')
  const items = phrases.map((phrase) => html`<li>${phrase}</li>`.text)
  return page(
    frame,
    title,
    html`<p>${before}<kbd>Alt+P</kbd>${after}</p>
    <ul class="phrases">${new Markup(items.join(''))}</ul>
    <a class="button" href="/remote">${remote}</a>
    <p class="other">
      <a href="${MAILBOX_PATH}">${frame.texts.mailbox.title}</a>
      <a href="${JOIN_ORGANIZATION_PATH}">${frame.texts.joining.title}</a>
      <a href="${NEW_ORGANIZATION_PATH}">${frame.texts.organization.title}</a>
      <a href="${REVIEW_PATH}">${frame.texts.registry.review.title}</a>
      <a href="${ORGANIZATION_RULES_PATH}">${frame.texts.organizationRules.title}</a>
    </p>`,
  )
}

/** Leads from the browser into the application. */
export const applicationPage = (
  frame: Frame,
  kind: 'shared' | 'handedOn' | 'invited',
  applicationAddress: string,
): string => {
  const { title, intro, open } = frame.texts[kind]
  return page(
    frame,
    title,
    html`<p>${intro}</p>
    <a class="button" href="${applicationAddress}">${open}</a>`,
  )
}

export const problemPage = (
  frame: Frame,
  problem: 'link' | 'foreign' | 'failed',
  retryAddress?: string,
): string =>
  page(
    frame,
    frame.texts.problem.title,
    html`<p>${frame.texts.problem[problem]}</p>
    ${
      retryAddress
        ? html`<a class="button" href="${retryAddress}">${frame.texts.problem.retry}</a>`
        : html`<a class="button" href="${frame.backAddress}">${frame.texts.back}</a>`
    }`,
  )

/** What every page has around its content. */
export const page = ({ texts, locale, backAddress, nonce }: Frame, title: string, content: Markup): string =>
  html`<!doctype html>
<html lang="${locale}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}${title.includes('Norvanta') ? '' : ' – Norvanta'}</title>
<link rel="icon" href="data:,">
<style nonce="${nonce}">${new Markup(style)}</style>
</head>
<body>
<header><a href="${backAddress}">${texts.back}</a></header>
<main>
<div class="card">
<div class="title">
<svg class="mark" viewBox="0 0 500 500" aria-hidden="true">
<path d="M124 402V250C124 118 250 130 250 250S376 382 376 250V214" fill="none" stroke="${color.tertiary}"
 stroke-width="82" stroke-linecap="round"/><circle cx="376" cy="92" r="50" fill="${color.tertiary}"/>
</svg>
<h1>${title}</h1>
</div>
${content}
</div>
</main>
<script nonce="${nonce}">${new Markup(script)}</script>
</body>
</html>`.text
