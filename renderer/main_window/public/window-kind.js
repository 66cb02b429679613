// Runs before the first paint. Only ordinary windows get a background, overlays stay see-through.
const { dataset } = document.documentElement
dataset.desktopWindowKind = /command-feed|\/panel/.test(location.hash) ? 'overlay' : 'standard'

// The texts, and the main window's first page, come together with the scripts that will show them.
const [language] = (localStorage.getItem('displayLocale') ?? navigator.language).toLowerCase().split('-')
const files = [dataset.texts?.split(' ').find((file) => file.includes(`texts-${language}-`))]
if (dataset.desktopWindowKind === 'standard') {
  const page = localStorage.getItem('TAVICOR_REFRESH_TOKEN') ? dataset.account : dataset.landing
  files.push(...(page?.split(' ') ?? []))
}
for (const file of files.filter(Boolean)) {
  const link = Object.assign(document.createElement('link'), { rel: 'modulepreload', href: file })
  document.head.append(link)
}
