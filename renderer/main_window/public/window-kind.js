// Runs before the first paint: only ordinary windows get a background, overlays stay see-through.
document.documentElement.dataset.desktopWindowKind = /command-feed|\/panel/.test(location.hash)
  ? 'overlay'
  : 'standard'
