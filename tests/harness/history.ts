import { join } from 'node:path'
import { EncryptedUserJsonFile } from '#main/shell/encrypted-file'
import type { AiHistorySession } from '#shared/ai-history'
import type { Norvanta } from './norvanta.ts'

/** Without it the key is stored as it is, and the application can read it too. */
const noEncryption = {
  isEncryptionAvailable: () => false,
  encryptString: (text: string) => Buffer.from(text),
  decryptString: (bytes: Buffer) => bytes.toString(),
}

/**
 * Gives a user things of one kind, as former versions kept them: all in one file, which the application takes over
 * when it starts.
 */
export const writeOwn = (
  { userData }: Norvanta,
  namespace: 'ai-history' | 'projects',
  userId: string,
  items: readonly object[],
): Promise<void> =>
  new EncryptedUserJsonFile({
    baseDir: join(userData, 'storage', namespace),
    namespace,
    encryption: noEncryption,
  }).write(userId, items)

/** Puts texts into a user's history. */
export const writeHistory = (
  norvanta: Norvanta,
  userId: string,
  texts: readonly (Pick<AiHistorySession, 'title' | 'metadata'> & Partial<AiHistorySession>)[],
): Promise<void> => {
  const sessions = texts.map(({ title, metadata, ...more }, index): AiHistorySession => {
    const timestamp = new Date(Date.UTC(2026, 0, 31) - index * 3_600_000).toISOString()
    const id = `session-${index}`
    return {
      id,
      title,
      messages: [
        { id: `${id}-request`, role: 'user', content: title, timestamp },
        { id: `${id}-answer`, role: 'assistant', content: `Here it is.\n\n${title}`, timestamp },
      ],
      createdAt: timestamp,
      updatedAt: timestamp,
      source: 'inference',
      isComplete: true,
      ...more,
      metadata: { ...metadata, userId },
    }
  })
  return writeOwn(norvanta, 'ai-history', userId, sessions)
}
