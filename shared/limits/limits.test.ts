import { expect, test } from 'vitest'
import * as limits from './index.ts'

test('what stored packages and other programs rely on stays as it is', () => {
  expect(limits).toMatchObject({
    AUTOMATE_HTTP_SERVER_PORT: 4317,
    PROJECT_PACKAGE_SCHEMA: 'norvanta.project/v1',
    PROJECT_PACKAGE_FILE: 'PROJECT.md',
    PROJECT_REFERENCES_DIR: 'references',
    STEPS_FILE_NAME: 'steps.json',
    MAX_EMAIL_ATTACHMENTS_BYTES: 26_214_400,
  })
})
