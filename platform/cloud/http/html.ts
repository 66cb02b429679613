/** Text that is known to be safe in a page. */
export class Markup {
  readonly text: string

  constructor(text: string) {
    this.text = text
  }
}

type Value = Markup | string | false | null | undefined

const escapes: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

const rendered = (value: Value): string => {
  if (value instanceof Markup) return value.text
  return value ? value.replace(/[&<>"']/g, (sign) => escapes[sign] ?? sign) : ''
}

/** Markup from a template; every value that isn't markup itself is escaped. */
export const html = (parts: TemplateStringsArray, ...values: Value[]): Markup =>
  new Markup(String.raw({ raw: parts }, ...values.map(rendered)))

export const joined = (parts: readonly Markup[]): Markup => new Markup(parts.map(({ text }) => text).join(''))
