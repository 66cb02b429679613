/** Elements that only show something. All others may act, or take what people enter. */
const showing =
  'a abbr address article aside b bdi bdo big blockquote body br caption center cite code col colgroup dd del details dfn div dl dt em figcaption figure font footer h[1-6] head header hr html i img ins kbd label legend li link main mark meta nav ol p picture pre q rp rt ruby s samp section small source span strike strong style sub summary sup svg table tbody td tfoot th thead time title tr tt u ul var wbr circle defs desc ellipse g line lineargradient marker path pattern polygon polyline radialgradient rect stop symbol text tspan'.replaceAll(
    ' ',
    '|',
  )

const blank = '[ \\t\\r\\n\\f]'
/** No address that runs something, whatever signs it is written with. */
const link = '(?:https?:|mailto:|tel:)[^"\'<>]*|[#?][^"\'<>]*|[\\w./~%-]*(?:[#?][^"\'<>]*)?'
/** Those that begin with "on" tell what to do. "http-equiv" leads elsewhere. */
const attribute = `${blank}+(?:(?:xlink:)?href=(?:"(?:${link})"|'(?:${link})')|(?!on|(?:xlink:)?href|http-equiv)[a-z][\\w:.-]*(?:=(?:"[^"<>]*"|'[^'<>]*'|[^\\s"'\`=<>]+))?)`
const stillTag = new RegExp(`<(?:/(?:${showing})|(?:${showing})(?:${attribute})*${blank}*/?)>`, 'gi')
/** Comments and the first lines of a page; whom a letter is from. */
const stillSigns = /<!--|<!doctype[^<>[]*>|<\?xml [^<>]*>|<[^\s<>@/="'`]+@[^\s<>/="'`]+>/gi

/**
 * Whether a page does nothing by itself in the person's browser, nor with what they enter there. Browsers read many ways
 * of writing, so that only plain ones count.
 */
export const isStillPage = (text: string): boolean =>
  !/<[a-z/!?]/i.test(text.replace(stillTag, '').replace(stillSigns, '')) && !/@import/i.test(text)
