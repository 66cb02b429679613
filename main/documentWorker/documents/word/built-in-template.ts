import { coreProperties, coreRelationship, coreType, encodeParts, namespaces } from '../../packages/index.ts'
import { NorvantaColors as colors, NorvantaFonts as fonts, otherFonts } from '../brand.ts'

const TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml'

const allFonts = (font: string) =>
  `<w:rFonts w:ascii="${font}" w:hAnsi="${font}" w:cs="${font}" w:eastAsia="${otherFonts.eastAsia}"/>`

/** Sizes are in half points, distances in twentieths of a point. */
const heading = (level: number, size: number, color: string, before: number) => `
<w:style w:type="paragraph" w:styleId="Heading${level}"><w:name w:val="heading ${level}"/><w:basedOn w:val="Normal"/><w:next w:val="Normal"/><w:uiPriority w:val="9"/><w:qFormat/>
<w:pPr><w:keepNext/><w:keepLines/><w:spacing w:before="${before}" w:after="100" w:line="240" w:lineRule="auto"/><w:outlineLvl w:val="${level - 1}"/></w:pPr>
<w:rPr>${allFonts(fonts.heading)}<w:b/><w:bCs/><w:color w:val="${color}"/><w:sz w:val="${size}"/><w:szCs w:val="${size}"/></w:rPr></w:style>`

const listStyle = (id: string, name: string) => `
<w:style w:type="paragraph" w:styleId="${id}"><w:name w:val="${name}"/><w:basedOn w:val="Normal"/><w:uiPriority w:val="99"/><w:pPr><w:spacing w:after="60"/><w:contextualSpacing/></w:pPr></w:style>`

const line = (side: string, color: string, size: number) =>
  `<w:${side} w:val="single" w:sz="${size}" w:space="0" w:color="${color}"/>`

const styles = `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<w:styles xmlns:w="${namespaces.word}">
<w:docDefaults><w:rPrDefault><w:rPr>${allFonts(fonts.body)}<w:color w:val="${colors.bodyText}"/><w:sz w:val="22"/><w:szCs w:val="22"/></w:rPr></w:rPrDefault>
<w:pPrDefault><w:pPr><w:spacing w:after="140" w:line="276" w:lineRule="auto"/></w:pPr></w:pPrDefault></w:docDefaults>
<w:style w:type="paragraph" w:default="1" w:styleId="Normal"><w:name w:val="Normal"/><w:qFormat/></w:style>
<w:style w:type="character" w:default="1" w:styleId="DefaultParagraphFont"><w:name w:val="Default Paragraph Font"/><w:uiPriority w:val="1"/></w:style>
<w:style w:type="table" w:default="1" w:styleId="TableNormal"><w:name w:val="Normal Table"/><w:uiPriority w:val="99"/><w:tblPr><w:tblInd w:w="0" w:type="dxa"/><w:tblCellMar><w:top w:w="0" w:type="dxa"/><w:left w:w="108" w:type="dxa"/><w:bottom w:w="0" w:type="dxa"/><w:right w:w="108" w:type="dxa"/></w:tblCellMar></w:tblPr></w:style>
${heading(1, 40, colors.primaryDark, 360)}
${heading(2, 30, colors.secondary, 300)}
${heading(3, 26, colors.purple, 240)}
${heading(4, 23, colors.magenta, 200)}
${heading(5, 22, colors.accent, 180)}
${heading(6, 22, colors.mutedText, 180)}
${listStyle('ListBullet', 'List Bullet')}
${listStyle('ListNumber', 'List Number')}
<w:style w:type="paragraph" w:styleId="Quote"><w:name w:val="Quote"/><w:basedOn w:val="Normal"/><w:next w:val="Normal"/><w:uiPriority w:val="29"/><w:qFormat/><w:pPr><w:pBdr><w:left w:val="single" w:sz="24" w:space="10" w:color="${colors.pink}"/></w:pBdr><w:spacing w:before="140"/><w:ind w:left="360" w:right="360"/></w:pPr><w:rPr><w:i/><w:iCs/><w:color w:val="${colors.mutedText}"/></w:rPr></w:style>
<w:style w:type="paragraph" w:styleId="HTMLPreformatted"><w:name w:val="HTML Preformatted"/><w:basedOn w:val="Normal"/><w:uiPriority w:val="99"/><w:pPr><w:shd w:val="clear" w:color="auto" w:fill="${colors.light}"/><w:spacing w:after="0" w:line="252" w:lineRule="auto"/><w:ind w:left="120" w:right="120"/></w:pPr><w:rPr>${allFonts(otherFonts.code)}<w:sz w:val="19"/><w:szCs w:val="19"/></w:rPr></w:style>
<w:style w:type="character" w:styleId="HTMLCode"><w:name w:val="HTML Code"/><w:uiPriority w:val="99"/><w:rPr>${allFonts(otherFonts.code)}<w:sz w:val="20"/><w:szCs w:val="20"/><w:shd w:val="clear" w:color="auto" w:fill="${colors.light}"/></w:rPr></w:style>
<w:style w:type="character" w:styleId="Hyperlink"><w:name w:val="Hyperlink"/><w:uiPriority w:val="99"/><w:rPr><w:color w:val="${colors.accent}"/><w:u w:val="single"/></w:rPr></w:style>
<w:style w:type="table" w:styleId="TableGrid"><w:name w:val="Table Grid"/><w:basedOn w:val="TableNormal"/><w:uiPriority w:val="39"/><w:tblPr><w:tblBorders>${['top', 'left', 'bottom', 'right', 'insideH', 'insideV'].map((side) => line(side, 'auto', 4)).join('')}</w:tblBorders><w:tblCellMar><w:left w:w="108" w:type="dxa"/><w:right w:w="108" w:type="dxa"/></w:tblCellMar></w:tblPr></w:style>
<w:style w:type="table" w:styleId="NorvantaTable"><w:name w:val="Norvanta Table"/><w:basedOn w:val="TableNormal"/><w:uiPriority w:val="99"/>
<w:pPr><w:spacing w:before="50" w:after="50" w:line="240" w:lineRule="auto"/></w:pPr>
<w:tblPr><w:tblStyleRowBandSize w:val="1"/><w:tblBorders>${line('top', colors.primaryDark, 8)}${line('bottom', colors.primaryDark, 8)}${line('insideH', 'D9DCE3', 4)}</w:tblBorders></w:tblPr>
<w:tblStylePr w:type="firstRow"><w:rPr><w:b/><w:bCs/><w:color w:val="${colors.white}"/></w:rPr><w:tcPr><w:shd w:val="clear" w:color="auto" w:fill="${colors.primaryDark}"/></w:tcPr></w:tblStylePr>
<w:tblStylePr w:type="band2Horz"><w:tcPr><w:shd w:val="clear" w:color="auto" w:fill="${colors.light}"/></w:tcPr></w:tblStylePr></w:style>
</w:styles>`

const UPRIGHT = '<w:pgSz w:w="11906" w:h="16838"/>'
const ON_SIDE = '<w:pgSz w:w="16838" w:h="11906" w:orient="landscape"/>'

const document = `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<w:document xmlns:w="${namespaces.word}" xmlns:r="${namespaces.office}"><w:body><w:sectPr>${UPRIGHT}<w:pgMar w:top="1304" w:right="1304" w:bottom="1304" w:left="1304" w:header="708" w:footer="708" w:gutter="0"/></w:sectPr></w:body></w:document>`

/** The parts of the Word file that documents start from without a template of the person. */
export const builtInWordTemplate = (isOnSide = false): Record<string, Uint8Array> => {
  const parts = {
    '[Content_Types].xml': `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<Types xmlns="${namespaces.package}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Override PartName="/word/document.xml" ContentType="${TYPE}.document.main+xml"/><Override PartName="/word/settings.xml" ContentType="${TYPE}.settings+xml"/>${coreType}<Override PartName="/word/styles.xml" ContentType="${TYPE}.styles+xml"/></Types>`,
    '_rels/.rels': `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<Relationships xmlns="${namespaces.package}/relationships"><Relationship Id="rId1" Type="${namespaces.office}/officeDocument" Target="word/document.xml"/>${coreRelationship}</Relationships>`,
    'docProps/core.xml': coreProperties,
    'word/_rels/document.xml.rels': `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<Relationships xmlns="${namespaces.package}/relationships"><Relationship Id="rId1" Type="${namespaces.office}/styles" Target="styles.xml"/><Relationship Id="rId2" Type="${namespaces.office}/settings" Target="settings.xml"/></Relationships>`,
    'word/settings.xml': `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>
<w:settings xmlns:w="${namespaces.word}"><w:compat><w:compatSetting w:name="compatibilityMode" w:uri="http://schemas.microsoft.com/office/word" w:val="15"/></w:compat></w:settings>`,
    'word/document.xml': isOnSide ? document.replace(UPRIGHT, ON_SIDE) : document,
    'word/styles.xml': styles,
  }
  return encodeParts(parts)
}
