import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import type { PlayedRequest } from '../../platform/llama-server/testing/played-model.ts'
import { eventually, installSignedIn, say, startAssistant, use } from '../harness/index.ts'

/** The mail program's files in a home folder: an account that reaches nobody, and where its letters lie. */
const mailSettings = {
  '.config/mimeapps.list': '[Default Applications]\nx-scheme-handler/mailto=claws-mail.desktop\n',
  '.claws-mail/clawsrc': '[Common]\nenable_aspell=0\n',
  '.claws-mail/accountrc': '[Account: 1]\nis_default=1\nname=Ada\naddress=ada@example.org\nprotocol=6\n',
  '.claws-mail/folderlist.xml': `<?xml version="1.0"?><folderlist><folder type="mh" name="Mail" path="Mail">
    <folderitem type="normal" name="Mail">
      ${['inbox', 'outbox', 'draft', 'queue', 'trash'].map((kind) => `<folderitem type="${kind}" name="${kind}" path="${kind}" />`).join('')}
    </folderitem></folder></folderlist>`,
}

test('A long text is summarised into an e-mail that waits for its person, with the file attached', async () => {
  const home = mkdtempSync(join(tmpdir(), 'norvanta-home-'))
  for (const [name, content] of Object.entries(mailSettings)) {
    mkdirSync(join(home, name, '..'), { recursive: true })
    writeFileSync(join(home, name), content)
  }
  const letters = (folder: string) => {
    const path = join(home, 'Mail', folder)
    return existsSync(path) ? readdirSync(path).filter((name) => /^\d+$/.test(name)) : []
  }
  for (const folder of ['inbox', 'outbox', 'draft', 'queue', 'trash'])
    mkdirSync(join(home, 'Mail', folder), { recursive: true })
  /** The program may just be writing it, or putting a new one in its place. */
  const wholeDraft = () => {
    try {
      const [name = ''] = letters('draft')
      const draft = readFileSync(join(home, 'Mail/draft', name), 'utf8')
      return draft.trimEnd().endsWith('--') && draft
    } catch {
      return null
    }
  }
  const notes = join(home, 'notes.txt')
  writeFileSync(
    notes,
    Array.from({ length: 4000 }, (_, line) => `We talked about point ${line}.`).join('\n\n'),
  )

  const { norvanta } = await installSignedIn({ env: { HOME: home, XDG_CONFIG_HOME: '' } })
  /** How the model writes; it takes its time until the person has seen how far it is. */
  let write = (): PracticeRule | Promise<PracticeRule> => new Promise(() => undefined)
  let texts = 0
  const think = ({ tools = [], last }: PlayedRequest) => {
    if (tools.length === 0)
      return ++texts === 2 ? write() : { says: 'Dear Ann, we talked about **4000** points.' }
    if (last.startsWith('Write to Bob')) return use('generate_text', { prompt: 'Hello' })
    if (last.startsWith('Generated'))
      return use('draft_email', { to: 'bob@example.org', subject: 'Hello Bob' })
    if (last.includes('Summarise')) return use('read_user_file', { filePath: 'notes.txt' })
    if (last.includes('saved as "s')) return use('summarize_text', { instruction: 'Write an email' })
    if (last.includes('saved as g'))
      return use('draft_email', { to: 'ann@example.org', subject: 'Our points', attachments: ['notes.txt'] })
    return say(last.startsWith('Email draft') ? 'It is ready to send.' : last)
  }
  try {
    const { panel, ask } = await startAssistant(norvanta, think)
    await ask('Summarise notes.txt and write it into an e-mail to ann@example.org, with the file attached')
    await panel
      .getByText(/Summarizing.*\d+%/)
      .first()
      .waitFor()
    await panel.getByRole('button', { name: 'Stop', exact: true }).first().click()
    await panel.getByText('Stopped.').first().waitFor()

    write = () => ({ says: 'More points.' })
    await panel.getByRole('button', { name: 'Retry' }).click()
    await panel.getByText('It is ready to send.').waitFor()
    // The program first tells of the file in a window of its own.
    const draft = await eventually('The draft', async () => {
      await norvanta.onScreen('wmctrl', '-c', 'Notice').catch(() => undefined)
      await norvanta.onScreen('wmctrl', '-a', 'Our points').catch(() => undefined)
      await norvanta.onScreen('xdotool', 'key', 'ctrl+s')
      return wholeDraft()
    })
    expect(draft).toContain('To: ann@example.org\nSubject: Our points\n')
    expect(draft).toContain('Dear Ann, we talked about 4000 points.')
    expect(draft).toContain('filename=notes.txt')

    // Nobody asks for something at the very moment at which they come to a window.
    await norvanta.isInFront('claws-mail', 'Our points')
    // A short letter without files opens by a link.
    await ask('Write to Bob')
    await eventually('The second draft', async () =>
      (await norvanta.onScreen('wmctrl', '-l')).includes('Hello Bob'),
    )
    expect([letters('outbox'), letters('queue')]).toEqual([[], []])
  } finally {
    await norvanta.uninstall()
    removeFolder(home)
  }
})
