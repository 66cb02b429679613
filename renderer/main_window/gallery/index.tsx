import { createRoot } from 'react-dom/client'
import { setI18n } from 'react-i18next'
import { createHashRouter, RouterProvider } from 'react-router'
import { AppBase, ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge } from '#renderer/testing'
import { i18n } from '#shared/localization'
import { Gallery } from './gallery.tsx'
import { LongList } from './long-list.tsx'

/** `?language=de&scale=20` opens the page as somebody with these settings sees it. */
const query = new URLSearchParams(location.search)

Object.assign(window, { norvanta: new FakeBridge() })
localStorage.setItem('appSettings', JSON.stringify({ uiScaleSize: Number(query.get('scale')) }))
setI18n(i18n)
await i18n.changeLanguage(query.get('language') ?? 'en')
document.documentElement.lang = i18n.language

const rows = query.get('rows')
const shown = rows === null ? <Gallery /> : <LongList rows={Number(rows)} />

createRoot(document.getElementById('root') ?? document.body).render(
  <ThemeContextLoader>
    <AppBase>
      <RouterProvider router={createHashRouter([{ path: '*', element: shown }])} />
    </AppBase>
  </ThemeContextLoader>,
)
