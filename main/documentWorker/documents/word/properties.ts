import type { XmlElement } from '../../packages/index.ts'

/** Word wants the properties of a paragraph and of its letters in this order. */
const orders = {
  pPr: 'pStyle keepNext keepLines pageBreakBefore framePr widowControl numPr suppressLineNumbers pBdr shd tabs suppressAutoHyphens kinsoku wordWrap overflowPunct topLinePunct autoSpaceDE autoSpaceDN bidi adjustRightInd snapToGrid spacing ind contextualSpacing mirrorIndents suppressOverlap jc textDirection textAlignment textboxTightWrap outlineLvl divId cnfStyle rPr',
  rPr: 'rStyle rFonts b bCs i iCs caps smallCaps strike dstrike outline shadow emboss imprint noProof snapToGrid vanish webHidden color spacing w kern position sz szCs highlight u effect bdr shd fitText vertAlign rtl cs em lang eastAsianLayout specVanish oMath',
} as const

/** By the name of each property, its element as the file has it. */
export type Properties = Readonly<Record<string, string>>

export const propertiesOf = (element: XmlElement | undefined, left: readonly string[] = []): Properties =>
  Object.fromEntries(
    (element?.children ?? []).filter(({ name }) => !left.includes(name)).map(({ name, xml }) => [name, xml]),
  )

export const propertiesXml = (kind: 'pPr' | 'rPr', properties: Properties): string => {
  const order = orders[kind].split(' ')
  const elements = Object.entries(properties)
    .filter(([name, xml]) => xml && order.includes(name))
    .sort(([one], [other]) => order.indexOf(one) - order.indexOf(other))
  return elements.length > 0 ? `<w:${kind}>${elements.map(([, xml]) => xml).join('')}</w:${kind}>` : ''
}
