import type { VoiceLocale } from '#shared/localization/locales'

/** What is said, what is written, and which of the spaces around it stay. */
export type Correction = readonly [
  phrases: readonly string[],
  sign: string,
  spaces: 'before' | 'behind' | 'both' | 'none',
]

export interface SpokenSigns {
  readonly signs: readonly Correction[]
  /** Words for the full stop that people also use for other things. */
  readonly fullStops?: readonly string[]
  /** A line break is just words in "a new line" and "new line of products", but not in "new line of course". */
  readonly ordinaryLine?: { readonly after: string; readonly before: string }
  readonly hasSpaces?: false
}

const english: SpokenSigns = {
  fullStops: ['period'],
  ordinaryLine: { after: 'a|the|this|that|our|your|my|his|her|its|their', before: 'of (?!course)' },
  signs: [
    [['full stop'], '.', 'behind'],
    [['comma'], ',', 'behind'],
    [['question mark'], '?', 'behind'],
    [['exclamation mark', 'exclamation point'], '!', 'behind'],
    [['semicolon'], ';', 'behind'],
    [['colon'], ':', 'behind'],
    [['open bracket', 'open parenthesis'], '(', 'before'],
    [['close bracket', 'close parenthesis'], ')', 'behind'],
    [['open quote', 'open quotes'], '“', 'before'],
    [['close quote', 'close quotes'], '”', 'behind'],
    [['hyphen'], '-', 'none'],
    [['new line'], '\n', 'none'],
    [['new paragraph'], '\n\n', 'none'],
  ],
}

/** How people say the signs of a text, in each language that they speak. */
export const spokenSigns: Readonly<Record<VoiceLocale, SpokenSigns>> = {
  'en-us': english,
  'en-gb': english,
  'en-in': english,
  es: {
    fullStops: ['punto'],
    ordinaryLine: { after: 'una|la|esta|esa|nuestra|tu|mi|su', before: 'de (?!acuerdo|nada)' },
    signs: [
      [['punto y seguido'], '.', 'behind'],
      [['punto y aparte'], '.\n', 'none'],
      [['punto y coma'], ';', 'behind'],
      [['dos puntos'], ':', 'behind'],
      [['coma'], ',', 'behind'],
      [['abrir interrogación'], '¿', 'before'],
      [['cerrar interrogación', 'signo de interrogación'], '?', 'behind'],
      [['abrir exclamación'], '¡', 'before'],
      [['cerrar exclamación', 'signo de exclamación'], '!', 'behind'],
      [['abrir paréntesis'], '(', 'before'],
      [['cerrar paréntesis'], ')', 'behind'],
      [['abrir comillas'], '«', 'before'],
      [['cerrar comillas'], '»', 'behind'],
      [['nueva línea'], '\n', 'none'],
      [['nuevo párrafo'], '\n\n', 'none'],
    ],
  },
  fr: {
    fullStops: ['point'],
    ordinaryLine: { after: 'une|la|cette|notre|votre|ma|ta|sa|leur', before: "de (?!rien)|d['’]" },
    signs: [
      [['point final'], '.', 'behind'],
      [["point d'interrogation"], '?', 'both'],
      [["point d'exclamation"], '!', 'both'],
      [['point virgule', 'point-virgule'], ';', 'both'],
      [['deux points', 'deux-points'], ':', 'both'],
      [['virgule'], ',', 'behind'],
      [['ouvrir la parenthèse', 'ouvrez la parenthèse'], '(', 'before'],
      [['fermer la parenthèse', 'fermez la parenthèse'], ')', 'behind'],
      [['ouvrir les guillemets', 'ouvrez les guillemets'], '«', 'both'],
      [['fermer les guillemets', 'fermez les guillemets'], '»', 'both'],
      [["trait d'union"], '-', 'none'],
      [['à la ligne', 'nouvelle ligne'], '\n', 'none'],
      [['nouveau paragraphe'], '\n\n', 'none'],
    ],
  },
  it: {
    fullStops: ['punto'],
    ordinaryLine: { after: 'una|la|questa|nostra|vostra|mia|tua|sua', before: 'di (?!niente|nuovo)' },
    signs: [
      [['punto interrogativo'], '?', 'behind'],
      [['punto esclamativo'], '!', 'behind'],
      [['punto e virgola'], ';', 'behind'],
      [['due punti'], ':', 'behind'],
      [['virgola'], ',', 'behind'],
      [['apri parentesi'], '(', 'before'],
      [['chiudi parentesi'], ')', 'behind'],
      [['apri virgolette'], '«', 'before'],
      [['chiudi virgolette'], '»', 'behind'],
      [['trattino'], '-', 'none'],
      [['a capo', 'nuova riga'], '\n', 'none'],
      [['nuovo paragrafo'], '\n\n', 'none'],
    ],
  },
  de: {
    fullStops: ['punkt'],
    ordinaryLine: { after: 'eine|die|diese|unsere|ihre|meine|deine|seine|jede', before: '(?:von|für) ' },
    signs: [
      [['fragezeichen'], '?', 'behind'],
      [['ausrufezeichen'], '!', 'behind'],
      [['semikolon', 'strichpunkt'], ';', 'behind'],
      [['doppelpunkt'], ':', 'behind'],
      [['komma'], ',', 'behind'],
      [['klammer auf'], '(', 'before'],
      [['klammer zu'], ')', 'behind'],
      [['anführungszeichen auf', 'anführungszeichen unten'], '„', 'before'],
      [['anführungszeichen zu', 'anführungszeichen oben'], '“', 'behind'],
      [['bindestrich'], '-', 'none'],
      [['gedankenstrich'], '–', 'both'],
      [['neue zeile'], '\n', 'none'],
      [['neuer absatz'], '\n\n', 'none'],
    ],
  },
  ja: {
    hasSpaces: false,
    signs: [
      [['句点'], '。', 'none'],
      [['読点'], '、', 'none'],
      [['疑問符', 'はてなマーク'], '？', 'none'],
      [['感嘆符', 'びっくりマーク'], '！', 'none'],
      [['鉤括弧閉じる', 'かぎかっこ閉じる'], '」', 'none'],
      [['鉤括弧', 'かぎかっこ'], '「', 'none'],
      [['括弧閉じる', 'かっこ閉じる'], '）', 'none'],
      [['括弧開く', 'かっこ開く'], '（', 'none'],
      [['改行'], '\n', 'none'],
      [['新しい段落'], '\n\n', 'none'],
    ],
  },
  'zh-hans': {
    hasSpaces: false,
    signs: [
      [['句号'], '。', 'none'],
      [['逗号'], '，', 'none'],
      [['顿号'], '、', 'none'],
      [['问号'], '？', 'none'],
      [['感叹号'], '！', 'none'],
      [['分号'], '；', 'none'],
      [['冒号'], '：', 'none'],
      [['左括号'], '（', 'none'],
      [['右括号'], '）', 'none'],
      [['左引号'], '“', 'none'],
      [['右引号'], '”', 'none'],
      [['换行'], '\n', 'none'],
      [['新段落'], '\n\n', 'none'],
    ],
  },
}
