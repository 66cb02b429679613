import { isTerminal, stripAppExtension } from '#shared/app-names'
import type { DictationContext } from './records.ts'

/** What a field is for decides how a text may be rewritten. Names come from programs in every language of ours. */

type Target = DictationContext | null | undefined

const secrets =
  /passwor[dt]|passphrase|passcode|kennwort|contraseña|mot de passe|parola d.ordine|パスワード|暗証番号|密码|\bpin\b/i

const codeEditors =
  /^(?:visual studio(?: code.*)?|code(?: - insiders)?|devenv|vscodium|cursor|windsurf|zed|sublime[ _]text|notepad\+\+|xcode|eclipse|netbeans|rstudio|android studio|studio64|(?:intellij idea|idea|pycharm|webstorm|phpstorm|goland|clion|rider|rubymine|rustrover|datagrip)\b.*)$/i
const codeSites = [
  'codepen.io',
  'codesandbox.io',
  'colab.research.google.com',
  'github.dev',
  'hackerrank.com',
  'jsfiddle.net',
  'leetcode.com',
  'replit.com',
  'stackblitz.com',
  'vscode.dev',
]
/** Fields of such programs in which people write to others, or to an assistant. */
const proseFields = /\b(?:ask|chat|commit|comment|message|prompt|find|search|source control)\b/i
const fileName = /^\S+\.(\w+)\b/
const proseFiles = /^(?:md|markdown|txt|rst|adoc)$/i

const chatApps =
  /^(?:slack|microsoft teams.*|(?:ms-)?teams|discord|whatsapp.*|telegram.*|signal|messages|messenger|skype.*|zoom.*|webex|ciscocollabhost|wechat|line|element|chatgpt|claude)$/i
const chatSites = [
  'app.slack.com',
  'chat.google.com',
  'chatgpt.com',
  'claude.ai',
  'discord.com',
  'gemini.google.com',
  'messenger.com',
  'teams.live.com',
  'teams.microsoft.com',
  'web.telegram.org',
  'web.whatsapp.com',
]
const singleLineFields =
  /^(?:(?:search|find|address|subject|title|to|url|suchen?|adress?e|betreff|titel|buscar|asunto|título|rechercher|objet|titre|cerca|oggetto|titolo)(?!\p{L})|検索|件名|搜索|主题)/iu

const isOn = (domain: string | undefined, sites: readonly string[]): boolean =>
  domain !== undefined && sites.some((site) => domain === site || domain.endsWith(`.${site}`))

const isApp = ({ appName = '' }: DictationContext, apps: RegExp): boolean =>
  apps.test(stripAppExtension(appName))

const isCodeField = (name: string): boolean => {
  const [, extension] = fileName.exec(name) ?? []
  return extension ? !proseFiles.test(extension) : !proseFields.test(name)
}

/** Program code is being written there. */
export const isCodeTarget = (target: Target): boolean =>
  !!target &&
  (isApp(target, codeEditors) || isOn(target.domain, codeSites)) &&
  isCodeField(target.fieldName ?? '')

/** Nothing is rewritten there: a password has no better wording, and a terminal would run what a model made up. */
export const isUnsafeTarget = (target: Target): boolean => {
  if (!target) return false
  const { appName = '', fieldName = '' } = target
  return secrets.test(fieldName) || isTerminal({ appName, field: fieldName })
}

/** A line break would send what stands there, or be lost. */
export const isSingleLineTarget = (target: Target): boolean =>
  !!target &&
  (target.controlType === 'ComboBox' ||
    isApp(target, chatApps) ||
    isOn(target.domain, chatSites) ||
    (target.controlType !== 'Document' && singleLineFields.test(target.fieldName ?? '')))
