import { expect, test } from 'vitest'
import {
  appendDynamicPrompt,
  contentTextWithoutImages,
  contentToText,
  countImageBlocks,
  DYNAMIC_PROMPT_MARKER,
  getRewriteTextSystemPrompt,
  getTextGenerationPrompt,
  getTranslateTextPrompt,
  imageBlock,
  splitDynamicPrompt,
  stripDynamicPromptMarker,
  textBlock,
  withoutImageData,
} from './index.ts'

test('the person’s own words come into the instructions as they are', () => {
  const words = 'shorter & <b>bold</b>, $t(common:stop) {{language}}'
  const task = getRewriteTextSystemPrompt('', '')
  expect(task).toMatch(/^ Rewrite or reformat .* or commentary\.$/)
  expect(getRewriteTextSystemPrompt(words, '')).toBe(` Instructions: ${words}.${task}`)
  expect(getTextGenerationPrompt(words)).toBe(
    `${getTextGenerationPrompt('')} Respect these user preferences for how they want text generated: ${words}.`,
  )
  expect(getTranslateTextPrompt('Spanish', '')).toMatch(/^Translate .* into Spanish\. .* exactly\. $/)
})

const shot = imageBlock('data:,a', 'shot.png')
const broken = { type: 'image_url', image_url: { url: 7 } }
const content = ['a', textBlock('b'), imageBlock('data:,b'), shot, { type: 'other' }, '', broken]

test('a message as text names its pictures', () => {
  expect(contentToText(content)).toBe('a\nb\n[image]\n[image: shot.png]')
  expect(contentTextWithoutImages(content)).toBe('a\nb')
  expect(countImageBlocks(content)).toBe(2)
  expect(contentToText(null)).toBe('')
})

test('a message is kept without its pictures, and stays of its kind', () => {
  class Message {
    readonly id = 1
    readonly content: string | object[]
    constructor(text: string | object[]) {
      this.content = text
    }
  }
  const message = new Message([textBlock('b'), shot])
  const kept = withoutImageData(message)
  expect(kept).toBeInstanceOf(Message)
  expect(kept).toMatchObject({ id: 1, content: 'b\n[image: shot.png]' })
  expect(countImageBlocks(message.content)).toBe(1)
  const plain = new Message('b')
  expect(withoutImageData(plain)).toBe(plain)
})

test('what changes in a prompt stands behind the first marker', () => {
  const once = appendDynamicPrompt('stable', 'one')
  const twice = appendDynamicPrompt(once, 'two')
  expect(splitDynamicPrompt(twice)).toEqual(['stable', 'one\n\ntwo'])
  expect(stripDynamicPromptMarker(twice)).toBe('stable\n\none\n\ntwo')
  expect(splitDynamicPrompt('stable')).toEqual(['stable', null])
  expect(splitDynamicPrompt(`stable${DYNAMIC_PROMPT_MARKER} \n`)).toEqual(['stable', null])
  expect(splitDynamicPrompt(`a${DYNAMIC_PROMPT_MARKER}b${DYNAMIC_PROMPT_MARKER}`)).toEqual([
    'a',
    `b${DYNAMIC_PROMPT_MARKER}`,
  ])
})
