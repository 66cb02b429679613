/// <reference types="vite/types/importMeta.d.ts" />

/** Every text file by its path. The build puts them in here, so that adding one is enough. */
export const files = import.meta.glob<string>('./resources/*/*/*.json', {
  eager: true,
  query: '?raw',
  import: 'default',
})
