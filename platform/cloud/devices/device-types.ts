import { type DeviceTypeListing, TavicorDesktopVirtualDeviceTypeId } from '#shared/devices'
import type { DisplayLocale } from '#shared/localization'
import { color } from '#shared/theme'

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

const picture = (line: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" fill="none" stroke="${line}" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"><rect x="14" y="20" width="68" height="44" rx="6"/><path d="M38 78h20M48 64v14"/></svg>`

/** Pictures of the listed types, by their address. */
export const deviceTypePictures: Readonly<Record<string, string>> = {
  '/assets/computer.svg': picture(color.primary),
  '/assets/computer-dark.svg': picture(color.accent_light),
}

/** What can be added to an account. */
export const deviceTypesIn = (locale: DisplayLocale, origin: string): DeviceTypeListing[] => [
  {
    deviceTypeId: TavicorDesktopVirtualDeviceTypeId,
    ...computerTexts[locale],
    iconUrl: `${origin}/assets/computer.svg`,
    darkModeIconUrl: `${origin}/assets/computer-dark.svg`,
    isPublic: true,
  },
]
