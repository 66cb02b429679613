/** What macOS says when it asks the person whether Norvanta may do something, in their language. */
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from '../lib/paths.mjs'

const resources = join(root, 'shared/localization/resources')

/** macOS' names for what it asks about, and our reason for each. */
const reasonOf = {
  Microphone: 'microphone',
  Camera: 'camera',
  AppleEvents: 'programs',
  DesktopFolder: 'files',
  DocumentsFolder: 'files',
  DownloadsFolder: 'files',
  NetworkVolumes: 'files',
  RemovableVolumes: 'files',
  LocalNetwork: 'devices',
}

/**
 * The folders in which the framework has these languages; all others are called as ours are.
 * @type {Readonly<Record<string, readonly string[]>>}
 */
const folders = { es: ['es', 'es_419'], 'zh-hans': ['zh_CN'] }

/** By macOS' names. @param {string} language */
export const usageDescriptionIn = (language) => {
  const file = join(resources, language, 'common/macPermissions.json')
  const { reason } = JSON.parse(readFileSync(file, 'utf8'))
  return Object.fromEntries(Object.entries(reasonOf).map(([usage, name]) => [usage, String(reason[name])]))
}

/** Gives the folders that an application has among its resources, one for each language. @param {string} folder */
export const writeTranslations = (folder) =>
  readdirSync(resources).flatMap((language) => {
    const lines = Object.entries(usageDescriptionIn(language)).map(
      ([usage, text]) => `"NS${usage}UsageDescription" = ${JSON.stringify(text)};\n`,
    )
    return (folders[language] ?? [language]).map((name) => {
      const translation = join(folder, `${name}.lproj`)
      mkdirSync(translation, { recursive: true })
      // macOS knows the encoding by the mark in front.
      writeFileSync(join(translation, 'InfoPlist.strings'), `\ufeff${lines.join('')}`, 'utf16le')
      return translation
    })
  })
