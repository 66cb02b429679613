import {
  type CustomControl,
  type DeviceType,
  type DeviceTypeListing,
  TavicorDesktopVirtualDeviceTypeId,
} from '#shared/devices'
import {
  DefaultDisplayLocale,
  type DisplayLocale,
  getClosestDisplayLocale,
  type VoiceLocale,
} from '#shared/localization'
import { color } from '#shared/theme'
import { practiceGameControls, practiceGameTexts, practiceGameType } from '../practice-game/index.ts'

interface Texts {
  readonly title: string
  readonly shortDescription: string
  readonly markdownDescription: string
}

const computerTexts: Readonly<Record<DisplayLocale, Texts>> = {
  en: {
    title: 'Another computer',
    shortDescription: 'Control a second computer from this one.',
    markdownDescription:
      '1. Install Norvanta on the other computer.\n2. Sign in there with this account.\n3. It appears among your connections.',
  },
  es: {
    title: 'Otro ordenador',
    shortDescription: 'Controla un segundo ordenador desde este.',
    markdownDescription:
      '1. Instala Norvanta en el otro ordenador.\n2. Inicia sesión allí con esta cuenta.\n3. Aparecerá entre tus conexiones.',
  },
  fr: {
    title: 'Un autre ordinateur',
    shortDescription: 'Contrôlez un second ordinateur depuis celui-ci.',
    markdownDescription:
      '1. Installez Norvanta sur l’autre ordinateur.\n2. Connectez-vous-y avec ce compte.\n3. Il apparaît parmi vos connexions.',
  },
  it: {
    title: 'Un altro computer',
    shortDescription: 'Controlla un secondo computer da questo.',
    markdownDescription:
      "1. Installa Norvanta sull'altro computer.\n2. Accedi lì con questo account.\n3. Apparirà tra le tue connessioni.",
  },
  de: {
    title: 'Ein weiterer Computer',
    shortDescription: 'Steuern Sie einen zweiten Computer von diesem aus.',
    markdownDescription:
      '1. Installieren Sie Norvanta auf dem anderen Computer.\n2. Melden Sie sich dort mit diesem Konto an.\n3. Er erscheint unter Ihren Verbindungen.',
  },
  ja: {
    title: '別のコンピューター',
    shortDescription: 'このコンピューターからもう一台を操作します。',
    markdownDescription:
      '1. もう一台のコンピューターに Norvanta をインストールします。\n2. このアカウントでサインインします。\n3. 接続の一覧に表示されます。',
  },
  'zh-hans': {
    title: '另一台电脑',
    shortDescription: '从这台电脑控制第二台电脑。',
    markdownDescription:
      '1. 在另一台电脑上安装 Norvanta。\n2. 在那里用此账户登录。\n3. 它会出现在您的连接中。',
  },
}

const computerType: DeviceType = {
  id: TavicorDesktopVirtualDeviceTypeId,
  isPrivate: false,
  supportsAIWorkflows: true,
}

export const deviceTypeOf = (id: string): DeviceType =>
  id === practiceGameType.id ? practiceGameType : computerType

/** What every device of a type can do. Computers have none: each brings its own controls. */
export const typeControls = (typeId: string, locale: VoiceLocale): CustomControl[] =>
  typeId === practiceGameType.id
    ? practiceGameControls(getClosestDisplayLocale(locale) ?? DefaultDisplayLocale)
    : []

const picture = (line: string, shapes: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" fill="none" stroke="${line}" stroke-width="5" stroke-linecap="round" stroke-linejoin="round">${shapes}</svg>`
const computer = '<rect x="14" y="20" width="68" height="44" rx="6"/><path d="M38 78h20M48 64v14"/>'
const gamepad =
  '<rect x="10" y="30" width="76" height="38" rx="19"/><path d="M24 49h14M31 42v14M62 44v.1M70 54v.1"/>'

/** Pictures of the listed types, by their address. */
export const deviceTypePictures: Readonly<Record<string, string>> = {
  '/assets/computer.svg': picture(color.primary, computer),
  '/assets/computer-dark.svg': picture(color.accent_light, computer),
  '/assets/game.svg': picture(color.primary, gamepad),
  '/assets/game-dark.svg': picture(color.accent_light, gamepad),
}

/** What can be added to an account. */
export const deviceTypesIn = (locale: DisplayLocale, origin: string): DeviceTypeListing[] => {
  const { title, shortDescription, addHint } = practiceGameTexts[locale]
  const gamePage = `${origin}/game`
  return [
    {
      deviceTypeId: TavicorDesktopVirtualDeviceTypeId,
      ...computerTexts[locale],
      iconUrl: `${origin}/assets/computer.svg`,
      darkModeIconUrl: `${origin}/assets/computer-dark.svg`,
      isPublic: true,
    },
    {
      deviceTypeId: practiceGameType.id,
      title,
      shortDescription,
      markdownDescription: `[${title}](${gamePage})\n\n${addHint}`,
      iconUrl: `${origin}/assets/game.svg`,
      darkModeIconUrl: `${origin}/assets/game-dark.svg`,
      externalLink: gamePage,
      isPublic: true,
    },
  ]
}
