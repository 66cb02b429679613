// Runs before the first paint. Only ordinary windows get a background, overlays stay see-through.
const { dataset } = document.documentElement
dataset.desktopWindowKind = /command-feed|\/panel/.test(location.hash) ? 'overlay' : 'standard'

// The main window's first page comes together with the scripts that will show it.
if (dataset.desktopWindowKind === 'standard') {
  const files = localStorage.getItem('TAVICOR_REFRESH_TOKEN') ? dataset.account : dataset.landing
  for (const file of files?.split(' ') ?? []) {
    const link = Object.assign(document.createElement('link'), { rel: 'modulepreload', href: file })
    document.head.append(link)
  }
}
