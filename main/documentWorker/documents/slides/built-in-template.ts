import { coreProperties, coreRelationship, coreType, encodeParts, namespaces } from '../../packages/index.ts'
import { NorvantaColors as colors, NorvantaFonts as fonts } from '../brand.ts'

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
const TYPE = 'application/vnd.openxmlformats-officedocument.presentationml'
/** What the names in each part of a presentation mean. */
export const declarations = `xmlns:a="${namespaces.drawing}" xmlns:r="${namespaces.office}" xmlns:p="${namespaces.slides}"`

/** Positions and sizes are in English Metric Units, 360,000 to a centimetre. */
const [WIDTH, HEIGHT, MARGIN] = [12_192_000, 6_858_000, 720_000]
const TEXT_WIDTH = WIDTH - 2 * MARGIN

type Box = readonly [x: number, y: number, width: number, height: number]
const titleBox: Box = [MARGIN, 430_000, TEXT_WIDTH, 900_000]
const bodyBox: Box = [MARGIN, 1_620_000, TEXT_WIDTH, 4_500_000]

const xfrm = ([x, y, width, height]: Box) =>
  `<a:xfrm><a:off x="${x}" y="${y}"/><a:ext cx="${width}" cy="${height}"/></a:xfrm>`

const relationships = (...targets: readonly (readonly [kind: string, target: string])[]) =>
  `${head}<Relationships xmlns="${namespaces.package}/relationships">${targets
    .map(
      ([kind, target], index) =>
        `<Relationship Id="rId${index + 1}" Type="${namespaces.office}/${kind}" Target="${target}"/>`,
    )
    .join('')}</Relationships>`

const placeholder = (
  id: number,
  type: string,
  name: string,
  box: Box | null,
  anchor = '',
  text = '',
  style = '',
) =>
  `<p:sp><p:nvSpPr><p:cNvPr id="${id}" name="${name}"/><p:cNvSpPr><a:spLocks noGrp="1"/></p:cNvSpPr><p:nvPr><p:ph ${type}/></p:nvPr></p:nvSpPr><p:spPr>${
    box ? xfrm(box) : ''
  }</p:spPr><p:txBody><a:bodyPr${anchor && ` anchor="${anchor}"`}><a:normAutofit/></a:bodyPr><a:lstStyle>${style}</a:lstStyle><a:p><a:r><a:rPr lang="en-US"/><a:t>${text || name}</a:t></a:r></a:p></p:txBody></p:sp>`

const bar = (id: number, box: Box, color: string) =>
  `<p:sp><p:nvSpPr><p:cNvPr id="${id}" name="Line"/><p:cNvSpPr/><p:nvPr userDrawn="1"/></p:nvSpPr><p:spPr>${xfrm(box)}<a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:solidFill><a:schemeClr val="${color}"/></a:solidFill><a:ln><a:noFill/></a:ln></p:spPr><p:txBody><a:bodyPr/><a:lstStyle/><a:p><a:endParaRPr lang="en-US"/></a:p></p:txBody></p:sp>`

const tree = (...shapes: readonly string[]) =>
  `<p:spTree><p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>${shapes.join('')}</p:spTree>`

const layout = (type: string, name: string, background: string, ...shapes: readonly string[]) =>
  `${head}<p:sldLayout ${declarations} type="${type}" preserve="1"${background && ' showMasterSp="0"'}><p:cSld name="${name}">${background}${tree(...shapes)}</p:cSld><p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:sldLayout>`

const white = '<a:solidFill><a:schemeClr val="bg1"/></a:solidFill>'
const dark = `<p:bg><p:bgPr><a:solidFill><a:schemeClr val="tx2"/></a:solidFill><a:effectLst/></p:bgPr></p:bg>`
const firstTitle = `<a:lvl1pPr algn="l"><a:defRPr sz="4400" b="1">${white}</a:defRPr></a:lvl1pPr>`
const subtitle = `<a:lvl1pPr marL="0" indent="0"><a:buNone/><a:defRPr sz="2200">${white}</a:defRPr></a:lvl1pPr>`

const layouts = [
  layout(
    'title',
    'Title Slide',
    dark,
    placeholder(
      2,
      'type="ctrTitle"',
      'Title',
      [MARGIN, 1_900_000, TEXT_WIDTH, 1_500_000],
      'b',
      '',
      firstTitle,
    ),
    bar(4, [MARGIN + 91_440, 3_560_000, 1_400_000, 54_000], 'accent4'),
    placeholder(
      3,
      'type="subTitle" idx="1"',
      'Subtitle',
      [MARGIN, 3_800_000, TEXT_WIDTH, 1_400_000],
      't',
      '',
      subtitle,
    ),
  ),
  layout(
    'obj',
    'Title and Content',
    '',
    placeholder(2, 'type="title"', 'Title', null),
    placeholder(3, 'idx="1"', 'Content', null),
  ),
  layout('titleOnly', 'Title Only', '', placeholder(2, 'type="title"', 'Title', null)),
]

const usualLetters = `<a:defRPr sz="1800"><a:solidFill><a:schemeClr val="tx1"/></a:solidFill><a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/><a:cs typeface="+mn-cs"/></a:defRPr>`
const bulletLevel = (level: number) =>
  `<a:lvl${level}pPr marL="${285_750 + (level - 1) * 400_000}" indent="-285750" algn="l"><a:lnSpc><a:spcPct val="100000"/></a:lnSpc><a:spcBef><a:spcPts val="${level === 1 ? 900 : 400}"/></a:spcBef><a:buClr><a:schemeClr val="accent4"/></a:buClr><a:buFont typeface="Arial"/><a:buChar char="•"/><a:defRPr sz="${level === 1 ? 2000 : level === 2 ? 1800 : 1600}"><a:solidFill><a:schemeClr val="tx1"/></a:solidFill><a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/><a:cs typeface="+mn-cs"/></a:defRPr></a:lvl${level}pPr>`

const master = `${head}<p:sldMaster ${declarations}><p:cSld><p:bg><p:bgPr><a:solidFill><a:schemeClr val="bg1"/></a:solidFill><a:effectLst/></p:bgPr></p:bg>${tree(
  bar(4, [0, 0, WIDTH, 110_000], 'tx2'),
  bar(5, [0, 110_000, WIDTH, 28_000], 'accent4'),
  placeholder(2, 'type="title"', 'Title', titleBox, 'b'),
  placeholder(3, 'type="body" idx="1"', 'Text', bodyBox),
)}</p:cSld><p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" accent1="accent1" accent2="accent2" accent3="accent3" accent4="accent4" accent5="accent5" accent6="accent6" hlink="hlink" folHlink="folHlink"/><p:sldLayoutIdLst>${layouts
  .map((_, index) => `<p:sldLayoutId id="${2_147_483_649 + index}" r:id="rId${index + 1}"/>`)
  .join(
    '',
  )}</p:sldLayoutIdLst><p:txStyles><p:titleStyle><a:lvl1pPr algn="l"><a:lnSpc><a:spcPct val="90000"/></a:lnSpc><a:buNone/><a:defRPr sz="3000" b="1"><a:solidFill><a:schemeClr val="tx2"/></a:solidFill><a:latin typeface="+mj-lt"/><a:ea typeface="+mj-ea"/><a:cs typeface="+mj-cs"/></a:defRPr></a:lvl1pPr></p:titleStyle><p:bodyStyle>${[1, 2, 3, 4, 5, 6, 7, 8, 9].map(bulletLevel).join('')}</p:bodyStyle><p:otherStyle><a:lvl1pPr>${usualLetters}</a:lvl1pPr></p:otherStyle></p:txStyles></p:sldMaster>`

const rgb = (name: string, value: string) => `<a:${name}><a:srgbClr val="${value}"/></a:${name}>`
const font = (kind: string, name: string) =>
  `<a:${kind}Font><a:latin typeface="${name}"/><a:ea typeface=""/><a:cs typeface=""/></a:${kind}Font>`
const fill = '<a:solidFill><a:schemeClr val="phClr"/></a:solidFill>'
const theme = `${head}<a:theme xmlns:a="${namespaces.drawing}" name="Norvanta"><a:themeElements><a:clrScheme name="Norvanta">${[
  rgb('dk1', colors.bodyText),
  rgb('lt1', colors.white),
  rgb('dk2', colors.primaryDark),
  rgb('lt2', colors.light),
  rgb('accent1', colors.primary),
  rgb('accent2', colors.purple),
  rgb('accent3', colors.magenta),
  rgb('accent4', colors.pink),
  rgb('accent5', colors.accent),
  rgb('accent6', colors.gold),
  rgb('hlink', colors.accent),
  rgb('folHlink', colors.purple),
].join(
  '',
)}</a:clrScheme><a:fontScheme name="Norvanta">${font('major', fonts.heading)}${font('minor', fonts.body)}</a:fontScheme><a:fmtScheme name="Norvanta"><a:fillStyleLst>${fill.repeat(3)}</a:fillStyleLst><a:lnStyleLst>${`<a:ln w="9525">${fill}</a:ln>`.repeat(3)}</a:lnStyleLst><a:effectStyleLst>${'<a:effectStyle><a:effectLst/></a:effectStyle>'.repeat(3)}</a:effectStyleLst><a:bgFillStyleLst>${fill.repeat(3)}</a:bgFillStyleLst></a:fmtScheme></a:themeElements></a:theme>`

const types: readonly (readonly [part: string, type: string])[] = [
  ['presentation.xml', `${TYPE}.presentation.main+xml`],
  ['slideMasters/slideMaster1.xml', `${TYPE}.slideMaster+xml`],
  ...layouts.map(
    (_, index) => [`slideLayouts/slideLayout${index + 1}.xml`, `${TYPE}.slideLayout+xml`] as const,
  ),
  ['theme/theme1.xml', 'application/vnd.openxmlformats-officedocument.theme+xml'],
]

/** The parts of the PowerPoint file that presentations start from without a template of the person. */
export const builtInSlidesTemplate = (): Record<string, Uint8Array> =>
  encodeParts({
    '[Content_Types].xml': `${head}<Types xmlns="${namespaces.package}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/>${types
      .map(([part, type]) => `<Override PartName="/ppt/${part}" ContentType="${type}"/>`)
      .join('')}${coreType}</Types>`,
    '_rels/.rels': relationships(['officeDocument', 'ppt/presentation.xml']).replace(
      '</Relationships>',
      `${coreRelationship}</Relationships>`,
    ),
    'docProps/core.xml': coreProperties,
    'ppt/presentation.xml': `${head}<p:presentation ${declarations}><p:sldMasterIdLst><p:sldMasterId id="2147483648" r:id="rId1"/></p:sldMasterIdLst><p:sldIdLst/><p:sldSz cx="${WIDTH}" cy="${HEIGHT}"/><p:notesSz cx="${HEIGHT}" cy="9144000"/><p:defaultTextStyle><a:lvl1pPr>${usualLetters}</a:lvl1pPr></p:defaultTextStyle></p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relationships(
      ['slideMaster', 'slideMasters/slideMaster1.xml'],
      ['theme', 'theme/theme1.xml'],
    ),
    'ppt/slideMasters/slideMaster1.xml': master,
    'ppt/slideMasters/_rels/slideMaster1.xml.rels': relationships(
      ...layouts.map((_, index) => ['slideLayout', `../slideLayouts/slideLayout${index + 1}.xml`] as const),
      ['theme', '../theme/theme1.xml'],
    ),
    'ppt/theme/theme1.xml': theme,
    ...Object.fromEntries(
      layouts.flatMap((source, index) => [
        [`ppt/slideLayouts/slideLayout${index + 1}.xml`, source],
        [
          `ppt/slideLayouts/_rels/slideLayout${index + 1}.xml.rels`,
          relationships(['slideMaster', '../slideMasters/slideMaster1.xml']),
        ],
      ]),
    ),
  })
