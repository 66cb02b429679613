import { OfficePackage, type XmlElement } from '../../packages/index.ts'
import { builtInWordTemplate } from './built-in-template.ts'
import { nameOf } from './styles.ts'
import { withNamespace } from './with-namespace.ts'

const STYLES = 'application/vnd.openxmlformats-officedocument.wordprocessingml.styles+xml'

type StyleType = 'paragraph' | 'table' | 'character'

const stylesOf = (root: XmlElement, type: StyleType): XmlElement[] =>
  root.all('style').filter((style) => style.attribute('type') === type)

/** The id of a style in a file. One that the file lacks is added as the built-in template has it. */
export const ensureStyle = (file: OfficePackage, type: StyleType, name: string): string => {
  const part = file.related(file.mainPart, 'styles') ?? 'word/styles.xml'
  const isNamed = (style: XmlElement) => nameOf(style) === name.toLowerCase()
  const find = () => stylesOf(file.read(part), type).find(isNamed)
  const known = file.has(part) && find()
  if (known) return known.attribute('styleId') ?? ''
  const template = new OfficePackage(builtInWordTemplate()).read('word/styles.xml')
  const style = stylesOf(template, type).find(isNamed)
  if (!style) throw new Error(`There is no style "${name}"`)
  if (!file.has(part)) {
    file.add(part, template.source, { by: file.mainPart, kind: 'styles', type: STYLES })
    return style.attribute('styleId') ?? ''
  }
  const id = `Norvanta${style.attribute('styleId')}`
  const xml = style.xml
    .replace(/w:styleId="[^"]*"/, `w:styleId="${id}"`)
    .replace(/<w:(?:basedOn|next) [^>]*>/g, '')
    // A heading goes with the letters and colours that the file has.
    .replace(/<w:(?:rFonts|color) [^>]*>/g, (look) => (name.startsWith('heading') ? '' : look))
  file.extend(part, withNamespace(xml, file.read(part)))
  return id
}

/** Tables look as those that the file is made for. */
export const ensureTableStyle = (file: OfficePackage): string => {
  const part = file.related(file.mainPart, 'styles')
  const styles = part && file.has(part) ? stylesOf(file.read(part), 'table') : []
  const own = styles.filter((style) => style.attribute('default') !== '1' && nameOf(style) !== 'normal table')
  return own.at(-1)?.attribute('styleId') ?? ensureStyle(file, 'table', 'Table Grid')
}
