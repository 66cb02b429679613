/// <reference types="vite/types/importMeta.d.ts" />

/** The build puts every text file of the language in here, so that adding one is enough. */
export const files = import.meta.glob<string>('../resources/zh-hans/*/*.json', {
  eager: true,
  query: '?raw',
  import: 'default',
})
