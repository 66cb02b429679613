import { addressActs, judge, type Memory } from '#shared/consent'
import { isWebAddress } from '#shared/lib'

const inlineLink = /!?\[([^\]]*)\]\(\s*<?([^\s<>]+?)>?(?:\s+["'(][^\n]*?["')])?\s*\)/g
const definition = /^ {0,3}\[([^\]]+)\]:[^\S\n]*\n?[^\S\n]*<?([^\s<>]+)>?.*$/gm

/**
 * Shows the whole address of each link that nobody may open unasked: below a few harmless words it could take
 * something private to whoever wrote them.
 */
export const withVisibleLinks = (answer: string, memory: Memory): string => {
  const isAsked = (address: string) =>
    isWebAddress(address) && judge(addressActs(address), memory).verdict !== 'go'
  return answer
    .replace(inlineLink, (link: string, text: string, address: string) =>
      isAsked(address) ? `${text} (<${address}>)` : link,
    )
    .replace(definition, (line: string, name: string, address: string) =>
      isAsked(address) ? `${name}: <${address}>` : line,
    )
}
